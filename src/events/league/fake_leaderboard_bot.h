#pragma once

#include <string>
#include <vector>

#include "core/utils/date_time_utils.h"
#include "core/utils/random_number_provider.h"
#include "events/league/fake_leaderboards_settings_model.h"

namespace Velmora {

// An opponent who exists only on this device. When he will score is settled from the beginning.
struct FakeLeaderboardBot {
    std::string Name;
    std::vector<DateTime> Actions;  // in order of time

    int ActionsUntil(const DateTime& time) const;
};

// Makes up the opponents of a leaderboard and their days, some of them busy, some quiet. The same generator gives the
// same ones.
class FakeLeaderboardBotBuilder {
public:
    explicit FakeLeaderboardBotBuilder(RandomNumberProvider& random) : m_random(random) {}

    std::vector<FakeLeaderboardBot> CreateBots(const DateTime& start, const DateTime& end,
                                               const std::vector<FakeLeaderboardBotDefinition>& definitions);

private:
    std::vector<DateTime> DrawActions(const FakeLeaderboardBotDefinition& definition,
                                      const std::vector<DateRange>& days);
    std::vector<DateTime> DrawActionsOfDay(const DateRange& day, bool isFirst, float target);
    std::vector<DateTime> FindFreeMoments(const DateRange& day, bool isFirst);
    TimeSpan DrawOffset();

    RandomNumberProvider& m_random;
};

}  // namespace Velmora
