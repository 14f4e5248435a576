#pragma once

#include <functional>
#include <string>
#include <vector>

#include "core/utils/state_machine.h"
#include "events/live/course/inbox_module.h"

namespace Velmora {

// What every state of an event amounts to, whatever its type calls it.
enum class EventStateCategory { Loading, Announcement, Active, Ending, Terminated };
DESCRIBE_ENUM(EventStateCategory, Loading, Announcement, Active, Ending, Terminated)

// Where an event is in its course, and what happens there.
struct FSMState {
    struct Callbacks {
        std::function<void()> onEnter, onUpdate, onExit;
    };
    std::string Id;
    EventStateCategory Category = EventStateCategory::Loading;
    Callbacks callbacks;
};

// Takes an event through its course. Where it is isn't saved: after each start it walks from the beginning as far as
// the rules hold, and the inbox tells the news of each stage only once.
class FSMModule {
public:
    // When the predicate holds, the event goes on to the named state; the first that holds counts.
    using Transitions = std::vector<CoreFramework::StateManagement::StateTransitionRule>;

    // The name is for messages.
    FSMModule(std::string name, const InboxModule& inbox);
    FSMModule(const FSMModule&) = delete;
    FSMModule& operator=(const FSMModule&) = delete;

    void AddInitialState(const std::string& id, EventStateCategory category, Transitions transitions);
    void AddState(const std::string& id, EventStateCategory category, FSMState::Callbacks callbacks,
                  Transitions transitions);

    // Enters the initial state.
    void Initialise();
    // Goes on as far as the rules hold.
    void Update();
    // None before the start.
    const FSMState* CurrentState() const { return m_states.Find(m_currentStateId); }

private:
    void OnEntered(const std::string& id);

    const std::string m_name;
    const InboxModule& m_inbox;
    CoreFramework::StateManagement::StateMachine m_machine;
    engine::OrderedMap<std::string, FSMState> m_states;
    std::string m_currentStateId;
};

}  // namespace Velmora
