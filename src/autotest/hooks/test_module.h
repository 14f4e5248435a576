#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>
#include <typeindex>
#include <vector>

#include "autotest/hooks/rivet_cache_model.h"
#include "engine/base/ordered_map.h"
#include "engine/base/ref.h"

namespace Velmora::Rivet {

class BaseTestAction;

// What test data can name and the program has: methods that tests may call, kinds of steps, and types of their
// properties. Everything enters itself when the program starts.
class TestModule {
public:
    using Parameters = std::vector<std::any>;
    struct Method {
        std::function<void(engine::Tracked* owner, const Parameters& parameters)> call;
        bool isStatic = false;  // needs no owner
    };
    // A class with such methods, under the name that test data knows it by; it may be called otherwise by now.
    struct Owner {
        std::string name;
        std::type_index type;
        engine::OrderedMap<std::string, Method> methods;
    };
    struct Action {
        std::string category;  // under which testers look for it
        RawTestActionMeta description;
        const engine::TypeInfo* fields;  // none without properties
        std::function<std::shared_ptr<BaseTestAction>()> make;
        std::function<void*(BaseTestAction&)> self;  // as its own class, which the description counts from
    };
    // Gives a value as the type wants it, or throws.
    using Convert = std::function<engine::JsonValue(const engine::JsonValue&)>;

    explicit TestModule(std::string name) : m_name(std::move(name)) {}
    // The game's own.
    static TestModule& Default();

    // Adds a class: module.Add<InputService>("Velmora.CoreFramework.InputService")
    //                     .Method("SpoofPinchZoom", &InputService::SpoofPinchZoom);
    template <class T>
    class Adder;
    template <class T>
    Adder<T> Add(const std::string& name);
    void Add(Action action) { m_actions.push_back(std::move(action)); }
    void Add(const std::string& type, Convert convert) { m_valueTypes[type] = std::move(convert); }

    const std::string& Name() const { return m_name; }
    const Owner* FindOwner(const std::string& name) const;
    const Owner* FindOwner(std::type_index type) const;
    const Action* FindAction(const std::string& name) const;
    const Convert* FindValueType(const std::string& name) const { return m_valueTypes.Find(name); }
    const std::vector<Action>& Actions() const { return m_actions; }
    // All that there is, by name.
    RivetCacheModel Scan() const;

private:
    std::string m_name;
    std::vector<std::shared_ptr<Owner>> m_owners;
    std::vector<Action> m_actions;
    engine::OrderedMap<std::string, Convert> m_valueTypes;
};

template <class T>
class TestModule::Adder {
public:
    explicit Adder(Owner& owner) : m_owner(owner) {}

    template <class Class, class R, class... Args>
    Adder& Method(const std::string& name, R (Class::*method)(Args...)) {
        return AddCall(name, false, [method](engine::Tracked* owner, const Parameters& parameters) {
            T& object = dynamic_cast<T&>(*owner);
            Call<Args...>([&](auto&&... values) { (object.*method)(std::forward<decltype(values)>(values)...); },
                          parameters, std::index_sequence_for<Args...>());
        });
    }
    template <class R, class... Args>
    Adder& Method(const std::string& name, R (*function)(Args...)) {
        return AddCall(name, true, [function](engine::Tracked*, const Parameters& parameters) {
            Call<Args...>([&](auto&&... values) { function(std::forward<decltype(values)>(values)...); }, parameters,
                          std::index_sequence_for<Args...>());
        });
    }

private:
    Adder& AddCall(const std::string& name, bool isStatic,
                   std::function<void(engine::Tracked*, const Parameters&)> call) {
        m_owner.methods[name] = {std::move(call), isStatic};
        return *this;
    }
    template <class... Args, class Function, std::size_t... I>
    static void Call(Function function, const Parameters& parameters, std::index_sequence<I...>) {
        if (parameters.size() != sizeof...(Args))
            throw std::invalid_argument(
                fmt::format("the method takes {} values, not {}", sizeof...(Args), parameters.size()));
        function(Value<Args>(parameters[I])...);
    }
    // An object that the method is to change or keep comes as std::ref(object).
    template <class Arg>
    static decltype(auto) Value(const std::any& value) {
        using Plain = std::remove_cvref_t<Arg>;
        if constexpr (std::is_lvalue_reference_v<Arg> && !std::is_const_v<std::remove_reference_t<Arg>>)
            return std::any_cast<std::reference_wrapper<Plain>>(value).get();
        else return std::any_cast<const Plain&>(value);
    }

    Owner& m_owner;
};

template <class T>
TestModule::Adder<T> TestModule::Add(const std::string& name) {
    m_owners.push_back(std::make_shared<Owner>(Owner{name, typeid(T), {}}));
    return Adder<T>(*m_owners.back());
}

}  // namespace Velmora::Rivet
