/*
 * Runs the row of boosts beside the board: a touch on a slot picks a boost, puts it away or
 * reports that it can't be had. Picking and clearing are announced by signals, and this class
 * answers its own ClearBoostSignal by dropping the selection. Changes in the inventory redraw all
 * slots.
 */
#include "match3/view/boost_window_controller.h"

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "match3/boosts/boost_signals.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(BoostWindowController);

void BoostWindowController::OnStart() {
    m_settings = m_remoteSettings->GetSettingsData<BoostsSettingsModel>();
    for (const char* id : BoostsSettingsModel::k_boostIdentifiers) {
        m_playerProvider->Player().Inventory().RegisterInventoryCallback(
            id, this, [this](const ItemInformation&) { RefreshBoostDisplay(); });
    }
    m_signalBus->Subscribe<ClearBoostSignal>(this, [this](const ClearBoostSignal&) { DeselectBoosts(); });
    RefreshBoostDisplay();
}

void BoostWindowController::OnDestroyed() {
    for (const char* id : BoostsSettingsModel::k_boostIdentifiers)
        m_playerProvider->Player().Inventory().RemoveInventoryCallback(id, this);
    m_signalBus->Unsubscribe<ClearBoostSignal>(this);
    // No signal reaches this object any more, so DeselectBoosts can't stop the sound later.
    if (m_selectedIndex != k_none) m_audioDispatcher->StopSound(k_activeSound);
}

// Who has come further plays earlier levels with all that he has.
bool BoostWindowController::IsLocked(const std::string& boostID) const {
    const BoostSettingsModel* settings = m_settings->TryGet(boostID);
    const auto& progress = m_models->GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>();
    // With an UnlockLevel of 5, index 4 is locked and 5 is open. A boost without settings stays
    // locked.
    return !settings || progress.CurrentLevelIndex < settings->UnlockLevel;
}

void BoostWindowController::RefreshBoostDisplay() {
    using enum BoostDisplay::VisualState;
    for (int slot = 0; slot < static_cast<int>(m_boostSlots.size()); ++slot) {
        // Slots match the identifiers by position; a slot beyond them makes at() throw.
        const std::string id = BoostsSettingsModel::k_boostIdentifiers.at(static_cast<std::size_t>(slot));
        BoostDisplay& display = *m_boostSlots[static_cast<std::size_t>(slot)];
        const int amount = AmountOf(id);
        const bool isUnlimited = m_game->IsBoostUnlimited(id);
        display.SetAmount(amount, isUnlimited);
        if (IsLocked(id)) display.SetVisualState(Locked);
        else if (slot == m_selectedIndex) display.SetVisualState(Active);
        else display.SetVisualState(amount > 0 || isUnlimited ? Available : Purchase);
    }
}

void BoostWindowController::OnBoostClicked(int slot) {
    const std::string id = BoostsSettingsModel::k_boostIdentifiers.at(static_cast<std::size_t>(slot));
    // Remembered first, because the signal below resets m_selectedIndex through DeselectBoosts.
    const bool wasSelected = slot == m_selectedIndex;
    // Also sent for a slot that turns out to be locked or empty, so the boost picked before is put
    // away in any case.
    m_signalBus->Fire(ClearBoostSignal{});
    // The second touch puts it away again.
    if (wasSelected) return;
    const bool isLocked = IsLocked(id);
    if (isLocked || (AmountOf(id) < 1 && !m_game->IsBoostUnlimited(id))) {
        if (isLocked) m_audioDispatcher->Play("pregameBoost_locked");
        else m_signalBus->Fire(SelectBoostSignal{id, false});
        return OnBoostUnavailable.Raise(id, isLocked);
    }
    m_selectedIndex = slot;
    // Done before the signal, so that whoever answers it already finds the display picked.
    RefreshBoostDisplay();
    m_audioDispatcher->Play("boost/select");
    m_audioDispatcher->Play(k_activeSound);
    m_signalBus->Fire(SelectBoostSignal{id, true});
}

void BoostWindowController::DeselectBoosts() {
    // Clearing with nothing picked must stay silent.
    if (std::exchange(m_selectedIndex, k_none) == k_none) return;
    m_audioDispatcher->StopSound(k_activeSound);
    m_audioDispatcher->Play("boost/deselect");
    RefreshBoostDisplay();
}

void BoostWindowController::SetInputEnabled(bool isEnabled) {
    if (m_canvasGroup) m_canvasGroup->SetInteractable(isEnabled);
}

}  // namespace Velmora::MatchThree
