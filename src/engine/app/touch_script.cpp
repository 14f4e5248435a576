/*
 * Turns written lines into timed steps and feeds them to Input when their moment comes. The
 * constructor reads every line, where one event may become several steps, and sorts them all by
 * time; Play then moves through them once and never goes back. Points are scaled to the screen
 * when a step is fed, not when it is read, so they follow the size that the screen has by then.
 */
#include "engine/app/touch_script.h"

#include <algorithm>
#include <sstream>

#include "engine/base/json_mapping.h"
#include "engine/base/log.h"
#include "engine/input/input.h"
#include "engine/scene/screen.h"

namespace engine {

namespace {

// On a screen of 1280x720 the point 960, 540 becomes 640, 360.
Vec2 OnScreen(Vec2 point) { return point * Screen::Size() / Vec2{1920, 1080}; }

template <class... T>
void Take(std::istringstream& words, const char* expected, T&... values) {
    if (!(words >> ... >> values)) throw DataError(fmt::format("expected {}", expected));
}

}  // namespace

TouchScript::TouchScript(std::string_view text, std::string_view source) {
    int number = 0;
    std::istringstream lines{std::string(text)};
    for (std::string line; std::getline(lines, line);) {
        ++number;
        try {
            ReadLine(line.substr(0, line.find('#')));
        } catch (const DataError& error) { Log::Error("{}, line {}: {}", source, number, error.what()); }
    }
    // Stable, so that steps of the same moment keep the order in which they were written.
    std::stable_sort(m_steps.begin(), m_steps.end(), [](const Step& a, const Step& b) { return a.time < b.time; });
}

void TouchScript::ReadLine(std::string_view line) {
    std::istringstream words{std::string(line)};
    // Numbers are written with a decimal point, whatever the user's locale says.
    words.imbue(std::locale::classic());
    double time = 0;
    std::string what;
    // Nothing is left of an empty line or one with only a remark. Otherwise the stream goes back
    // to its beginning, because this first word is the time; seekg also clears the end mark that a
    // line of one word leaves behind.
    if (!(words >> what)) return;
    words.seekg(0);
    Take(words, "seconds and an event", time, what);
    Vec2 point, to;
    if (what == "tap") {
        Take(words, "tap X Y", point.x, point.y);
        Add(time, [point] { Input::FeedTouch(0, TouchPhase::Began, OnScreen(point)); });
        // With steps of 1/60 s the finger lifts about four frames after it went down, so the two
        // don't fall into the same frame.
        Add(time + 0.06, [point] { Input::FeedTouch(0, TouchPhase::Ended, OnScreen(point)); });
    } else if (what == "drag") {
        double seconds = 0;
        Take(words, "drag X Y TOX TOY SECONDS", point.x, point.y, to.x, to.y, seconds);
        AddDrag(time, point, to, seconds);
    } else if (what == "down" || what == "move" || what == "up") {
        int finger = 0;
        Take(words, "down FINGER X Y", finger, point.x, point.y);
        const TouchPhase phase = what == "down" ? TouchPhase::Began
                                 : what == "up" ? TouchPhase::Ended
                                                : TouchPhase::Moved;
        Add(time, [=] { Input::FeedTouch(finger, phase, OnScreen(point)); });
    } else if (what == "wheel") {
        float notches = 0;
        Take(words, "wheel NOTCHES X Y", notches, point.x, point.y);
        Add(time, [=] {
            // The pointer is put in place first, so that the wheel turns over this point.
            Input::FeedHover(OnScreen(point));
            Input::FeedWheel(notches);
        });
    } else if (what == "key" || what == "type") {
        std::string text;
        // Takes the rest of the line, so blanks within the text stay while those around it go.
        std::getline(words >> std::ws, text);
        text.erase(text.find_last_not_of(" \t\r") + 1);
        if (what == "type") return Add(time, [text] { Input::FeedText(text); });
        Add(time, [text] { Input::FeedKey(text, true); });
        Add(time + 0.05, [text] { Input::FeedKey(text, false); });
    } else if (what == "focus") {
        std::string state;
        Take(words, "focus on or off", state);
        Add(time, [hasFocus = state == "on"] { Input::FeedFocus(hasFocus); });
    } else {
        throw DataError(fmt::format("there is no event \"{}\"", what));
    }
}

void TouchScript::AddDrag(double time, Vec2 from, Vec2 to, double seconds) {
    Add(time, [from] { Input::FeedTouch(0, TouchPhase::Began, OnScreen(from)); });
    // Sixty moves a second: a drag of 0.25 s gets 15. There is at least one, and the last has part
    // = 1, so even a drag of no length in time arrives at its target before the finger lifts.
    const int moves = std::max(1, static_cast<int>(seconds * 60));
    for (int i = 1; i <= moves; ++i) {
        const float part = static_cast<float>(i) / static_cast<float>(moves);
        Add(time + seconds * part, [=] { Input::FeedTouch(0, TouchPhase::Moved, OnScreen(Lerp(from, to, part))); });
    }
    Add(time + seconds + 0.03, [to] { Input::FeedTouch(0, TouchPhase::Ended, OnScreen(to)); });
}

void TouchScript::Play(double now) {
    // Steps that have become due since the last call are all fed now, in order, and m_next keeps
    // them from being fed again.
    for (; m_next < m_steps.size() && m_steps[m_next].time <= now; ++m_next) m_steps[m_next].feed();
}

}  // namespace engine
