#pragma once

#include <algorithm>
#include <cstdint>
#include <optional>
#include <string_view>
#include <vector>

#include "board/model/grid_index.h"
#include "engine/base/describe.h"

namespace Velmora::MatchThree {

enum class MoveType : std::int32_t { DoubleTap, Drag, Tap };
DESCRIBE_ENUM(MoveType, DoubleTap, Drag, Tap)

// Lets tutorials allow only certain moves. While there is a list, everything that is not on it is refused; but a player
// who tries three times to do something else knows what he wants, and the list gives way.
class TokenWhitelistSystem {
public:
    bool IsWhitelistEnabled() const { return m_whitelist.has_value(); }
    // Cells such as "3,4:3,5" and moves such as "Drag,Tap". A cell that is listed already gets the new moves.
    void AddToWhitelist(std::string_view gridIndices, std::string_view moveTypes);
    void ClearWhitelist() { m_whitelist.reset(); }
    // A move was tried and refused. One gesture is refused many times.
    void OnMoveRefused(Grid::GridIndex index);
    bool HasGivenWay() const { return m_refusals >= k_patience; }
    bool IsMoveAllowed(Grid::GridIndex index, MoveType moveType) const;

private:
    static constexpr int k_patience = 3;
    static constexpr double k_secondsOfAGesture = 0.6;

    struct Item {
        Grid::GridIndex index;
        std::vector<MoveType> validMoveTypes;
    };
    std::optional<std::vector<Item>> m_whitelist;
    int m_refusals = 0;
    double m_lastRefusal = 0;
};

}  // namespace Velmora::MatchThree
