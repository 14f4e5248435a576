/*
 * Leads a vault through its life, between the scheduler of timed items, the settings and the save.
 * TryTriggerVault picks a tier and fills in its starting coins, VaultBonus::Of reckons what a
 * level adds, and a purchase comes in through OnGranting, which finds the vault and has Open pay
 * it out. Open then starts a tier afresh or hands the vault to the expiry check. The Expired flag
 * in the vault's own record bars it from GetPending and from a new filling.
 */
#include "events/vault/vault_event_controller.h"

#include <algorithm>
#include <cmath>

#include "analytics/signals/event_signals.h"
#include "core/utils/log_utils.h"
#include "economy/player/economy_models.h"
#include "progression/general_game_settings_model.h"

namespace Velmora {

// Splits the share into what fits and what doesn't. With a multiplier of 0.5, 75 coins from the
// level and 180 of at most 200 in the vault, 37 are gained, 20 go in, 17 are dumped, and the vault
// holds 200.
VaultBonus VaultBonus::Of(int levelCoins, const VaultTierSettingsModel& tier, int coinsInVault) {
    const int gained = static_cast<int>(std::floor(tier.CoinMultiplier * static_cast<float>(levelCoins)));
    // The inner max matters when the vault already holds more than this tier allows: then nothing
    // goes in, and nothing is taken out either.
    const int added = std::min(gained, std::max(0, tier.MaxCoins - coinsInVault));
    return {added, gained - added, coinsInVault + added, tier.MaxCoins};
}

VaultEventController::VaultEventController(VaultTierManager& tiers, TriggerableEventController& items,
                                           GameIapService& purchases, PlayerProvider& playerProvider,
                                           GameDataModelProvider& dataModels,
                                           const GlobalRemoteSettingsProvider& settings,
                                           const KZRPrerequisitesService& prerequisites, engine::SignalBus& signalBus)
    : m_tiers(tiers),
      m_items(items),
      m_playerProvider(playerProvider),
      m_dataModels(dataModels),
      m_settings(settings),
      m_prerequisites(prerequisites),
      m_signalBus(signalBus) {
    items.AddTypeSpecificClosureCheck(TriggerableType::Vault, [this](const std::string& key) {
        return m_tiers.GetOrCreateVaultSaveData(GetVaultID(key)).Expired;
    });
    items.AddTypeSpecificValidityCheck(
        TriggerableType::Vault, [this](const std::string& key) { return !m_tiers.HasValidTiers(GetVaultID(key)); });
    items.OnItemsBecomeActiveEvent.Add(this, [this](const Keys& keys) {
        for (const std::string& key : keys) {
            // The event tells of timed items of other types too, so the vaults are picked out
            // here.
            if (m_items.GetItemType(key) == TriggerableType::Vault) m_tiers.VerifyValidTier(GetVaultID(key));
        }
    });
    purchases.GrantingEvent.Add(this, &VaultEventController::OnGranting);
}

// --- coming and going

// One that has ended for good never comes again.
VaultEventController::Keys VaultEventController::GetPending() const {
    Keys pending = m_items.GetPendingItemsOfType(TriggerableType::Vault);
    std::erase_if(pending,
                  [this](const std::string& key) { return m_tiers.GetOrCreateVaultSaveData(GetVaultID(key)).Expired; });
    return pending;
}

bool VaultEventController::CanShowVaultEvent() const {
    const auto general = m_settings.GetDataModelCopy<GeneralGameSettingsModel>();
    const auto vaults = m_settings.GetDataModelCopy<VaultEventSettingsModel>();
    // Settings that are missing count as a no.
    if (!general || !vaults || !m_prerequisites.AreAllPrerequisitesMet(general->VaultsUnlockPrerequisites))
        return false;
    // Room means fewer active vaults than the limit. With the default of 1, one active vault
    // leaves no room; with 0 there is never any.
    const bool hasRoom = vaults->MaxActiveVaults < 0 || static_cast<int>(GetActive().size()) < vaults->MaxActiveVaults;
    // Without a tutorial watch there is no lesson to wait for.
    return hasRoom && !(m_tutorials && m_tutorials->HasActiveTutorial());
}

bool VaultEventController::ShouldShowVaultEvent() const {
    return (!GetPending().empty() || !GetExpiring().empty()) && CanShowVaultEvent();
}

bool VaultEventController::TryTriggerVault(const std::string& key) {
    if (!m_tiers.HasValidTiers(GetVaultID(key))) {
        LogUtils::WarningLog(fmt::format("[Vault] {} has no tiers, and can't begin", key));
        return false;
    }
    return m_items.TryActivateItem(key, TriggerableType::Vault,
                                   [this](const std::string&, const std::string& vaultID, const std::string&) {
                                       // The order counts: BeginTier looks up the tier that was
                                       // selected, and the report reads the coins that BeginTier
                                       // sets.
                                       m_tiers.SelectInitialTier(vaultID);
                                       BeginTier(vaultID);
                                       UpdateAnalyticsUserProperties();
                                   });
}

// Fills the current tier from the start, also when it is the same one again after a purchase. The
// old coins are overwritten, so they have to be paid out before this is called.
void VaultEventController::BeginTier(const std::string& vaultID) const {
    const auto tier = m_tiers.TryGetCurrentVaultTierSettingsData(vaultID);
    if (!tier) return;
    m_signalBus.Fire(EventStartedSignal{AnalyticsEventIdentifiers::k_vault});
    VaultInfo& vault = m_tiers.GetOrCreateVaultSaveData(vaultID);
    vault.CurrentCoins = tier->StartingCoins;
    // Coins still waiting to be counted at home belonged to the old filling.
    vault.PendingCoinAddition = 0;
    // The count goes by product and tier number. Open counts its purchase before it gets here, so
    // when the same tier begins again the reset has the last word.
    m_dataModels.GetOrRegisterForCurrentPlayer<IAPUserData>().ResetIndividualPurchaseCount(
        tier->PurchaseableIdentifier, std::to_string(tier->TierIndex));
    Save();
}

void VaultEventController::CloseFinishedVault(const std::string& key) {
    // Comes before GetExpiring, so that the list below is asked for after the checks have run.
    m_items.ForceExpiryChecks();
    // It is closed already when the player has bought it in the last moment.
    const Keys finished = GetExpiring();
    if (std::ranges::find(finished, key) == finished.end()) return;
    m_items.RequestClosureOfExpiredItem(key);
    Save();
}

// --- opening them

// Belongs to the purchase and is stored with it, also when that was paid for before a restart.
void VaultEventController::OnGranting(const GrantedPurchase& bought) {
    const auto vaults = m_settings.GetDataModelCopy<VaultEventSettingsModel>();
    // A restored purchase brings no coins.
    if (bought.isRestored || !vaults) return;
    // Vaults and tiers may share a product. It opens the vault that is there, in the tier that it has.
    std::string openedID;
    // Points into the settings that vaults holds, so vaults has to live until Open has returned.
    const VaultTierSettingsModel* opened = nullptr;
    int bestFit = -1;
    for (const auto& [vaultID, vault] : vaults->VaultEventData) {
        for (const VaultTierSettingsModel& tier : vault.Tiers) {
            if (tier.PurchaseableIdentifier != bought.information.purchaseableIdentifier) continue;
            const bool isCurrent = m_tiers.GetOrCreateVaultSaveData(vaultID).CurrentTier == tier.TierIndex;
            // Having begun weighs more than being in the right tier: a vault that has begun but is
            // in another tier gets 2, one that hasn't begun but is in this tier gets 1. At a tie
            // the first one found stays. As bestFit starts at -1, even a fit of 0 is taken, so a
            // purchase that matches any tier opens something.
            const int fit = (HasBegun(vaultID) ? 2 : 0) + (isCurrent ? 1 : 0);
            if (fit <= bestFit) continue;
            bestFit = fit;
            openedID = vaultID;
            opened = &tier;
        }
    }
    if (opened) bought.contents.push_back(Open(openedID, *opened));
}

// Also before the scheduler has looked at it, and until the player knows that it is over.
bool VaultEventController::HasBegun(const std::string& vaultID) const {
    // An id without a key, or a key without a saved state, counts as not begun.
    const auto key = m_items.GetTriggerableUsingAssociatedID(vaultID);
    const auto* saved = key ? m_items.DataManager().TryGetSavedState(*key) : nullptr;
    return saved && !saved->Expired;
}

// Pays first and changes the tier afterwards, as BeginTier overwrites the coins that are paid
// here. With a MinCoins of 100, a vault that holds 40 pays 100, and one that holds 250 pays 250.
ItemInformation VaultEventController::Open(const std::string& vaultID, const VaultTierSettingsModel& bought) {
    VaultInfo& vault = m_tiers.GetOrCreateVaultSaveData(vaultID);
    // A purchase that was held up may find the vault begun anew: what he paid for he gets all the same.
    const ItemInformation coins{ItemBankTypes::k_coin, std::max(vault.CurrentCoins, bought.MinCoins)};
    m_playerProvider.Player().AddRewards({coins}, false);
    m_dataModels.GetOrRegisterForCurrentPlayer<IAPUserData>().IncrementPurchaseCount(bought.PurchaseableIdentifier,
                                                                                     std::to_string(bought.TierIndex));
    // The coins are paid by now, so a vault for which the scheduler has no key pays out as well.
    const std::string key = m_items.GetTriggerableUsingAssociatedID(vaultID).value_or(std::string());
    TellOfReward(key, coins);
    // Buying a tier that isn't the current one pays out, but doesn't move the vault on.
    if (vault.CurrentTier == bought.TierIndex) m_tiers.TryAdvanceTier(vaultID);
    // The record is held by reference, so this sees Expired as it stands after TryAdvanceTier.
    if (!vault.Expired) BeginTier(vaultID);
    const Keys finished = GetExpiring();
    if (vault.Expired || std::ranges::find(finished, key) != finished.end()) m_items.CheckForExpiry(key);
    // Listeners find the record in its new state already, which is why the coins that came out are
    // passed along.
    VaultOpenedEvent.Raise(vaultID, coins.Quantity);
    NoteCoins();
    return coins;
}

// --- the accounts

std::string VaultEventController::InstanceOf(const std::string& key) const {
    const auto* saved = m_items.DataManager().TryGetSavedState(key);
    return saved ? saved->InstanceId : std::string();
}

void VaultEventController::TellOfReward(const std::string& key, const ItemInformation& coins) const {
    m_signalBus.Fire(EventRewardClaimedSignal{.EventIdentifier = AnalyticsEventIdentifiers::k_vault,
                                              .EventRewardTierReached = InstanceOf(key),
                                              .RewardsCollected = {coins},
                                              .EventItemsInTier = 1});
}

// Whoever writes coins into a record from outside has to call this, since nothing else here raises
// CoinsChangedEvent. It also reports and saves.
void VaultEventController::NoteCoins() const {
    CoinsChangedEvent.Raise();
    UpdateAnalyticsUserProperties();
    Save();
}

// Reports the first active vault alone, even when the settings allow several.
void VaultEventController::UpdateAnalyticsUserProperties() const {
    const Keys active = GetActive();
    if (active.empty()) return;
    const std::string vaultID = GetVaultID(active.front());
    const auto tier = m_tiers.TryGetCurrentVaultTierSettingsData(vaultID);
    if (!tier) return;
    m_signalBus.Fire(VaultEventSignal{.VaultTier = InstanceOf(active.front()),
                                      .CoinsInVault = m_tiers.GetOrCreateVaultSaveData(vaultID).CurrentCoins,
                                      .VaultCapacityStarting = tier->StartingCoins,
                                      .VaultCapacityMin = tier->MinCoins,
                                      .VaultCapacityMax = tier->MaxCoins});
}

}  // namespace Velmora
