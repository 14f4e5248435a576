/*
 * Answers from the player's saved progress which level comes next and whether content has run out,
 * and opens the match scene for a chosen level. The level is set in the configuration before the
 * transition starts.
 */
#include "match3/levels/level_menu.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "engine/base/log.h"
#include "match3/levels/match_three_transition_defs.h"

namespace Velmora::MatchThree {

int LevelMenu::CurrentLevel() const {
    return m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>().CurrentLevelIndex;
}

bool LevelMenu::IsEndOfContent() const {
    // This has to come first: it may clear the end-of-content mark and move the player on, and the
    // answer below depends on both.
    m_availability.CheckForNewMatchThreeContent();
    return m_availability.IsOutOfMatchThreeContent();
}

void LevelMenu::Play(int level) {
    try {
        // When the level can't be set, the failure is logged and the method ends here, so the
        // player stays in the present scene.
        m_levelConfiguration.SetLevelIndex(level);
    } catch (...) { return engine::Log::CurrentException(fmt::format("Level {} can't be played", level)); }
    auto parameters = std::make_shared<GenericSceneParameters>();
    parameters->SetParameterOfType<std::string>(MatchThreeTransitionDefs::MatchBackgroundSource,
                                                MatchThreeTransitionDefs::Standard);
    m_transitionService.StartTransition({.targetScene = m_sceneSettings.matchGameScene,
                                         .type = TransitionType::Animated,
                                         .parameters = std::move(parameters)});
}

}  // namespace Velmora::MatchThree
