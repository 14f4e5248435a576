#pragma once

#include "engine/base/ref.h"
#include "events/live/kzr_event.h"

namespace Velmora {

// What every type of event asks its controller.
template <class State>
class IKZREventControllerDelegate {
public:
    virtual ~IKZREventControllerDelegate() = default;
    virtual bool IsInitialized() const = 0;
    virtual void OnStateChanged(const std::string& eventId, State state) = 0;
};

// An event whose rules lie with a controller, which knows the player's progress. Its states are those of an
// enumeration, by whose names data calls them; until the controller is there, no rule holds.
//
//     AddState(SeasonState::Locked, Announcement, {{Ask(&ISeasonDelegate::CanBecomeActive), "Active"}});
template <class Delegate, class State>
class KZRTypedEvent : public KZREvent {
public:
    using KZREvent::KZREvent;

    Delegate* EventDelegate() const { return m_eventDelegate; }
    // It must outlive the event.
    void SetEventDelegate(Delegate* eventDelegate) { m_eventDelegate = eventDelegate; }

protected:
    using KZREvent::AddState;
    // Tells the controller when the event comes here.
    void AddState(State state, EventStateCategory category, FSMModule::Transitions transitions) {
        const auto tell = [this, state] {
            if (m_eventDelegate) m_eventDelegate->OnStateChanged(Id(), state);
        };
        KZREvent::AddState(std::string(engine::EnumName(state)), category, {.onEnter = tell}, std::move(transitions));
    }
    bool IsDelegateReady() const { return m_eventDelegate && m_eventDelegate->IsInitialized(); }
    // A question to the controller about this event, as a rule.
    auto Ask(bool (Delegate::*question)(const std::string& eventId)) const {
        return [this, question] { return IsDelegateReady() && (m_eventDelegate->*question)(Id()); };
    }

private:
    Delegate* m_eventDelegate = nullptr;
};

}  // namespace Velmora
