#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>

#include "core/utils/date_time.h"
#include "engine/base/event.h"

namespace Velmora::Rivet {

// Something that the game has done and that a test may wait for; the kinds stand in rivet_event_defs.h.
struct RivetEvent {
    DateTime Time;  // when it was posted
    DESCRIBE(RivetEvent, (), Time)
};

// An event of any kind.
struct PostedEvent {
    std::string Type;  // the full name of its class
    std::shared_ptr<RivetEvent> Event;
    std::string Text;  // all that it says, for people

    // None for an event of another class, derived ones included.
    template <class T>
    const T* As() const {
        return Type == engine::TypeName<T>() ? static_cast<const T*>(Event.get()) : nullptr;
    }
};

// The last few events, the oldest first.
class EventQueue {
public:
    static constexpr std::size_t k_fixedSize = 10;

    void Append(PostedEvent event) {
        m_events.push_back(std::move(event));
        if (m_events.size() > k_fixedSize) m_events.pop_front();
    }
    auto begin() const { return m_events.begin(); }
    auto end() const { return m_events.end(); }

private:
    std::deque<PostedEvent> m_events;
};

// Where the game tells what it does. Whoever waits for something hears of it, and may look at what has just happened.
class RivetEvents {
public:
    engine::Event<const PostedEvent&> EventPosted;

    // Nothing happens while there is nobody to tell.
    template <class T>
    static void PostEvent(T event) {
        if (m_instance) m_instance->PostEventSelf(std::move(event));
    }
    // A listener that fails is logged, and never disturbs the game.
    template <class T>
    void PostEventSelf(T event) {
        const auto posted = std::make_shared<T>(std::move(event));
        Post({engine::TypeName<T>(), posted, {}}, [&posted] { return engine::ToJson(*posted); });
    }

    // For who comes a moment late.
    const EventQueue& LastEvents() const { return m_eventQueue; }

    // Events go to this hub from now on, also when whoever made it is gone.
    static void Initialize(std::shared_ptr<RivetEvents> hub) { m_instance = std::move(hub); }

private:
    void Post(PostedEvent event, const std::function<engine::JsonValue()>& write);

    static inline std::shared_ptr<RivetEvents> m_instance;
    EventQueue m_eventQueue;
};

}  // namespace Velmora::Rivet
