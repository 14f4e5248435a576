#pragma once

#include <vector>

#include "economy/inventory/item_information.h"
#include "engine/base/math.h"
#include "engine/base/routine.h"
#include "match3/game/match_game_controller.h"

namespace Velmora::MatchThree {

// Begins a level with what the player has won by watching an advert: a gift shows it, special tokens fly to the pieces
// whose place they take, and extra moves to their counter.
class AdRewardCeremonyController {
public:
    explicit AdRewardCeremonyController(MatchGameController& game) : m_game(game) {}

    // Ends when everything has arrived. The counter's place is in the world.
    engine::Routine Play(std::vector<ItemInformation> rewards, engine::Vec2 moveCounter);

private:
    engine::Routine Show(std::vector<ItemInformation> rewards, std::vector<engine::Vec2> targets);
    // The pieces that the board has chosen.
    std::vector<engine::Vec2> PlacesOf(const std::vector<NumericID>& pieces) const;
    void OnArrived(const std::vector<ItemInformation>& rewards);

    MatchGameController& m_game;
};

}  // namespace Velmora::MatchThree
