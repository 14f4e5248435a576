/*
 * Reports the player's place among the levels and starts the one that is asked for. Play hands the
 * request to the level configuration first and goes to the match scene only if it is accepted.
 */
#include "match3/levels/match_three_levels_manager.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "engine/base/log.h"

namespace Velmora::MatchThree {

int MatchThreeLevelsManager::CurrentLevel() const {
    return m_gameDataModelProvider.GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>().CurrentLevelIndex;
}

// The check may move the player on and save that, so it must run before the question is answered.
bool MatchThreeLevelsManager::IsEndOfContent() const {
    m_availability.CheckForNewMatchThreeContent();
    return m_availability.IsOutOfMatchThreeContent();
}

bool MatchThreeLevelsManager::Play(LevelRequest request) {
    // The scene gets a parameter object in any case, even when the caller gave none.
    if (!request.parameters) request.parameters = std::make_shared<GenericSceneParameters>();
    try {
        // This comes before the transition because the parameters are moved out of the request
        // there.
        m_levelConfiguration.SetRequest(request);
    } catch (...) {
        engine::Log::CurrentException(fmt::format("Level {} can't be played", request.level));
        return false;
    }
    // Who would rather not wait for what the level shows finds home as if he came back from it.
    m_transitionService.StartTransition({.targetScene = m_sceneSettings.matchGameScene,
                                         .type = TransitionType::Animated,
                                         .parameters = std::move(request.parameters),
                                         .onStayed = [this] {
                                             // The callback holds this manager by pointer, so the
                                             // manager must still exist when it is called.
                                             m_transitionService.StartTransition(
                                                 {.targetScene = m_sceneSettings.worldBuilderScene});
                                         }});
    return true;
}

}  // namespace Velmora::MatchThree
