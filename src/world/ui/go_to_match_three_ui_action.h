#pragma once

#include "core/scenes/world_builder_session_state.h"
#include "match3/levels/level_menu.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

// From where at home a match-three level was started. The player comes back to the same place.
enum class MatchThreeTransitionOrigin { None, TaskMenu, ZuvodoreZozovuRazevirure, TokenAndShopEvent, SeasonPass };

// Leaves home for a match-three level.
class GoToMatchThreeUIAction {
public:
    GoToMatchThreeUIAction(ILevelMenu& levels, WorldBuilderSessionState& session, SceneEntrySequencer& sequencer)
        : m_levels(levels), m_session(session), m_sceneEntrySequencer(sequencer) {}

    // False when the level can't be played: the player stays, and nothing has changed.
    bool Execute(LevelRequest request, MatchThreeTransitionOrigin origin);

private:
    void RequestReturnTo(MatchThreeTransitionOrigin origin);

    ILevelMenu& m_levels;
    WorldBuilderSessionState& m_session;
    SceneEntrySequencer& m_sceneEntrySequencer;
};

}  // namespace Velmora
