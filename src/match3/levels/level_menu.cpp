#include "match3/levels/level_menu.h"

#include "core/persistence/savemodels/level_progress_models.h"
#include "engine/base/log.h"

namespace Velmora::MatchThree {

int LevelMenu::CurrentLevel() const {
    return m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>().CurrentLevelIndex;
}

bool LevelMenu::IsEndOfContent() const {
    m_availability.CheckForNewMatchThreeContent();
    return m_availability.IsOutOfMatchThreeContent();
}

void LevelMenu::Play(int level) {
    try {
        m_levelConfiguration.SetLevelIndex(level);
    } catch (...) { return engine::Log::CurrentException(fmt::format("Level {} can't be played", level)); }
    m_transitionService.StartTransition(
        {.targetScene = m_sceneSettings.matchGameScene, .type = TransitionType::Animated});
}

}  // namespace Velmora::MatchThree
