/*
 * Finds what a place on a leaderboard wins, and checks the league settings once they have been
 * read.
 */
#include "events/league/eoc_league_settings_model.h"

#include "engine/base/log.h"

namespace Velmora {

std::string RewardBanding::ToString() const {
    std::string rewards;
    for (const ItemInformation& reward : Rewards) rewards += (rewards.empty() ? "" : ", ") + reward.ToString();
    return fmt::format("RewardBanding {} - {} with rewards: {}", Min, Max, rewards);
}

const RewardBanding* EoCIndividualLeagueSettings::GetRewardBandingForPosition(int position) const {
    // Position 0 is place 1, so a band from 1 to 3 takes positions 0 to 2. Where bands overlap,
    // the first in the list counts.
    const auto band = std::ranges::find_if(
        RewardBands, [place = position + 1](const RewardBanding& one) { return one.Min <= place && place <= one.Max; });
    return band == RewardBands.end() ? nullptr : &*band;
}

void EoCLeagueSettingsModel::OnPostDeserialisation() {
    const auto& bands = LeagueSettings.RewardBands;
    for (const RewardBanding& one : bands) {
        for (const RewardBanding& other : bands) {
            // Bands 1 to 3 and 3 to 5 are reported, as 3 lies in both. They are only logged, not
            // changed.
            if (&one != &other && one.Min <= other.Min && other.Min <= one.Max)
                engine::Log::Error("[ZeVE] Reward banding {} intersects with {}", one.ToString(), other.ToString());
        }
    }
    // Hype must not begin later than joining: offsets of 5 for hype and 10 for joining make both
    // 10.
    if (HypeLevelOffset >= JoinLevelOffset) return;
    engine::Log::Error("The Hype Offset ({}) should be >= the Eligibility Offset ({}). Setting it to ({}).",
                       HypeLevelOffset, JoinLevelOffset, JoinLevelOffset);
    HypeLevelOffset = JoinLevelOffset;
}

}  // namespace Velmora
