/*
 * Checks that a load of numbered requests keeps a set number under way, starts the next when one
 * is answered and stops at a failure. The fixture notes each request and holds its answer back, so
 * a test decides when and in what order they finish.
 */
#include "debug/diagnostics/request_load.h"

#include <gmock/gmock.h>

#include "engine/base/frame_time.h"

namespace Velmora {
namespace {

// Requests that are answered when the test says so.
struct RequestLoadTest : testing::Test {
    engine::Task<> Ask(int number) {
        asked.push_back(number);
        // Requests count from 1 and answers from 0, so answers[1] belongs to request 2.
        answers.emplace_back();
        return answers.back().GetTask();
    }
    void Play(int frames) {
        for (int i = 0; i < frames; ++i) {
            // Time moves first, so the routines see the new time when they are stepped.
            engine::Time::Advance(1.0 / 60);
            engine::RoutineRunner::StepAll();
        }
    }
    void Start(const RequestLoad::Settings& settings) {
        load.Start([this](int number) { return Ask(number); }, settings);
    }
    RequestLoad load;
    std::vector<int> asked;
    std::vector<engine::TaskSource<>> answers;
};

TEST_F(RequestLoadTest, KeepsSoManyUnderWayUntilAllAreAnswered) {
    Start({.total = 3, .concurrent = 2});
    Play(5);
    EXPECT_THAT(asked, testing::ElementsAre(1, 2));
    answers[1].Complete();
    Play(5);
    // Request 2 has been answered, and its place went to request 3.
    EXPECT_EQ(load.ActiveRequests(), "[1] [3] ");
    answers[0].Complete();
    answers[2].Complete();
    Play(5);
    EXPECT_EQ(load.ResponseCount(), 3);
    EXPECT_FALSE(load.IsRunning());
}

TEST_F(RequestLoadTest, EndsWithTheFirstFailure) {
    Start({.total = 100});
    Play(2);
    answers[0].Fail(std::make_exception_ptr(std::runtime_error("no answer")));
    Play(5);
    EXPECT_FALSE(load.IsRunning());
    EXPECT_EQ(load.Failure(), "testbed request=1 :no answer");
    // Without a setting, one request runs at a time, and none follows the failed one.
    EXPECT_EQ(asked.size(), 1u);
}

}  // namespace
}  // namespace Velmora
