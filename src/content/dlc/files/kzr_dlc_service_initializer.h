#pragma once

#include <optional>

#include "content/build_info_provider.h"
#include "content/dlc/files/dlc_service.h"
#include "content/dlc/files/dlc_settings_models.h"
#include "content/packs/client_permutation_set_manager.h"
#include "core/persistence/settings/global_remote_settings_provider.h"

namespace Velmora {

// Sets the downloads up for this game: how many at a time, and which version of the content.
class KZRDLCServiceInitializer {
public:
    // Without permutations the files of all variants are listed.
    KZRDLCServiceInitializer(DLCService& dlcService, KZRBuildInfoProvider& buildInfo,
                             GlobalRemoteSettingsProvider& remoteSettings,
                             Content::ClientPermutationSetManager* permutations)
        : m_dlcService(dlcService),
          m_buildInfo(buildInfo),
          m_remoteSettings(remoteSettings),
          m_permutations(permutations) {}

    engine::Task<> Initialize();
    // For the time behind the curtains, when nothing else needs the machine.
    void SetCustomInstallSlots(std::uint32_t count);
    void ResetCustomInstallSlotsToCachedSettings();

private:
    std::string GetGameContentManifestVersion(const GameContentManifestSettingsModel& settings);
    void SetInstallSlots() { m_dlcService.SetInstallSlots(m_customInstallSlotCount.value_or(m_installSlotsCount)); }

    DLCService& m_dlcService;
    KZRBuildInfoProvider& m_buildInfo;
    GlobalRemoteSettingsProvider& m_remoteSettings;
    Content::ClientPermutationSetManager* m_permutations;
    std::optional<std::uint32_t> m_customInstallSlotCount;
    std::uint32_t m_installSlotsCount = 1;
};

}  // namespace Velmora
