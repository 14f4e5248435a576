/*
 * Gathers what the fingers, the wheel and the keyboard did in one shared state, which the getters
 * read. BeginFrame has to run before the events of a frame are fed: it drops finished touches and
 * clears the wheel, the text and the pressed keys. Held keys, the pointer and the focus last from
 * frame to frame, until an event changes them.
 */
#include "engine/input/input.h"

#include <algorithm>

namespace engine {

namespace {

struct InputState {
    std::vector<Touch> touches;
    std::vector<int> lifted;  // fingers that came and went within one frame
    Vec2 pointer;
    float wheel = 0;
    std::string typed;
    std::vector<std::string> pressed, held;
    bool hasFocus = true;
    Event<bool> focusEvent;
};

// Built on the first call, so that other static objects can use it while they are being set up.
InputState& State() {
    static InputState state;
    return state;
}

bool Contains(const std::vector<std::string>& keys, std::string_view key) {
    return std::find(keys.begin(), keys.end(), key) != keys.end();
}

}  // namespace

const std::vector<Touch>& Input::Touches() { return State().touches; }
Vec2 Input::PointerPosition() { return State().pointer; }
float Input::Wheel() { return State().wheel; }
bool Input::WasKeyPressed(std::string_view key) { return Contains(State().pressed, key); }
bool Input::IsKeyDown(std::string_view key) { return Contains(State().held, key); }
const std::vector<std::string>& Input::PressedKeys() { return State().pressed; }
const std::string& Input::TypedText() { return State().typed; }
Event<bool>& Input::FocusEvent() { return State().focusEvent; }

void Input::BeginFrame() {
    InputState& state = State();
    // Goes before the loop, so that a touch which the loop marks as ended is still seen for a
    // whole frame.
    std::erase_if(state.touches,
                  [](const Touch& t) { return t.phase == TouchPhase::Ended || t.phase == TouchPhase::Cancelled; });
    for (Touch& touch : state.touches) {
        // A quick tap is Began in its first frame, Ended in the second and gone in the third.
        const bool wasLifted = std::erase(state.lifted, touch.finger) > 0;
        touch.phase = wasLifted ? TouchPhase::Ended : TouchPhase::Stationary;
        touch.delta = {};
    }
    state.wheel = 0;
    state.typed.clear();
    state.pressed.clear();
}

void Input::FeedTouch(int finger, TouchPhase phase, Vec2 position) {
    InputState& state = State();
    state.pointer = position;
    const auto same = std::find_if(state.touches.begin(), state.touches.end(),
                                   [finger](const Touch& t) { return t.finger == finger; });
    if (phase == TouchPhase::Began) {
        // Keeps one entry for each finger, even if the end of its last touch was never told.
        if (same != state.touches.end()) state.touches.erase(same);
        state.touches.push_back({finger, phase, position, {}});
        return;
    }
    if (same == state.touches.end()) return;
    // Sums up several moves in one frame: 3 and then 4 pixels to the right make 7.
    same->delta += position - same->position;
    same->position = position;
    // A touch that began in this frame stays so; its end is told in the next one.
    if (same->phase == TouchPhase::Began) {
        if (phase == TouchPhase::Ended) state.lifted.push_back(finger);
        // A cancel overwrites Began at once, so it isn't held back for the next frame as a lift
        // is.
        if (phase != TouchPhase::Cancelled) return;
    }
    same->phase = phase;
}

void Input::FeedHover(Vec2 position) { State().pointer = position; }
void Input::FeedWheel(float notches) { State().wheel += notches; }

void Input::FeedKey(const std::string& key, bool isDown) {
    InputState& state = State();
    if (!isDown) {
        std::erase(state.held, key);
        return;
    }
    // A key that is fed as down repeatedly is listed here each time, but only once among the held
    // ones.
    state.pressed.push_back(key);
    if (!Contains(state.held, key)) state.held.push_back(key);
}

void Input::FeedText(std::string_view text) { State().typed += text; }

void Input::FeedFocus(bool hasFocus) {
    InputState& state = State();
    if (state.hasFocus == hasFocus) return;
    state.hasFocus = hasFocus;
    // Fingers that leave with the window never come back to say so.
    if (!hasFocus) {
        for (Touch& touch : state.touches) touch.phase = TouchPhase::Cancelled;
        state.held.clear();
    }
    // Comes last, so that listeners already find the touches cancelled and no key held.
    state.focusEvent.Raise(hasFocus);
}

}  // namespace engine
