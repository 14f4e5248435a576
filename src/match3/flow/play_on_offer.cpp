/*
 * Make puts the current price into a popup whose primary button leads to TryContinueGameWithMoves.
 * That pays, reports the spending, moves on to the next price and only then lets the game go on.
 * The payment stays open under its name until OnStart's handlers redeem it.
 */
#include "match3/flow/play_on_offer.h"

#include "economy/player/currency_spent_signal.h"
#include "match3/flow/objective_popups.h"

namespace Velmora::MatchThree {

REGISTER_COMPONENT(PlayOnOffer);

void PlayOnOffer::OnStart() {
    m_playOnTracker = std::make_unique<PlayOnTracker>(
        m_remoteSettings->GetSettingsData<MatchThreeGameSettingsModel>()->playOnCostTiers);
    // The first of the new moves is made, or the player does without.
    for (auto* event : {&m_game->OnInputSucceeded, &m_game->OnLevelQuitEvent})
        event->Add(this, [this] { m_payments->Redeem(k_payment); });
}

void PlayOnOffer::Make(std::function<void()> onAccepted, std::function<void()> onDeclined) {
    const bool isShown = m_popupManager->Enqueue<LevelLostPopup>([&](LevelLostPopup& popup) {
        popup.Setup(*m_game->Resolver()->ObjectiveModel(), m_playOnTracker->NextPlayOnCost());
        // The buttons are pressed after Make has returned, so their actions hold copies of the
        // callbacks.
        popup.SetPrimaryButtonAction([this, onAccepted, onDeclined] {
            if (TryContinueGameWithMoves()) onAccepted();
            else onDeclined();
        });
        popup.SetSecondaryButtonAction(onDeclined);
    });
    if (!isShown) onDeclined();
}

bool PlayOnOffer::TryContinueGameWithMoves() {
    // Read before the tracker moves on: with prices of 10 and 20, the first payment and its signal
    // both say 10, and the next offer says 20.
    const int cost = m_playOnTracker->NextPlayOnCost();
    if (!m_payments->TryPay(k_payment, {{ItemBankTypes::k_coin, cost}})) return false;
    const MatchThreeSessionModel& attempt = m_attempt->Session();
    m_signalBus->Fire(
        CurrencySpentSignal{ItemBankTypes::k_coin, cost, "game_continue", 1, attempt.Mode, attempt.LevelId});
    m_playOnTracker->PlayOnPaidAndAccepted();
    m_music->Resume();
    m_game->ContinueGameWithMoves(k_numberOfMovesOnContinue);
    return true;
}

}  // namespace Velmora::MatchThree
