/*
 * Checks the score of a hidden object round: the streak of finds and the bonuses for time,
 * accuracy and hints. Wait moves the clock and the update controller together, and Find notes what
 * each tap brought, in thousands. BeginScoreTracking comes first in each test, and the score is
 * read as a whole through Score.
 */
#include "hidden_object/scoring/hog_scoring_system.h"

#include <gtest/gtest.h>

#include "engine/app/frame.h"
#include "engine/base/frame_time.h"
#include "engine/scene/object.h"

namespace Velmora::HiddenObject {
namespace {

// Counts in steps of a tenth of a second.
struct Scoring : testing::Test {
    ~Scoring() override { engine::Frame::EndAll(); }
    void Wait(double seconds) {
        // Adding 0.5 rounds to the nearest step, as a product just below a whole number would
        // otherwise lose one.
        for (int i = 0; i < static_cast<int>(seconds * 10 + 0.5); ++i) {
            engine::Time::Advance(0.1);
            updates.Update();
        }
    }
    void Find(int count) {
        for (int i = 0; i < count; ++i) gained.push_back(system.OnTapLanded() / 1000);
    }

    // Declared before the system, which is built with it.
    UpdateController& updates = engine::Object::Create("Updates").Add<UpdateController>();
    HOGScoringSystem system{updates, HOGSettingsModel()};
    std::vector<int> gained;
};

TEST_F(Scoring, CountsMoreForEveryFindInARow) {
    system.BeginScoreTracking();
    Find(13);
    EXPECT_EQ(gained, (std::vector{1, 2, 3, 5, 5, 6, 7, 8, 9, 10, 10, 10, 10}));
    EXPECT_TRUE(system.Score().IsComboPerfect());
}

TEST_F(Scoring, LosesAStreakByAMissOrALongWait) {
    system.BeginScoreTracking();
    Find(2);
    system.OnTapMissed();
    Find(2);
    // 2.8 seconds keep the streak, so the next find brings 3; the 3.3 seconds further down end it,
    // and the count is back at 1.
    Wait(2.8);
    Find(1);
    Wait(3.3);
    Find(1);
    EXPECT_EQ(gained, (std::vector{1, 2, 1, 2, 3, 1}));
    const HOGScore score = system.Score();
    // The sum of the finds: 1 + 2 + 1 + 2 + 3 + 1 = 10 thousands. The one miss takes 250 from the
    // full accuracy bonus of 2000.
    EXPECT_EQ(score.ComboBonusScore(), 10000) << "what a streak has brought stays";
    EXPECT_FALSE(score.IsComboPerfect());
    EXPECT_EQ(score.AccuracyBonusScore(), 1750);
}

TEST_F(Scoring, ForgetsNothingAndCountsNothingWhilePaused) {
    system.BeginScoreTracking();
    Wait(10);
    system.ToggleScoreTracking(false);
    Wait(60);
    EXPECT_EQ(system.OnTapLanded(), 0);
    system.OnTapMissed();
    system.OnHintUsed();
    system.ToggleScoreTracking(true);
    const HOGScore score = system.Score();
    EXPECT_NEAR(score.TimeBonusScore(), 4000, 100);
    EXPECT_EQ(score.AccuracyBonusScore(), 2000);
    EXPECT_EQ(score.HintBonusScore(), 4000);
    EXPECT_TRUE(score.IsPerfect());
}

TEST_F(Scoring, NeverTakesMoreThanThereIs) {
    system.BeginScoreTracking();
    // Nine misses at 250 would take 2250, more than the 2000 there are, so the bonus has to stop
    // at 0 for the total below to be 0.
    for (int i = 0; i < 9; ++i) system.OnTapMissed();
    for (const int bonus : {2000, 1000, 0, 0}) {
        system.OnHintUsed();
        EXPECT_EQ(system.Score().HintBonusScore(), bonus);
    }
    Wait(80);
    EXPECT_EQ(system.Score().Score(), 0);
}

}  // namespace
}  // namespace Velmora::HiddenObject
