#pragma once

#include <chrono>
#include <map>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "engine/base/describe.h"
#include "engine/base/math.h"

struct SDL_Window;
union SDL_Event;

namespace engine {

enum class InputKind {
    TouchBegan,
    TouchMoved,
    TouchEnded,
    Hover,
    Wheel,
    KeyDown,
    KeyUp,
    Text,
    Focus,
    Unfocus,
    Resize,
    Quit
};

// One thing that the player or the desktop did. Points are pixels from the bottom left.
struct InputEvent {
    InputKind kind;
    int finger = 0;    // the mouse's left button is finger 0, its right one 1, its middle one 2
    Vec2 position;     // of touches, hovering and the wheel
    float wheel = 0;   // notches, up is positive
    std::string text;  // the key's name, or what was typed with "\b" for a deleted character
};

// Where the player left the window; in points of the desktop.
struct WindowPlace {
    int x = 0, y = 0, width = 0, height = 0;
    bool isMaximised = false;
    bool fillsScreen = false;
    DESCRIBE(WindowPlace, (), x, y, width, height, isMaximised, fillsScreen)
};

struct WindowOptions {
    std::string title;
    Vec2 size{1920, 1080};
    bool isOffscreen = false;  // draws without a display server, for tests and machines without a screen
    // Without a place the window takes its size, or as much of it as the desktop has room for.
    std::optional<WindowPlace> place = std::nullopt;
};

// The one window, with the context that everything is drawn through.
// Throws std::runtime_error when the machine can't open one.
class Window {
public:
    explicit Window(const WindowOptions& options);
    ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    // What happened since the last call, in order.
    const std::vector<InputEvent>& TakeEvents();

    // The player has closed it, though the game still has something to do.
    void Hide();

    // In pixels. The desktop may give another size than was asked for.
    Vec2 Size() const;
    void Resize(Vec2 size);
    WindowPlace Place() const;
    // F11 does it, too.
    void ToggleFullScreen();
    // Dots per inch; 0 when the display doesn't tell.
    float Dpi() const;

    // Whether the desktop has lost what was shown last; asking answers for the time since the last question.
    bool WasUncovered() { return std::exchange(m_wasUncovered, false); }
    // Brings the drawn frame to the screen.
    void Present();
    // A message of its own, for when there is no window; returns when it was read.
    static void ShowMessage(const std::string& title, const std::string& text);

    // From the start of the process until the first frame was shown; 0 before that.
    double SecondsToFirstFrame() const { return m_secondsToFirstFrame; }

private:
    void Open();
    void FitIntoDesktop();
    void FitWithFrame();
    void Translate(const SDL_Event& event);
    void TranslateFinger(const SDL_Event& event);
    void Add(InputKind kind, int finger = 0, Vec2 position = {}, float wheel = 0, std::string text = {});
    Vec2 PixelFromBottomLeft(float x, float y) const;

    WindowOptions m_options;
    SDL_Window* m_window = nullptr;
    void* m_context = nullptr;
    std::vector<InputEvent> m_events, m_taken;
    std::map<std::int64_t, int> m_fingers;  // the device's numbers of the fingers on the screen, and ours
    double m_secondsToFirstFrame = 0;
    bool m_hasFrame = false;  // the desktop has told how wide the window's edges are
    bool m_wasUncovered = true;
};

}  // namespace engine
