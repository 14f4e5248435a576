#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "autotest/framework/test_libraries.h"
#include "autotest/hooks/rivet_events.h"
#include "autotest/hooks/rivet_registrar.h"
#include "engine/base/task.h"

namespace Velmora::Rivet {

class BaseTestAction;
class RivetTestRunner;

// What an event that was waited for means when it is not the right one.
enum class ExpectEventPredicatePolicy { FailOnFalse, FilterOnFalse };

enum class TestMethodResultEnum {
    SUCCESS,
    FAILED_INVALID_PARAMS,
    FAILED_UNKNOWN,
    FAILED_METHOD_EXCEPTION,
    FAILED_NO_METHOD,
    FAILED_TIMEOUT
};
// Failures come as exceptions, so that nobody can pass them over.
struct TestMethodResult {
    TestMethodResultEnum Result = TestMethodResultEnum::SUCCESS;
    std::exception_ptr Exception;
};
struct TestActionResult {};

template <class T>
struct TestEventResult {
    float Time;  // seconds waited
    T Event;
};

// Somebody waits for events of one type.
struct ExpectedEvent {
    std::string Type;
    engine::Event<const PostedEvent&> OnReceived;

    void InvokeCallback(const PostedEvent& event) const { OnReceived.Raise(event); }
};

// The tests' hand in the running game: it calls methods of living objects, runs steps, and waits for what the game
// tells. All seconds are real ones, and -1 means without end.
class RivetExecutioner : public engine::Tracked {
public:
    using Callback = std::function<void(const PostedEvent&)>;
    using Expectation = std::shared_ptr<ExpectedEvent>;

    ~RivetExecutioner() override { Dispose(); }
    void Initialize(RivetRegistrar& registrar, RivetTestRunner* testRunner, std::shared_ptr<RivetEvents> events);
    void Dispose();

    // Every event of this type from now on, and those of the last `checkInPast` seconds.
    Expectation AddExpectedEvent(const std::string& type, Callback callback, float checkInPast);
    void RemoveExpectedEvent(const Expectation& expectation) { std::erase(m_expectedEvents, expectation); }

    template <class T>
    engine::Task<TestEventResult<T>> ExpectEvent(
        std::function<bool(const T&)> predicate = {}, float timeout = -1, float checkInPast = 0,
        ExpectEventPredicatePolicy policy = ExpectEventPredicatePolicy::FailOnFalse) {
        const std::function<bool(const PostedEvent&)> isRight = [predicate](const PostedEvent& event) {
            return !predicate || predicate(*event.As<T>());
        };
        const auto waiting = ExpectPosted(engine::TypeName<T>(), isRight, timeout, checkInPast, policy);
        const TestEventResult<PostedEvent> found = co_await waiting;
        co_return TestEventResult<T>{found.Time, *found.Event.As<T>()};
    }

    engine::Task<TestMethodResult> InvokeTestMethod(std::string key, float timeout = -1, float waitBeforeInvoking = 0,
                                                    TestModule::Parameters parameters = {});
    engine::Task<engine::Tracked*> WaitForInstance(const RivetTestableInstance& owner, float timeout = -1);
    engine::Task<TestActionResult> InvokeTestAction(std::shared_ptr<BaseTestAction> action,
                                                    std::optional<TestActionProperties> properties = {});

private:
    engine::Task<TestEventResult<PostedEvent>> ExpectPosted(std::string type,
                                                            std::function<bool(const PostedEvent&)> isRight,
                                                            float timeout, float checkInPast,
                                                            ExpectEventPredicatePolicy policy);
    void OnEventPosted(const PostedEvent& event);

    RivetRegistrar* m_registrar = nullptr;
    RivetTestRunner* m_testRunner = nullptr;
    std::shared_ptr<RivetEvents> m_events;
    std::vector<Expectation> m_expectedEvents;
};

}  // namespace Velmora::Rivet
