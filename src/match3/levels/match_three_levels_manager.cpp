#include "match3/levels/match_three_levels_manager.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "engine/base/log.h"

namespace Velmora::MatchThree {

int MatchThreeLevelsManager::CurrentLevel() const {
    return m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>().CurrentLevelIndex;
}

bool MatchThreeLevelsManager::IsEndOfContent() const {
    m_availability.CheckForNewMatchThreeContent();
    return m_availability.IsOutOfMatchThreeContent();
}

bool MatchThreeLevelsManager::Play(int level, std::shared_ptr<GenericSceneParameters> parameters) {
    try {
        m_levelConfiguration.SetLevelIndex(level);
    } catch (...) {
        engine::Log::CurrentException(fmt::format("Level {} can't be played", level));
        return false;
    }
    if (!parameters) parameters = std::make_shared<GenericSceneParameters>();
    m_transitionService.StartTransition({.targetScene = m_sceneSettings.matchGameScene,
                                         .type = TransitionType::Animated,
                                         .parameters = std::move(parameters)});
    return true;
}

}  // namespace Velmora::MatchThree
