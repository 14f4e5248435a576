/*
 * Drives routines and tasks by hand through simulated frames and checks when they go on, how they
 * end and what becomes of failures. Frame stands for one turn of the main loop, and the tests read
 * the order of events mostly from the text written to m_log. Routines, tasks and time are global
 * state, so the fixture resets the clock before each test and drops whatever still waits after it.
 */
#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/base/routine.h"
#include "engine/base/task.h"

namespace engine {
namespace {

class Coroutines : public testing::Test {
protected:
    void SetUp() override { Time::Reset(); }
    void TearDown() override {
        RoutineRunner::DropAll();
        TaskScheduler::DropAll();
    }
    // Workers are drained before posted work runs, so a result from a worker doesn't depend on the
    // machine's speed to arrive in the same frame. End-of-frame waits are woken after the ordinary
    // ones.
    void Frame(double seconds = 0.1) {
        Time::Advance(seconds);
        WorkerPool::WaitUntilIdle();
        MainThread::RunPosted();
        RoutineRunner::StepAll();
        TaskScheduler::WakeForFrame();
        RoutineRunner::StepAtEndOfFrame();
        TaskScheduler::WakeForEndOfFrame();
    }
    std::string m_log;
};

// Some compilers destroy twice what is made inside a `co_await`.
TEST_F(Coroutines, WhatIsMadeForAWaitLivesAndDiesOnce) {
    struct Cargo {
        std::shared_ptr<int> crate;
        std::string name;
    };
    const auto crate = std::make_shared<int>(0);
    const auto sail = [](Cargo cargo) -> Routine { co_await Until([cargo] { return *cargo.crate == 1; }); };
    const auto sailLater = [](Cargo cargo) -> Task<> { co_await Until([cargo] { return *cargo.crate == 1; }); };
    // Kept as a named local because the coroutine reaches its captures through the lambda, which
    // must live until the coroutine ends.
    const auto trip = [&]() -> Routine {
        // The long name lives on the heap, so destroying the cargo twice would free it twice, and
        // the use count of crate would be off.
        co_await sail({.crate = crate, .name = "a name too long to be kept in place"});
        m_log += "r";
    };
    const auto laterTrip = [&]() -> Task<> {
        co_await sailLater({.crate = crate, .name = "a name too long to be kept in place"});
        m_log += "t";
    };
    RoutineRunner::Start(trip());
    const Task<> task = laterTrip();
    Frame(0.1);
    EXPECT_EQ(m_log, "");
    EXPECT_GT(crate.use_count(), 1);
    *crate = 1;
    Frame(0.1);
    Frame(0.1);
    EXPECT_EQ(m_log, "rt");
    EXPECT_EQ(crate.use_count(), 1);
}

TEST_F(Coroutines, RoutineRunsToItsFirstWaitAtOnceAndWaitsAsTold) {
    const auto child = [this]() -> Routine {
        m_log += "c";
        // Begins in the first frame at 0.1 and is due at 0.25, so the frame at 0.2 passes it by
        // and the one at 0.3 goes on.
        co_await Seconds(0.15);
        m_log += "d";
    };
    const auto parent = [this, child]() -> Routine {
        m_log += "a";
        co_await NextFrame();
        m_log += "b";
        co_await child();
        co_await EndOfFrame();
        m_log += "e";
    };
    const RoutineHandle handle = RoutineRunner::Start(parent());
    EXPECT_EQ(m_log, "a");
    Frame();
    EXPECT_EQ(m_log, "abc");
    Frame();
    EXPECT_EQ(m_log, "abc");
    Frame();
    EXPECT_EQ(m_log, "abcde");
    EXPECT_FALSE(handle.IsRunning());
}

TEST_F(Coroutines, RoutineEndsSilentlyWithItsOwnerAndWhenStoppedFromInside) {
    struct Owner : Tracked {};
    auto owner = std::make_unique<Owner>();
    const auto count = [this]() -> Routine {
        while (true) {
            m_log += ".";
            co_await NextFrame();
        }
    };
    const RoutineHandle handle = RoutineRunner::Start(count(), owner.get());
    Frame();
    owner.reset();
    Frame();
    EXPECT_EQ(m_log, "..");
    EXPECT_FALSE(handle.IsRunning());

    RoutineHandle self;
    const auto stopsItself = [&]() -> Routine {
        // Start runs up to the first wait before it returns, so without this one self would not be
        // set yet.
        co_await NextFrame();
        self.Stop();
        m_log += "!";
        co_await NextFrame();
        m_log += "?";
    };
    self = RoutineRunner::Start(stopsItself());
    Frame();
    Frame();
    self.Stop();
    EXPECT_EQ(m_log, "..!");
}

TEST_F(Coroutines, FailureEndsOnlyItsRoutineAndIsHeard) {
    LogCapture log;
    const auto fails = []() -> Routine {
        co_await NextFrame();
        throw std::runtime_error("the rope broke");
    };
    const auto parent = [&]() -> Routine { co_await fails(); };
    RoutineRunner::Start(parent());
    // Both members fail, and AllOf still has to end instead of waiting forever.
    const RoutineHandle all = RoutineRunner::Start(AllOf(parent(), parent()));
    Frame();
    Frame();
    EXPECT_FALSE(all.IsRunning());
    EXPECT_TRUE(log.Has("the rope broke"));
}

Task<int> Add(TaskSource<int> source, std::string& log) {
    log += "started ";
    const int first = co_await source.GetTask();
    const int second = co_await OnWorker([] { return 2; });
    co_await RealSeconds(0.1);
    co_return first + second;
}

TEST_F(Coroutines, TasksCarryValuesFromWorkersToTheMainThread) {
    TaskSource<int> source;
    const Task<int> sum = Add(source, m_log);
    EXPECT_EQ(m_log, "started ");
    source.Complete(1);
    for (int i = 0; i < 3 && !sum.IsDone(); ++i) Frame();
    ASSERT_TRUE(sum.IsDone());
    EXPECT_EQ(sum.Result(), 3);
}

TEST_F(Coroutines, LostFailuresOfTasksAreLoggedAndEndlessOnesAreFreed) {
    LogCapture log;
    [](TaskSource<int> source,
       std::string& text) -> Task<> { co_await Add(source, text); }(TaskSource<int>(), m_log).Forget();
    []() -> Task<> {
        throw std::runtime_error("nobody listens");
        // Never reached, but it makes the lambda a coroutine, so the throw ends up in the task
        // instead of at the caller.
        co_return;
    }()
                .Forget();
    EXPECT_TRUE(log.Has("nobody listens"));
}

}  // namespace
}  // namespace engine
