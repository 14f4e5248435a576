#pragma once

#include <array>
#include <cstddef>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/ref.h"

namespace engine {

// A list of handlers that are called in the order in which they were added.
// Handlers may add and remove handlers, themselves included: one added during a raise waits for the next raise,
// one removed is not called any more. Handlers of destroyed objects fall silent by themselves.
template <class... Args>
class Event {
public:
    Event() = default;
    Event(const Event&) {}  // A copy of an object does not take the original's listeners along.
    Event& operator=(const Event&) { return *this; }

    // event.Add(this, &QuitPopup::OnClosed)
    template <class Owner, class Class, class R, class... Taken>
    void Add(Owner* owner, R (Class::*method)(Taken...)) {
        Class* object = owner;
        AddHandler(owner, KeyOf(method), [object, method](Args... args) { Call(object, method, args...); });
    }
    // event.Add(this, [this](int coins) { ... }); removed with RemoveAll(this)
    template <class Owner, class Function>
        requires std::is_invocable_v<Function, Args...>
    void Add(Owner* owner, Function function) { AddHandler(owner, Key{}, std::move(function)); }

    template <class Owner, class Class, class R, class... Taken>
    void Remove(const Owner* owner, R (Class::*method)(Taken...)) {
        RemoveWhere([&](const Handler& handler) { return handler.owner == owner && handler.key == KeyOf(method); },
                    true);
    }
    void RemoveAll(const void* owner) {
        RemoveWhere([&](const Handler& handler) { return handler.owner == owner; }, false);
    }
    void Clear() {
        RemoveWhere([](const Handler&) { return true; }, false);
    }

    bool IsEmpty() const {
        if (m_handlers) {
            for (const auto& handler : m_handlers->list) {
                if (handler->IsLive()) return false;
            }
        }
        return true;
    }

    void Raise(Args... args) const {
        if (!m_handlers) return;
        // Held here, since a handler may destroy the event.
        const std::shared_ptr<Handlers> handlers = m_handlers;
        const Walk walk(*handlers);
        for (std::size_t i = 0, count = handlers->list.size(); i < count; ++i) {
            Handler& handler = *handlers->list[i];
            if (handler.IsLive()) handler.function(args...);
        }
    }
    void operator()(Args... args) const { Raise(args...); }

private:
    // A member function's own bytes: two of the same class are the same function when these are equal.
    using Key = std::array<std::byte, 2 * sizeof(void*)>;

    struct Handler {
        const void* owner;
        Key key;
        std::function<void(Args...)> function;
        LifeWatch life;
        bool removed = false;
        bool IsLive() const { return !removed && (!life.WasGiven() || life.IsAlive()); }
    };
    struct Handlers {
        std::vector<std::unique_ptr<Handler>> list;
        int walks = 0;
        void Tidy() {
            if (walks == 0) std::erase_if(list, [](const auto& handler) { return !handler->IsLive(); });
        }
    };
    struct Walk {
        explicit Walk(Handlers& walked) : handlers(walked) { ++handlers.walks; }
        ~Walk() {
            --handlers.walks;
            handlers.Tidy();
        }
        Handlers& handlers;
    };

    template <class Method>
    static Key KeyOf(Method method) {
        static_assert(sizeof(Method) <= sizeof(Key));
        Key key{};
        std::memcpy(key.data(), &method, sizeof method);
        return key;
    }

    // Handlers may take fewer arguments than the event carries: none at all.
    template <class Class, class R, class... Taken>
    static void Call(Class* object, R (Class::*method)(Taken...), Args&... args) {
        if constexpr (sizeof...(Taken) == 0) (object->*method)();
        else (object->*method)(args...);
    }

    template <class Owner>
    void AddHandler(Owner* owner, Key key, std::function<void(Args...)> function) {
        LifeWatch life;
        if constexpr (std::is_convertible_v<Owner*, const Tracked*>) life = LifeWatch(owner);
        if (!m_handlers) m_handlers = std::make_shared<Handlers>();
        m_handlers->Tidy();
        m_handlers->list.push_back(
            std::make_unique<Handler>(Handler{owner, key, std::move(function), std::move(life)}));
    }

    template <class Predicate>
    void RemoveWhere(Predicate matches, bool onlyLast) {
        if (!m_handlers) return;
        for (auto handler = m_handlers->list.rbegin(); handler != m_handlers->list.rend(); ++handler) {
            if ((*handler)->removed || !matches(**handler)) continue;
            (*handler)->removed = true;
            if (onlyLast) break;
        }
        m_handlers->Tidy();
    }

    std::shared_ptr<Handlers> m_handlers;
};

}  // namespace engine
