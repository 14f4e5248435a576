#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <type_traits>
#include <typeinfo>

#include "engine/base/ref.h"

namespace Velmora {

// A method of an object that can be called later. Two callbacks for the same object and method are equal, so that
// whoever registered one can take it back with a new one: Callback<>(this, &Clock::Update).
template <class... Args>
class Callback {
public:
    template <class Owner, class Class>
    Callback(Owner* owner, void (Class::*method)(Args...))
        : m_type(&typeid(*owner)),
          m_call([object = static_cast<Class*>(owner), method](Args... args) { (object->*method)(args...); }) {
        static_assert(sizeof method <= sizeof m_method);
        std::memcpy(m_method.data(), &method, sizeof method);
        if constexpr (std::is_polymorphic_v<Owner>) m_target = dynamic_cast<void*>(owner);
        else m_target = owner;
        if constexpr (std::is_convertible_v<Owner*, const engine::Tracked*>) m_life = engine::LifeWatch(owner);
    }

    void operator()(Args... args) const { m_call(args...); }
    void* Target() const { return m_target; }
    const std::type_info& TargetType() const { return *m_type; }
    // False when the object is known to be gone.
    bool IsAlive() const { return !m_life.WasGiven() || m_life.IsAlive(); }
    bool operator==(const Callback& other) const { return m_target == other.m_target && m_method == other.m_method; }

private:
    void* m_target;
    const std::type_info* m_type;
    // The member function's own bytes: a method has no other value to compare.
    std::array<std::byte, 2 * sizeof(void*)> m_method{};
    std::function<void(Args...)> m_call;
    engine::LifeWatch m_life;
};

}  // namespace Velmora
