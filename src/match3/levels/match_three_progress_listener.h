#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/utils/event_notifier.h"
#include "match3/game/match_game_controller.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/match_three_availability_service.h"

namespace Velmora::MatchThree {

// Moves the player on to the next level when the current one is won, and saves that. Winning an earlier level again
// changes nothing.
class MatchThreeProgressListener {
public:
    MatchThreeProgressListener(EventNotifier& eventNotifier, GameDataModelProvider& gameDataModelProvider,
                               LevelConfigurationDataProvider& levelConfiguration, LevelLibrary& levelLibrary,
                               MatchThreeAvailabilityService& availability, MatchGameController& matchGameController);
    ~MatchThreeProgressListener();
    MatchThreeProgressListener(const MatchThreeProgressListener&) = delete;
    MatchThreeProgressListener& operator=(const MatchThreeProgressListener&) = delete;

private:
    void OnLevelWon();
    void OnLevelQuit();

    EventNotifier& m_eventNotifier;
    GameDataModelProvider& m_gameDataModelProvider;
    LevelConfigurationDataProvider& m_levelConfiguration;
    LevelLibrary& m_levelLibrary;
    MatchThreeAvailabilityService& m_availability;
    MatchGameController& m_matchGameController;
};

}  // namespace Velmora::MatchThree
