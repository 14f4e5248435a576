#pragma once

#include "engine/base/event.h"
#include "engine/scene/component.h"
#include "story/cinematics/cinematic_player.h"

namespace Velmora::CinematicEngine {

// Bars above and below clips that are wider than the screen. Lies below the player.
class CinematicBarsController : public engine::Component {
public:
    engine::Event<float> OnBarsChanged;  // with their height

    float LastBarsHeight() const { return m_lastBarsHeight; }
    engine::Object* GetBottomBar() const { return BottomBar; }

protected:
    void OnCreated() override;

private:
    void ClipStarted(const CinematicClipEventData& data);

    engine::Ref<engine::Object> TopBar;
    engine::Ref<engine::Object> BottomBar;
    engine::Ref<engine::Object> barCanvas;

    engine::Ref<CinematicPlayer> m_player;
    float m_lastBarsHeight = 0;
    float m_lastBarsAspect = 0;
    DESCRIBE(CinematicBarsController, (engine::Component), TopBar, BottomBar, barCanvas)
};

}  // namespace Velmora::CinematicEngine
