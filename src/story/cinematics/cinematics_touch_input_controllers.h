#pragma once

#include <memory>
#include <vector>

#include "core/input/gesture_service.h"
#include "core/input/tap_gesture.h"
#include "story/cinematics/cinematic_player.h"

namespace Velmora::CinematicEngine {

// Base of what taps do while a cinematic plays. Stands beside the player.
class BaseCinematicsTouchInputController : public engine::Component {
protected:
    void OnCreated() override;
    void OnDestroyed() override;
    virtual void RegisterGesture(std::unique_ptr<Gesture> gesture);
    virtual void OnTapped(TapGesture&, engine::Vec2) {}

    engine::Ref<CinematicPlayer> m_cinematicPlayer;

private:
    // Who tapped through a dialogue shall not miss the film behind it.
    static constexpr double k_gracePeriod = 1;

    double m_startedAt = 0;
    engine::Inject<GestureService> m_gestureService;
    std::vector<std::unique_ptr<Gesture>> m_registeredGestures;
    DESCRIBE(BaseCinematicsTouchInputController, (engine::Component))
};

// A tap cuts the clip short.
class CinematicPlayerInputController : public BaseCinematicsTouchInputController {
protected:
    void OnTapped(TapGesture& gesture, engine::Vec2 position) override;
    DESCRIBE(CinematicPlayerInputController, (BaseCinematicsTouchInputController))
};

// The same, and on the last clip it counts as skipping the end.
class CinematicPredictablePlayerInputController : public BaseCinematicsTouchInputController {
protected:
    void OnTapped(TapGesture& gesture, engine::Vec2 position) override;
    DESCRIBE(CinematicPredictablePlayerInputController, (BaseCinematicsTouchInputController))
};

}  // namespace Velmora::CinematicEngine
