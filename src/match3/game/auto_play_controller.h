#pragma once

#include "engine/base/container.h"
#include "match3/game/match_game_controller.h"

namespace Velmora::MatchThree {

// Plays the level by itself, a move at a time, as a player's hand would. For those who watch the game for faults; off
// in the game that ships.
class AutoPlayController final : public engine::IUpdatable {
public:
    struct Settings {
        bool enabled = false;
        float delayBetweenMoves = 1;  // in seconds
        DESCRIBE(Settings, (), enabled, delayBetweenMoves)
    };

    AutoPlayController(const Settings& settings, MatchGameController& matchGameController)
        : m_settings(settings), m_matchGameController(matchGameController) {}
    void Update() override;

private:
    void PerformMove();

    const Settings m_settings;
    MatchGameController& m_matchGameController;
    float m_timer = 0;
};

}  // namespace Velmora::MatchThree
