/*
 * Hands the remote settings to the download service, then starts it with the version of the
 * content to use. The limits and refresh times go in before Initialise is called, so that they are
 * set when it starts. Only the install slots can be overridden from outside: a custom count wins
 * until it is reset, and the configured one is remembered meanwhile.
 */
#include "content/dlc/files/kzr_dlc_service_initializer.h"

#include "content/dlc/files/dlc_file_flags.h"
#include "core/utils/log_utils.h"

namespace Velmora {

engine::Task<> KZRDLCServiceInitializer::Initialize() {
    const auto service = m_remoteSettings.GetDataModelCopy<DLCServiceSettingsModel>();
    m_dlcService.SetDownloadSlots(service->DownloadSlotsCount);
    m_installSlotsCount = service->InstallSlotsCount;
    // A custom count that was set before this stays in force: with 16 custom and 2 configured, the
    // service still gets 16.
    SetInstallSlots();
    m_dlcService.SetMaxDownloadAttempts(service->MaxDownloadAttempts);
    m_dlcService.SetDownloadRequestTimeoutInSeconds(service->DownloadRequestTimeoutInSeconds);

    const auto manifest = m_remoteSettings.GetDataModelCopy<GameContentManifestSettingsModel>();
    m_dlcService.GameContent().SetMinSecondsForManifestRefresh(manifest->MinSecondsRefresh);
    m_dlcService.GameContent().SetMaxSecondsForManifestRefresh(manifest->MaxSecondsRefresh);
    if (m_permutations) {
        using Utils = Content::DownloadUtils;
        const Content::PermutationSet& active = m_permutations->ActivePermutations;
        m_dlcService.GameContent().CurrentVariant = {
            DLCFileFlags::CodeOf(Utils::PlatformPermutationsToDLCPlatformFlags(active.Platform().Name())),
            DLCFileFlags::CodeOf(Utils::LanguagePermutationsToDLCLanguageFlags(active.Locale().Name())),
            DLCFileFlags::CodeOf(Utils::QualityPermutationsToDLCQualityFlags(active.Quality().Name()))};
    }
    return m_dlcService.Initialise(GameContentManifestProvider::StartupManifest::RemoteOverLocal,
                                   GameContentManifestProvider::ReloadPolicy::NextSession,
                                   GetGameContentManifestVersion(*manifest));
}

// A name that the build fixed counts more than the operators' one, unless it was only meant for want of another.
std::string KZRDLCServiceInitializer::GetGameContentManifestVersion(const GameContentManifestSettingsModel& settings) {
    // Say the build names A and the settings name B: the result is A, or B if the build is marked
    // as a fallback. When the preferred one is empty the other is taken, so the result is empty
    // only if both are. Without build info the settings alone decide.
    const KZRPostBuildInfo* build = m_buildInfo.GetPostBuildInfo();
    const std::string& fromBuild = build ? build->ManifestName : settings.ManifestVersion;
    const bool isFallback = build && build->UseAsFallbackSetting;
    std::string version = isFallback || fromBuild.empty() ? settings.ManifestVersion : fromBuild;
    if (version.empty()) version = fromBuild;
    if (version.empty() && Routes::HasBackend())
        LogUtils::WarningLog("Cannot determine a viable Game Content Manifest version to use...");
    return version;
}

void KZRDLCServiceInitializer::SetCustomInstallSlots(std::uint32_t count) {
    m_customInstallSlotCount = count;
    SetInstallSlots();
}

// Goes back to the count that Initialize has read, or to 1 if it hasn't come that far yet.
void KZRDLCServiceInitializer::ResetCustomInstallSlotsToCachedSettings() {
    m_customInstallSlotCount.reset();
    SetInstallSlots();
}

}  // namespace Velmora
