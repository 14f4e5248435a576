/*
 * Opens the game's window with an OpenGL ES 3 context, on the desktop or offscreen, and turns
 * SDL's events into InputEvents. TakeEvents empties SDL's queue through Translate, which collects
 * them in m_events, and hands them over in one batch. Mouse buttons and fingers both come out as
 * touches, with positions in pixels from the bottom left. m_options.place keeps the size and
 * position for a window that is maximised or fills the screen; Open, FitIntoDesktop, Place and
 * ToggleFullScreen work with it.
 */
#include "engine/platform/window.h"

#include <algorithm>
#include <stdexcept>

#include <GLES3/gl3.h>
#include <SDL.h>

#include "engine/base/log.h"

namespace engine {

namespace {

using Clock = std::chrono::steady_clock;
// Set while the globals are initialised, so the time that Present measures includes the start of
// the program.
const Clock::time_point k_processStart = Clock::now();

// The left button acts as finger 0, the right one as 1 and the middle one as 2.
int FingerOf(Uint8 button) { return button == SDL_BUTTON_LEFT ? 0 : button == SDL_BUTTON_RIGHT ? 1 : 2; }

}  // namespace

Window::Window(const WindowOptions& options) : m_options(options) {
    // SDL chooses the driver in SDL_InitSubSystem, so the hint has to be there before.
    if (options.isOffscreen) SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    // A finger is told once, as a finger.
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        throw std::runtime_error(fmt::format("No window can be opened: {}", SDL_GetError()));
    // Nobody would see it, nor could close it. Who names the driver himself knows.
    const std::string_view driver = SDL_GetCurrentVideoDriver();
    // SDL can end up with a driver that has no display. With isOffscreen the hint was set above,
    // so that case passes.
    if ((driver == "offscreen" || driver == "dummy") && !SDL_GetHint(SDL_HINT_VIDEODRIVER)) {
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error("There is no display for a window. Without one the game plays with --offscreen.");
    }

    // These count for windows and contexts that are made later, so they come before Open.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
    Open();
    m_context = SDL_GL_CreateContext(m_window);
    if (!m_context) {
        // Taken first, since the calls below may replace SDL's message. The destructor doesn't run
        // when a constructor throws, so the window and video are ended here.
        const std::string reason = SDL_GetError();
        SDL_DestroyWindow(m_window);
        SDL_QuitSubSystem(SDL_INIT_VIDEO);
        throw std::runtime_error(fmt::format("The window has no OpenGL ES 3 context: {}", reason));
    }
    // On the desktop each swap waits for the screen's refresh; offscreen there is none to wait
    // for.
    SDL_GL_SetSwapInterval(options.isOffscreen ? 0 : 1);
}

Window::~Window() {
    // The reverse of the order in which they were made: the context needs the window, and both
    // need video.
    SDL_GL_DeleteContext(m_context);
    SDL_DestroyWindow(m_window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

// The constructor calls this, and so does Resize when offscreen. The window is fitted first and
// then maximised or made to fill the screen, so it has an ordinary size to go back to.
void Window::Open() {
    const Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    m_window = SDL_CreateWindow(m_options.title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                static_cast<int>(m_options.size.x), static_cast<int>(m_options.size.y), flags);
    if (!m_window) throw std::runtime_error(fmt::format("No window can be opened: {}", SDL_GetError()));
    if (m_options.isOffscreen) return;
    FitIntoDesktop();
    if (!m_options.place) return;
    if (m_options.place->isMaximised) SDL_MaximizeWindow(m_window);
    if (m_options.place->fillsScreen) ToggleFullScreen();
}

// A window that is larger than the desktop hides its own title and edges.
void Window::FitIntoDesktop() {
    SDL_Rect desktop{0, 0, 0, 0};
    if (SDL_GetDisplayUsableBounds(SDL_GetWindowDisplayIndex(m_window), &desktop) != 0) return;
    int top = 0, left = 0, bottom = 0, right = 0;
    // Without an answer about the frame, some room is kept at the top for the title.
    if (SDL_GetWindowBordersSize(m_window, &top, &left, &bottom, &right) != 0) top = 40;
    const int roomX = desktop.w - left - right, roomY = desktop.h - top - bottom;
    // With less room than this the window stays as it is, and the sums below work with positive
    // sizes.
    if (roomX < 64 || roomY < 64) return;
    // A stored place that is smaller than this counts as none, and the size from the options is
    // used.
    if (const auto& place = m_options.place; place && place->width >= 64 && place->height >= 64) {
        // Cutting the size to the room keeps the upper bound of each clamp from falling below the
        // lower one. In a room 1920 wide that begins at 0, a window 800 wide and stored at x 3000
        // moves to 1120.
        const int width = std::min(place->width, roomX), height = std::min(place->height, roomY);
        SDL_SetWindowSize(m_window, width, height);
        // The screen that it was on may be gone.
        SDL_SetWindowPosition(m_window, std::clamp(place->x, desktop.x + left, desktop.x + left + roomX - width),
                              std::clamp(place->y, desktop.y + top, desktop.y + top + roomY - height));
        return;
    }
    // The window shrinks in proportion but never grows. With a desktop of 1920 by 1040 at 0, 0 and
    // a title of 40, the room is 1920 by 1000; a size of 1000 by 2000 gets the scale 0.5, becomes
    // 500 by 1000 and stands at x 710, y 40.
    const float scale =
        std::min({1.0f, static_cast<float>(roomX) / m_options.size.x, static_cast<float>(roomY) / m_options.size.y});
    const int width = static_cast<int>(m_options.size.x * scale), height = static_cast<int>(m_options.size.y * scale);
    SDL_SetWindowSize(m_window, width, height);
    SDL_SetWindowPosition(m_window, desktop.x + left + (roomX - width) / 2, desktop.y + top + (roomY - height) / 2);
}

// The desktop puts its frame around a window that is open already, which may push the edges off the screen.
void Window::FitWithFrame() {
    int top = 0, left = 0, bottom = 0, right = 0;
    if (m_hasFrame || m_options.isOffscreen) return;
    // Borders that are all 0 mean that there is no frame so far, so the next TakeEvents asks
    // again.
    if (SDL_GetWindowBordersSize(m_window, &top, &left, &bottom, &right) != 0 || top + left + bottom + right == 0)
        return;
    m_hasFrame = true;
    // A maximised or full window already has its size from the desktop, and fitting would change
    // that.
    if (!(SDL_GetWindowFlags(m_window) & (SDL_WINDOW_MAXIMIZED | SDL_WINDOW_FULLSCREEN_DESKTOP))) FitIntoDesktop();
}

WindowPlace Window::Place() const {
    const Uint32 flags = SDL_GetWindowFlags(m_window);
    // Begins with the last place that was stored, since the window can't tell its ordinary size
    // while it fills the screen.
    WindowPlace place = m_options.place.value_or(WindowPlace{});
    place.isMaximised = flags & SDL_WINDOW_MAXIMIZED;
    place.fillsScreen = flags & SDL_WINDOW_FULLSCREEN_DESKTOP;
    // What it goes back to afterwards stays what it was.
    if (place.isMaximised || place.fillsScreen) return place;
    SDL_GetWindowSize(m_window, &place.width, &place.height);
    SDL_GetWindowPosition(m_window, &place.x, &place.y);
    return place;
}

void Window::ToggleFullScreen() {
    const bool fills = SDL_GetWindowFlags(m_window) & SDL_WINDOW_FULLSCREEN_DESKTOP;
    // Stored before the switch, because afterwards the window has the size of the screen.
    if (!fills) m_options.place = Place();
    SDL_SetWindowFullscreen(m_window, fills ? 0 : SDL_WINDOW_FULLSCREEN_DESKTOP);
}

void Window::Hide() { SDL_HideWindow(m_window); }

Vec2 Window::Size() const {
    int width = 0, height = 0;
    // In pixels, which can be more than the units of SDL_GetWindowSize: on a dense screen a window
    // 800 wide may have 1600.
    SDL_GL_GetDrawableSize(m_window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

void Window::Resize(Vec2 size) {
    m_options.size = size;
    if (!m_options.isOffscreen) {
        // No event is added here, since SDL reports the new size and Translate passes it on.
        SDL_SetWindowSize(m_window, static_cast<int>(size.x), static_cast<int>(size.y));
        return;
    }
    // A surface without a display keeps its size for life, so the context moves to a new one.
    SDL_Window* old = m_window;
    // The old window stays until the context has moved, so the context goes straight from one to
    // the other and keeps its textures.
    Open();
    SDL_GL_MakeCurrent(m_window, m_context);
    SDL_DestroyWindow(old);
    // The new window was opened in its size and not resized, so the event is added by hand.
    Add(InputKind::Resize);
}

float Window::Dpi() const {
    if (m_options.isOffscreen) return 96;  // like most desktop screens
    float dpi = 0;
    // 0 means that the screen's density isn't known.
    return SDL_GetDisplayDPI(SDL_GetWindowDisplayIndex(m_window), &dpi, nullptr, nullptr) == 0 ? dpi : 0;
}

void Window::Present() {
    SDL_GL_SwapWindow(m_window);
    // Without a display nothing else sends the frame off, and memory fills with those that wait.
    static const bool s_hasDisplay = std::string_view(SDL_GetCurrentVideoDriver()) != "offscreen";
    if (!s_hasDisplay) glFinish();
    // 0 stands for no frame yet, so this is measured once, after the first swap.
    if (m_secondsToFirstFrame == 0)
        m_secondsToFirstFrame = std::chrono::duration<double>(Clock::now() - k_processStart).count();
}

const std::vector<InputEvent>& Window::TakeEvents() {
    SDL_Event event;
    while (SDL_PollEvent(&event)) Translate(event);
    FitWithFrame();
    // The two lists trade places, which keeps their memory in use. What the caller got stays valid
    // until the next call, which clears it.
    m_taken.clear();
    std::swap(m_taken, m_events);
    return m_taken;
}

void Window::Add(InputKind kind, int finger, Vec2 position, float wheel, std::string text) {
    m_events.push_back({kind, finger, position, wheel, std::move(text)});
}

Vec2 Window::PixelFromBottomLeft(float x, float y) const {
    // SDL counts in window units from the top left. In a window of 800 by 600 units with 1600 by
    // 1200 pixels, (100, 50) becomes (200, 1100).
    int width = 1, height = 1;
    SDL_GetWindowSize(m_window, &width, &height);
    const Vec2 pixels = Size();
    return {x * pixels.x / static_cast<float>(width), pixels.y - y * pixels.y / static_cast<float>(height)};
}

void Window::Translate(const SDL_Event& event) {
    const auto at = [this](Sint32 x, Sint32 y) {
        return PixelFromBottomLeft(static_cast<float>(x), static_cast<float>(y));
    };
    switch (event.type) {
        case SDL_QUIT: return Add(InputKind::Quit);
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: return TranslateFinger(event);
        case SDL_MOUSEBUTTONDOWN:
            // SDL numbers the left, middle and right buttons 1 to 3. Side buttons have higher
            // numbers and are left out.
            if (event.button.button <= SDL_BUTTON_RIGHT)
                Add(InputKind::TouchBegan, FingerOf(event.button.button), at(event.button.x, event.button.y));
            return;
        case SDL_MOUSEBUTTONUP:
            if (event.button.button <= SDL_BUTTON_RIGHT)
                Add(InputKind::TouchEnded, FingerOf(event.button.button), at(event.button.x, event.button.y));
            return;
        case SDL_MOUSEMOTION:
            // The state has a bit for each button that is held: none gives Hover, and two of these
            // three give a TouchMoved each.
            if (event.motion.state == 0) Add(InputKind::Hover, 0, at(event.motion.x, event.motion.y));
            for (const int button : {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT}) {
                if (event.motion.state & SDL_BUTTON(button)) {
                    Add(InputKind::TouchMoved, FingerOf(static_cast<Uint8>(button)),
                        at(event.motion.x, event.motion.y));
                }
            }
            return;
        case SDL_MOUSEWHEEL:
            return Add(InputKind::Wheel, 0, at(event.wheel.mouseX, event.wheel.mouseY), event.wheel.preciseY);
        case SDL_KEYDOWN:
            // F11 is used up here and isn't reported as KeyDown; offscreen it goes on like other
            // keys.
            if (event.key.keysym.sym == SDLK_F11 && !event.key.repeat && !m_options.isOffscreen)
                return ToggleFullScreen();
            // SDL's text events bring no backspace, so it is added as text. Unlike KeyDown it also
            // comes with the key's repeats, so holding it down goes on.
            if (event.key.keysym.sym == SDLK_BACKSPACE) Add(InputKind::Text, 0, {}, 0, "\b");
            if (!event.key.repeat) Add(InputKind::KeyDown, 0, {}, 0, SDL_GetKeyName(event.key.keysym.sym));
            return;
        case SDL_KEYUP: return Add(InputKind::KeyUp, 0, {}, 0, SDL_GetKeyName(event.key.keysym.sym));
        case SDL_TEXTINPUT: return Add(InputKind::Text, 0, {}, 0, event.text.text);
        case SDL_WINDOWEVENT:
            // There may be a hidden window as well, and only the last one of all would quit.
            if (event.window.event == SDL_WINDOWEVENT_CLOSE) Add(InputKind::Quit);
            if (event.window.event == SDL_WINDOWEVENT_EXPOSED) m_wasUncovered = true;
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_GAINED) Add(InputKind::Focus);
            if (event.window.event == SDL_WINDOWEVENT_FOCUS_LOST) Add(InputKind::Unfocus);
            if (event.window.event == SDL_WINDOWEVENT_SIZE_CHANGED) Add(InputKind::Resize);
            return;
        default: return;
    }
}

void Window::TranslateFinger(const SDL_Event& event) {
    const SDL_TouchFingerEvent& touch = event.tfinger;
    // SDL gives a finger's position as shares of the window from the top left: a quarter down a
    // height of 1200 pixels becomes y 900.
    const Vec2 size = Size(), position{touch.x * size.x, size.y - touch.y * size.y};
    if (event.type == SDL_FINGERDOWN) {
        // SDL's ids for fingers can be any numbers, so each finger gets the lowest number that is
        // free. When 0 and 1 are down and 0 is lifted, the next finger becomes 0, while the other
        // stays 1 throughout.
        int free = 0;
        const auto isTaken = [&](int finger) {
            return std::any_of(m_fingers.begin(), m_fingers.end(),
                               [finger](const auto& known) { return known.second == finger; });
        };
        while (isTaken(free)) ++free;
        m_fingers[touch.fingerId] = free;
        return Add(InputKind::TouchBegan, free, position);
    }
    const auto known = m_fingers.find(touch.fingerId);
    // A finger whose beginning wasn't seen has no number, so it is left out.
    if (known == m_fingers.end()) return;
    Add(event.type == SDL_FINGERUP ? InputKind::TouchEnded : InputKind::TouchMoved, known->second, position);
    // Erased after Add, which still reads the number from this entry. From here on another finger
    // can get it.
    if (event.type == SDL_FINGERUP) m_fingers.erase(known);
}

void Window::ShowMessage(const std::string& title, const std::string& text) {
    // There is no driver when video has not started or has failed to. SDL can show the box even
    // then, so such a failure can still be told. The call returns once the player has closed it.
    const char* driver = SDL_GetCurrentVideoDriver();
    if (driver && std::string_view(driver) == "offscreen") return;
    SDL_ShowSimpleMessageBox(SDL_MESSAGEBOX_INFORMATION, title.c_str(), text.c_str(), nullptr);
}

}  // namespace engine
