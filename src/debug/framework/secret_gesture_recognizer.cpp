/*
 * Follows a drag and raises an event once it has come near all four corners, in whatever order.
 * The start of a drag clears the marks.
 */
#include "debug/framework/secret_gesture_recognizer.h"

#include <algorithm>

#include "core/input/screen_utils.h"
#include "engine/scene/screen.h"

namespace Velmora {

SecretGestureRecognizer::SecretGestureRecognizer(GestureService& gestureService) {
    m_gesture.OnDragBeganEvent.Add(this, [this](DragGesture&, const DragGesture::DragInfo&) { ResetPoints(); });
    m_gesture.OnDragMovedEvent.Add(
        this, [this](DragGesture& gesture, const DragGesture::DragInfo&) { CheckPositions(gesture.CurrentPosition); });
    gestureService.AddGesture(m_gesture);
}

void SecretGestureRecognizer::CheckPositions(engine::Vec2 point) {
    constexpr float k_radiusInInches = 0.5f;
    // Dots per inch times inches gives pixels: at 320 dpi a corner counts within 160 pixels.
    const float radius = ScreenUtils::Dpi() * k_radiusInInches;
    const engine::Vec2 screen = engine::Screen::Size();
    const std::array<engine::Vec2, k_pointNum> corners{{{0, 0}, {screen.x, 0}, screen, {0, screen.y}}};
    for (std::size_t i = 0; i < corners.size(); ++i) {
        if (m_pointsCompleted[i] || (corners[i] - point).Length() >= radius) continue;
        m_pointsCompleted[i] = true;
        break;
    }
    if (!std::ranges::all_of(m_pointsCompleted, std::identity())) return;
    // Cleared before the event goes out, so the same drag must visit all four corners again to
    // raise another.
    ResetPoints();
    OnGesture();
}

}  // namespace Velmora
