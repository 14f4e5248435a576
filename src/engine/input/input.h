#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/math.h"

namespace engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Cancelled };
DESCRIBE_ENUM(TouchPhase, Began, Moved, Stationary, Ended, Cancelled)

// One finger on the screen, or the mouse with a button held. Points are pixels from the bottom left.
struct Touch {
    int finger = 0;  // the mouse's left button is finger 0, its right one 1, its middle one 2
    TouchPhase phase = TouchPhase::Began;
    Vec2 position;
    Vec2 delta;  // since the last frame
};

// What the player's hands do in this frame. The desktop stands in for a phone: the mouse is the first finger, the wheel
// pinches, Escape is the back key, and a window without focus is a paused game.
class Input {
public:
    static const std::vector<Touch>& Touches();
    static Vec2 PointerPosition();
    // Notches of the wheel; up is positive.
    static float Wheel();
    // Keys by their names: "Escape", "A", "Left Shift".
    static bool WasKeyPressed(std::string_view key);
    static bool IsKeyDown(std::string_view key);
    // All keys pressed in this frame.
    static const std::vector<std::string>& PressedKeys();
    // Text typed in this frame, with every "\b" for a deleted character.
    static const std::string& TypedText();

    static Event<bool /* has focus */>& FocusEvent();

    // For the main loop and for scripted runs: what happened since the last frame.
    static void BeginFrame();
    static void FeedTouch(int finger, TouchPhase phase, Vec2 position);
    static void FeedHover(Vec2 position);
    static void FeedWheel(float notches);
    static void FeedKey(const std::string& key, bool isDown);
    static void FeedText(std::string_view text);
    static void FeedFocus(bool hasFocus);
};

}  // namespace engine
