/*
 * Checks how the update controller takes in, calls and drops callbacks, each of them an object
 * paired with one of its methods. Registrations and removals wait for the next Update, so a
 * callback is first called in the Update after the one that took it in. The tests count the ticks
 * of a clock after each step and read the log for misuse and for exceptions.
 */
#include <gtest/gtest.h>

#include "core/services/update_controller.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"

namespace Velmora {
namespace {

struct Clock {
    int ticks = 0;
    void Tick() { ++ticks; }
    void Break() { throw std::runtime_error("the spring is broken"); }
};

struct UpdateControllerTest : testing::Test {
    UpdateController& controller = UpdateController::Create();
    Clock clock;
    ~UpdateControllerTest() override { engine::Scenes::UnloadAll(); }
};

TEST_F(UpdateControllerTest, CallsFromTheFrameAfterRegistration) {
    controller.RegisterCallback({&clock, &Clock::Tick});
    // A target cannot be found before an Update has taken it in. That first Update does not call
    // it, so ticks goes from 0 to 1 only in the second.
    EXPECT_EQ(controller.GetTargetOfType<Clock>(), nullptr);
    controller.Update();
    EXPECT_EQ(clock.ticks, 0);
    EXPECT_EQ(controller.GetTargetOfType<Clock>(), &clock);
    controller.Update();
    EXPECT_EQ(clock.ticks, 1);
    controller.RemoveCallback({&clock, &Clock::Tick});
    controller.Update();
    EXPECT_EQ(clock.ticks, 1);
}

TEST_F(UpdateControllerTest, ChangesWithinAFrameCancelEachOther) {
    engine::LogCapture log;
    controller.RegisterCallback({&clock, &Clock::Tick});
    controller.RemoveCallback({&clock, &Clock::Tick});
    controller.Update();
    controller.Update();
    EXPECT_EQ(clock.ticks, 0);

    controller.RegisterCallback({&clock, &Clock::Tick});
    controller.Update();
    // Removing and registering again between two updates leaves the callback as it was: it is
    // called in the very next Update, without the usual frame of delay, and nothing is logged.
    controller.RemoveCallback({&clock, &Clock::Tick});
    controller.RegisterCallback({&clock, &Clock::Tick});
    controller.Update();
    EXPECT_EQ(clock.ticks, 1);
    EXPECT_TRUE(log.Entries().empty());

    controller.RegisterCallback({&clock, &Clock::Tick});
    EXPECT_TRUE(log.Has("Adding existing callback multiple times"));
    // The clock is registered, but with Tick. A callback matches only if both object and method
    // do.
    controller.RemoveCallback({&clock, &Clock::Break});
    EXPECT_TRUE(log.Has("Callback to be removed could not be found"));
}

TEST_F(UpdateControllerTest, KnowsANewServiceInThePlaceOfAnOldOne) {
    struct Visitor : Clock, engine::Tracked {};
    std::optional<Visitor> visitor(std::in_place);
    controller.RegisterCallback({&*visitor, &Visitor::Tick});
    controller.Update();
    // One scene goes and the next one comes within the same frame.
    controller.RemoveCallback({&*visitor, &Visitor::Tick});
    // The new visitor is built in the storage of the old one, so both have the same address. The
    // controller must still treat it as a new target, with its own frame of delay: of the two
    // updates, one takes it in and the other calls it. The removal has to come first, because
    // emplace destroys the old visitor.
    visitor.emplace();
    controller.RegisterCallback({&*visitor, &Visitor::Tick});
    controller.Update();
    controller.Update();
    EXPECT_EQ(visitor->ticks, 1);
}

TEST_F(UpdateControllerTest, AFailingCallbackDoesNotStarveTheOthers) {
    // The failing callback is registered first, so the tick after it shows that the round went on.
    controller.RegisterCallback({&clock, &Clock::Break});
    controller.RegisterCallback({&clock, &Clock::Tick});
    controller.Update();
    engine::LogCapture log;
    controller.Update();
    EXPECT_EQ(clock.ticks, 1);
    EXPECT_TRUE(log.Has("the spring is broken"));
}

TEST_F(UpdateControllerTest, AServiceMayLeaveAndVanishWithinTheFrame) {
    struct Killer {
        UpdateController& controller;
        std::unique_ptr<Clock> victim = std::make_unique<Clock>();
        void Tick() {
            if (!victim) return;
            // This runs in the second Update, before the clock has had its turn in that round, and
            // the clock is destroyed right after. The test has no expectation of its own: it is
            // about the controller not calling a target that is gone.
            controller.RemoveCallback({victim.get(), &Clock::Tick});
            victim.reset();
        }
    } killer{controller};
    controller.RegisterCallback({&killer, &Killer::Tick});
    controller.RegisterCallback({killer.victim.get(), &Clock::Tick});
    controller.Update();
    controller.Update();
    controller.Update();
}

}  // namespace
}  // namespace Velmora
