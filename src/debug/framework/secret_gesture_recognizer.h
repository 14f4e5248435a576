#pragma once

#include <array>

#include "core/input/drag_gesture.h"
#include "core/input/gesture_service.h"

namespace Velmora {

// Hears of a finger that touches all four corners of the screen in one go: a way in where no button should be seen.
class SecretGestureRecognizer : public engine::Tracked {
public:
    explicit SecretGestureRecognizer(GestureService& gestureService);

    engine::Event<> OnGesture;

    void ResetPoints() { m_pointsCompleted.fill(false); }
    // Marks one corner at most.
    void CheckPositions(engine::Vec2 point);

private:
    static constexpr int k_pointNum = 4;

    // Takes leave of its service by itself.
    DragGesture m_gesture;
    std::array<bool, k_pointNum> m_pointsCompleted{};
};

}  // namespace Velmora
