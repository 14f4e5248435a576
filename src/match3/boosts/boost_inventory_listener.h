#pragma once

#include "economy/player/player.h"
#include "engine/base/signal_bus.h"
#include "match3/boosts/boost_signals.h"
#include "match3/game/match_game_controller.h"

namespace Velmora::MatchThree {

// Ties the boosts that the player picks to the board, and takes each that was used out of the inventory.
class BoostInventoryListener {
public:
    BoostInventoryListener(engine::SignalBus& signalBus, PlayerProvider& playerProvider,
                           MatchGameController& matchGameController);
    ~BoostInventoryListener();
    BoostInventoryListener(const BoostInventoryListener&) = delete;
    BoostInventoryListener& operator=(const BoostInventoryListener&) = delete;

private:
    void OnBoostSelected(const SelectBoostSignal& signal);
    void OnClearActiveBoost() { m_matchGameController.OnBoostSelected({}); }
    void OnBoostTried(const std::string& boostID, bool wasUsed);
    void OnBoostConsumed(const ConsumeBoostSignal& signal);

    engine::SignalBus& m_signalBus;
    PlayerProvider& m_playerProvider;
    MatchGameController& m_matchGameController;
};

}  // namespace Velmora::MatchThree
