/*
 * Lets tests act on the running game from coroutines that look again frame by frame instead of
 * blocking. Posted events go through OnEventPosted to the matching entries in m_expectedEvents;
 * ExpectPosted collects them in a queue and judges them when it next runs. Method calls look up a
 * key in the registrar, wait until the owner lives, and then call through the stored pointer.
 * Initialize has to come first, since it supplies the registrar and the event source, and failures
 * of a wait or lookup surface as exceptions.
 */
#include "autotest/framework/rivet_executioner.h"

#include <cmath>
#include <deque>

#include "autotest/framework/base_test_action.h"
#include "autotest/hooks/rivet_exceptions.h"
#include "autotest/hooks/rivet_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora::Rivet {

namespace {

// How far a timeout may be from -1 and still mean endless, as floats are not compared exactly.
constexpr float k_tolerance = 0.0001f;

// Real seconds since it was made; -1 never ends.
class Patience {
public:
    explicit Patience(float timeout) : m_timeout(timeout) {}
    float Elapsed() const { return static_cast<float>(engine::Time::RealNow() - m_start); }
    // A timeout of 0 is over at the first question, and so is a negative one other than -1.
    bool IsOver() const { return !IsEndless(m_timeout) && Elapsed() >= m_timeout; }
    static bool IsEndless(float timeout) { return std::abs(timeout + 1) < k_tolerance; }

private:
    float m_timeout;
    double m_start = engine::Time::RealNow();
};

}  // namespace

void RivetExecutioner::Initialize(RivetRegistrar& registrar, RivetTestRunner* testRunner,
                                  std::shared_ptr<RivetEvents> events) {
    m_registrar = &registrar;
    m_testRunner = testRunner;
    m_events = std::move(events);
    m_events->EventPosted.Add(this, &RivetExecutioner::OnEventPosted);
}

// m_events is null when Initialize never ran, yet the destructor still comes here.
void RivetExecutioner::Dispose() {
    if (m_events) m_events->EventPosted.Remove(this, &RivetExecutioner::OnEventPosted);
}

// --- events

void RivetExecutioner::OnEventPosted(const PostedEvent& event) {
    // Whoever hears what he waited for may expect the next thing at once.
    for (const Expectation& expected : std::vector<Expectation>(m_expectedEvents)) {
        // Types are matched by name. ExpectEvent takes that name from engine::TypeName<T> and
        // relies on the match when it later reads the event as T. The copied list shares
        // ownership, so an expectation that a callback removes stays valid until the loop ends.
        if (expected->Type == event.Type) expected->InvokeCallback(event);
    }
}

// The expectation stays in the list until RemoveExpectedEvent is called with the returned pointer.
// Past events are delivered before this returns, so the callback must be ready to run at once.
RivetExecutioner::Expectation RivetExecutioner::AddExpectedEvent(const std::string& type, Callback callback,
                                                                 float checkInPast) {
    const auto expectation = std::make_shared<ExpectedEvent>();
    expectation->Type = type;
    expectation->OnReceived.Add(this, std::move(callback));
    m_expectedEvents.push_back(expectation);
    if (checkInPast <= 0) return expectation;
    const DateTime now = DateTime::Now();
    for (const PostedEvent& event : m_events->LastEvents()) {
        const TimeSpan age = now - event.Event->Time;
        // The limit itself still counts: with checkInPast 2, events 1.5 and 2 seconds old are
        // delivered, one 3 seconds old is not.
        if (event.Type != type || TotalSeconds(age) > checkInPast) continue;
        RivetUtils::LogVerbose(fmt::format("Event {} was invoked {} seconds in the past", type, FormatTimeSpan(age)));
        expectation->InvokeCallback(event);
    }
    return expectation;
}

// Returns the first event that isRight accepts, with the seconds waited. Under FailOnFalse the
// first rejected event ends the wait with an exception; under FilterOnFalse it is dropped and the
// wait goes on.
engine::Task<TestEventResult<PostedEvent>> RivetExecutioner::ExpectPosted(
    std::string type, std::function<bool(const PostedEvent&)> isRight, float timeout, float checkInPast,
    ExpectEventPredicatePolicy policy) {
    // Patience would take -5 as already over, so other negative values are refused instead of
    // failing as a timeout.
    if (timeout < 0 && !Patience::IsEndless(timeout))
        throw std::invalid_argument("Timeout must be -1, or more than 0.");
    if (checkInPast < 0) throw std::invalid_argument("checkInPast must be 0, or more.");
    RivetUtils::LogVerbose("Expecting event " + type + "...");
    // Several may come within a frame, and the one that is waited for may be any of them.
    const auto received = std::make_shared<std::deque<PostedEvent>>();
    // The callback shares ownership of the queue, so a late call from OnEventPosted's copied list
    // still finds it alive after this coroutine has ended.
    const Callback keep = [received](const PostedEvent& event) { received->push_back(event); };
    const Expectation expectation = AddExpectedEvent(type, keep, checkInPast);
    const Patience patience(timeout);
    while (true) {
        for (; !received->empty(); received->pop_front()) {
            if (isRight(received->front())) {
                RemoveExpectedEvent(expectation);
                RivetUtils::LogVerbose("Received event " + type + "!");
                co_return TestEventResult<PostedEvent>{patience.Elapsed(), received->front()};
            }
            // continue still runs pop_front, so the rejected event leaves the queue and the next
            // one is judged in the same frame.
            if (policy == ExpectEventPredicatePolicy::FilterOnFalse) continue;
            RemoveExpectedEvent(expectation);
            const auto event = std::make_exception_ptr(RivetException("it was " + received->front().Text));
            throw RivetTestEventFailedException(
                fmt::format("Received the event {} in {}, but it failed the predicate and ExpectEventPredicatePolicy "
                            "is set to FailOnFalse.",
                            type, patience.Elapsed()),
                event);
        }
        // Asked only after the queue is empty: an event that came in the last frame still counts,
        // and a timeout of 0 still judges the events from the past.
        if (patience.IsOver()) break;
        co_await engine::NextFrame();
    }
    RemoveExpectedEvent(expectation);
    throw RivetTestEventFailedException(
        fmt::format("Failed to receive event {} in the given timeout {}s", type, timeout));
}

// --- methods and steps

engine::Task<TestMethodResult> RivetExecutioner::InvokeTestMethod(std::string key, float timeout,
                                                                  float waitBeforeInvoking,
                                                                  TestModule::Parameters parameters) {
    const TestMethodMeta* method = m_registrar->TryGetTestMethod(key);
    if (!method)
        throw RivetTestMethodFailedException("Could not find test method " + key + " in cache. Do we need a rescan?");
    RivetUtils::LogVerbose("Waiting for " + method->OwnerName + " so we can invoke TestMethod " + key + "...");
    // Static methods have no owner to wait for and are called with a null instance. For the others
    // `timeout` covers only this wait, not the pause that follows.
    if (!method->IsStatic()) {
        const auto waiting = WaitForInstance(*method->TestableInstance, timeout);
        co_await waiting;
    }
    if (waitBeforeInvoking > 0) co_await engine::RealSeconds(waitBeforeInvoking);
    // A pause is long enough for it to go, or for another one to take its place.
    method->MethodInfo.call(method->IsStatic() ? nullptr : &method->TestableInstance->Instance(), parameters);
    RivetUtils::LogVerbose("Invoked " + key + "!");
    co_return TestMethodResult();
}

// Looks once per frame until the owner has an instance. The second IsAlive decides, not the clock,
// so an instance that appears just as time runs out is still accepted.
engine::Task<engine::Tracked*> RivetExecutioner::WaitForInstance(const RivetTestableInstance& owner, float timeout) {
    const Patience patience(timeout);
    while (!owner.IsAlive() && !patience.IsOver()) co_await engine::NextFrame();
    if (!owner.IsAlive())
        throw RivetException(fmt::format("Timed out waiting for {} in {} seconds", owner.Name, timeout));
    RivetUtils::LogVerbose(fmt::format("{} available after {}", owner.Name, patience.Elapsed()));
    co_return &owner.Instance();
}

// The action gets its registrar, runner and executioner before its properties, and both before it
// is invoked. Without properties SetProperties is not called at all.
engine::Task<TestActionResult> RivetExecutioner::InvokeTestAction(std::shared_ptr<BaseTestAction> action,
                                                                  std::optional<TestActionProperties> properties) {
    action->Initialize(*m_registrar, m_testRunner, *this);
    if (properties) action->SetProperties(*properties);
    const auto running = action->InvokeWrapped();
    co_await running;
    co_return TestActionResult();
}

}  // namespace Velmora::Rivet
