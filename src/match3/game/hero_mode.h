#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "board/creation/raw_grid_data.h"
#include "board/play/game_state.h"
#include "board/resolution/grid_resolver.h"
#include "core/utils/random_number_provider.h"
#include "match3/settings/match_three_game_settings_model.h"

namespace Velmora::MatchThree {

// How hero mode plays, in "Settings/HeroMode".
struct HeroModeSettings {
    // What refills the board. These must not match each other, or the board would never come to rest.
    std::vector<Grid::GridLoader::RawGridEntityData> gridEntities;
    // So many moves become special tokens at once; the last time also a remainder smaller than the second number.
    int specialsPerStage = 3;
    int minViableSpecialCountRemainer = 2;

    DESCRIBE(HeroModeSettings, (), gridEntities, specialsPerStage, minViableSpecialCountRemainer)
};

// Plans what a won level pays: each move that is left becomes a special token that is worth some coins. The player is
// promised that, an estimate for the tokens that will form on the way, and a base; more only if more goes off.
// Used by one thread at a time.
class HeroModeRewardTracker {
public:
    HeroModeRewardTracker(const MatchThreeGameSettingsModel& settings, int movesLeft, RandomNumberProvider& random);

    // What the player gets as things stand. It never falls.
    int GetCurrentCashInValue() const { return std::max(m_budget, m_spend); }
    int RemainingSpecials() const { return static_cast<int>(m_plannedSpecials.size()); }
    // Takes one of the planned special tokens at random; there must be one. Its value belongs to the entity.
    std::string TakeSpecial(RandomNumberProvider& random, NumericID entityID);
    // The coins that a special token shows when it goes off. One that was not planned earns its own value.
    int ClaimSpecial(const Grid::GridEntity& entity);

private:
    int ValueOf(std::string_view templateID) const;
    std::string DrawSpecial(RandomNumberProvider& random) const;

    std::vector<RewardSettingsTokenValue> m_rewards;
    std::vector<RewardSettingsTokenWeight> m_weights;
    std::vector<std::string> m_plannedSpecials;
    std::map<NumericID, int> m_valueOfEntities;
    int m_budget = 0;
    int m_spend = 0;
};

// What hero mode does with a board. Runs where the board resolves.
namespace HeroModeActions {

// From now on every spawner gives only hero mode's own tokens.
void SetupHeroMode(Grid::GridResolver& resolver, const HeroModeSettings& settings);
// Turns some of the moves that are left into special tokens.
void ConvertMovesToSpecials(Grid::GridResolver& resolver, const HeroModeSettings& settings,
                            LossConditionMoveCount& moves, HeroModeRewardTracker& rewards);
// Notes the coins that fly out of a special token as it goes off.
void ClaimRewardForEntity(Grid::GridResolver& resolver, const Grid::GridEntity& entity, HeroModeRewardTracker& rewards);

}  // namespace HeroModeActions

}  // namespace Velmora::MatchThree
