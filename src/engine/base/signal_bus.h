#pragma once

#include <memory>
#include <typeindex>
#include <unordered_map>

#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/base/log.h"

namespace engine {

// Carries signals, which are plain records, from whoever fires them to all who listen, at once and on the same thread.
// A signal is declared before its use, so that a misspelt or forgotten one is noticed.
//
//     bus.Declare<LevelWonSignal>();
//     bus.Subscribe<LevelWonSignal>(this, &Tracker::OnLevelWon);
//     bus.Handle<LevelWonSignal>(container, &AnalyticsHelper::OnLevelWon);   // the handler is made when first needed
//     bus.Fire(LevelWonSignal{12});
//
// A scene's bus also passes on to the listeners of the project's.
class SignalBus {
public:
    explicit SignalBus(SignalBus* parent = nullptr) : m_parent(parent) {}

    template <class Signal>
    void Declare() {
        m_signals.try_emplace(typeid(Signal), std::make_unique<Listeners<Signal>>());
    }

    template <class Signal, class Owner, class Handler>
    void Subscribe(Owner* owner, Handler handler) {
        if (auto* event = Find<Signal>()) event->Add(owner, handler);
        else Log::Error("{} was never declared, so nobody can subscribe to it", TypeName<Signal>());
    }
    template <class Signal, class Service, class Argument>
    void Handle(Container& container, void (Service::*method)(Argument)) {
        Subscribe<Signal>(this,
                          [&container, method](const Signal& signal) { (container.Get<Service>().*method)(signal); });
    }
    template <class Signal>
    void Unsubscribe(const void* owner) {
        if (auto* event = Find<Signal>()) event->RemoveAll(owner);
    }
    template <class Signal>
    void Fire(const Signal& signal) {
        if (auto* event = Find<Signal>()) event->Raise(signal);
        else Log::Error("{} was fired but never declared", TypeName<Signal>());
    }

private:
    struct AnyListeners {
        virtual ~AnyListeners() = default;
    };
    template <class Signal>
    struct Listeners : AnyListeners {
        Event<const Signal&> event;
    };
    template <class Signal>
    Event<const Signal&>* Find() {
        const auto found = m_signals.find(typeid(Signal));
        if (found != m_signals.end()) return &static_cast<Listeners<Signal>&>(*found->second).event;
        return m_parent ? m_parent->Find<Signal>() : nullptr;
    }

    SignalBus* m_parent;
    std::unordered_map<std::type_index, std::unique_ptr<AnyListeners>> m_signals;
};

}  // namespace engine
