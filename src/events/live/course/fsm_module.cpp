/*
 * Runs an event's states on a state machine and turns its transitions into callbacks and inbox
 * news. States are added first, then Initialise starts the machine, and Update drives it from
 * there. The machine reports an entered state to OnEntered, which moves m_currentStateId along;
 * CurrentState depends on that id.
 */
#include "events/live/course/fsm_module.h"

#include <array>

#include "events/live/event_log.h"

namespace Velmora {

namespace {

// By category; the end of an event is no news.
constexpr std::array<const char*, 5> k_news{Notification::k_eventLoading, Notification::k_eventAnnouncing,
                                            Notification::k_eventStarted, Notification::k_eventEnding, ""};

void Call(const std::function<void()>& callback) {
    if (callback) callback();
}

}  // namespace

FSMModule::FSMModule(std::string name, const InboxModule& inbox) : m_name(std::move(name)), m_inbox(inbox) {
    m_machine.OnEnteredState.Add(this, &FSMModule::OnEntered);
}

void FSMModule::AddInitialState(const std::string& id, EventStateCategory category, Transitions transitions) {
    if (!m_machine.InitialStateID.empty()) {
        return EventLog().ErrorFormat("[EventService - FSM '{}'] Can't begin in '{}': it begins in '{}'", m_name, id,
                                      m_machine.InitialStateID);
    }
    // Set before AddState, so a second initial state is refused by the test above.
    m_machine.InitialStateID = id;
    AddState(id, category, {}, std::move(transitions));
}

void FSMModule::AddState(const std::string& id, EventStateCategory category, FSMState::Callbacks callbacks,
                         Transitions transitions) {
    // An empty id can't be a state, because an empty m_currentStateId means that nothing has been
    // entered yet.
    if (id.empty() || m_states.contains(id))
        return EventLog().ErrorFormat("[EventService - FSM '{}'] There is a state '{}' already", m_name, id);
    m_states.emplace(id, FSMState{id, category, std::move(callbacks)});
    m_machine.RegisterStates({{id, std::move(transitions)}});
}

void FSMModule::Initialise() {
    if (!m_states.contains(m_machine.InitialStateID))
        return EventLog().ErrorFormat("[EventService - FSM '{}'] There is no state to begin in", m_name);
    m_machine.Start();
    OnEntered(m_machine.InitialStateID);
}

void FSMModule::Update() {
    if (m_machine.CurrentStateID().empty()) return;
    m_machine.Update();
    // Looked up after the machine's update, so the callback belongs to the state reached by then,
    // not to the one before it.
    Call(CurrentState()->callbacks.onUpdate);
}

void FSMModule::OnEntered(const std::string& id) {
    const FSMState* left = CurrentState();
    const FSMState& entered = m_states.at(id);
    EventLog().VerboseFormat("[EventService - FSM '{}'] State transition: '{} > {}'.", m_name, m_currentStateId, id);
    // Moving between two states of one category is no news. The category's number is the index
    // into k_news, so both must keep the same order: Active is 2 and gives k_eventStarted.
    // Terminated is 4 and gives an empty type, which the inbox ignores.
    if (!left || left->Category != entered.Category)
        m_inbox.AddNotification(id, k_news[static_cast<std::size_t>(entered.Category)]);
    // During onExit CurrentState is still the old state, during onEnter already the new one.
    if (left) Call(left->callbacks.onExit);
    m_currentStateId = id;
    Call(entered.callbacks.onEnter);
}

}  // namespace Velmora
