#include "content/packs/small_package.h"
#include "content/dlc/files/dlc_service.h"
#include "content/gates/content_navigation_service.h"
#include "content/gates/kzr_content_gate_ui.h"
#include "content/packs/pack_plan.h"
#include "core/scenes/transition_service.h"
#include "economy/player/player.h"
#include "engine/graphics/picture_library.h"
#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "hidden_object/replay/hog_manager.h"
#include "played_game.h"

namespace Velmora {
namespace {

using Content::KZRContentGateUI;

engine::Path MakeSmallPackage() {
    const engine::Path folder = engine::Path(testing::TempDir()) / ("small_package_" + std::to_string(::getpid()));
    const engine::Path built = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data";
    Content::SmallPackage(built, folder).Make("https://nowhere.test/files");
    return folder;
}

// Begins without the later packs, and without a net.
struct SmallPackageGame : PlayedGame {
    SmallPackageGame() : SmallPackageGame(MakeSmallPackage()) {}
    explicit SmallPackageGame(const engine::Path& made) : PlayedGame(made / "data"), package(made) {}
    ~SmallPackageGame() override { std::filesystem::remove_all(package); }

    void GoToPicture(const char* name, TransitionService::Callback onStayed = {}) {
        auto parameters = std::make_shared<GenericSceneParameters>();
        using Loader = HiddenObject::HiddenObjectGameplayDataLoader;
        parameters->SetParameterOfType<std::string>(Loader::k_sceneID, name);
        parameters->SetParameterOfType<std::string>(Loader::k_gameplayType, Loader::k_task);
        project.Get<TransitionService>().StartTransition({.targetScene = project.Get<SceneSettings>().hiddenObjectScene,
                                                          .parameters = std::move(parameters),
                                                          .onStayed = std::move(onStayed)});
    }
    // As if the net had brought it.
    void Bring(const std::string& pack) {
        for (const auto& file : project.Get<DLCService>().GetDLCFiles()) {
            if (file->FileName().find(pack) == std::string::npos) continue;
            std::filesystem::copy_file(package / "files" / file->FileName(), file->DestinationFilePath());
            file->Restart();
        }
    }
    const engine::Path package;
};

TEST_F(SmallPackageGame, HoldsThePlayerBackUntilTheRestIsThere) {
    StartAtHome();
    bool hasStayed = false;
    GoToPicture("BOAT_SHED", [&hasStayed] { hasStayed = true; });
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }, 5));
    PlayUntil([] { return false; }, 1);
    EXPECT_TRUE(IsIn("WorldBuilderScene"));
    PressEscape();
    EXPECT_TRUE(PlayUntil([&] { return hasStayed && !FindInScenes<KZRContentGateUI>(); }, 5)) << "he may give up";

    GoToPicture("BOAT_SHED");
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }, 5));
    PressEscape();
    PlayUntil([] { return false; }, 1);
    ASSERT_TRUE(FindInScenes<KZRContentGateUI>()) << "where nobody could go on without it he may not";
    Bring("BOATSHEDSCENE");
    ASSERT_TRUE(PlayUntil([] { return IsIn("HiddenObjectScene"); }, 20)) << "he comes in by himself";
    engine::LogCapture log;
    engine::PictureLibrary::Find("hog_boatshed/scene")->texture->Handle();
    EXPECT_FALSE(log.Has("hog_boatshed")) << "its pictures came with it";
}

TEST_F(SmallPackageGame, AsksForAllThatComesLater) {
    StartAtHome();
    const auto& needs = project.Get<Content::ContentNeeds>();
    Content::VirtualContentDependency all("All");
    const auto askFor = [&](const std::string& kind, const char* folder) {
        for (const auto& file : engine::Files::ListBelow(folder)) needs.AddRequests(kind + file.stem().string(), all);
    };
    for (const auto& file : engine::Files::ListBelow("assets/resources/DialogueFiles")) {
        if (file.stem() != "CharacterList") needs.AddRequests("Dialogue_" + file.stem().string(), all);
    }
    askFor("Cinematic_", "assets/content/CINEMATICS");
    for (const std::string& picture : project.Get<HiddenObject::HOGLevelLibrary>().GetLevels())
        needs.AddRequests("HiddenObject_" + picture, all);
    needs.AddRequests("HiddenObject_VASH_HARBOUR", all);  // a season brings it
    needs.AddRequests("MatchGame", all);
    const auto& catalog = project.Get<Content::PackCatalog>();
    const auto asked = catalog.TryResolve(all);
    const Content::PackPlan plan("assets/packs.json");
    for (const auto& pack : plan.Packs()) {
        // Of the world cheaper pictures are there, so nobody waits for better ones. Events begin once theirs are there.
        if (!pack.comesLater || pack.name.starts_with("WORLD_") || pack.name.starts_with("EVENTS_")) continue;
        EXPECT_NE(std::ranges::find(asked->Packs, pack.FullName(), &Content::PackDependency::Name), asked->Packs.end())
            << "nobody would ever wait for " << pack.name;
    }
}

TEST_F(SmallPackageGame, GivesBackWhatAPictureHasCostThatNobodyWaitedFor) {
    StartAtHome();
    PlayUntil([] { return false; }, 3);
    ASSERT_TRUE(CloseEverything());
    auto& replays = project.Get<HiddenObject::HOGManager>();
    auto& inventory = project.Get<PlayerProvider>().Player().Inventory();
    const auto energy = inventory.TryGetItemQuantity("Energy");
    replays.OnReplay.Add(this, [](const HiddenObject::ReplayEventArgs& replay) { replay.Continuation(); });
    replays.LaunchHogReplay("HARBOUR_MARKET", 1);
    ASSERT_LT(inventory.TryGetItemQuantity("Energy"), energy);
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }, 5));
    PlayUntil([] { return false; }, 1);
    PressEscape();
    ASSERT_TRUE(PlayUntil([] { return !FindInScenes<KZRContentGateUI>(); }, 5));
    EXPECT_TRUE(PlayUntil([] { return IsHomeFree(); }, 20)) << "he is at home again, with all its buttons";
    EXPECT_EQ(inventory.TryGetItemQuantity("Energy"), energy);
}

}  // namespace
}  // namespace Velmora
