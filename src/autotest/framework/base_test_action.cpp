/*
 * Holds the common machinery of test steps: making one, filling its fields from data, and the
 * calls, waits and failures that its Invoke is written with. A step is made by Create, which ties
 * it to its metadata, and needs Initialize before it can call methods, play other steps or expect
 * events, since these go through the executioner. Data passes through the converters in
 * TestActionKinds and is then read into the field. Failures travel as exceptions, which
 * InvokeAction alone may swallow when told to.
 */
#include "autotest/framework/base_test_action.h"

#include <algorithm>
#include <charconv>
#include <cmath>

#include "autotest/hooks/rivet_exceptions.h"
#include "autotest/hooks/rivet_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora::Rivet {

// The step keeps a bare pointer to this metadata, so the metadata must outlive it. SetProperties
// relies on that pointer, which is why steps should be made here and not directly.
std::shared_ptr<BaseTestAction> TestActionMeta::Create() const {
    auto action = Type.make();
    action->MetaData = this;
    return action;
}

// Only addresses are kept, so the registrar and executioner must outlive the step. The runner is
// taken as a pointer and may be null.
void BaseTestAction::Initialize(RivetRegistrar& registrar, RivetTestRunner* testRunner, RivetExecutioner& executioner) {
    m_registrar = &registrar;
    m_testRunner = testRunner;
    m_executioner = &executioner;
}

void BaseTestAction::SetProperties(const TestActionProperties& properties) {
    // Properties are set one by one, so when one of them throws, those before it have already been
    // written. Fields that data does not name keep their defaults.
    for (const auto& [key, value] : properties) {
        const auto known = std::ranges::find(MetaData->Properties, key, &TestActionPropertyMeta::Name);
        if (known == MetaData->Properties.end())
            throw RivetException("The property provided to TestAction " + MetaData->Name + ": " + key +
                                 " was not found in the cache. Do we need a rescan?");
        const engine::JsonValue converted = known->Type(value);
        // Register sets fields and self together, and only for a class with k_properties. The
        // check below therefore also keeps self from being called where there is none.
        const engine::TypeInfo* fields = MetaData->Type.fields;
        const engine::FieldInfo* field = fields ? fields->FindField(key) : nullptr;
        if (!field)
            throw RivetException("The property " + key + " in TestAction " + MetaData->Name +
                                 " is in the cache, but not found in the instance of " + Name() +
                                 ". Do we need a rescan?");
        // A reader for each property, named after step and key, makes a complaint point at the
        // exact value.
        engine::JsonReader reader(MetaData->Name + "." + key);
        field->type->read(field->In(MetaData->Type.self(*this)), converted, reader);
        reader.ThrowProblems();
    }
}

// The result is an empty one that only says the step came to its end; a failure leaves as the
// exception thrown by Invoke.
engine::Task<TestActionResult> BaseTestAction::InvokeWrapped() {
    const engine::Task<> running = Invoke();
    co_await running;
    co_return TestActionResult();
}

// --- what steps are made of

engine::Task<TestMethodResult> BaseTestAction::InvokeMethod(std::string key, float timeout, float waitBeforeInvoking,
                                                            TestModule::Parameters parameters) {
    // Scaled turns -1 into 60 seconds before stretching: at a BaseTimeScale of 2, -1 becomes 120
    // and 5 becomes 10. The wait before the call has no such special value and is only multiplied.
    return m_executioner->InvokeTestMethod(std::move(key), Scaled(timeout, m_defaultTestActionTimeout),
                                           waitBeforeInvoking * BaseTimeScale, std::move(parameters));
}

engine::Task<std::optional<TestActionResult>> BaseTestAction::InvokeAction(
    std::string type, std::optional<TestActionProperties> properties, TestActionFailurePolicy failurePolicy) {
    // Stands outside the try, so a type that cannot be looked up or made throws even under
    // IgnoreFail. The coroutine holds the step until it has finished.
    const std::shared_ptr<BaseTestAction> action = m_registrar->GetTestAction(type).Create();
    std::exception_ptr error;
    try {
        const auto running = m_executioner->InvokeTestAction(action, std::move(properties));
        co_return co_await running;
    } catch (...) { error = std::current_exception(); }
    // Fail wraps this once more, so the chain reads from the outer step's failure through the
    // inner step's name down to the original error.
    if (failurePolicy == TestActionFailurePolicy::ThrowFail)
        Fail(std::make_exception_ptr(RivetInnerTestActionFailedException(
            "The inner Test Action " + type + " failed, and failure policy is set to ThrowFail.", error)));
    RivetUtils::LogVerbose("Test action " + type + " failed, but its policy is set to IgnoreFail so moving on.");
    if (RivetUtils::Verbose) RivetUtils::LogException(error);
    co_return std::nullopt;
}

engine::Task<RivetEventDefs::EventNotifier::EventNotifierReceivedEvent> BaseTestAction::ExpectEventNotifier(
    std::string id, float timeout) {
    using Notice = RivetEventDefs::EventNotifier::EventNotifierReceivedEvent;
    RivetUtils::LogVerbose("Expecting EventNotifier event " + id);
    const std::function<bool(const Notice&)> isRight = [id](const Notice& notice) { return notice.EventID == id; };
    // All notices share one event type and differ only in their ID, so others must be passed over
    // instead of failing the wait, hence FilterOnFalse.
    const auto waiting = ExpectEvent<Notice>(isRight, timeout, ExpectEventPredicatePolicy::FilterOnFalse);
    try {
        co_return co_await waiting;
    } catch (const RivetTestEventFailedException&) {
        // Names the missing notice, which the original error cannot be relied on to do, and keeps
        // that error as the cause. Other kinds of exception pass through unchanged.
        throw RivetTestEventFailedException("Nobody has told of " + id, std::current_exception());
    }
}

engine::Task<> BaseTestAction::ExpectEventNotifierAndWait(std::string id, float seconds) {
    const auto waiting = ExpectEventNotifier(std::move(id));
    co_await waiting;
    const engine::Task<> pausing = Wait(seconds);
    co_await pausing;
}

engine::Task<> BaseTestAction::Wait(float seconds) { co_await engine::RealSeconds(seconds * BaseTimeScale); }

engine::Task<> BaseTestAction::UntilWithTimeout(std::function<bool()> condition, float timeout) {
    const float seconds = Scaled(timeout, m_defaultTestActionTimeout);
    const double start = engine::Time::RealNow();
    // The condition is tried before the clock, once a frame. One that already holds passes even
    // with a timeout of 0, and one that comes true in the very frame when time runs out still
    // counts.
    while (!condition()) {
        if (engine::Time::RealNow() - start >= seconds)
            Fail(fmt::format("UntilWithTimeout was not satisfied before the timeout of {}", seconds));
        co_await engine::NextFrame();
    }
}

void BaseTestAction::Expect(bool condition) {
    if (!condition) Fail(std::make_exception_ptr(RivetExpectFailedException("Condition was false")));
}

void BaseTestAction::Fail(const std::exception_ptr& cause) {
    throw RivetTestActionFailedException("Test Action failed due to exception", cause);
}

void BaseTestAction::Fail(const std::string& reason) { throw RivetTestActionFailedException(reason); }

// --- values from data

namespace {

// The value is shown as JSON, so text keeps its quotes and can be told from a number in the
// message.
[[noreturn]] void Refuse(const engine::JsonValue& value, std::string_view wanted) {
    throw engine::DataError(fmt::format("{} is no {}", value.dump(), wanted));
}

}  // namespace

engine::JsonValue TestActionKinds::NameOnly(const engine::JsonValue& value, const std::string& type,
                                            bool (*isName)(std::string_view)) {
    if (!value.is_string() || !isName(value.get_ref<const std::string&>())) Refuse(value, "name of " + type);
    return value;
}

// Null passes through as it is. A number becomes its JSON form, so 420 gives the text 420, while
// lists and objects are refused.
engine::JsonValue TestActionKinds::ToText(const engine::JsonValue& value) {
    if (value.is_string() || value.is_null()) return value;
    if (value.is_boolean()) return value.get<bool>() ? "True" : "False";
    if (!value.is_number()) Refuse(value, "text");
    return value.dump();
}

engine::JsonValue TestActionKinds::ToFlag(const engine::JsonValue& value) {
    if (value.is_boolean()) return value;
    // Any number but 0 means yes, so 0.5 does as well.
    if (value.is_number()) return value.get<double>() != 0;
    // Only these four spellings are taken as text: TRUE, 1 in quotes or a null are refused.
    if (value == "True" || value == "true") return true;
    if (value != "False" && value != "false") Refuse(value, "yes or no");
    return false;
}

engine::JsonValue TestActionKinds::ToNumber(const engine::JsonValue& value, bool isWhole) {
    double number = 0;
    if (value.is_boolean()) number = value.get<bool>();
    else if (value.is_number()) number = value.get<double>();
    else if (value.is_string()) {
        const auto& text = value.get_ref<const std::string&>();
        const char* end = text.data() + text.size();
        // The whole text must be a number: from_chars skips no leading blanks and takes no plus
        // sign, and the check on the end refuses 12px. Empty text and numbers too large for a
        // double come back as errors.
        const auto [read, error] = std::from_chars(text.data(), end, number);
        if (error != std::errc{} || read != end) Refuse(value, "number");
    } else {
        Refuse(value, "number");
    }
    if (!isWhole) return number;
    // Halves round away from zero, so 2.5 becomes 3 and -2.5 becomes -3. As the value goes through
    // a double, whole numbers are sure to be exact only up to 2 to the power of 53.
    return static_cast<std::int64_t>(std::llround(number));
}

}  // namespace Velmora::Rivet
