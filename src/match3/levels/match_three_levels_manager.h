/*
 * Offers the match-three levels to home through ILevelMenu by bringing together availability,
 * saved progress, lives and scene transitions. It holds no progress of its own: each answer is
 * fetched from the services when asked for.
 */
#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "economy/resources/cumulative_resource_controller.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/level_menu.h"
#include "match3/levels/match_three_availability_service.h"

namespace Velmora::MatchThree {

// The levels that can be played; playing one goes to the match scene.
class MatchThreeLevelsManager final : public ILevelMenu {
public:
    // All arguments are kept as references, so they must outlive the manager.
    MatchThreeLevelsManager(MatchThreeAvailabilityService& availability,
                            LevelConfigurationDataProvider& levelConfiguration,
                            GameDataModelProvider& gameDataModelProvider, TransitionService& transitionService,
                            const SceneSettings& sceneSettings, PlayerLivesController& lives)
        : m_availability(availability),
          m_levelConfiguration(levelConfiguration),
          m_gameDataModelProvider(gameDataModelProvider),
          m_transitionService(transitionService),
          m_sceneSettings(sceneSettings),
          m_lives(lives) {}

    // This is the last level that can be played, not the length of the list: a closed gate at 20
    // in a list of 50 makes it 19.
    int LevelCount() const override { return m_availability.GetLastLevelAvailable(); }
    int CurrentLevel() const override;
    // Though const, this can change the saved progress, since constness doesn't reach through the
    // reference to the availability service.
    bool IsEndOfContent() const override;
    // Infinite lives are enough by themselves. Nothing is deducted here.
    bool HasHeart() const override { return m_lives.IsInfinite() || m_lives.CanDeductResources(); }
    // The request is taken by value, so that Play can fill in its parameters and move them on
    // without touching the caller's copy.
    bool Play(LevelRequest request) override;

private:
    MatchThreeAvailabilityService& m_availability;
    LevelConfigurationDataProvider& m_levelConfiguration;
    GameDataModelProvider& m_gameDataModelProvider;
    TransitionService& m_transitionService;
    const SceneSettings& m_sceneSettings;
    PlayerLivesController& m_lives;
};

}  // namespace Velmora::MatchThree
