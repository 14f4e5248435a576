/*
 * Binds the services of the story and its world in the game's container and hangs their loading
 * and set-up on named steps of the startup. BindWorld itself mostly declares; the functions it
 * gives to StartupWork run later, and fetch their services from the container only then. World
 * files are loaded in one step, what depends on the player's save is set up in another, and the
 * lost stars wait for the start of the game. The task services are bound apart, by an installer.
 */
#include "world/world_bindings.h"

#include "content/content_abstraction_system.h"
#include "core/scenes/world_builder_ambience_controller.h"
#include "core/utils/bind_record.h"
#include "core/utils/startup_work.h"
#include "economy/player/currency_spent_signal.h"
#include "economy/player/player.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/base/signal_bus.h"
#include "engine/scene/scene.h"
#include "hidden_object/replay/hog_manager.h"
#include "progression/locking_gate_service.h"
#include "progression/prerequisite_provider.h"
#include "world/cases/case_data_service.h"
#include "world/cases/case_prerequisites.h"
#include "world/choices/choice_signals.h"
#include "world/choices/preview_and_apply_world_builder_choices_from_store_controller.h"
#include "world/choices/world_builder_choice_data_provider.h"
#include "world/choices/world_builder_pending_choices_provider.h"
#include "world/choices/world_builder_prerequisite_advisor.h"
#include "world/model/world_builder_data_override_controller.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_builder_progression_data_store.h"
#include "world/model/world_content.h"
#include "world/model/world_model_loader.h"
#include "world/scene/world_builder_scene_parameters.h"
#include "world/story/lost_stars.h"
#include "world/story/story_data_check.h"
#include "world/story/story_prerequisites.h"
#include "world/story/story_progress_provider.h"
#include "world/story/story_progression_data_store.h"
#include "world/story/story_progression_manager.h"
#include "world/story/story_signals.h"
#include "world/story/task_manager.h"
#include "world/story/task_progress_listener.h"
#include "world/tutorials/chapter_tutorials.h"
#include "world/view/world_pigeon_manager.h"

namespace Velmora {

namespace {

using engine::Container;

// The story's files lie in the game's content packs.
class PackedWorldContent : public IWorldContent {
public:
    // Keeps only a reference, so the content system has to live longer than this.
    explicit PackedWorldContent(Content::ContentAbstractionSystem& cas) : m_cas(cas) {}
    std::optional<std::string> LoadAllText(const std::string& path) override { return m_cas.LoadAllText(path); }
    std::optional<std::string> LoadAllBytes(const std::string& path) override { return m_cas.LoadAllBytes(path); }
    // Asks for the resource's entry alone, so nothing is read to find out whether a file is there.
    bool Exists(const std::string& path) override { return m_cas.GetVirtualResourceInfo(path) != nullptr; }

private:
    Content::ContentAbstractionSystem& m_cas;
};

void AddPrerequisites(PrerequisiteProvider& provider) {
    auto group = std::make_unique<PrerequisiteGroup>();
    group->Add<TaskCompletePrerequisite>()
        .Add<TutorialPrerequisiteIsTaskCompleted>()
        .Add<ChapterReachedPrerequisite>()
        .Add<EpisodeReachedPrerequisite>()
        .Add<CaseStatePrerequisite>()
        .Add<CaseClaimedPrerequisite>();
    // The provider takes over the group, which can't be added to from here afterwards.
    provider.AddProvider(std::move(group));
}

// Called while BindWorld runs, so the signals are declared before any of the startup steps
// registered there begins.
void DeclareSignals(engine::SignalBus& bus) {
    bus.Declare<CurrentEpisodeSignal>();
    bus.Declare<CurrentChapterSignal>();
    bus.Declare<TaskCompletedSignal>();
    bus.Declare<ElementSelectSignal>();
    bus.Declare<ChoiceSelectedSignal>();
    bus.Declare<CacheAdSignal>();
    bus.Declare<CurrencySpentSignal>();
}

// A coroutine that gives each frame back while the loader is busy. The startup step ends only when
// the loader has nothing left to wait for.
engine::Task<> LoadWorld(Container& container) {
    auto& loader = container.Get<WorldModelLoader>();
    loader.StartNonBlockingLoad();
    container.Get<WorldBuilderLibraryProvider>();  // which reads its files meanwhile
    while (loader.WaitOnLoadingInProcess()) co_await engine::NextFrame();
}

void BeginDataCheck(Container& container) {
    auto& check = container.Get<StoryDataCheck>();
    // The level library is fetched when an ID is looked up, not when the check is set up.
    check.Know(NamedThing::HiddenObjectLevel, [&container](const std::string& id) {
        return container.Get<HiddenObject::HOGLevelLibrary>().GetLevelDescription(id) != nullptr;
    });
    // Removing the check's own handler first keeps it to one, even if this function runs again.
    // The same is done for added packs below.
    check.CheckingEvent.RemoveAll(&check);
    check.CheckingEvent.Add(&check, [&container](StoryDataCheck& checking) {
        const auto& cases = container.Get<CaseDataService>();
        for (const std::string& id : cases.GetOrderedCaseIDs(false)) {
            // An ID without data is passed over. The others are entered under a label such as
            // "case 12" for the ID 12, so that a missing name can be traced to its case.
            if (const AggregatedCaseData* data = cases.GetCaseData(id))
                checking.Expect("case " + id, data->Data.Mentions());
        }
    });
    // Comes after the lookup and the handler are in place, so the first run has both.
    check.Begin();
    auto& packs = container.Get<Content::ContentPackManager>();
    packs.OnPackAdded.RemoveAll(&check);
    // A pack that is added later may hold what the story names, so the check begins again with
    // each one.
    packs.OnPackAdded.Add(&check, [&check](const Content::PackPointer&) { check.Begin(); });
}

// Services of the home scene.
void BindTasks(Container& container) {
    container.Single<TaskManager>();
    container.Single<MainTaskSource>();
    container.Single<TaskManagerProvider>();
    container.Single<StoryProgressionManager>();
}
REGISTER_INSTALLER(WorldBuilder, BindTasks);

}  // namespace

void BindWorld(Container& container) {
    // Bound under its interface, so whoever reads world files needs to know nothing of content
    // packs.
    container.Single<PackedWorldContent>().As<IWorldContent>();
    container.Single<WorldModelLoader>();
    container.Single<WorldBuilderLibraryProvider>();
    container.Single<WorldBuilderChoicePrerequisiteProvider>();
    container.Single<WorldBuilderChoiceDataProvider>();
    container.Single<WorldBuilderProgressionDataStore>();
    container.Single<WorldBuilderPrerequisiteAdvisor>();
    container.Single<WorldBuilderPendingChoicesProvider>();
    container.Single<PreviewAndApplyWorldBuilderChoicesFromStoreController>();
    container.Single<WorldBuilderDataOverrideController>();
    container.Single<WorldBuilderAmbienceController>();
    container.Single<WorldPigeonManager>();

    BindRecord<EpisodeAndChapterSettings>(container, "Settings/EpisodeAndChapterSettings");
    BindRecord<ChapterTaskRewardsSettings>(container, "ChapterRewards/ChapterRewardSettings");
    container.Single<EpisodeLibrary>();
    container.Single<ChapterLibrary>();
    container.Single<StoryProgressionDataStore>();
    container.Single<StoryProgressProvider>();
    container.Single<TaskProgressListener>();

    // The prerequisite provider, the signal bus and the startup work are fetched right here, so
    // they have to be bound before BindWorld is called.
    AddPrerequisites(container.Get<PrerequisiteProvider>());
    DeclareSignals(container.Get<engine::SignalBus>());
    auto& work = container.Get<StartupWork>();
    // This step returns a task that can be waited for over many frames, while those given to
    // CallAt are plain calls. All of them hold the container by reference, so it has to outlive
    // the startup.
    work.At("LoadWorld", [&container] { return LoadWorld(container); });
    work.CallAt("InitSystemsPostPlayerSaveLoaded",
                [&container] { container.Get<StoryProgressProvider>().RefreshProgress(); });
    container.Single<CaseDataService>();
    work.CallAt("InitSystemsPostPlayerSaveLoaded", [&container] { container.Get<CaseDataService>().Initialize(); });
    container.Single<StoryDataCheck>();
    // The check's handler goes through the case IDs of CaseDataService, whose Initialize is
    // registered for the same step just above. Keep the two in this order.
    work.CallAt("InitSystemsPostPlayerSaveLoaded", [&container] { BeginDataCheck(container); });
    container.Single<LostStars>();
    // Registered for a different step than the other services, which are set up after the save is
    // loaded.
    work.CallAt("StartGame", [&container] { container.Get<LostStars>().OnLoaded(); });
    container.Single<ChapterTutorials>();
    work.CallAt("InitSystemsPostPlayerSaveLoaded", [&container] { container.Get<ChapterTutorials>().Begin(); });
}

}  // namespace Velmora
