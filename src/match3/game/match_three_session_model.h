#pragma once

#include <cstdint>
#include <string>

#include "analytics/frame_rate_performance_tracker.h"
#include "core/utils/date_time.h"
#include "engine/base/describe.h"
#include "engine/base/ordered_map.h"

namespace Velmora::MatchThree {

// What one attempt at a level was like, for those who balance the levels.
struct MatchThreeSessionModel {
    enum class Outcome : std::int32_t { None, Won, Lost, Quit, Retried };

    std::string Mode = "main_progression";
    int LevelId = 0;  // by which the player knows it
    std::string LevelName;
    std::string LevelFilename;
    std::string LevelType;  // of all objectives, joined with "_"
    int NumberColoursDistributed = 0;

    bool HasMovesLimit = false;
    int MovesLimit = 0;  // 0 without a limit, like what remains
    int MovesUsed = 0;
    int MovesRemaining = 0;
    int NumShuffles = 0;
    engine::OrderedMap<std::string, int> BoostsUsed;
    int NumBoostsUsed = 0;
    int DifficultyBreakerTier = -1;  // -1 for none
    engine::OrderedMap<int, int> NumberDifficultyBreakerTiersApplied;

    Outcome Result = Outcome::None;
    int ObjectivePercentageCompleted = 0;
    int CoinsPreHero = 0, CoinsPostHero = 0;
    int StarsEarned = 0;
    int LivesLeft = 0;
    DateTime LevelStarted, LevelFinished;
    float LoadTime = 0;  // seconds
    FPSSessionData FrameRate;

    // What events add (ILevelEventReward::AddTo, MatchAttemptRecorder::AccountingEvent).
    std::string EventId;  // of all that have a share in the level, joined with "_"
    int VaultCoinsAdded = 0;
    int SeasonPointsAvailable = 0, SeasonPointsCollected = 0;  // before the level, and in it
    int EventTokensAvailable = 0, EventTokensCollected = 0;

    void IncreaseBoostUsed(const std::string& boostID) {
        ++BoostsUsed[boostID];
        ++NumBoostsUsed;
    }
    void AddEvent(const std::string& eventID) { EventId += (EventId.empty() ? "" : "_") + eventID; }
    bool Passed() const { return Result == Outcome::Won; }
    // In whole seconds.
    int TimeTaken() const { return static_cast<int>(TotalSeconds(LevelFinished - LevelStarted)); }
    // How near the player came to his goals, in words.
    const char* ObjectiveBand() const;

    DESCRIBE_NESTED_ENUM(Outcome, None, Won, Lost, Quit, Retried)
    DESCRIBE(MatchThreeSessionModel, (), Mode, LevelId, LevelName, LevelFilename, LevelType, NumberColoursDistributed,
             HasMovesLimit, MovesLimit, MovesUsed, MovesRemaining, NumShuffles, BoostsUsed, NumBoostsUsed,
             DifficultyBreakerTier, NumberDifficultyBreakerTiersApplied, Result, ObjectivePercentageCompleted,
             CoinsPreHero, CoinsPostHero, StarsEarned, LivesLeft, LevelStarted, LevelFinished, LoadTime, FrameRate,
             EventId, VaultCoinsAdded, SeasonPointsAvailable, SeasonPointsCollected, EventTokensAvailable,
             EventTokensCollected)
};

// An attempt has come to an end. One that goes on with bought moves ends once more.
struct Match3AccountSignal {
    MatchThreeSessionModel Session;
    int DifficultyBreakersAppliedAllLevels = 0;
};

}  // namespace Velmora::MatchThree
