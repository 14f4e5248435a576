#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/base/math.h"

namespace engine {

// Plays input that is written down, so that runs can be repeated. One event a line, in any order:
//
//     # seconds, what, and points of a 1920x1080 screen from the bottom left
//     1.5  tap 960 540
//     2.0  drag 300 400 600 400 0.25      from, to, seconds
//     3.0  down 1 960 540                 finger 1 goes down; also: move 1 x y, up 1 x y
//     4.0  wheel -2 960 540
//     5.0  key Escape
//     6.0  type Vadi
//     7.0  focus off
class TouchScript {
public:
    TouchScript() = default;
    // Lines that can't be read are logged with their number and left out.
    TouchScript(std::string_view text, std::string_view source);

    // Feeds what is due up to this moment.
    void Play(double now);

private:
    struct Step {
        double time;
        std::function<void()> feed;
    };
    void ReadLine(std::string_view line);
    void Add(double time, std::function<void()> feed) { m_steps.push_back({time, std::move(feed)}); }
    void AddDrag(double time, Vec2 from, Vec2 to, double seconds);

    std::vector<Step> m_steps;
    std::size_t m_next = 0;
};

}  // namespace engine
