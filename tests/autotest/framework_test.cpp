/*
 * Tests the framework that calls registered objects, waits for events and runs test actions. The
 * fixture gives it a module with one bell, a clock driven by stepped frames and an event hub;
 * Begin scans the module and connects registrar and executioner. A test then starts a call, an
 * expectation or an action as a task, steps frames with Wait and reads the task's result or its
 * failure. SailAction writes its trips into a static list, through which the tests see what the
 * framework handed over.
 */
#include <gmock/gmock.h>

#include "autotest/framework/base_test_action.h"
#include "autotest/hooks/rivet_exceptions.h"
#include "autotest/hooks/rivet_utils.h"
#include "engine/app/frame.h"
#include "engine/base/container.h"
#include "engine/base/frame_time.h"
#include "engine/base/log.h"

namespace Velmora::Rivet {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The count tells which of several registered bells was called.
struct Bell : engine::Tracked {
    void Ring(int times) { rung += times; }
    int rung = 0;
};
// This type is never added to the module, so registering one is refused with a log entry and
// doesn't take the place of the last Bell.
struct LoudBell : Bell {};

struct TideEvent : RivetEvent {
    int Height = 0;
    DESCRIBE(TideEvent, (RivetEvent), Height)
};

enum class Weather { Calm, Storm };
DESCRIBE_ENUM(Weather, Calm, Storm)

// Writes down what it was told.
struct SailAction : BaseTestAction {
    static constexpr TestActionAttribute k_attribute{"Test", "Sail", "Sails."};
    // Data addresses a property by these names; "Crew" isn't among them and is refused below.
    static constexpr std::array k_properties{TestActionPropertyAttribute{"Miles", "Miles", ""},
                                             TestActionPropertyAttribute{"Sky", "Sky", ""},
                                             TestActionPropertyAttribute{"Ship", "Ship", ""}};
    float Miles = 0;
    Weather Sky = Weather::Calm;
    std::string Ship;
    engine::Task<> Invoke() override {
        // Noted before the failure, so trips that fail are counted too.
        s_trips.push_back(fmt::format("{} {} {}", Ship, Miles, engine::EnumName(Sky)));
        if (Sky == Weather::Storm) Fail("Nobody sails now");
        co_return;
    }
    DESCRIBE(SailAction, (), Miles, Sky, Ship)
    static inline std::vector<std::string> s_trips;
};
REGISTER_TEST_ACTION(SailAction);

struct FerryAction : BaseTestAction {
    static constexpr TestActionAttribute k_attribute{"Test", "Ferry", "Sails twice."};
    engine::Task<> Invoke() override {
        const TestActionProperties storm{{"Sky", "Storm"}};
        // With IgnoreFail the failure comes back as an empty optional, and the ferry goes on.
        const auto trying = InvokeTestAction<SailAction>(storm, TestActionFailurePolicy::IgnoreFail);
        Expect(!(co_await trying).has_value());
        const auto sailing = InvokeTestAction<SailAction>(storm);
        // Under the default policy the same failure ends the ferry as well.
        co_await sailing;
    }
};
REGISTER_TEST_ACTION(FerryAction);

struct RivetFramework : testing::Test {
    RivetFramework() {
        engine::Time::Reset();
        // The clock follows the stepped frames from a fixed date, so time-outs don't depend on the
        // speed of the machine.
        engine::Time::FollowGameTimeFrom(std::chrono::sys_days{std::chrono::January / 5 / 2026});
        module.Add<Bell>("Harbour.Bell").Method("Ring", &Bell::Ring);
        RivetEvents::Initialize(events);
        // The list is static and outlives a test; without this the counts would include earlier
        // trips.
        SailAction::s_trips.clear();
    }
    ~RivetFramework() override {
        executioner.Dispose();
        engine::Frame::EndAll();
        engine::Time::Reset();
    }
    // Not part of the constructor, because one test initialises the registrar with caches of its
    // own.
    void Begin() {
        RivetCacheModel cache = module.Scan();
        cache.TestActions = TestModule::Default().Scan().TestActions;
        registrar.Initialize(&cache, module);
        executioner.Initialize(registrar, nullptr, events);
    }
    void Wait(double seconds) {
        // Half a second makes 30 steps; a fraction of a frame is rounded up to a whole one.
        for (int i = 0; i < seconds * 60; ++i) engine::Frame::Step(1.0 / 60, container);
    }
    template <class T>
    static std::string FailureOf(const engine::Task<T>& task) {
        try {
            task.Result();
        } catch (const std::exception& error) { return error.what(); }
        return {};
    }
    // With FailOnFalse the first tide of another height ends the expectation as a failure, with
    // FilterOnFalse it is passed over. A checkInPast above 0 also accepts events posted up to that
    // many seconds ago.
    auto ExpectHeight(int height, float timeout, float checkInPast,
                      ExpectEventPredicatePolicy policy = ExpectEventPredicatePolicy::FailOnFalse) {
        // The height is captured by value, since the predicate is still needed after this function
        // has returned.
        const std::function<bool(const TideEvent&)> isRight = [height](const TideEvent& tide) {
            return tide.Height == height;
        };
        return executioner.ExpectEvent<TideEvent>(isRight, timeout, checkInPast, policy);
    }

    engine::Container container{"test"};
    TestModule module = TestModule::Default();
    RivetRegistrar registrar;
    std::shared_ptr<RivetEvents> events = std::make_shared<RivetEvents>();
    RivetExecutioner executioner;
};

TEST_F(RivetFramework, CallsTheObjectThatRegisteredLast) {
    Begin();
    const engine::LogCapture log;
    Bell first;
    auto second = std::make_unique<Bell>();
    LoudBell loud;
    RivetRegistrar::RegisterInstance(&first);
    RivetRegistrar::RegisterInstance(second.get());
    RivetRegistrar::RegisterInstance(&loud);
    EXPECT_TRUE(log.Has("has no Test Methods")) << "a derived class is another one";
    // The time-out is 1 second and the delay 0.5, so the bell is silent at 0.4 and has been rung
    // at 0.6.
    const auto ringing = executioner.InvokeTestMethod("Harbour.Bell.Ring", 1, 0.5f, {3});
    Wait(0.4);
    EXPECT_EQ(second->rung, 0);
    Wait(0.2);
    EXPECT_EQ(second->rung, 3);
    second.reset();
    // The first bell is still alive, but the call doesn't fall back to it: it times out, and the
    // first is never rung.
    const auto late = executioner.InvokeTestMethod("Harbour.Bell.Ring", 1, 0, {3});
    Wait(1.1);
    EXPECT_EQ(FailureOf(late), "Timed out waiting for Harbour.Bell in 1 seconds");
    EXPECT_EQ(first.rung, 0);
    EXPECT_THAT(FailureOf(executioner.InvokeTestMethod("Harbour.Horn.Blow")), HasSubstr("Do we need a rescan?"));
}

TEST_F(RivetFramework, RefusesWhatTheProgramHasNot) {
    // Takes a cache made by hand; a name the program doesn't know must already be refused by
    // Initialize, not by a later call.
    const auto failureWith = [this](RivetCacheModel cache) -> std::string {
        try {
            registrar.Initialize(&cache, module);
        } catch (const RivetException& error) { return error.what(); }
        return {};
    };
    EXPECT_EQ(failureWith({{{"", "Ring", "Harbour.Horn"}}, {}}),
              "Could not find type Harbour.Horn in Tern Bay. Do we need a rescan?");
    EXPECT_EQ(failureWith({{{"", "Blow", "Harbour.Bell"}}, {}}),
              "Couldn't find method Blow in type Harbour.Bell. Do we need a rescan?");
    EXPECT_THAT(failureWith({{}, {{"NoAction", "", "", {}}}}), HasSubstr("Could not find TestAction NoAction"));
}

TEST_F(RivetFramework, HearsEveryEventOfItsType) {
    Begin();
    RivetEvents::PostEvent(TideEvent{.Height = 1});
    Wait(0.3);
    // The event is 0.3 seconds old and the look back reaches 0.5, so it is found without a new
    // one.
    const auto recent = ExpectHeight(1, 1, 0.5f);
    Wait(0.1);
    EXPECT_EQ(recent.Result().Event.Height, 1);

    const auto waiting = ExpectHeight(3, 1, 0, ExpectEventPredicatePolicy::FilterOnFalse);
    Wait(0.5);
    for (const int height : {2, 3, 4}) RivetEvents::PostEvent(TideEvent{.Height = height});
    Wait(0.1);
    EXPECT_EQ(waiting.Result().Event.Height, 3) << "between two others, all in one frame";
    // Time counts from the start of the expectation, not from that of the test, which began 0.4
    // seconds earlier.
    EXPECT_NEAR(waiting.Result().Time, 0.5, 0.05);

    const auto tooLate = ExpectHeight(9, 1, 0, ExpectEventPredicatePolicy::FilterOnFalse);
    RivetEvents::PostEvent(TideEvent{.Height = 8});
    Wait(1.1);
    EXPECT_THAT(FailureOf(tooLate), HasSubstr("Failed to receive event"));
    // The same wrong tide as above, but under the strict policy it fails at once instead of
    // waiting for the time-out.
    const auto strict = ExpectHeight(9, 1, 0);
    RivetEvents::PostEvent(TideEvent{.Height = 8});
    Wait(0.1);
    EXPECT_THAT(FailureOf(strict), HasSubstr("it failed the predicate"));
}

TEST_F(RivetFramework, KeepsTheLastTenEvents) {
    Begin();
    // Eleven events, 0 to 10, for ten places: the 0 is pushed out and the 1 is the oldest left.
    // With a time-out of 0 the answer must be there without a frame.
    for (int height = 0; height <= 10; ++height) RivetEvents::PostEvent(TideEvent{.Height = height});
    const auto filter = ExpectEventPredicatePolicy::FilterOnFalse;
    EXPECT_TRUE(ExpectHeight(1, 0, 1, filter).IsDone());
    EXPECT_THAT(FailureOf(ExpectHeight(0, 0, 1, filter)), HasSubstr("Failed to receive event"));
}

TEST_F(RivetFramework, GivesStepsWhatDataSays) {
    Begin();
    const auto sail = [this](const TestActionProperties& properties) {
        const auto action = registrar.GetTestAction("SailAction").Create();
        return executioner.InvokeTestAction(action, properties);
    };
    // Text becomes a number, a number becomes text and a name becomes an enum value, which gives
    // "7 2.5 Calm".
    EXPECT_EQ(FailureOf(sail({{"Miles", "2.5"}, {"Ship", 7}, {"Sky", "Calm"}})), "");
    EXPECT_THAT(SailAction::s_trips, ElementsAre("7 2.5 Calm"));
    EXPECT_THAT(FailureOf(sail({{"Sky", 1}})), HasSubstr("Weather")) << "a number may mean another one by tomorrow";
    EXPECT_THAT(FailureOf(sail({{"Crew", 1}})), HasSubstr("Crew was not found in the cache"));
    // Still one trip: both bad sets were refused before Invoke ran.
    EXPECT_EQ(SailAction::s_trips.size(), 1u);
}

TEST_F(RivetFramework, TellsWhichInnerStepFailed) {
    Begin();
    const auto action = registrar.GetTestAction("FerryAction").Create();
    const auto sailing = executioner.InvokeTestAction(action);
    // No frame is stepped, so both inner trips have run to their end within the call.
    EXPECT_EQ(SailAction::s_trips.size(), 2u) << "the first failure was passed over";
    try {
        sailing.Result();
        ADD_FAILURE();
    } catch (...) {
        // The text has to hold the outer message as well as the inner reason, so that a reader
        // learns where it failed and why.
        const std::string text = RivetUtils::TextOf(std::current_exception());
        EXPECT_THAT(text, HasSubstr("The inner Test Action"));
        EXPECT_THAT(text, HasSubstr("Nobody sails now"));
    }
}

}  // namespace
}  // namespace Velmora::Rivet
