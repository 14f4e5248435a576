#pragma once

#include <optional>
#include <string>
#include <vector>

#include "analytics/reports/analytics_storage.h"
#include "analytics/reports/player_statistics.h"
#include "engine/base/container.h"
#include "engine/base/signal_bus.h"

namespace Velmora {

// What can be asked about a player.
enum class AnalyticsEventCriteriaType {
    TimeSinceFirstLaunchInHours,
    TotalPlayTimeInMinutes,
    CoinsSpent,
    LikedOrRatedGame,
    SignedIn,
    IAPsPurchased,
    HOGReplays,
    TotalStoreTimeInSeconds,
    WatchedAds,
    MatchGameLevelReached
};
DESCRIBE_ENUM(AnalyticsEventCriteriaType, TimeSinceFirstLaunchInHours, TotalPlayTimeInMinutes, CoinsSpent,
              LikedOrRatedGame, SignedIn, IAPsPurchased, HOGReplays, TotalStoreTimeInSeconds, WatchedAds,
              MatchGameLevelReached)

// Says by which rules a player looks like somebody who will buy something, and until when he may show it. In
// "Settings/PredictedSpender".
struct PredictedSpenderSettings {
    struct Test {
        AnalyticsEventCriteriaType type = AnalyticsEventCriteriaType::TimeSinceFirstLaunchInHours;
        int atLeast = 1;
        DESCRIBE(Test, (), type, atLeast)
    };
    // Passed when all its tests are.
    struct Rule {
        std::string name;
        int weight = 1;
        std::vector<Test> tests;
        DESCRIBE(Rule, (), name, weight, tests)
    };
    // Passed when the weights of its passed rules reach the target.
    struct RuleList {
        int targetWeight = 1;
        std::vector<Rule> rules;
        DESCRIBE(RuleList, (), targetWeight, rules)
    };
    RuleList pass, expire;
    DESCRIBE(PredictedSpenderSettings, (), pass, expire)
};

// Tells, once for each player, that he is likely to buy something. After his first day nobody asks any more.
class PredictedSpenderTracker : public engine::IUpdatable {
public:
    enum class CriteriaState { NotPassed, Passed, Expired };

    PredictedSpenderTracker(const PredictedSpenderSettings& settings, const PlayerStatistics& statistics,
                            AnalyticsStorage& storage, GameDataModelProvider& gameData, engine::SignalBus& signals)
        : m_settings(settings),
          m_statistics(statistics),
          m_storage(storage),
          m_gameData(gameData),
          m_signals(signals) {}

    // The player's save has been loaded.
    void Begin() { m_hasBegun = true; }
    // With every whole minute.
    void Update() override;
    void Evaluate();
    CriteriaState State() const;
    // For people who test the game.
    std::string GetDebugText() const;

    DESCRIBE_NESTED_ENUM(CriteriaState, NotPassed, Passed, Expired)

private:
    using Rule = PredictedSpenderSettings::Rule;

    std::int64_t Measure(AnalyticsEventCriteriaType type) const;
    bool IsPassed(const Rule& rule) const;
    bool IsPassed(const PredictedSpenderSettings::RuleList& list) const;
    void SetState(CriteriaState state);

    const PredictedSpenderSettings& m_settings;
    const PlayerStatistics& m_statistics;
    AnalyticsStorage& m_storage;
    GameDataModelProvider& m_gameData;
    engine::SignalBus& m_signals;
    bool m_hasBegun = false;
    std::int64_t m_lastMinute = 0;
};

}  // namespace Velmora
