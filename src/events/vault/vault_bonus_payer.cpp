/*
 * Books the vaults' share of a level's coins in their save data, at a new win and again when hero
 * mode ends, and leaves the showing to a ceremony. A payment per vault remembers what was in it
 * before, so a second reckoning replaces the first. The ceremony looks the payment up when it is
 * shown, and so has the latest figures.
 */
#include "events/vault/vault_bonus_payer.h"

#include "engine/scene/template.h"
#include "events/vault/vault_bonus_ceremony_controller.h"
#include "match3/game/match_attempt_recorder.h"

namespace Velmora {

VaultBonusPayer::VaultBonusPayer(const VaultEventController& vaults, MatchThree::LevelWinAccount& winAccount,
                                 MatchThree::MatchGameController& game, MatchThree::BonusCeremonies& ceremonies)
    : m_vaults(vaults), m_game(game), m_ceremonies(ceremonies) {
    winAccount.BookWinEvent.Add(this, [this](const MatchThree::LevelWin& win) {
        // Holds back the end of hero mode too: after a win that isn't new, neither call pays.
        m_isWinPaid = win.IsNew;
        Pay();
    });
    game.HeroModeEndedEvent.Add(this, &VaultBonusPayer::Pay);
    MatchThree::MatchAttemptRecorder::AccountingEvent().Add(this, [this](MatchThree::MatchThreeSessionModel& session) {
        // The session takes one number, that of the vault whose id sorts first in the map.
        if (!m_payments.empty()) session.VaultCoinsAdded = m_payments.begin()->second.bonus.CoinsToAdd;
    });
}

// The coins that are promised at the win count at once; when hero mode adds to them, the share is reckoned anew.
void VaultBonusPayer::Pay() {
    if (!m_isWinPaid) return;
    for (const std::string& key : m_vaults.GetActive()) {
        const std::string vaultID = m_vaults.GetVaultID(key);
        const auto tier = m_vaults.Tiers().TryGetCurrentVaultTierSettingsData(vaultID);
        if (!tier) continue;
        VaultInfo& vault = m_vaults.Tiers().GetOrCreateVaultSaveData(vaultID);
        // try_emplace leaves an existing payment alone, so coinsBefore stays as it was at the
        // first run. With 100 before and shares of 20 and then 35, the vault goes to 120 and then
        // to 135, not 155.
        const auto [payment, isFirst] = m_payments.try_emplace(vaultID, Payment{vault.CurrentCoins, {}});
        if (isFirst) {
            m_ceremonies.Add([this, vaultID](engine::Object& stage, std::function<void()> onEnd) {
                Show(vaultID, stage, std::move(onEnd));
            });
        }
        payment->second.bonus = VaultBonus::Of(m_game.HeroModeCoins(), *tier, payment->second.coinsBefore);
        vault.CurrentCoins = payment->second.bonus.CoinsInVaultAfterBonus;
        vault.PendingCoinAddition = payment->second.bonus.CoinsToAdd;
    }
    if (!m_payments.empty()) m_vaults.NoteCoins();
}

void VaultBonusPayer::Show(const std::string& vaultID, engine::Object& stage, std::function<void()> onEnd) const {
    auto* ceremony = engine::Instantiate<VaultBonusCeremonyController>(VaultBonusCeremonyController::k_path, &stage);
    // Without a ceremony onEnd is called at once, so that whoever waits for it can go on.
    if (ceremony) ceremony->Play(m_payments.at(vaultID).bonus, std::move(onEnd));
    else onEnd();
}

}  // namespace Velmora
