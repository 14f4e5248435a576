/*
 * Checks the timing behind the board's playback without drawing anything. The director starts and
 * ends queued actions by its clock; the time model books when each cell or counter is busy, so
 * that later actions can wait. Groups of entities are brought to a common end through the actions
 * booked for them. The acceleration and stagger tests compare results with values that can be
 * worked out by hand.
 */
#include <gtest/gtest.h>

#include "board/view/playback/grid_director.h"
#include "board/view/playback/grid_view_acceleration_model.h"
#include "board/view/playback/mapped_time_model.h"
#include "board/view/playback/stagger.h"
#include "engine/base/log.h"

namespace Velmora::Grid {
namespace {

// Writes its letter when it starts and the capital when it ends, so one string shows the order of
// all events. The elapsed time stays -1 until the first update.
struct Note final : IGridViewAction {
    Note(std::string& heard, char name, float start, float duration) : heard(heard), name(name) {
        m_startTime = start;
        m_duration = duration;
    }
    void Start() override { heard += name; }
    void Update(float elapsed) override { last = elapsed; }
    void Finish() override { heard += static_cast<char>(std::toupper(name)); }

    std::string& heard;
    char name;
    float last = -1;
};

struct Directed : testing::Test {
    // Queues one action per call, so tests can add them out of order and see the director sort
    // them. The note is returned for reading its last elapsed time.
    std::shared_ptr<Note> Queue(char name, float start, float duration) {
        auto note = std::make_shared<Note>(heard, name, start, duration);
        director.QueuePlaybackActions({note});
        return note;
    }
    GridDirector director;
    std::string heard;
};

TEST_F(Directed, PlaysByTimeAndEndsWithTheWholeDuration) {
    const auto late = Queue('b', 0.5f, 0.2f);
    Queue('a', 0.1f, 0);
    Queue('c', 0.5f, 0.2f);
    director.Update(0.2f);
    // The action a has no duration, but still lives until the next update: its capital is missing
    // here.
    EXPECT_EQ(heard, "a");
    // The clock is now at 0.55. First a ends, then c and b start, both due at 0.5, with c ahead
    // because it was queued later. The elapsed time of b is 0.55 less 0.5.
    director.Update(0.35f);
    EXPECT_EQ(heard, "aAcb") << "new ones go before those of the same time, and nothing ends in the frame of its start";
    EXPECT_NEAR(late->last, 0.05f, 1e-5f);
    director.Update(5);
    // At 5.55 far more time has passed than b lasts, but its last update gets exactly its
    // duration, so it ends in its final pose.
    EXPECT_EQ(late->last, 0.2f);
    EXPECT_EQ(heard, "aAcbCB");
    EXPECT_FALSE(director.IsPlaying());
}

TEST_F(Directed, LetsThePlaybackGoOnBesideTheNextOne) {
    Queue('a', 0, 1);
    Queue('b', 0.5f, 0.1f);
    director.Update(0.1f);
    // From here new actions count from zero, while a and b stay on the old clock, which stands at
    // 0.1.
    director.InitializePlayback();
    EXPECT_EQ(director.CurrentPlaybackTime(), 0);
    Queue('n', 0.2f, 0.1f);
    // The old clock reaches 0.55 and starts b; the new one reaches 0.45 and starts n.
    director.Update(0.45f);
    EXPECT_EQ(heard, "abn");
    director.InitializePlayback();
    // The old clock is at 1.05, past the ends of a at 1 and b at 0.6. The second playback is at
    // 0.95 and ends n. Older playbacks are served first.
    director.Update(0.5f);
    EXPECT_EQ(heard, "abnABN") << "each keeps its own clock";
    EXPECT_FALSE(director.IsPlaying());
}

TEST_F(Directed, DropsWhatFailsAndPlaysTheRest) {
    struct Broken final : IGridViewAction {
        explicit Broken(float start) { m_startTime = start; }
        void Start() override {
            if (m_startTime > 0) throw std::runtime_error("no start");
        }
        void Finish() override { throw std::runtime_error("no end"); }
    };
    const engine::LogCapture log;
    Queue('a', 0, 0.1f);
    // The first one starts well and throws when it ends; the second throws at its start. Each is
    // logged once and dropped, and a and b around them run to their ends.
    director.QueuePlaybackActions({std::make_shared<Broken>(0.0f), std::make_shared<Broken>(0.01f)});
    Queue('b', 0.02f, 0.1f);
    director.Update(0.05f);
    director.Update(1);
    EXPECT_EQ(heard, "abAB");
    EXPECT_FALSE(director.IsPlaying());
    EXPECT_EQ(log.Entries().size(), 2u);
}

// The order of the fields matters: the time model is built from the layout, and the notes hold a
// reference to the string.
struct Booked : testing::Test {
    GridLayoutSquare layout{3, 2};
    MappedTimeModel times{layout, GameObjectiveModel()};
    std::string heard;
    Note a{heard, 'a', 0, 0}, b{heard, 'b', 0, 0};
};

TEST_F(Booked, LetsActionsWaitForEachOther) {
    const std::vector<GridIndex> both{{0, 0}, {1, 0}};
    times.SetTimeAtGridIndex({0, 0}, 1, 0.5f, &a);
    // An action from 1 lasting 0.5 keeps its cell busy until 1.5. The other cell is free at 0, and
    // the later time counts for both.
    EXPECT_EQ(times.GetSynchronizedTime(both), 1.5f);
    EXPECT_EQ(times.GetLastStartTime(both), 1);
    EXPECT_TRUE(times.HasActionAtTimeAndIndex(0.2f, {0, 0})) << "also before it begins";
    EXPECT_FALSE(times.HasActionAtTimeAndIndex(1.6f, {0, 0}));
    // Cells with nothing booked are also raised to the latest end, 1.5.
    times.SynchronizeAllGridTimes(&b);
    EXPECT_EQ(times.AtGridIndex({2, 1}), 1.5f);
    EXPECT_EQ(times.AtGridIndex({7, 7}), 0) << "off the board";
}

TEST_F(Booked, MovesTowardsThePresentAndForgetsWhatIsOver) {
    times.SetTimeAtGridIndex({0, 0}, 0, 1, &a);
    times.SetTimeAtGridIndex({0, 0}, 1, 2, &b);
    // The second action runs from 1 to 3. After 1.5 its end is 1.5 away and its start lies 0.5 in
    // the past, hence the negative value.
    times.AdvanceTime(1.5f);
    EXPECT_EQ(times.AtGridIndex({0, 0}), 1.5f);
    EXPECT_EQ(times.LastStartTime({0, 0}), -0.5f);
    times.AdvanceTime(9);
    EXPECT_EQ(times.LastWindow({0, 0}), nullptr);
    // Times stop at zero: 1.5 less 9 does not become a negative end.
    EXPECT_EQ(times.MaxTime(), 0);
}

TEST_F(Booked, LetsPiecesLeaveEachSpecialTokenOneByOne) {
    const NumericID red(1);
    // Bookings for a counter are kept by counter and cell together, apart from the times of the
    // board's cells.
    times.SetTimeForObjective(red, {0, 0}, 2, &a);
    EXPECT_EQ(times.AtObjective(red, {0, 0}), 2);
    EXPECT_EQ(times.AtObjective(red, {1, 0}), 0) << "another special token";
    EXPECT_EQ(times.AtObjective(NumericID(2), {0, 0}), 0) << "another counter";
    EXPECT_EQ(times.MaxTime(), 0) << "the board waits for none of them";
    times.AdvanceTime(0.5f);
    EXPECT_EQ(times.AtObjective(red, {0, 0}), 1.5f);
}

TEST_F(Booked, LetsAGroupEndTogether) {
    times.SetTimeAtGridIndex({0, 0}, 0, 1, &a);
    times.SetTimeAtGridIndex({1, 0}, 0, 3, &b);
    EntitySynchronizationSet set;
    set.AddEntityWithoutAction(NumericID(1), NumericID(9));
    set.AddEntityWithoutAction(NumericID(2), NumericID(9));
    // The set links entities to actions and the time model links actions to cells; that is how a
    // group finds the cells to delay. Entity 3 was never registered, so its action belongs to no
    // group.
    set.TryAddActionForEntity(NumericID(1), a);
    set.TryAddActionForEntity(NumericID(2), b);
    set.TryAddActionForEntity(NumericID(3), b);
    set.SynchronizeGroups(times);
    // Its own action ends at 1, but the other one in group 9 ends at 3.
    EXPECT_EQ(times.AtGridIndex({0, 0}), 3);
}

TEST(GridViewAccelerationModel, SpeedsUpAndThenCruises) {
    const GridViewAccelerationModel fall(2, 4, 6);
    // Start speed 2, acceleration 4, top speed 6: distance 1 solves 2t + 2t² = 1, so t is 0.366.
    // The top speed is reached after 1 second and 4 cells; the other 2 cells take 0.333 at speed
    // 6.
    EXPECT_NEAR(fall.GetTimeElapsedAtDistance(1), 0.366f, 0.001f);
    EXPECT_NEAR(fall.GetTimeElapsedAtDistance(6), 1.333f, 0.001f);
    EXPECT_NEAR(fall.GetDistanceTravelledAtTime(1.333f), 6, 0.01f);
    EXPECT_EQ(fall.GetSpeedAtTime(9), 6);
    EXPECT_NEAR(GridViewAccelerationModel(4, 9, 4).GetTimeElapsedAtDistance(2), 0.5f, 1e-5f)
        << "already as fast as it gets";
    // The quadratic formula would divide by zero here, so the plain 2 / 4 has to be used.
    EXPECT_NEAR(GridViewAccelerationModel(4, 0, 9).GetTimeElapsedAtDistance(2), 0.5f, 1e-5f) << "without acceleration";
}

TEST(Stagger, RunsOverTheBoardAsItsKindSays) {
    const GridLayoutSquare layout(5, 5);
    const StaggerDataParameters explosion{NumericID(1), {2, 2}, {{2, 2}, {3, 2}, {2, 4}, {1, 2}}, {}};
    const auto at = [&](StaggerInformation information, GridIndex index) {
        // Fresh values for each call keep one kind of stagger from mixing with the next.
        StaggerValues values(layout);
        CalculateStaggerTime(values, information, explosion, {2, 2});
        return values.Get(index);
    };
    // The cell is 2 away from the centre: 1 + 2 * 0.1.
    EXPECT_FLOAT_EQ(at({.staggerType = StaggerType::CartesianDistance, .stepTime = 0.1f, .startDelay = 1}, {2, 4}),
                    1.2f);
    // By distance the order is (2, 2), (3, 2), (1, 2), (2, 4). The middle two are equally far, so
    // the list decides and (1, 2) is at place 2. Reversed, the farthest cell comes first and gets
    // 0.
    EXPECT_FLOAT_EQ(at({.staggerType = StaggerType::Queue, .stepTime = 1}, {1, 2}), 2) << "in list order among equals";
    EXPECT_FLOAT_EQ(at({.staggerType = StaggerType::ReverseQueue, .stepTime = 1}, {2, 4}), 0);
    EXPECT_FLOAT_EQ(at({.staggerType = StaggerType::Radial, .stepTime = 1}, {1, 2}), 450);
    EXPECT_FLOAT_EQ(at({.staggerType = StaggerType::MaxTimeByQuantity, .stepTime = 1, .maxTime = 3}, {2, 2}), 3);
    EXPECT_FLOAT_EQ(at({.staggerType = StaggerType::Instant, .stepTime = 1}, {2, 2}), 0)
        << "an unset delay must not hold the board";

    StaggerValues values(layout);
    values.SetStaggerTimeAtIndex({0, 0}, 2);
    // A smaller time replaces the one already there without further ado; the larger one below is
    // set with the third argument true.
    values.SetStaggerTimeAtIndex({0, 0}, 1);
    EXPECT_EQ(values.Get({0, 0}), 1);
    values.SetStaggerTimeAtIndex({0, 0}, 3, true);
    EXPECT_EQ(values.Get({0, 0}), 3);
}

}  // namespace
}  // namespace Velmora::Grid
