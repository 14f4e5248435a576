/*
 * Moves through named states by their rules and runs the actions of those entered. States are
 * registered first, then Start looks up the targets of the rules, and only then can Update or the
 * actions run. Each rule followed raises OnEnteredState, through which the controller runs the new
 * state's actions before the next rule is tried.
 */
#include "core/utils/state_machine.h"

#include <stdexcept>

namespace Velmora::CoreFramework::StateManagement {

void StateMachine::RegisterStates(std::vector<State> states) {
    for (State& state : states) {
        const std::string id = state.ID();
        if (m_states.contains(id)) throw std::invalid_argument("two states are called \"" + id + "\"");
        m_states.emplace(id, std::move(state));
    }
}

void StateMachine::Start() {
    ResolveStateIDs();
    // An unknown initial id isn't reported here: the machine stays in no state, and the next step
    // that needs one throws.
    m_currentState = FindState(InitialStateID);
}

void StateMachine::ResolveStateIDs() {
    for (auto& [id, state] : m_states) {
        // An unknown target becomes null and throws only when its rule is followed.
        for (StateTransitionRule& rule : state.m_transitionRules) rule.nextState = FindState(rule.nextStateID);
    }
}

void StateMachine::Update() {
    while (ResolveTransitionRulesOnce()) {}
}

bool StateMachine::ResolveTransitionRulesOnce() {
    for (const StateTransitionRule& rule : CurrentState().TransitionRules()) {
        if (!rule.predicate()) continue;
        if (!rule.nextState) {
            // The names are copied first, because the current state is given up before the throw.
            const std::string from = m_currentState->ID(), to = rule.nextStateID;
            m_currentState = nullptr;
            throw std::logic_error("state \"" + from + "\" leads to \"" + to + "\", which does not exist");
        }
        // The state changes before the event, so listeners already see the new one.
        m_currentState = rule.nextState;
        NotifyStateEntered();
        return true;
    }
    return false;
}

void StateMachine::NotifyStateEntered() { OnEnteredState.Raise(CurrentState().ID()); }

const State& StateMachine::CurrentState() const {
    if (!m_currentState) {
        throw std::logic_error("the state machine is in no state; it starts in \"" + InitialStateID + "\"");
    }
    return *m_currentState;
}

void StateMachineController::PopulateStates(const std::string& initialStateID, std::vector<State> states,
                                            StateActions stateActions) {
    m_machine.InitialStateID = initialStateID;
    m_machine.RegisterStates(std::move(states));
    m_stateActions = std::move(stateActions);
}

void StateMachineController::InvokeStateActionsOnce() {
    // Before the start the id is empty and isn't found among the states.
    if (!m_machine.States().contains(m_machine.CurrentStateID())) {
        throw std::logic_error("state actions need a machine that was started");
    }
    const auto* actions = m_stateActions.Find(m_machine.CurrentStateID());
    if (!actions) return;
    for (const StateAction& action : *actions) action();
}

void StateMachineController::InvokeStateActionsUntilSettled() {
    InvokeStateActionsOnce();
    // Actions of the states entered from here on run inside Update, through the event.
    m_machine.Update();
}

}  // namespace Velmora::CoreFramework::StateManagement
