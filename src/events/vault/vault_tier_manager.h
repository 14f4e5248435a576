#pragma once

#include <optional>
#include <string>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "events/event_progress_models.h"
#include "events/vault/vault_event_settings_model.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

// Knows how large each vault is, by the settings, and how far the player has filled it. It also chooses the tier that a
// vault begins with, and the one that follows when it was bought. The settings may change with every update, so nobody
// keeps them.
class VaultTierManager {
public:
    VaultTierManager(const GlobalRemoteSettingsProvider& settings, GameDataModelProvider& dataModels,
                     const KZRPrerequisitesService& prerequisites)
        : m_settings(settings), m_dataModels(dataModels), m_prerequisites(prerequisites) {}

    // None for a vault that the settings don't have.
    std::optional<SingleVaultEventSettingsModel> TryGetVaultSettingsData(const std::string& vaultID) const;
    bool HasValidTiers(const std::string& vaultID) const;
    // None, with an error in the log, when the settings have lost it.
    std::optional<VaultTierSettingsModel> TryGetCurrentVaultTierSettingsData(const std::string& vaultID) const;
    VaultInfo& GetOrCreateVaultSaveData(const std::string& vaultID) const;

    // The highest tier that the player may begin with.
    void SelectInitialTier(const std::string& vaultID) const;
    // Begins anew when the tier is gone.
    void VerifyValidTier(const std::string& vaultID) const;
    // After the purchase of the current one. Buying the last tier may end the vault.
    void TryAdvanceTier(const std::string& vaultID) const;

private:
    const GlobalRemoteSettingsProvider& m_settings;
    GameDataModelProvider& m_dataModels;
    const KZRPrerequisitesService& m_prerequisites;
};

}  // namespace Velmora
