#pragma once

#include <functional>
#include <vector>

#include "engine/scene/object.h"

namespace Velmora::MatchThree {

// What a win brings besides its rewards, such as coins for a vault. Each is shown by itself, between the fireworks on
// the board and the rewards. Whoever has one adds it before the feast:
//
//     m_ceremonies.Add([this](engine::Object& stage, auto onEnd) { ShowVault(stage, onEnd); });
class BonusCeremonies {
public:
    // The stage covers the screen. It is cleared at the end, or earlier when the player touches it.
    using Ceremony = std::function<void(engine::Object& stage, std::function<void()> onEnd)>;

    void Add(Ceremony ceremony) { m_ceremonies.push_back(std::move(ceremony)); }
    const std::vector<Ceremony>& All() const { return m_ceremonies; }

private:
    std::vector<Ceremony> m_ceremonies;
};

}  // namespace Velmora::MatchThree
