/*
 * Runs a level through three states: the introduction passes on unconditionally, the check holds
 * until the objectives model reports everything met, and the won state has no way out.
 */
#include "hidden_object/game/hidden_object_game_state_provider.h"

namespace Velmora::HiddenObject {

HiddenObjectGameStateProvider::HiddenObjectGameStateProvider(const GameObjectiveModel& objectives) {
    using CoreFramework::StateManagement::State;
    const auto always = [] { return true; };
    // Keeps a reference and asks anew at each evaluation, so the objectives model must outlive
    // this provider.
    const auto isEverythingFound = [&objectives] { return objectives.AllObjectivesMet(); };
    m_states.PopulateStates("LevelIntroduction",
                            {State("LevelIntroduction", {{always, "CheckForGameOver"}}),
                             State("CheckForGameOver", {{isEverythingFound, "LevelWon"}}), State("LevelWon", {})},
                            {{"LevelIntroduction", {[this] { OnLevelIntroductionEvent(); }}},
                             {"LevelWon", {[this] { OnLevelWonEvent(); }}}});
    m_states.StateMachine().Start();
}

}  // namespace Velmora::HiddenObject
