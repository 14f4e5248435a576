#pragma once

#include "board/objectives/game_objectives.h"
#include "core/utils/state_machine.h"
#include "engine/base/event.h"

namespace Velmora::HiddenObject {

// The course of a hidden-object level: it is introduced, then played until everything is found.
class HiddenObjectGameStateProvider {
public:
    engine::Event<> OnLevelIntroductionEvent;
    engine::Event<> OnLevelWonEvent;

    explicit HiddenObjectGameStateProvider(const GameObjectiveModel& objectives);

    void InvokeStateActionsUntilSettled() { m_states.InvokeStateActionsUntilSettled(); }
    std::string CurrentStateID() const { return m_states.CurrentStateID(); }

private:
    CoreFramework::StateManagement::StateMachineController m_states;
};

}  // namespace Velmora::HiddenObject
