/*
 * Checks in which order the sequencer runs named steps, how it counts them and what happens to a
 * step whose prerequisites fail. Steps made by Add append their name to one string, from which the
 * order can be read. The tests step the frames by hand.
 */
#include "app/startup/task_sequencer.h"

#include <gtest/gtest.h>

#include "engine/app/frame.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace Velmora::Core::Initialisation {
namespace {

using engine::Task;

struct Project : engine::Container {
    Project() : Container("the project") { engine::Scenes::SetProject(this); }
};

class TaskSequencerTest : public testing::Test {
protected:
    // The project is destroyed after this body, so tasks are ended and the scenes forget its
    // address first.
    ~TaskSequencerTest() override {
        m_sequencer.Dispose();
        engine::Frame::EndAll();
        engine::Scenes::SetProject(nullptr);
    }
    void Frame() { engine::Frame::Step(1.0 / 60, m_project); }
    void Add(const std::string& name, std::vector<std::string> prerequisites = {}) {
        m_sequencer.Add(
            name,
            [this, name]() -> Task<> {
                m_log += name;
                co_return;
            },
            std::move(prerequisites));
    }

    Project m_project;
    TaskSequencer m_sequencer{UpdateController::Create()};
    std::string m_log;
};

TEST_F(TaskSequencerTest, StepsWaitForThoseTheyNeedAndForTriggers) {
    // Steps are added before those they need, so prerequisites have to be resolved by name later
    // on.
    Add("c", {"b", "go"});
    Add("b", {"a"});
    m_sequencer.AddWaitForTriggerEvent("go", {"b"});
    Add("a");
    EXPECT_THROW(m_sequencer.AddWaitForTriggerEvent("go"), std::invalid_argument);
    EXPECT_TRUE(m_sequencer.TryComplete("go")) << "also before its turn";
    EXPECT_FALSE(m_sequencer.TryComplete("go"));
    std::vector<std::pair<int, int>> progress;
    m_sequencer.AddProgressHandler(nullptr, [&](int completed, int total) { progress.emplace_back(completed, total); });
    // Reading back() needs an entry, so the handler must be called while it is added. The total of
    // 4 is a, b, c and the trigger.
    EXPECT_EQ(progress.back(), std::pair(0, 4));
    for (int i = 0; i < 8; ++i) Frame();
    EXPECT_EQ(m_log, "abc");
    EXPECT_EQ(progress.back(), std::pair(4, 4));
    m_sequencer.Reset();
    EXPECT_EQ(m_sequencer.TotalTasks(), 0);
}

TEST_F(TaskSequencerTest, FailedStepsCountAsOver) {
    engine::LogCapture log;
    m_sequencer.Add("throws at once", []() -> Task<> { throw std::runtime_error("no such harbour"); });
    m_sequencer.AddOnWorker("throws on a worker", [] { throw std::runtime_error("no such boat"); });
    Add("after", {"throws at once", "throws on a worker"});
    // The worker's step ends outside the frames, so each round lets the pool finish before a frame
    // takes up the result; 20 rounds are the limit.
    for (int i = 0; i < 20 && m_log.empty(); ++i) {
        engine::WorkerPool::WaitUntilIdle();
        Frame();
    }
    EXPECT_EQ(m_log, "after");
    EXPECT_TRUE(log.Has("no such harbour"));
    EXPECT_TRUE(log.Has("no such boat"));
}

}  // namespace
}  // namespace Velmora::Core::Initialisation
