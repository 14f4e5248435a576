/*
 * Plays one routine from entry to exit. The number starts at the vault's whole share, a first
 * stream takes what fits into the vault, a popup tells the new total, and a second stream drops
 * the rest on the floor. Both streams go through FlyCoins, which counts the number down meanwhile.
 * onEnd comes last, after the exit animation.
 */
#include "events/vault/vault_bonus_ceremony_controller.h"

#include "engine/base/resources.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(VaultBonusCeremonyController);

engine::Routine VaultBonusCeremonyController::PlayCeremony(VaultBonus bonus, std::function<void()> onEnd) {
    SetCoinCount(bonus.CoinsToAdd + bonus.CoinsToDump);
    co_await TriggerAndWaitForAnimation("Entry");
    if (bonus.CoinsToAdd > 0) {
        m_audioDispatcher->Play("vault_addCoins");
        // With 30 to add and 20 to dump the number starts at 50, and this stream takes it down to
        // 20. The second stream leaves nothing, and ends at 0.
        co_await FlyCoins("Coin", bonus.CoinsToAdd, m_vault, bonus.CoinsToDump);
        co_await engine::Seconds(m_delayAfterCoinStream);
    }
    ShowCoinPopup(bonus);
    if (bonus.CoinsToDump > 0) {
        co_await engine::Seconds(m_delayBeforeDumpingCoins);
        m_audioDispatcher->Play("vault_coinBarf");
        co_await FlyCoins("coin_small", bonus.CoinsToDump, m_floor, 0);
    }
    co_await engine::Seconds(m_delayAfterCeremony);
    co_await TriggerAndWaitForAnimation("Exit");
    onEnd();
}

engine::Routine VaultBonusCeremonyController::FlyCoins(std::string config, int coins, engine::Object* target,
                                                       int coinsThatStay) {
    const auto configs = engine::Resources::Record<UI::CurrencyStreamConfigs>(UI::CurrencyStreamConfigs::k_path);
    const UI::CurrencyStreamConfig* found = configs->Configs.Find(config);
    // Without such a config nothing flies, but the ceremony goes on and still gets to onEnd.
    if (!found) co_return;
    UI::CurrencyStreamConfig stream = *found;
    stream.Amount = coins;
    stream.Origin = {m_coinImage, {}};
    stream.Target = {target, {}};
    stream.CurrencyStreamContainer = &GetObject();
    UI::CurrencyStreamHandler handler(
        nullptr, stream,
        {.onCountUpdate = [this, coinsThatStay](int remaining) { SetCoinCount(remaining + coinsThatStay); },
         .onAddCurrency =
             [this, target](int) {
                 if (target == m_vault) m_vaultAnimation->TriggerAnimation("Punch");
             }});
    // The handler lives in this routine's frame, so the stream has to be awaited before the
    // routine ends.
    co_await handler.PlayCurrencyStream(true);
}

void VaultBonusCeremonyController::SetCoinCount(int coins) {
    m_coinAmountText->SetText(LocalisationUtils::GetLocalisedDouble(std::max(coins, 0)));
    m_coinImage->SetActive(coins > 0);
}

void VaultBonusCeremonyController::ShowCoinPopup(const VaultBonus& bonus) {
    // Exactly full counts as full, also when nothing had to be dumped.
    const bool isFull = bonus.CoinsInVaultAfterBonus >= bonus.Max;
    m_audioDispatcher->Play(isFull ? "vault_fullAlert" : "vault_addCoins_displayTotal");
    if (isFull) m_coinPopupText->SetKey("I[VAULT_IS_FULL]");
    else
        m_coinPopupText->Populate("L[VAULT_HOLDS]",
                                  {{{"COINS", LocalisationUtils::GetLocalisedDouble(bonus.CoinsInVaultAfterBonus)},
                                    {"MAX_VAULT_COINS", LocalisationUtils::GetLocalisedDouble(bonus.Max)}}});
    m_coinPopup->TriggerAnimation("Enter");
}

}  // namespace Velmora
