/*
 * Plays the game from a small package, in which later content packs are missing, and checks that
 * gates, download priorities, content requests and pack updates cope with that. One fixture makes
 * the package and starts a single game on it, and its tests copy archives from the package's
 * "files" folder into place as if they had been downloaded. The other fixture opens and closes
 * several games in turn on one package, because a changed pack is taken up at a start. In both,
 * the package must exist before a game is built on its "data" folder. Some tests start no scene
 * beyond home and compare what content names ask for with the plan of packs.
 */
#include "content/packs/small_package.h"

#include <regex>

#include "content/dlc/files/dlc_service.h"
#include "content/gates/content_navigation_service.h"
#include "content/gates/kzr_content_gate_ui.h"
#include "content/packs/pack_plan.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/transition_service.h"
#include "economy/player/player.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/graphics/picture_folders.h"
#include "engine/graphics/picture_index.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/expected_pictures.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "hidden_object/levels/hidden_object_gameplay_data.h"
#include "hidden_object/replay/hog_manager.h"
#include "known_players.h"
#include "match3/levels/level_menu.h"
#include "match3/view/match_background_provider.h"
#include "played_game.h"
#include "story/cinematics/cinematic_player.h"
#include "story/dialogue/script/cut_scene_parser.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/background_manager.h"

namespace Velmora {
namespace {

using Content::KZRContentGateUI;

// The process id keeps test processes that run side by side out of each other's folder. Within one
// process the name is the same each time, so every fixture has to remove its folder before the
// next one makes it again. The full data is looked for beside the running executable, not in the
// working directory.
engine::Path MakeSmallPackage() {
    const engine::Path folder = engine::Path(testing::TempDir()) / ("small_package_" + std::to_string(::getpid()));
    const engine::Path built = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data";
    Content::SmallPackage(built, folder).Make("https://nowhere.test/files");
    return folder;
}

// Begins without the later packs, and without a net.
struct SmallPackageGame : PlayedGame {
    // The base class needs the finished package, and bases are built before members, so the path
    // comes in as an argument and can't be taken from the package member.
    SmallPackageGame() : SmallPackageGame(MakeSmallPackage()) {}
    explicit SmallPackageGame(const engine::Path& made) : PlayedGame(made / "data"), package(made) {
        // Refused at once: to look for the address may take longer than the whole test plays.
        engine::Web::TakeDetour({"127.0.0.1:1", {}});
    }
    // The detour isn't tied to this object and would still hold for whatever runs next in the
    // process, so an empty one takes its place.
    ~SmallPackageGame() override {
        engine::Web::TakeDetour({});
        std::filesystem::remove_all(package);
    }

    // Passing onStayed tells the transition that the player may remain where he is; without it the
    // gate has no way back. The first test relies on this difference.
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
        // Matches any part of a file name, with case, so a short word such as HARBOUR can bring
        // several archives. A word that matches none brings nothing and reports nothing, and the
        // test then fails later, where it waits for the content.
        for (const auto& file : project.Get<DLCService>().GetDLCFiles()) {
            if (file->FileName().find(pack) == std::string::npos) continue;
            // An attempt that is under way clears away what it finds there.
            EXPECT_TRUE(WaitFor([&file] { return file->State() != DLCFile::FSMState::Downloading; }));
            // This form of copy_file throws if the destination exists, so a pack can be brought
            // once and its earlier attempt must have ended first.
            std::filesystem::copy_file(package / "files" / file->FileName(), file->DestinationFilePath());
            // Restart has the file looked at again. Waiting for Installed means that a caller may
            // count on the pack as soon as Bring returns.
            file->Restart();
            EXPECT_TRUE(WaitFor([&file] { return file->State() == DLCFile::FSMState::Installed; }));
        }
    }
    // Does all of a chapter's tasks, and presses on until the next one has begun.
    bool FinishChapter(const std::string& chapter) {
        // The story belongs to the scene and not to the project, so home must be the active scene
        // when this is called.
        engine::Container& home = engine::Scenes::Active().GetContainer();
        auto& story = home.Get<StoryProgressionManager>();
        // The tasks are marked as complete without being played. Presenting the task list
        // afterwards sets off what follows, and the key presses carry the player through it until
        // the current chapter is another one.
        for (const std::string& task : story.ChapterManager().GetTaskListFromChapter(chapter))
            story.TaskManager().SetTaskState(task, TaskState::Complete);
        home.Get<WorldBuilderUIController>().PresentTaskList();
        return PressOnUntil([&] { return story.CurrentChapter() != chapter; });
    }
    // The goal is checked before a key is pressed, so no press falls on a goal that is already
    // reached. Escape comes at the 60th, 120th and each further 60th check, which leaves windows
    // time to open and close between presses. Returns false if the goal isn't reached in the time
    // PlayUntil allows.
    bool PressOnUntil(const std::function<bool()>& isReached) {
        int frame = 0;
        return PlayUntil([&] {
            if (isReached()) return true;
            if (++frame % 60 == 0) PressEscape();
            return false;
        });
    }
    const engine::Path package;
};

TEST_F(SmallPackageGame, HoldsThePlayerBackUntilTheRestIsThere) {
    StartAtHome();
    bool hasStayed = false;
    // The callback writes to a local variable, which is sound here because the test waits for it
    // before it goes on.
    GoToPicture("BOAT_SHED", [&hasStayed] { hasStayed = true; });
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }, 5));
    // A condition that is never met lets the game run for the whole time given; its result says
    // nothing and is ignored. Here it shows that the player is still at home after the gate has
    // been up for a while.
    PlayUntil([] { return false; }, 1);
    EXPECT_TRUE(IsIn("WorldBuilderScene"));
    PressEscape();
    EXPECT_TRUE(PlayUntil([&] { return hasStayed && !FindInScenes<KZRContentGateUI>(); }, 5)) << "he may give up";

    // The same picture again, now without onStayed: Escape must leave the gate standing, and the
    // arrival of the pack alone must let him in.
    GoToPicture("BOAT_SHED");
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }, 5));
    PressEscape();
    PlayUntil([] { return false; }, 1);
    ASSERT_TRUE(FindInScenes<KZRContentGateUI>()) << "where nobody could go on without it he may not";
    Bring("BOATSHEDSCENE");
    ASSERT_TRUE(PlayUntil([] { return IsIn("HiddenObjectScene"); }, 20)) << "he comes in by himself";
    // Capturing begins once the scene is open, so that the check covers just this request for the
    // texture. A missing picture would show up as a log line with its folder's name.
    engine::LogCapture log;
    engine::PictureLibrary::Find("hog_boatshed/scene")->texture->Handle();
    EXPECT_FALSE(log.Has("hog_boatshed")) << "its pictures came with it";
}

TEST_F(SmallPackageGame, HasTheWholeFirstChapter) {
    StartAtHome();
    auto& gate = project.Get<Content::IContentGate>();
    // Passing the name on as the message tells which of the many places failed, since all of them
    // are checked on one line.
    const auto expect = [&gate](const std::string& name) { EXPECT_TRUE(gate.IsThere(name)) << name; };
    for (const char* name : {"Cinematic_000_Intro", "Dialogue_001_DialogueIntro", "HiddenObject_ATTIC"}) expect(name);
    for (int task = 1; task <= 5; ++task) expect(fmt::format("Dialogue_E01C01T0{}", task));
    // Level 1 is asked for before this test sets a background, level 2 after the first chapter's
    // task has set one, so the gate has to let the player through in both states.
    expect("MatchGame_LevelIndex1");
    project.Get<BackgroundManager>().OnBackgroundSet(TaskSourceType::Main, "T[E01C01T01_LIGHT_THE_STOVE]", "E01C01");
    expect("MatchGame_LevelIndex2");
}

TEST_F(SmallPackageGame, FetchesTheStoryInTheOrderInWhichThePlayerComesToIt) {
    StartAtHome();
    const auto& wanted = project.Get<Content::DependencyPriorityManager>();
    // Packs of story backgrounds share a long prefix, so the checks below name just the place. A
    // higher number means that a pack is fetched earlier.
    const auto urgency = [&](const char* place) {
        return wanted.GetPackPriority(std::string("V1_ALL_ANY_UNI_DIALOGUES_BACKGROUNDS_LOD0_STORY_") + place);
    };
    EXPECT_GT(urgency("E1_KITCHEN"), urgency("E1_TERRACE"));
    EXPECT_GT(urgency("E1_TERRACE"), urgency("E2_GALLERY"));
    // Equal is allowed here: the last place in the order may sit right on the lowest priority that
    // is still downloaded, but not below it.
    EXPECT_GE(urgency("E2_GALLERY"), Content::PriorityLevels::k_leastToDownload);
    EXPECT_GT(wanted.GetPackPriority("V1_ALL_ANY_UNI_WORLD_ASSETS_PLOTS_GARDEN_FULL_LOD0"), urgency("E2_GALLERY"))
        << "its request names every version that the device uses";
    EXPECT_GT(wanted.GetPackPriority("V1_ALL_ANY_UNI_DIALOGUES_CHARACTERS_TOM"), urgency("E1_KITCHEN"));
}

TEST_F(SmallPackageGame, LetsThePlayerLeaveATaskOrALevelThatWaits) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    // An ASSERT leaves just this lambda and not the test, so after a failure the lines that follow
    // the call still run. The trace tells which of the two calls it was.
    const auto turnBack = [this](const char* from) {
        SCOPED_TRACE(from);
        ASSERT_TRUE(PlayUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }, 15));
        Wait(1);
        PressEscape();
        ASSERT_TRUE(PlayUntil([] { return !FindInScenes<KZRContentGateUI>(); }, 5));
        Wait(1);
        ASSERT_TRUE(PlayUntil([] { return IsHomeFree(); }, 20)) << "home is his again";
    };
    // The first chapter's dialogues and levels are all in the small package and would open at
    // once. Adding a pack that comes later to the needs of both kinds makes them wait, so that
    // there is a gate to turn back from.
    for (const char* kind : {"Dialogue", "MatchGame"})
        project.Get<Content::ContentNeeds>().Add(
            kind, [](const std::string&, auto& needs) { needs.AddRequest("MATCH_BG_EP2"); });
    const std::string task = "T[E01C01T02_MEET_THE_STAFF]";
    engine::Container& home = engine::Scenes::Active().GetContainer();
    home.Get<WorldBuilderTaskController>().StartActionsForTasks(TaskSourceType::Main, {}, task, "E01C01");
    turnBack("a task");
    // Turning back must not count as having done the task, or the player would lose its dialogue.
    EXPECT_FALSE(home.Get<StoryProgressionManager>().TaskManager().IsTaskStateComplete(task));

    ASSERT_TRUE(project.Get<ILevelMenu>().Play({.level = 1}));
    turnBack("a level");
}

TEST_F(SmallPackageGame, ShowsTheSeasonAsSoonAsItsPicturesAreThere) {
    StartAtHome();
    // The progress stays at 7 for both checks below, so the two packs are what makes the
    // difference between no icon and an icon.
    project.Get<GameDataModelProvider>()
        .GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>()
        .CurrentLevelIndex = 7;
    Wait(3);
    const auto& icons = engine::Scenes::Active().GetContainer().Get<TransientIconManager>();
    ASSERT_FALSE(icons.FindIcon("VASH"));
    for (const char* pack : {"EVENTS_SEASONPASS_VASH", "COLL_VASH"}) Bring(pack);
    EXPECT_TRUE(PlayUntil([&icons] { return icons.FindIcon("VASH"); }, 10));
}

TEST_F(SmallPackageGame, LetsThePlayerBeginAnEpisodeBeforeItsPicturesAreThere) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    // FinishChapter returns as soon as the chapter changes, when windows may still be open; they
    // have to be closed before the next chapter is finished.
    ASSERT_TRUE(FinishChapter("E01C01"));
    ASSERT_TRUE(CloseEverything());
    ASSERT_TRUE(FinishChapter("E01C02"));
    ASSERT_TRUE(PressOnUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }))
        << "the new chapter waits for its best pictures";
    // The gate gets a moment to settle before Escape is pressed. No pack is brought in this test,
    // so the new chapter has to begin with its pictures still missing.
    Wait(1);
    PressEscape();
    ASSERT_TRUE(PlayUntil([] { return !FindInScenes<KZRContentGateUI>(); }, 5));
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(engine::Scenes::Active().GetContainer().Get<StoryProgressionManager>().CurrentChapter(), "E02C01");
}

TEST_F(SmallPackageGame, ShowsAnEpisodesLastFilmWhenItIsThere) {
    // Settings of the test's own, which name a film from a later pack as the end of episode E01.
    // The root must be added before the game starts, so that they are there when the game comes to
    // read them.
    engine::Files::Write(package / "more/Settings/EpisodeCinematics.json",
                         R"({"IntroClips": {}, "OutroClips": {"E01": "E02C01T05_Ending"}})");
    engine::Resources::AddRoot(package / "more");
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    ASSERT_TRUE(FinishChapter("E01C01"));
    ASSERT_TRUE(CloseEverything());
    ASSERT_TRUE(FinishChapter("E01C02"));
    ASSERT_TRUE(PressOnUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }));
    using Film = CinematicEngine::CinematicPlayer;
    // While the gate is up the film must not have begun, since its pack isn't there. Once Bring
    // has installed it, the film has to start without any key being pressed.
    EXPECT_FALSE(FindInScenes<Film>());
    Bring("CINEMATICS_LOD0_E02C01T05_ENDING");
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<Film>() != nullptr; }, 20));
    EXPECT_TRUE(PressOnUntil([] { return !FindInScenes<Film>(); }));
    EXPECT_TRUE(CloseEverything());
}

// What the story, levels and events ask for, as the game's data has it.
std::vector<std::string> AllThatIsAskedFor(HiddenObject::HOGLevelLibrary& pictures) {
    // Names that aren't read from the data below. The rest is put together as kind, underscore and
    // name, so a picture called ATTIC becomes HiddenObject_ATTIC.
    std::vector<std::string> all{"MatchGame", "WorldBuilderNewChapter_E2C1", "HiddenObject_VASH_HARBOUR", "Zeve_"};
    for (const auto& file : engine::Files::ListBelow("assets/resources/DialogueFiles")) {
        // The list of characters lies among the dialogues but isn't one, and would be asked for
        // under a name that the game doesn't use.
        if (file.stem() != "CharacterList") all.push_back("Dialogue_" + file.stem().string());
    }
    for (const auto& file : engine::Files::ListBelow("assets/content/CINEMATICS"))
        all.push_back("Cinematic_" + file.stem().string());
    for (const std::string& picture : pictures.GetLevels()) all.push_back("HiddenObject_" + picture);
    // Takes the prefix and one or more words, each with a dot before it. From a text with
    // "WorldBuilder.Collections.Shells.HAMMOCK.HAMMOCK" it takes all of that and stops at the
    // closing quote.
    const std::regex look(R"(WorldBuilder\.Collections(\.\w+)+)");
    for (const char* file : {"assets/resources/PrePackedContent/shells_prizes.json",
                             "assets/content/EVENTS/SEASONPASS/VASH/EventData.json"}) {
        // The text must be a named variable: the iterators and their matches point into it for the
        // whole loop.
        const std::string text = engine::Files::Read(file).value();
        for (std::sregex_iterator found(text.begin(), text.end(), look), end; found != end; ++found)
            all.push_back("WorldLook_" + found->str());
    }
    return all;
}

TEST_F(SmallPackageGame, AsksForAllThatComesLater) {
    StartAtHome();
    const auto& needs = project.Get<Content::ContentNeeds>();
    // All requests are gathered in one dependency and resolved together, since it matters here
    // that somebody asks for a pack and not who does.
    Content::VirtualContentDependency all("All");
    for (const std::string& name : AllThatIsAskedFor(project.Get<HiddenObject::HOGLevelLibrary>()))
        needs.AddRequests(name, all);
    const auto asked = project.Get<Content::PackCatalog>().TryResolve(all);
    const Content::PackPlan plan("assets/packs.json");
    for (const auto& pack : plan.Packs()) {
        // Events begin once theirs are there.
        if (!pack.comesLater || pack.name.starts_with("EVENTS_")) continue;
        // The plan and the catalog are compared by full name. A pack that is planned for later but
        // that no request resolves to would fail here.
        EXPECT_NE(std::ranges::find(asked->Packs, pack.FullName(), &Content::PackDependency::Name), asked->Packs.end())
            << "nobody would ever wait for " << pack.name;
    }
}

// Nobody may come to a place whose pictures are still on their way.
TEST_F(SmallPackageGame, WaitsForEveryPictureOfAPlace) {
    StartAtHome();
    const auto& needs = project.Get<Content::ContentNeeds>();
    const auto& catalog = project.Get<Content::PackCatalog>();
    const Content::PackPlan plan("assets/packs.json");
    // Finds the file that holds a picture: "hog_boatshed/scene" is looked up as "scene" in
    // hog_boatshed.json, and its page number leads to the file. A name without a slash serves as
    // both, because npos + 1 wraps round to 0. With no index or no entry the result is empty, and
    // check passes over the picture.
    const auto fileOf = [this](const std::string& picture) -> std::string {
        const std::size_t slash = picture.rfind('/');
        const auto text = engine::Files::Read(package / "data/pictures" / (picture.substr(0, slash) + ".json"));
        if (!text) return {};
        const auto index = engine::FromJson<engine::PictureIndex>(engine::ParseJson(*text, picture));
        const auto* found = index.pictures.Find(picture.substr(slash + 1));
        return found ? index.pages[static_cast<std::size_t>(found->page)].file : std::string();
    };
    // Compares two sides: the packs that the name resolves to, and the pictures named in the file
    // that is shown there.
    const auto check = [&](const std::string& name, const engine::Path& shown) {
        const auto asked = catalog.TryResolve(needs.Find(name));
        const std::string text = engine::Files::Read(shown).value();
        for (const std::string& picture : engine::PictureNamesIn(engine::ParseJson(text, shown.string()))) {
            // The world waits for its own, and has cheaper ones until then.
            const std::string file = picture.starts_with("world/") ? std::string() : fileOf(picture);
            // Pictures that are in the package from the start need no waiting, so just those that
            // the plan puts off are checked.
            if (file.empty() || !plan.ComesLater(file)) continue;
            // Both must hold for the same pack: it contains the file and it was asked for. One
            // such pack is enough, even if others contain the file too.
            const auto hasIt = [&](const Content::PackPlan::Pack& pack) {
                return pack.HasPicture(file) && std::ranges::find(asked->Packs, pack.FullName(),
                                                                  &Content::PackDependency::Name) != asked->Packs.end();
            };
            EXPECT_TRUE(std::ranges::any_of(plan.Packs(), hasIt)) << name << " shows " << picture;
        }
    };
    auto& scripts = project.Get<DialogueSystem::CutSceneParser>();
    for (const auto& file : engine::Files::ListBelow("assets/resources/DialogueFiles")) {
        if (file.stem() == "CharacterList") continue;
        const std::string place = scripts.FetchSceneData(file.stem()).BackgroundPath;
        // A dialogue without a background of its own has no prefab to read, and reading one would
        // throw.
        if (!place.empty())
            check("Dialogue_" + file.stem().string(), "assets/content/DIALOGUES/BACKGROUNDS/" + place + ".prefab");
    }
    for (const auto& file : engine::Files::ListBelow("assets/content/CINEMATICS"))
        check("Cinematic_" + file.stem().string(), file);
}

TEST_F(SmallPackageGame, LetsEverybodyComeHomeAndWaitsWithNewChapters) {
    StartAtHome();
    auto& gate = project.Get<Content::IContentGate>();
    // Awarded before the gate is asked, so that the hammock belongs to this player's home while
    // its look is still missing.
    project.Get<UnlockableService>().AwardUnlockable("WorldBuilder.Collections.Shells.HAMMOCK.HAMMOCK");
    // The same chapter under two kinds of name: coming home to it must be possible at once, while
    // beginning it has to wait for the packs brought below.
    EXPECT_TRUE(gate.IsThere("WorldBuilder_E2C1_Full"));
    EXPECT_FALSE(gate.IsThere("WorldBuilderNewChapter_E2C1"));
    EXPECT_FALSE(gate.IsThere("WorldLook_WorldBuilder.Collections.Shells.HAMMOCK.HAMMOCK"));
    for (const char* part : {"HARBOUR", "GARDEN", "LIGHTHOUSE", "HAMMOCK"}) Bring(part);
    EXPECT_TRUE(PlayUntil([&] { return gate.IsThere("WorldBuilderNewChapter_E2C1"); }, 10));
}

TEST_F(SmallPackageGame, AsksForPacksByTheirNames) {
    StartAtHome();
    // The requests are compared as whole lists, so their order counts. The stars and number signs
    // are part of the requests' text and aren't expanded here. In the names, Old_Porch loses its
    // underscore and becomes OLDPORCH, while Halloween before it stays a part of its own. A prop
    // without a folder, or a look that isn't from a collection, asks for nothing.
    const struct {
        const char* name;
        std::vector<std::string> requests;
    } cases[] = {
        {"WorldBuilder_E1C1_Headless",
         {"TASK_IMAGES_*_ONLY_E1", "TASK_IMAGES_*_ONLY_E1_C1", "TASK_IMAGES_*_FROM_E#1TO1",
          "TASK_IMAGES_*_FROM_E1_C#1TO1", "WORLD_ASSETS_PLOTS_CORE", "WORLD_ASSETS_COMMON", "WORLD_DATA",
          "WORLD_ASSETS_COLLECTIONS_**"}},
        {"DialogueBackground_Halloween_Old_Porch", {"DIALOGUES_BACKGROUNDS_LOD0_*_Halloween_OLDPORCH"}},
        {"DialogueCharacter_Old_Tom", {"DIALOGUES_CHARACTERS_OLDTOM"}},
        {"DialogueProp_Kitchen/Kettle", {"DIALOGUES_PROPS_*_*_KITCHEN"}},
        {"DialogueProp_Kettle", {}},
        {"WorldLook_Coin", {}},
    };
    // Needs are found anew at each call, so an unlockable awarded between two calls can change the
    // result, as it does further down.
    const auto requestsOf = [this](const char* name) {
        const Content::VirtualContentDependency needs = project.Get<Content::ContentNeeds>().Find(name);
        std::vector<std::string> requests;
        for (const auto& request : needs.Requests()) requests.push_back(request.Name());
        return requests;
    };
    for (const auto& [name, requests] : cases) EXPECT_EQ(requestsOf(name), requests) << name;
    // Of later episodes only what is seen from the first day on.
    EXPECT_THAT(
        requestsOf("WorldBuilderNewChapter_E01C02"),
        testing::AllOf(testing::IsSupersetOf({"WORLD_ASSETS_PLOTS_INN_*_LOD0", "WORLD_ASSETS_PLOTS_HARBOUR_MIN"}),
                       testing::Not(testing::Contains("WORLD_ASSETS_PLOTS_HARBOUR_*"))));
    // The award is what brings in the plot's pack: RAIN_BARREL from Shells turns into
    // RAINBARRELPLOT_COLL_SHELLS. The NIGHT at the end of the name asks for the night mattes.
    project.Get<UnlockableService>().AwardUnlockable("WorldBuilder.Collections.Shells.RAIN_BARREL.RAIN_BARREL");
    EXPECT_THAT(
        requestsOf("WorldBuilderNewChapter_E1C1_Full_NIGHT"),
        testing::IsSupersetOf({"WORLD_ASSETS_PLOTS_RAINBARRELPLOT_COLL_SHELLS_LOD0", "WORLD_ASSETS_MATTES_NIGHT"}));
    // Exactly these three in any order; the level's index goes into the first one after the number
    // sign.
    EXPECT_THAT(requestsOf("MatchGame_LevelIndex3"),
                testing::UnorderedElementsAre("MATCH_LEVELS_#3", "MATCH_LEVELS_LEVELLIST", "MATCH_BG"));
}

// He would earn no stars any more.
TEST_F(SmallPackageGame, PlaysLevelsBeforeAPictureThatIsThere) {
    StartAtHome();
    auto& backgrounds = project.Get<BackgroundManager>();
    // Moves the player's background to the second episode, whose level backgrounds come in a later
    // pack. The check of the prefix makes sure that this took effect, as the test would prove
    // nothing otherwise.
    backgrounds.OnBackgroundSet(TaskSourceType::Main, "T[E02C01T01_MEND_THE_JETTY]", "E02C01");
    ASSERT_EQ(backgrounds.GetEpisodePrefix(), "E02");
    ASSERT_TRUE(project.Get<ILevelMenu>().Play({.level = 20}));
    ASSERT_TRUE(PlayUntil([] { return IsIn("MatchGameScene"); }, 20));
    const auto& shown = engine::Scenes::Active().GetContainer().Get<MatchThree::MatchBackgroundProvider>();
    // The level has opened without its pack, so the picture behind it must be one whose files are
    // already there.
    EXPECT_TRUE(engine::PictureFolders::HasCome(*shown.RequestBackgroundSprite()));
}

TEST_F(SmallPackageGame, GivesBackWhatAPictureHasCostThatNobodyWaitedFor) {
    StartAtHome();
    PlayUntil([] { return false; }, 3);
    ASSERT_TRUE(CloseEverything());
    auto& replays = project.Get<HiddenObject::HOGManager>();
    auto& inventory = project.Get<PlayerProvider>().Player().Inventory();
    const auto energy = inventory.TryGetItemQuantity("Energy");
    // Goes on with the replay at once, in the place of whoever would otherwise call the
    // continuation.
    replays.OnReplay.Add(this, [](const HiddenObject::ReplayEventArgs& replay) { replay.Continuation(); });
    replays.LaunchHogReplay("HARBOUR_MARKET", 1);
    // The energy is taken at the launch, before the gate appears. Without this check the equality
    // at the end would also hold if nothing had ever been paid.
    ASSERT_LT(inventory.TryGetItemQuantity("Energy"), energy);
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<KZRContentGateUI>() != nullptr; }, 5));
    PlayUntil([] { return false; }, 1);
    PressEscape();
    ASSERT_TRUE(PlayUntil([] { return !FindInScenes<KZRContentGateUI>(); }, 5));
    EXPECT_TRUE(PlayUntil([] { return IsHomeFree(); }, 20)) << "he is at home again, with all its buttons";
    EXPECT_EQ(inventory.TryGetItemQuantity("Energy"), energy);
}

// Somebody who plays with the small package from day to day, while the operators send new packs.
struct ReturningPlayer : testing::Test, KnownPlayers {
    static constexpr const char* k_levelList = "V1_ALL_ANY_UNI_MATCH_LEVELS_LEVELLIST";

    // A game that the test drives by hand. The empty TestBody is needed because googletest leaves
    // it abstract, and without it no object could be made outside a TEST_F.
    struct Game : PlayedGame {
        explicit Game(const engine::Path& package) : PlayedGame(package / "data") {}
        void TestBody() override {}
        // Gives the first file whose name contains the word, or null if the game's list has none;
        // the tests use null to see that a pack was dropped.
        std::shared_ptr<DLCFile> Find(const std::string& name) {
            for (const auto& file : project.Get<DLCService>().GetDLCFiles())
                if (file->FileName().find(name) != std::string::npos) return file;
            return nullptr;
        }
        // Which file the game has a pack from.
        std::string Source(const char* pack) {
            const std::string address = *project.Get<Content::PackCatalog>().GetAddress(pack);
            return address.substr(address.rfind('/') + 1);
        }
        std::string LevelList() { return Source(k_levelList); }
    };
    ~ReturningPlayer() override {
        // The game must be closed before its package is removed from under it.
        if (game) Close(false);
        std::filesystem::remove_all(package);
    }
    // He has to get home, and into a level.
    void Open() {
        // Opening again is a restart: the running game is closed with its files kept, and a new
        // one begins on the same package. Afterwards the player is in a level and not at home.
        if (game) Close(true);
        game = std::make_unique<Game>(package);
        game->StartAtHome();
        ASSERT_TRUE(PlayedGame::IsIn("WorldBuilderScene"));
        ASSERT_TRUE(game->project.Get<ILevelMenu>().Play({.level = 1}));
        ASSERT_TRUE(game->PlayUntil([] { return PlayedGame::IsIn("MatchGameScene"); }));
    }
    void Close(bool comesBack) {
        // Must be set before TearDown, which is called by hand because googletest doesn't run this
        // inner game as a test.
        game->keepsFiles = comesBack;
        game->TearDown();
        game.reset();
    }
    engine::JsonValue ReadJson(const engine::Path& file) const {
        return engine::ParseJson(engine::Files::Read(package / file).value(), file.string());
    }
    // The server's list, in which this archive takes the place of the pack's.
    void Offer(const std::string& archive, const char* pack = k_levelList) {
        // Read afresh each time, so that an offer replaces the one before and doesn't add to it.
        // The year goes up by one as well, 2099 at the first offer, so that each list is newer
        // than the last. A running game keeps the list it has until the next Open.
        players.files = ReadJson("files.json")["files"];
        players.filesUpdatedAt = fmt::format("{}-01-01T00:00:00Z", ++year);
        for (auto& file : players.files) {
            if (!file["file-name"].get<std::string>().starts_with(pack)) continue;
            shipped = file["file-name"];
            file["file-name"] = archive;
            file["link"] = "https://nowhere.test/files/" + archive;
        }
    }
    // As if the net had brought it.
    void Bring(const std::string& archive, const std::string& content) {
        // The archive must be in the running game's list, so an Offer and an Open come first. The
        // content may be broken and then won't install, so this waits a fixed time and not for a
        // state.
        const auto file = game->Find(archive);
        ASSERT_TRUE(file);
        engine::Files::Write(file->DestinationFilePath(), content);
        file->Restart();
        game->Wait(3);
    }

    const engine::Path package = MakeSmallPackage();
    std::unique_ptr<Game> game;
    std::string shipped;  // the archive in whose place another was offered last
    int year = 2098;
};

TEST_F(ReturningPlayer, ComesHomeWhateverTheServerSends) {
    const engine::LogCapture log;
    const std::string next = std::string(k_levelList) + "_next.zip";
    Offer(next);
    Open();
    EXPECT_EQ(game->LevelList(), shipped) << "the new one isn't here yet, and its download breaks";
    Bring(next, "no archive");
    Open();
    EXPECT_EQ(game->LevelList(), shipped) << "nor can this one be opened";

    // The new archive gets the bytes of the shipped one. That is enough, since the tests tell them
    // apart by name.
    const std::string sound = engine::Files::Read(package / "files" / shipped).value();
    Bring(next, sound);
    EXPECT_EQ(game->LevelList(), shipped) << "it changes over at a start";
    Open();
    EXPECT_EQ(game->LevelList(), next);
    EXPECT_FALSE(game->Find(shipped)) << "nobody needs it any more";

    // Each round offers the full list again and then strikes out the files with this word, first
    // the level list itself and then a picture's pack. The game must keep what it has and still
    // know the file.
    for (const char* missing : {"LEVELLIST", "HARBOURMARKETSCENE"}) {
        Offer(next);
        std::erase_if(players.files.get_ref<engine::JsonValue::array_t&>(), [&](const engine::JsonValue& file) {
            return file["file-name"].get<std::string>().find(missing) != std::string::npos;
        });
        Open();
        EXPECT_EQ(game->LevelList(), next);
        EXPECT_TRUE(game->Find(missing)) << "a list that is cut short";
    }

    // An update of the game, whose package has newer content than what was fetched; and no line.
    backend->answer = [](const auto&) { return FakeBackend::Reply{.status = 0}; };
    const engine::Path resources = package / "data/resources";
    engine::JsonValue build = ReadJson("data/resources/BuildInfo/PostBuildInfo.json");
    engine::JsonValue list = ReadJson("data/resources/GameContentManifest/GameContentManifest.json");
    // The build and its list of content must carry the same name. A new one marks the package as
    // changed, so its own level list wins over the one fetched earlier.
    build["ManifestName"] = list["version_name"] = "packs-next";
    engine::Files::Write(resources / "BuildInfo/PostBuildInfo.json", engine::FormatJson(build));
    engine::Files::Write(resources / "GameContentManifest/GameContentManifest.json", engine::FormatJson(list));
    Open();
    EXPECT_EQ(game->LevelList(), shipped);
}

// As when the operators sign their links anew, while their web server can't be reached.
TEST_F(ReturningPlayer, ComesHomeWhenAllFilesHaveNewAddresses) {
    const engine::LogCapture log;
    players.files = ReadJson("files.json")["files"];
    // Two rounds, so that addresses change once from the package's own and once from signed ones.
    // The second Open in each starts from what the first has left behind.
    for (const char* query : {"?sig=1", "?sig=2"}) {
        players.filesUpdatedAt = fmt::format("{}-01-01T00:00:00Z", ++year);
        for (auto& file : players.files)
            file["link"] = "https://nowhere.test/files/" + file["file-name"].get<std::string>() + query;
        Open();
        Open();
        EXPECT_TRUE(game->Source(k_levelList).ends_with(query));
    }
}

TEST_F(ReturningPlayer, KeepsALaterPackUntilItsSuccessorIsThere) {
    const engine::LogCapture log;
    const char* pack = "V1_ALL_ANY_UNI_MATCH_BG_EP2";
    const std::string next = std::string(pack) + "_next.zip";
    // Opened before the offer, so that the running game still lists the shipped archive and it can
    // be brought below. The next start sees the new list, whose archive isn't there yet, and has
    // to stay with the old one.
    Open();
    Offer(next, pack);
    const std::string sound = engine::Files::Read(package / "files" / shipped).value();
    Bring(shipped, sound);
    Open();
    EXPECT_EQ(game->Source(pack), shipped);
    EXPECT_TRUE(game->project.Get<Content::PackCatalog>().IsPackAvailable(pack));
    Bring(next, sound);
    Open();
    EXPECT_EQ(game->Source(pack), next);
}

TEST_F(ReturningPlayer, HasDamagedFilesMendedWithoutALine) {
    const engine::LogCapture log;
    // Set before the first start, so no mending can come from the net; what is needed has to be on
    // the device.
    backend->answer = [](const auto&) { return FakeBackend::Reply{.status = 0}; };
    Open();
    const engine::Path levels =
        game->Find(k_levelList)->InstallationFilePath() / "Data/MATCH/LEVELS/LevelList/LevelLibrary.json";
    const std::string sound = engine::Files::Read(levels).value();
    // Three kinds of damage: the right length with wrong content, JSON that can be read but holds
    // no levels, and an empty file. A check of the size or of the syntax alone would miss one of
    // them.
    for (const std::string& damaged : {std::string(sound.size(), '?'), std::string("[]"), std::string()}) {
        engine::Files::Write(levels, damaged);
        Open();
        EXPECT_EQ(engine::Files::Read(levels), sound);
    }
    std::filesystem::remove(levels);
    Open();
    EXPECT_EQ(engine::Files::Read(levels), sound);

    // What home looks like, in an archive of its own.
    const engine::Path looks = game->Find("WORLD_ASSETS_PLOTS_CORE")->InstallationFilePath() /
                               "AssetBundles/V1_ALL_ANY_UNI_WORLD_ASSETS_PLOTS_CORE_WORLD";
    const std::string whole = engine::Files::Read(looks).value();
    std::string damaged = whole;
    // Flips a single bit a third of the way in, so the size stays the same and most of the file is
    // intact; only a look at the content can tell.
    damaged[damaged.size() / 3] ^= 1;
    engine::Files::Write(looks, damaged);
    Open();
    EXPECT_EQ(engine::Files::Read(looks), whole);
}

}  // namespace
}  // namespace Velmora
