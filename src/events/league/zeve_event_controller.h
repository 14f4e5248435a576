#pragma once

#include <optional>
#include <vector>

#include "events/league/eoc_league_controller.h"
#include "match3/levels/match_complete_event_reward_provider.h"

namespace Velmora {

// What the rest of the game asks the league: whether there is something to see, which level comes next, how the player
// stands, and what a won level brings. Its levels are those of the story with fewer moves, in an order of each league's
// own.
class ZeVEEventController : public MatchThree::ILevelEventReward {
public:
    ZeVEEventController(EoCLeagueController& leagues, EoCLeagueCachedSettingsProvider& leagueSettings,
                        MatchThree::MatchThreeAvailabilityService& availability,
                        const GlobalRemoteSettingsProvider& remoteSettings,
                        MatchThree::MatchCompleteEventRewardProvider& levelRewards);
    ~ZeVEEventController() override { m_levelRewards.UnRegister(*this); }
    ZeVEEventController(const ZeVEEventController&) = delete;
    ZeVEEventController& operator=(const ZeVEEventController&) = delete;

    bool IsZeVELeagueActive() { return m_leagues.GetCurrentLeague() != nullptr; }
    // The story has no level to play, and the league has.
    bool IsOnlyZeVELevelAvailable() { return m_availability.IsOutOfMatchThreeContent() && IsZeVELeagueActive(); }
    // A league is on, owes the player something, or is about to come.
    bool ShouldShowZeVE() {
        return m_leagues.GetCurrentLeague() || m_leagues.GetPreviousLeague() || m_leagues.GetComingSoonLeague();
    }
    // Takes the player in when he has come far enough.
    bool IsJoinedOrTryJoinCurrentLeague();
    // None when he is in no league now.
    std::optional<int> GetPlayersCurrentScore();

    // None without a league, or when none of its levels can be played.
    std::optional<LevelRequest> GetCurrentMasteryLevel();
    // The story's levels that come in this league, one after the other; then it begins anew.
    std::vector<int> BuildMasteryLevelList(const EoCLeagueInstance& league);

    // --- what a won level of the league brings: a trophy, and the next level
    std::vector<ItemInformation> GetRewards(LevelKind kind, const std::string& difficulty) const override;
    void Credit(const std::vector<ItemInformation>& rewards) override;
    void AddTo(MatchThree::MatchThreeSessionModel& attempt, const ItemInformation& promised, int won) const override;
    bool IsWorthAWarning() const override { return false; }

private:
    EoCLeagueController& m_leagues;
    EoCLeagueCachedSettingsProvider& m_leagueSettings;
    MatchThree::MatchThreeAvailabilityService& m_availability;
    const GlobalRemoteSettingsProvider& m_remoteSettings;
    MatchThree::MatchCompleteEventRewardProvider& m_levelRewards;
};

}  // namespace Velmora
