#pragma once

#include <array>
#include <functional>
#include <optional>
#include <string>

#include "autotest/framework/rivet_executioner.h"
#include "autotest/hooks/rivet_event_defs.h"

namespace Velmora::Rivet {

// How testers find a kind of step.
struct TestActionAttribute {
    const char* Category;
    const char* Name;
    const char* Description;
};
// The same for what the step can be told; `Field` is the name in data.
struct TestActionPropertyAttribute {
    const char* Field;
    const char* Name;
    const char* Description;
};

// A step of a test. It drives the game through methods that tests may call, waits for what the game tells, and fails by
// throwing. One is made for each time that the step is played.
//
//     class RingBellAction : public BaseTestAction {
//     public:
//         static constexpr TestActionAttribute k_attribute{"General", "Ring the bell", "Rings it as often as asked."};
//         static constexpr std::array k_properties{TestActionPropertyAttribute{"Times", "Times", "How often."}};
//         int Times = 0;
//         engine::Task<> Invoke() override;
//         DESCRIBE(RingBellAction, (), Times)
//     };
//     REGISTER_TEST_ACTION(RingBellAction);        // in the .cpp
//
// All seconds are real ones. Where a timeout is asked for, -1 means the usual minute.
class BaseTestAction {
public:
    virtual ~BaseTestAction() = default;

    float BaseTimeScale = 1;  // stretches every pause and timeout
    const TestActionMeta* MetaData = nullptr;

    std::string Name() const { return engine::TypeNameOf(typeid(*this)); }

    virtual void Initialize(RivetRegistrar& registrar, RivetTestRunner* testRunner, RivetExecutioner& executioner);
    // Throws where data names no property of the step, or gives it something else than it takes.
    void SetProperties(const TestActionProperties& properties);
    // Ends when the step has done its work.
    virtual engine::Task<> Invoke() = 0;
    engine::Task<TestActionResult> InvokeWrapped();

protected:
    // By default a moment passes before, as it does between what a player does.
    template <class... Parameters>
    engine::Task<TestMethodResult> InvokeTestMethod(const std::string& key, float timeout = -1,
                                                    float waitBeforeInvoking = 1, Parameters... parameters) {
        return InvokeMethod(key, timeout, waitBeforeInvoking, {std::any(parameters)...});
    }
    // Plays another step. None when it failed and may do so.
    template <class Action>
    engine::Task<std::optional<TestActionResult>> InvokeTestAction(
        std::optional<TestActionProperties> properties = {},
        TestActionFailurePolicy failurePolicy = TestActionFailurePolicy::ThrowFail) {
        return InvokeAction(engine::TypeNameOf(typeid(Action)), std::move(properties), failurePolicy);
    }
    // What happened half a second ago counts, too.
    template <class T>
    engine::Task<T> ExpectEvent(std::function<bool(const T&)> predicate = {}, float timeout = -1,
                                ExpectEventPredicatePolicy predicatePolicy = ExpectEventPredicatePolicy::FailOnFalse) {
        const float seconds = Scaled(timeout, m_defaultTestEventTimeout);
        const auto waiting =
            m_executioner->ExpectEvent<T>(std::move(predicate), seconds, k_lookBack * BaseTimeScale, predicatePolicy);
        const TestEventResult<T> found = co_await waiting;
        co_return found.Event;
    }
    // Waits for a notice on the game's notice board.
    engine::Task<RivetEventDefs::EventNotifier::EventNotifierReceivedEvent> ExpectEventNotifier(std::string id,
                                                                                                float timeout = -1);
    // The same, and a moment for what follows on the screen.
    engine::Task<> ExpectEventNotifierAndWait(std::string id, float seconds);
    engine::Task<> Wait(float seconds);
    engine::Task<> UntilWithTimeout(std::function<bool()> condition, float timeout = -1);
    static void Expect(bool condition);
    [[noreturn]] static void Fail(const std::exception_ptr& cause);
    [[noreturn]] static void Fail(const std::string& reason);

    // For steps that do only one of these: return Just(InvokeTestMethod(...));
    template <class T>
    static engine::Task<> Just(engine::Task<T> task) {
        co_await task;
    }

    RivetRegistrar& Registrar() const { return *m_registrar; }
    RivetTestRunner* TestRunner() const { return m_testRunner; }
    RivetExecutioner& Executioner() const { return *m_executioner; }
    float TestActionTimeout() const { return m_defaultTestActionTimeout; }

private:
    static constexpr float k_lookBack = 0.5f;

    float Scaled(float timeout, float usual) const { return (timeout == -1 ? usual : timeout) * BaseTimeScale; }
    engine::Task<TestMethodResult> InvokeMethod(std::string key, float timeout, float waitBeforeInvoking,
                                                TestModule::Parameters parameters);
    engine::Task<std::optional<TestActionResult>> InvokeAction(std::string type,
                                                               std::optional<TestActionProperties> properties,
                                                               TestActionFailurePolicy failurePolicy);

    float m_defaultTestActionTimeout = 60;
    float m_defaultTestEventTimeout = 60;
    RivetTestRunner* m_testRunner = nullptr;
    RivetExecutioner* m_executioner = nullptr;
    RivetRegistrar* m_registrar = nullptr;
};

// Lets data name a kind of step.
class TestActionKinds {
public:
    template <class Action>
    static bool Register() {
        TestModule::Action action{Action::k_attribute.Category,
                                  Describe(engine::TypeNameOf(typeid(Action)), Action::k_attribute),
                                  nullptr,
                                  [] { return std::make_shared<Action>(); },
                                  {}};
        if constexpr (requires { Action::k_properties; }) {
            action.fields = &engine::TypeOf<Action>();
            action.self = [](BaseTestAction& made) -> void* { return static_cast<Action*>(&made); };
            for (const TestActionPropertyAttribute& property : Action::k_properties)
                action.description.Properties.push_back(
                    {property.Field, property.Name, property.Description, TypeOfField<Action>(property.Field)});
        }
        TestModule::Default().Add(std::move(action));
        return true;
    }

    // A number for an enumeration may mean something else by tomorrow, so that it must be named.
    template <class T>
    static engine::JsonValue Convert(const engine::JsonValue& value) {
        if constexpr (std::is_enum_v<T>) return NameOnly(value, engine::TypeNameOf(typeid(T)), IsNameOf<T>);
        else if constexpr (std::is_same_v<T, std::string>) return ToText(value);
        else if constexpr (std::is_same_v<T, bool>) return ToFlag(value);
        else return ToNumber(value, std::is_integral_v<T>);
    }

private:
    static RawTestActionMeta Describe(std::string name, const TestActionAttribute& attribute) {
        return {std::move(name), attribute.Name, attribute.Description, {}};
    }
    template <class Action>
    static std::string TypeOfField(std::string_view field) {
        std::string type;
        using Members = boost::describe::describe_members<Action, boost::describe::mod_any_access>;
        boost::mp11::mp_for_each<Members>([&](auto member) {
            using Field = std::remove_reference_t<decltype(std::declval<Action&>().*decltype(member)::pointer)>;
            if (field != member.name) return;
            type = engine::TypeNameOf(typeid(Field));
            TestModule::Default().Add(type, &Convert<Field>);
        });
        return type;
    }
    template <class T>
    static bool IsNameOf(std::string_view name) {
        return engine::EnumFromName<T>(name).has_value();
    }
    static engine::JsonValue NameOnly(const engine::JsonValue& value, const std::string& type,
                                      bool (*isName)(std::string_view));
    static engine::JsonValue ToText(const engine::JsonValue& value);
    static engine::JsonValue ToFlag(const engine::JsonValue& value);
    static engine::JsonValue ToNumber(const engine::JsonValue& value, bool isWhole);
};

#define REGISTER_TEST_ACTION(Class) \
    [[maybe_unused]] static const bool k_testAction##Class = ::Velmora::Rivet::TestActionKinds::Register<Class>()

}  // namespace Velmora::Rivet
