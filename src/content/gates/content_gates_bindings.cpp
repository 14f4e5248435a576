/*
 * Binds the services that hold the player up until content is there, and hooks their work into the
 * named steps of the start. Without build info, or with an empty manifest name in it, it leaves
 * before the first binding. Otherwise it binds the services, gives the catalog the lists that came
 * with the build, connects the picture folders to the packs and supplies the startup work. That
 * work raises the install slots for the unzipping and lowers them once the content root is
 * entered.
 */
#include "content/build_info_provider.h"
#include "content/content_abstraction_system.h"
#include "content/dlc/files/dlc_file_zip.h"
#include "content/dlc/files/kzr_dlc_service_initializer.h"
#include "content/gates/content_navigation_service.h"
#include "content/gates/kzr_background_content_prioritizer.h"
#include "content/gates/kzr_content_debug_system.h"
#include "content/gates/kzr_download_slot_manager.h"
#include "content/gates/story_needs.h"
#include "content/gates/world_needs.h"
#include "core/utils/startup_work.h"
#include "engine/graphics/picture_folders.h"
#include "engine/scene/scene.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora::Content {

namespace {

constexpr std::uint32_t k_installSlotsAtStart = 16;  // nothing else needs the machine then

template <class T>
std::optional<T> ReadBuildList(const char* resource) {
    // A missing resource gives nullopt. So does one with bad data, but that is logged first;
    // exceptions other than DataError reach the caller.
    const auto text = engine::Resources::Text(resource);
    try {
        if (text) return engine::FromJson<T>(engine::ParseJson(*text, resource), resource);
    } catch (const engine::DataError& error) { LogUtils::ErrorLog(error.what()); }
    return std::nullopt;
}

void TakeBuildLists(PackCatalog& catalog) {
    // Without a list the catalog stays as it is. An empty list is still a list and is handed over.
    if (const auto whitelist = ReadBuildList<std::vector<std::string>>("BuildInfo/WhitelistedPacks"))
        catalog.SetVirtualWhitelist(*whitelist);
    if (auto batches = ReadBuildList<std::vector<VirtualPackBatch>>("BuildInfo/PackBatches"))
        catalog.SetVirtualPackBatches(std::move(*batches));
}

void FindPicturesInPacks(ContentPackManager& packs) {
    // Both handlers keep their own copy of this, since they outlive the function. They build the
    // path in the same way, so that removing a pack names the folder that adding it did.
    const auto folderOf = [](const PackPointer& pack) { return pack->FileSystemPath() / "Pictures"; };
    packs.OnPackAdded.Add(&packs, [folderOf](const PackPointer& pack) { engine::PictureFolders::Add(folderOf(pack)); });
    packs.OnPackRemoved.Add(&packs,
                            [folderOf](const PackPointer& pack) { engine::PictureFolders::Remove(folderOf(pack)); });
}

void SupplyWork(engine::Container& container) {
    auto& work = container.Get<StartupWork>();
    work.At("UnzipPrePackedContentZips", [&container] {
        container.Get<KZRDLCServiceInitializer>().SetCustomInstallSlots(k_installSlotsAtStart);
        // Needs no test for null, because BindContentGates supplies this work only when there is
        // build info. The list of archives is copied into the task, so the worker needn't reach
        // into the build info from its own thread.
        const KZRPostBuildInfo* build = container.Get<KZRBuildInfoProvider>().GetPostBuildInfo();
        return engine::OnWorker([archives = build->PrePackedZips] { DLCFileZip::InstallShipped(archives); });
    });
    // The slots go back to the configured count only after the root is entered, so the raised
    // count also serves what is installed on the way there. If it were reset earlier, that would
    // get fewer slots.
    work.At("EnterContentNavigationRoot", [&container]() -> engine::Task<> {
        const engine::Task<> entering = container.Get<ContentNavigationService>().EnterRoot();
        co_await entering;
        container.Get<KZRDLCServiceInitializer>().ResetCustomInstallSlotsToCachedSettings();
        container.Get<KZRBackgroundContentPrioritizer>().OnEnteredContentRoot();
    });
    work.CallAt("EnableBackgroundDownloading", [&container] {
        container.Get<KZRBackgroundContentPrioritizer>().OnPermissionToDownloadGranted();
        container.Get<KZRContentDownloader>().FetchNewerVersion();
    });
}

// A game whose package holds everything has none of this: nothing is fetched, and nobody is held up.
void BindContentGates(engine::Container& container) {
    const KZRPostBuildInfo* build = container.Get<KZRBuildInfoProvider>().GetPostBuildInfo();
    if (!build || build->ManifestName.empty()) return;
    // It hears of packs only from its making on.
    container.Get<ContentAbstractionSystem>();
    container.Single<ClientPermutationSetManager>([](engine::Container& services) {
        // The language is looked up whenever the manager calls this, not fixed at the time of
        // binding.
        return std::make_unique<ClientPermutationSetManager>(services.Get<IClientQualityResolver>(), [&services] {
            return services.Get<Core::Localisation::LocalisationManager>().CurrentLanguage()->LanguageCode;
        });
    });
    container.Single<PackCatalog>();
    container.Single<DependencyPriorityManager>();
    container.Single<KZRContentDownloader>().AtStart();
    container.Single<KZRDownloadSlotManager>().AtStart();
    container.Single<ContentGatingSystem>().As<IContentGate>();
    container.Single<ContentNavigationService>().As<ISceneGate>();
    container.Single<KZRStoryDependencyInfoProvider>();
    container.Single<KZRBackgroundContentPrioritizer>();
    container.Single<KZRContentDebugSystem>();
    BindStoryNeeds(container);
    BindWorldNeeds(container);
    // Fetches the catalog, so this has to come after its binding above.
    TakeBuildLists(container.Get<PackCatalog>());
    FindPicturesInPacks(container.Get<ContentPackManager>());
    SupplyWork(container);
}

}  // namespace

REGISTER_INSTALLER(Project, BindContentGates);

}  // namespace Velmora::Content
