/*
 * Makes up opponents and the moments at which each of them scores, with all chance taken from one
 * generator. CreateBots splits the time into days; each opponent gets a name, then for every day a
 * target number of actions. A noise curve picks the free moments of the day, and some are taken
 * away or others added until the target is met. The order of the draws is part of the result: one
 * draw more, less or elsewhere changes what comes after it for the same seed.
 */
#include "events/league/fake_leaderboard_bot.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "core/utils/list_utils.h"
#include "events/league/random_bot_name_provider.h"

namespace Velmora {

namespace {

using namespace std::chrono_literals;

// The grid on which free moments are looked for: a day of 24 hours has 1440 / 5 = 288 of them. It
// is also the least distance of an added moment from the one it is drawn beside.
constexpr TimeSpan k_actionInterval = 5min;
constexpr double k_minutesInDay = 1440;
constexpr float k_spreadMin = 0, k_spreadMax = 5;  // minutes
constexpr double k_perlinThreshhold = 0.3;
constexpr double k_perlinScale = 1000;

// Smooth hills and valleys between 0 and 1. Running boards change with it: never touch it.
class GradientNoise {
public:
    static double At(double x, double y) {
        // The cell around the point gives four corners, each with a fixed direction, and the four
        // slopes are blended by the distance from them. At whole coordinates the slope is 0, so
        // the result is exactly 0.5.
        const double left = std::floor(x), bottom = std::floor(y);
        const double u = x - left, v = y - bottom;
        const auto column = static_cast<std::int64_t>(left), row = static_cast<std::int64_t>(bottom);
        const double low = Mix(Slope(column, row, u, v), Slope(column + 1, row, u - 1, v), Fade(u));
        const double high = Mix(Slope(column, row + 1, u, v - 1), Slope(column + 1, row + 1, u - 1, v - 1), Fade(u));
        return std::clamp(0.5 + 0.7 * Mix(low, high, Fade(v)), 0.0, 1.0);
    }

private:
    static double Fade(double t) { return t * t * t * (t * (t * 6 - 15) + 10); }
    static double Mix(double a, double b, double t) { return a + (b - a) * t; }
    static double Slope(std::int64_t column, std::int64_t row, double x, double y) {
        constexpr double k_diagonal = 0.70710678118654752;
        constexpr std::array<std::array<double, 2>, 8> k_directions{{{1, 0},
                                                                     {-1, 0},
                                                                     {0, 1},
                                                                     {0, -1},
                                                                     {k_diagonal, k_diagonal},
                                                                     {-k_diagonal, k_diagonal},
                                                                     {k_diagonal, -k_diagonal},
                                                                     {-k_diagonal, -k_diagonal}}};
        // Unsigned numbers wrap around, so negative cells and overflowing products are well
        // defined and come out alike everywhere. The top three bits choose one of the eight
        // directions.
        auto hash = static_cast<std::uint64_t>(column) * 0x9E3779B97F4A7C15u;
        hash ^= static_cast<std::uint64_t>(row) * 0xC2B2AE3D27D4EB4Fu;
        hash = (hash ^ (hash >> 29)) * 0xBF58476D1CE4E5B9u;
        const auto& direction = k_directions[(hash >> 61) & 7];
        return direction[0] * x + direction[1] * y;
    }
};

}  // namespace

int FakeLeaderboardBot::ActionsUntil(const DateTime& time) const {
    // Needs Actions in order of time. An action at the very moment counts: with 10:00, 10:05 and
    // 10:10, the answer for 10:05 is 2.
    return static_cast<int>(std::ranges::upper_bound(Actions, time) - Actions.begin());
}

std::vector<FakeLeaderboardBot> FakeLeaderboardBotBuilder::CreateBots(
    const DateTime& start, const DateTime& end, const std::vector<FakeLeaderboardBotDefinition>& definitions) {
    const std::vector<DateRange> days = DateTimeUtils::GetDaysBetween(start, end);
    RandomBotNameProvider names(m_random);
    std::vector<FakeLeaderboardBot> bots;
    for (const auto& definition : definitions) {
        for (int i = 0; i < definition.BotCount; ++i) {
            std::string name = names.Next();
            bots.push_back({std::move(name), DrawActions(definition, days)});
        }
    }
    // Until here the opponents stand grouped by definition. The shuffle draws from the same
    // generator, after all names and actions.
    ListUtils::Shuffle(bots, m_random);
    return bots;
}

std::vector<DateTime> FakeLeaderboardBotBuilder::DrawActions(const FakeLeaderboardBotDefinition& definition,
                                                             const std::vector<DateRange>& days) {
    std::vector<DateTime> actions;
    if (definition.MaxActionsPerDay == 0) return actions;
    const auto least = static_cast<float>(definition.MinActionsPerDay);
    const auto most = static_cast<float>(definition.MaxActionsPerDay);
    for (const DateRange& day : days) {
        const auto partOfDay = static_cast<float>(TotalSeconds(day.Duration()) / 60 / k_minutesInDay);
        // With 4 to 12 actions, a draw of 0.5 and a day of 6 hours this is (4 + 8 * 0.5) * 0.25 =
        // 2.
        const float target = (least + (most - least) * std::min(m_random.NextSingle(), 1.0f)) * partOfDay;
        if (target <= 1) continue;
        const auto ofDay = DrawActionsOfDay(day, &day == &days.front(), target);
        actions.insert(actions.end(), ofDay.begin(), ofDay.end());
    }
    // Added moments stand at the end of their day's list and may fall over its edge into the next
    // day, so only sorting the whole gives the order ActionsUntil searches by.
    std::ranges::sort(actions);
    return actions;
}

std::vector<DateTime> FakeLeaderboardBotBuilder::DrawActionsOfDay(const DateRange& day, bool isFirst, float target) {
    std::vector<DateTime> actions = FindFreeMoments(day, isFirst);
    const auto any = [this, &actions] {
        return actions.begin() + m_random.Next(static_cast<std::int32_t>(actions.size()));
    };
    while (target < static_cast<float>(actions.size())) actions.erase(any());
    // New moments are drawn beside those already there, so a day without a free moment stays
    // empty. One that is taken already is thrown away and drawn again.
    while (!actions.empty() && target > static_cast<float>(actions.size())) {
        const DateTime near = *any() + DrawOffset();
        if (std::ranges::find(actions, near) == actions.end()) actions.push_back(near);
    }
    return actions;
}

// When he could play on this day.
std::vector<DateTime> FakeLeaderboardBotBuilder::FindFreeMoments(const DateRange& day, bool isFirst) {
    // Each day looks at its own place in the noise: y stays, and time moves along x.
    const double x = m_random.NextSingle(), y = m_random.NextSingle();
    const double length = TotalSeconds(day.Duration());
    std::vector<DateTime> moments;
    for (DateTime time = isFirst ? day.Start + k_actionInterval : day.Start; time < day.End; time += k_actionInterval) {
        const double percent = TotalSeconds(time - day.Start) * 100 / length;
        if (GradientNoise::At(x + percent * k_perlinScale, y) <= k_perlinThreshhold) moments.push_back(time);
    }
    return moments;
}

TimeSpan FakeLeaderboardBotBuilder::DrawOffset() {
    // A spread of 2.5 gives 150,000 milliseconds, so the moment lies 7.5 minutes before or after;
    // the distance is between 5 and 10 minutes. The spread is drawn before the direction.
    const float spread = m_random.NextSingle(k_spreadMin, k_spreadMax);
    const bool isBefore = m_random.NextSingle() >= 0.5f;
    const auto milliseconds = std::chrono::milliseconds(static_cast<std::int64_t>(spread * 60'000));
    return isBefore ? -(k_actionInterval + milliseconds) : k_actionInterval + milliseconds;
}

}  // namespace Velmora
