#pragma once

#include <string>

#include "match3/game/match_game_controller.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "match3/levels/match_three_availability_service.h"

namespace Velmora::MatchThree {

// What a won level changes for the player.
struct LevelWin {
    int LevelIndex = 0;
    std::string LevelID;
    LevelKind Kind = LevelKind::Standard;
    bool IsNew = false;    // the level that was next, won for the first time; only such a win pays
    bool LeadsOn = false;  // the story's next level is open
};

// Works out what a win changes before anybody books it, so that all who book it agree: progress, the star, a league's
// trophy, an event's tokens and whatever else a win counts for listen here, each in a class of its own (StarAward shows
// one). Those who only show the win listen to the game.
class LevelWinAccount {
public:
    LevelWinAccount(MatchGameController& matchGameController, LevelConfigurationDataProvider& levelConfiguration,
                    MatchThreeAvailabilityService& availability, GameDataModelProvider& gameDataModelProvider);
    ~LevelWinAccount();
    LevelWinAccount(const LevelWinAccount&) = delete;
    LevelWinAccount& operator=(const LevelWinAccount&) = delete;

    engine::Event<const LevelWin&> BookWinEvent;
    engine::Event<> WinBookedEvent;  // by all of them, and not yet stored

private:
    void OnLevelWon();
    LevelWin WorkOut() const;

    MatchGameController& m_matchGameController;
    LevelConfigurationDataProvider& m_levelConfiguration;
    MatchThreeAvailabilityService& m_availability;
    GameDataModelProvider& m_gameDataModelProvider;
};

}  // namespace Velmora::MatchThree
