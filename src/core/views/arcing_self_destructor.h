#pragma once

#include <functional>
#include <optional>

#include "engine/animation/easing.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace Velmora {

// Flies its object along a curve in the world and destroys it on arrival: coins on their way into a counter.
class ArcingSelfDestructor : public engine::Component {
public:
    struct Flight {
        engine::Vec3 startPosition, endPosition;
        engine::Vec3 controlPoint1, controlPoint2;  // they pull the path towards them
        float duration = 0;
        // From one scale to another on the way; unchanged when left out.
        std::optional<std::pair<engine::Vec2, engine::Vec2>> scales = std::nullopt;
        engine::Ease easing = engine::Ease::Linear;
    };
    engine::Event<> OnDestroyedEvent;

    void Initialise(const Flight& flight, std::function<void()> onDestroyed = {});

protected:
    void Update() override;
    void OnDestroyed() override { OnDestroyedEvent.Raise(); }

private:
    Flight m_flight;
    float m_elapsed = 0;
    bool m_isFlying = false;
    DESCRIBE(ArcingSelfDestructor, (engine::Component))
};

}  // namespace Velmora
