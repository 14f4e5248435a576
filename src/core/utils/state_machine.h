#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/ordered_map.h"

namespace Velmora::CoreFramework::StateManagement {

class State;
using StateTransitionPredicate = std::function<bool()>;
using StateAction = std::function<void()>;

// When the predicate holds, the machine goes on to the next state.
struct StateTransitionRule {
    StateTransitionPredicate predicate;
    std::string nextStateID;
    const State* nextState = nullptr;  // filled in when the machine starts
};

// One step of a flow, with the ways out of it; the first rule that holds counts.
class State {
public:
    State(std::string id, std::vector<StateTransitionRule> rules)
        : m_id(std::move(id)), m_transitionRules(std::move(rules)) {}
    const std::string& ID() const { return m_id; }
    const std::vector<StateTransitionRule>& TransitionRules() const { return m_transitionRules; }

private:
    friend class StateMachine;
    std::string m_id;
    std::vector<StateTransitionRule> m_transitionRules;
};

// Runs a flow of named states. States must not form a loop of rules that keep holding, since Update follows them all.
class StateMachine {
public:
    std::string InitialStateID;
    engine::Event<const std::string&> OnEnteredState;

    // Throws when two states share an id.
    void RegisterStates(std::vector<State> states);
    const engine::OrderedMap<std::string, State>& States() const { return m_states; }

    // Enters the initial state silently.
    void Start();
    void ResolveStateIDs();

    // Follows rules until none holds any more.
    void Update();
    // Follows one rule; false when none holds.
    bool ResolveTransitionRulesOnce();
    void NotifyStateEntered();
    // Empty before the start.
    std::string CurrentStateID() const { return m_currentState ? m_currentState->ID() : std::string(); }

private:
    const State* FindState(const std::string& id) const { return m_states.Find(id); }
    const State& CurrentState() const;

    engine::OrderedMap<std::string, State> m_states;
    const State* m_currentState = nullptr;
};

// A state machine together with the actions to run when a state is entered.
class StateMachineController {
public:
    using StateActions = engine::OrderedMap<std::string, std::vector<StateAction>>;

    StateMachineController() { m_machine.OnEnteredState.Add(this, &StateMachineController::OnStateChanged); }
    StateMachineController(const StateMachineController&) = delete;
    StateMachineController& operator=(const StateMachineController&) = delete;

    CoreFramework::StateManagement::StateMachine& StateMachine() { return m_machine; }
    void PopulateStates(const std::string& initialStateID, std::vector<State> states, StateActions stateActions);
    std::string CurrentStateID() const { return m_machine.CurrentStateID(); }

    void InvokeStateActionsOnce();
    // Runs the current state's actions, then follows the rules that hold already.
    void InvokeStateActionsUntilSettled();
    void OnStateChanged() { InvokeStateActionsOnce(); }

private:
    CoreFramework::StateManagement::StateMachine m_machine;
    StateActions m_stateActions;
};

}  // namespace Velmora::CoreFramework::StateManagement
