/*
 * Brings together the vault settings, which are copied afresh when needed, and the player's saved
 * state of a vault, which is made at its first use. The saved tier is a plain number that the
 * settings may no longer know, so VerifyValidTier belongs before the reading of the tier.
 * SelectInitialTier and TryAdvanceTier write that number.
 */
#include "events/vault/vault_tier_manager.h"

#include "core/utils/log_utils.h"

namespace Velmora {

std::optional<SingleVaultEventSettingsModel> VaultTierManager::TryGetVaultSettingsData(
    const std::string& vaultID) const {
    const auto settings = m_settings.GetDataModelCopy<VaultEventSettingsModel>();
    const auto* vault = settings ? settings->VaultEventData.Find(vaultID) : nullptr;
    // Copied out, because the pointer leads into settings that end with this function.
    return vault ? std::optional(*vault) : std::nullopt;
}

bool VaultTierManager::HasValidTiers(const std::string& vaultID) const {
    const auto vault = TryGetVaultSettingsData(vaultID);
    return vault && !vault->Tiers.empty();
}

VaultInfo& VaultTierManager::GetOrCreateVaultSaveData(const std::string& vaultID) const {
    auto& vaults = m_dataModels.GetOrRegisterForCurrentPlayer<VaultUserData>().VaultsData;
    if (VaultInfo* known = vaults.TryGet(vaultID)) return *known;
    VaultInfo made;
    made.Identifier = vaultID;
    vaults.Add(std::move(made));
    // Looked up again, since the new entry was moved into the collection and the caller must
    // change the stored one.
    return *vaults.TryGet(vaultID);
}

std::optional<VaultTierSettingsModel> VaultTierManager::TryGetCurrentVaultTierSettingsData(
    const std::string& vaultID) const {
    const auto vault = TryGetVaultSettingsData(vaultID);
    const int tierIndex = GetOrCreateVaultSaveData(vaultID).CurrentTier;
    if (const auto* tier = vault ? vault->TryGetTier(tierIndex) : nullptr) return *tier;
    LogUtils::ErrorLog(fmt::format("[Vault] The settings have no tier {} of {}", tierIndex, vaultID));
    return std::nullopt;
}

void VaultTierManager::SelectInitialTier(const std::string& vaultID) const {
    const auto vault = TryGetVaultSettingsData(vaultID);
    if (!vault || vault->Tiers.empty()) return;
    // The first tier listed needs no prerequisites, so there is a result even when none are met.
    // Of tiers 0, 1 and 2, tier 2 is chosen if its own are met, whatever holds for 1.
    int chosen = vault->Tiers.front().TierIndex;
    for (const VaultTierSettingsModel& tier : vault->Tiers) {
        if (tier.TierIndex > chosen && m_prerequisites.AreAllPrerequisitesMet(tier.TierSelectionPrerequisites))
            chosen = tier.TierIndex;
    }
    GetOrCreateVaultSaveData(vaultID).CurrentTier = chosen;
}

void VaultTierManager::VerifyValidTier(const std::string& vaultID) const {
    const auto vault = TryGetVaultSettingsData(vaultID);
    const int tierIndex = GetOrCreateVaultSaveData(vaultID).CurrentTier;
    // A vault that is gone from the settings altogether keeps its saved tier.
    if (!vault || vault->TryGetTier(tierIndex)) return;
    LogUtils::WarningLog(fmt::format("[Vault] {} has no tier {} any more, and begins anew", vaultID, tierIndex));
    SelectInitialTier(vaultID);
}

void VaultTierManager::TryAdvanceTier(const std::string& vaultID) const {
    const auto vault = TryGetVaultSettingsData(vaultID);
    VaultInfo& saved = GetOrCreateVaultSaveData(vaultID);
    const auto* bought = vault ? vault->TryGetTier(saved.CurrentTier) : nullptr;
    if (!bought || !m_prerequisites.AreAllPrerequisitesMet(bought->TierPromotionPrerequisites)) return;
    // The next tier is the index plus one, so 2 leads to 3, and a gap in the numbers counts as the
    // end.
    if (vault->TryGetTier(saved.CurrentTier + 1)) ++saved.CurrentTier;
    else saved.Expired = vault->EndVaultOnLastTierPurchase;
}

}  // namespace Velmora
