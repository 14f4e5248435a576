#pragma once

#include "core/input/gesture_service.h"
#include "core/input/hold_gesture.h"
#include "engine/scene/template.h"
#include "engine/ui/wired_calls.h"

namespace Velmora::HiddenObject {

// A place in the picture that does something when a finger rests on it.
class HoldButton : public engine::Component {
protected:
    void OnCreated() override;

private:
    void OnHeld(engine::Vec2 screenPoint);

    engine::WiredCalls m_onHoldEvent;
    engine::Inject<GestureService> m_gestureService;
    HoldGesture m_holdGesture;
    DESCRIBE(HoldButton, (engine::Component), m_onHoldEvent)
};

// A picture behind the scene, made from a template of the game's own resources.
class HiddenObjectBackground {
public:
    void Initialise(const std::string& resourcePath) { m_template = engine::Template::Load(resourcePath); }
    // None without a template.
    engine::Object* CreateBackground(engine::Object& parent) {
        if (m_template) m_background = &m_template->Instantiate(&parent);
        return m_background;
    }

private:
    const engine::Template* m_template = nullptr;
    engine::Ref<engine::Object> m_background;
};

}  // namespace Velmora::HiddenObject
