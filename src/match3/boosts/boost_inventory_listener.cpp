/*
 * Passes boost signals on to the board and the board's answers back to the signal bus. A selection
 * goes to the game controller; when the boost has been tried, a consume signal follows if it was
 * used, and then a clear signal in either case. This class listens to its own consume signal too,
 * and takes the item from the inventory there.
 */
#include "match3/boosts/boost_inventory_listener.h"

namespace Velmora::MatchThree {

BoostInventoryListener::BoostInventoryListener(engine::SignalBus& signalBus, PlayerProvider& playerProvider,
                                               MatchGameController& matchGameController)
    : m_signalBus(signalBus), m_playerProvider(playerProvider), m_matchGameController(matchGameController) {
    signalBus.Subscribe<SelectBoostSignal>(this, &BoostInventoryListener::OnBoostSelected);
    signalBus.Subscribe<ClearBoostSignal>(this, [this](const ClearBoostSignal&) { OnClearActiveBoost(); });
    signalBus.Subscribe<ConsumeBoostSignal>(this, &BoostInventoryListener::OnBoostConsumed);
    matchGameController.OnBoostTriedEvent.Add(this, &BoostInventoryListener::OnBoostTried);
    // What the boost could hit has gone with the old board.
    matchGameController.OnNewGridEvent.Add(this, [this] { m_signalBus.Fire(ClearBoostSignal{}); });
}

// The subscriptions hold this object's address, so each one made in the constructor has to be
// taken back here.
BoostInventoryListener::~BoostInventoryListener() {
    m_signalBus.Unsubscribe<SelectBoostSignal>(this);
    m_signalBus.Unsubscribe<ClearBoostSignal>(this);
    m_signalBus.Unsubscribe<ConsumeBoostSignal>(this);
    m_matchGameController.OnBoostTriedEvent.RemoveAll(this);
    m_matchGameController.OnNewGridEvent.RemoveAll(this);
}

void BoostInventoryListener::OnBoostSelected(const SelectBoostSignal& signal) {
    // A boost the player has none of is only focused, not made the active one.
    if (signal.HasInventory) m_matchGameController.OnBoostSelected(signal.BoostID);
    else m_matchGameController.OnBoostFocused(signal.BoostID);
}

void BoostInventoryListener::OnBoostTried(const std::string& boostID, bool wasUsed) {
    // Fired before the clear signal, while the boost is still the selected one. An unlimited boost
    // is reported as used too, but with false, so none is subtracted.
    if (wasUsed) m_signalBus.Fire(ConsumeBoostSignal{boostID, !m_matchGameController.IsBoostUnlimited(boostID)});
    m_signalBus.Fire(ClearBoostSignal{});
}

void BoostInventoryListener::OnBoostConsumed(const ConsumeBoostSignal& signal) {
    if (signal.WillSubtractFromInventory)
        m_playerProvider.Player().Inventory().SubtractItemFromInventory(signal.BoostID, 1, true);
}

}  // namespace Velmora::MatchThree
