/*
 * Drives the debug menu inside a running game, mostly as a tester would: open a page, press a
 * button by its label, let frames pass, then look at the labels or at the services behind them.
 * The first fixture brings the game to the home scene with the menu already open to it; the second
 * builds a menu service of its own and feeds it remote settings to test the password. Actions
 * often take effect only in later frames or after a scene change, so checks wait for a condition
 * instead of reading at once.
 */
#include "app/played_game.h"
#include "content/content_gate.h"
#include "core/popups/popup_manager.h"
#include "core/scenes/transition_service.h"
#include "debug/diagnostics/debug_locking_gate_overrides.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/pages/dlc_file_scroll_element.h"
#include "economy/player/player.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/base/resources.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "progression/locking_gate_service.h"
#include "world/choices/world_builder_controller.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"

namespace Velmora {
namespace {

// A tester with the menu, in a game that has come home.
struct DebugMenuTest : PlayedGame {
    // The menu is enabled and the destination set before the launcher scene loads, and each test
    // body begins only after the wait for the home scene. A failure here is an EXPECT because
    // ASSERT returns from its function, which a constructor does not allow.
    DebugMenuTest() {
        Service().OpenForThisRun();
        project.Get<Core::Initialisation::InitialisationController>().StartWithScene("Scenes/WorldBuilderScene");
        engine::Scenes::Load("Scenes/LauncherScene");
        EXPECT_TRUE(ComeTo("WorldBuilderScene"));
    }
    DebugMenuService& Service() { return project.Get<DebugMenuService>(); }
    DebugMenu& Menu() { return *Service().Window(); }
    // The menu has to be showing before a page can be opened in it. The frame afterwards lets the
    // page run once before a test presses or reads anything.
    void Open(const std::string& page) {
        Service().OnShowDebugMenu();
        Menu().OpenPage(page);
        Frame();
    }
    // False when the open page has no such button.
    bool Press(const std::string& label) {
        // Labels must match exactly, and only the first match is clicked. Where several buttons
        // share a label, as with Remove, a test that means a later one has to find it itself.
        for (auto* button : Menu().GetObject().GetAll<engine::Button>(false)) {
            const auto* text = button->GetObject().GetInChildren<engine::Label>();
            if (!text || text->Text() != label) continue;
            button->Click();
            return true;
        }
        return false;
    }
    bool Shows(const std::string& text) {
        return std::ranges::any_of(Menu().GetObject().GetAll<engine::Label>(false),
                                   [&](const engine::Label* label) { return label->Text() == text; });
    }
    bool ComeTo(std::string_view scene) {
        auto& transitions = project.Get<TransitionService>();
        // Being in the scene is not enough: the transition service must also be free again, since
        // many tests go on to start another transition.
        return PlayUntil([&] { return IsIn(scene) && transitions.IsAvailableToStartTransition(); });
    }
    template <class Service>
    Service& InScene() {
        // Looked up in the active scene's container at each call. A reference from here belongs to
        // that scene, so ask again after a scene change.
        return engine::Scenes::Active().GetContainer().Get<Service>();
    }
};

TEST_F(DebugMenuTest, EveryPageOpensInEveryScene) {
    const auto settings = engine::Resources::Record<DebugMenuSettings>(DebugMenuSettings::k_path);
    const engine::LogCapture log;
    // The empty entry stays in the home scene, the second goes into a match and the last into the
    // hidden object scene. All pages are then opened in each of them.
    for (const char* way : {"", "1 FirstCatch", "Default"}) {
        if (*way) {
            Open(std::string(way) == "Default" ? "Hidden objects" : "Levels");
            ASSERT_TRUE(Press(way));
            ASSERT_TRUE(ComeTo(std::string(way) == "Default" ? "HiddenObjectScene" : "MatchGameScene"));
        }
        for (const auto& button : Menu().Buttons()) {
            Open(button->PageId());
            // Gives a page time to refresh itself, so that trouble after the opening is caught
            // too.
            for (int i = 0; i < 20; ++i) Frame();
        }
    }
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}

TEST_F(DebugMenuTest, APageIsFoundByWhatLiesBelowIt) {
    Service().OnShowDebugMenu();
    const auto found = [this](const std::string& term) {
        Menu().OnSearchTermUpdated(term);
        std::vector<std::string> pages;
        for (const auto& button : Menu().Buttons()) {
            if (button->GetObject().IsActive()) pages.push_back(button->PageId());
        }
        return pages;
    };
    // The id Time does not contain the search term, so the hit must come from something below that
    // page.
    EXPECT_THAT(found("UPTIME"), testing::ElementsAre("Time"));
    // An empty term brings back all buttons.
    EXPECT_EQ(found("").size(), Menu().Buttons().size());
    // Opened directly, without passing through Time. Back still leads to the page above it, and
    // from there to the landing page, so it follows the tree of pages and not the path taken.
    Menu().OpenPage("Trusted clock");
    Menu().Back();
    EXPECT_EQ(Menu().CurrentPageID(), "Time");
    Menu().Back();
    EXPECT_EQ(Menu().State(), DebugMenuState::LandingPage);
}

TEST_F(DebugMenuTest, AStepThatFailsIsToldOnThePageAndEndsNothing) {
    const engine::LogCapture log;
    Open("Tutorials");
    ASSERT_TRUE(Press("Light this"));
    EXPECT_TRUE(Shows("That failed: a request for an object names none"));
    Frame();
    ASSERT_TRUE(Press("Light nothing"));
    Frame();
    // The message goes away once another step has succeeded.
    EXPECT_FALSE(Shows("That failed: a request for an object names none"));
}

// The page complained four times a second, until nothing else was left in the log file.
TEST_F(DebugMenuTest, WhatWasOwnedOnceIsListedWithoutAComplaint) {
    auto& unlockables = project.Get<UnlockableService>();
    unlockables.AwardUnlockable("WorldBuilder.Collections.Default.STOVE.STOVE_TILED");
    unlockables.RemoveUnlockable("WorldBuilder.Collections.Default.STOVE.STOVE_TILED");
    // Capturing starts after the award and the removal, so only what the page itself logs can fail
    // the test.
    const engine::LogCapture log;
    Open("Unlockables");
    EXPECT_TRUE(Shows("WorldBuilder.Collections.Default.STOVE.STOVE_TILED"));
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}

TEST_F(DebugMenuTest, TheMatchSceneAloneMeansThePlayersNextLevel) {
    Open("This match");
    ASSERT_TRUE(Press("Go there"));
    ASSERT_TRUE(ComeTo("MatchGameScene"));
    EXPECT_TRUE(Game());
    // No level was chosen on the way, so the index has to come from the player's progress, which
    // is at the first level.
    EXPECT_EQ(project.Get<MatchThree::LevelConfigurationDataProvider>().LevelIndex(), 1);
}

TEST_F(DebugMenuTest, ALevelCanBeWonAndLost) {
    for (const char* end : {"Win", "Lose"}) {
        Open("Levels");
        ASSERT_TRUE(Press("4 BrokenCrates"));
        // In the second round the match scene is already active. Without this frame the wait below
        // could be satisfied by the old match before the press has taken effect.
        Frame();
        ASSERT_TRUE(ComeTo("MatchGameScene"));
        // The match is ended only once the board takes input and nothing on it is moving.
        ASSERT_TRUE(PlayUntil([this] { return Game() && Game()->InputEnabled && Game()->IsAtRest(); }));
        Open("This match");
        ASSERT_TRUE(Press(end));
        const std::string popup = std::string(end) == "Win" ? "LevelCompletePopup" : "LevelLostPopup";
        // The popup does not follow at once, so frames are played until one with the expected name
        // is on top.
        EXPECT_TRUE(PlayUntil([&] {
            const AbstractPopupController* open = InScene<PopupManager>().CurrentPopup();
            return open && open->GetObject().Name() == popup;
        })) << end;
    }
}

TEST_F(DebugMenuTest, AGateStaysAsItIsHeld) {
    const auto& gates = project.Get<LockingGateService>();
    ASSERT_TRUE(gates.IsLocked("Lock_Default_Locked"));
    auto& overrides = project.Get<DebugLockingGateOverrides>();
    overrides.ForceGateStatus("Lock_Default_Locked", DebugLockingGateOverrides::ForceStatus::ForceLocked);
    // The second force replaces the first and does not stack on it: a single removal below is
    // enough to bring back the gate's own state.
    overrides.ForceGateStatus("Lock_Default_Locked", DebugLockingGateOverrides::ForceStatus::ForceUnlocked);
    EXPECT_FALSE(gates.IsLocked("Lock_Default_Locked"));
    overrides.RemoveForce("Lock_Default_Locked");
    EXPECT_TRUE(gates.IsLocked("Lock_Default_Locked"));
}

TEST_F(DebugMenuTest, GoodsNeverFallBelowNothing) {
    Open("Goods");
    auto& inventory = project.Get<PlayerProvider>().Player().Inventory();
    // The last check needs a player who starts with at most 10000 coins. With 500, for example,
    // the amounts run 10500, 500 and then 0 instead of -9500.
    const int coins = *inventory.TryGetItemQuantity("Coin");
    ASSERT_TRUE(Press("+10000"));
    EXPECT_TRUE(Shows(fmt::format("{} Coin", coins + 10000)));
    ASSERT_TRUE(Press("-10000"));
    ASSERT_TRUE(Press("-10000"));
    EXPECT_TRUE(Shows("0 Coin"));
}

TEST_F(DebugMenuTest, FilesTakeTypedPrioritiesAndLeaveTheListWhenTheyAreGone) {
    auto& downloads = project.Get<DLCService>();
    // Plays a frame before each look, so that the list has caught up with the last change, and
    // fetches the rows anew because they may have been replaced.
    const auto rows = [this] {
        Frame();
        return Menu().GetObject().GetAll<DLCFileScrollElement>(false);
    };
    Open("Downloads");
    ASSERT_EQ(rows().size(), downloads.GetDLCFiles().size());
    ASSERT_GT(rows().size(), 1u);
    // A copy of the list, so its size still tells how many files there were before the purge.
    const auto files = downloads.GetDLCFiles();
    rows()[0]->GetObject().GetInChildren<engine::TextInput>()->SetText("0.4");
    ASSERT_TRUE(Press("Set the typed priorities"));
    EXPECT_FLOAT_EQ(files[0]->DownloadPriority(), 0.4f);
    // The second row's field was left empty, and its file keeps priority 0.
    EXPECT_FLOAT_EQ(files[1]->DownloadPriority(), 0);
    // Applying a priority empties the field, so a second press would not set it again.
    EXPECT_EQ(rows()[0]->GetObject().GetInChildren<engine::TextInput>()->Text(), "");
    files[0]->RequestPurge();
    // A purge takes a while, and the row leaves only when the file has gone.
    EXPECT_TRUE(PlayUntil([&] { return rows().size() == files.size() - 1; }));
}

TEST_F(DebugMenuTest, FramesOfAVibrationComeAndGo) {
    Open("Player services");
    // Each frame of the vibration has its own Remove button, so counting these labels counts the
    // frames. One frame is played first to let added or removed rows show.
    const auto frames = [this] {
        Frame();
        return std::ranges::count(Menu().GetObject().GetAll<engine::Label>(false), "Remove", &engine::Label::Text);
    };
    ASSERT_TRUE(Press("Add frame"));
    // The page starts with one frame, so adding one makes two.
    EXPECT_EQ(frames(), 2);
    ASSERT_TRUE(Press("Remove"));
    ASSERT_TRUE(Press("Play sequence"));
    // Playing the sequence does not use up its frames.
    EXPECT_EQ(frames(), 1);
    ASSERT_TRUE(Press("Remove"));
    EXPECT_EQ(frames(), 0);
    ASSERT_TRUE(Press("Clear"));
    // Clear goes back to the single frame of the start, even from an empty list.
    EXPECT_EQ(frames(), 1);
}

TEST_F(DebugMenuTest, TheStoryCanBeSetToAnyTaskAndBack) {
    const auto stateOf = [this](const std::string& task) {
        return InScene<StoryProgressionManager>().TaskManager().GetTaskState(task);
    };
    // Kept as a copy, because the scene is loaded anew twice before it is compared.
    const std::string fresh = InScene<WorldBuilderController>().GetCurrentResourceID("STOVE");
    Open("Story");
    // The fourth chapter's first task.
    std::vector<engine::Button*> ways;
    // These buttons all carry the same label and Press would take the first, so they are gathered
    // in page order. Index 11 leaves eleven earlier ones before it.
    for (auto* button : Menu().GetObject().GetAll<engine::Button>(false)) {
        const auto* text = button->GetObject().GetInChildren<engine::Label>();
        if (text && text->Text() == "Play this next") ways.push_back(button);
    }
    ASSERT_GT(ways.size(), 11u);
    ways[11]->Click();
    // The journey leads from the home scene back into it. Without this frame, the wait could end
    // at once in the old scene.
    Frame();
    ASSERT_TRUE(ComeTo("WorldBuilderScene"));
    EXPECT_EQ(InScene<StoryProgressionManager>().CurrentChapter(), "E02C01");
    // Jumping ahead also completes the tasks that come before the chosen one.
    EXPECT_EQ(stateOf("T[E01C01T01_LIGHT_THE_STOVE]"), TaskState::Complete);
    EXPECT_FLOAT_EQ(InScene<StoryProgressionManager>().GetCurrentChapterProgress(), 0.2f);

    Open("Story");
    ASSERT_TRUE(Press("None"));
    ASSERT_TRUE(Press("Back"));
    Frame();
    ASSERT_TRUE(ComeTo("WorldBuilderScene"));
    EXPECT_EQ(InScene<StoryProgressionManager>().CurrentChapter(), "E01C01");
    EXPECT_EQ(stateOf("T[E01C01T01_LIGHT_THE_STOVE]"), TaskState::Incomplete);
    // The reset has to take back the world as well as the story, so the stove must show what it
    // showed at the start.
    EXPECT_EQ(InScene<WorldBuilderController>().GetCurrentResourceID("STOVE"), fresh);
}

// Opens when the test says so.
struct LateContent : Content::IContentGate {
    // The routine notes what it was asked for and then stays suspended until the flag is set. The
    // name is taken by value, since a reference could dangle while it waits.
    engine::Routine Pass(std::string dependency) override {
        asked = dependency;
        const auto opening = engine::Until([this] { return isThere; });
        co_await opening;
    }
    void Leave(const std::string&) override {}
    std::string asked;
    bool isThere = false;
};

TEST_F(DebugMenuTest, TheStoryStaysAsItIsUntilTheWorldOfThatTimeIsThere) {
    // Static because the fixture's containers are torn down after the test body has ended, when a
    // local gate would already be gone.
    static LateContent s_gate;
    project.Instance(s_gate).As<Content::IContentGate>();
    const auto& tasks = InScene<StoryProgressionManager>().TaskManager();
    Open("Story");
    ASSERT_TRUE(Press("All"));
    ASSERT_TRUE(Press("Back"));
    // With the gate shut, these frames would be enough for a change made too early to show.
    for (int i = 0; i < 20; ++i) Frame();
    EXPECT_THAT(s_gate.asked, testing::StartsWith("WorldBuilderNewChapter_E"));
    EXPECT_EQ(tasks.GetTaskState("T[E01C01T01_LIGHT_THE_STOVE]"), TaskState::Incomplete);
    s_gate.isThere = true;
    Frame();
    // One frame after the gate opens, the whole change has been made.
    EXPECT_EQ(tasks.GetTaskState("T[E01C01T01_LIGHT_THE_STOVE]"), TaskState::Complete);
}

TEST_F(DebugMenuTest, AGiftAlsoPutsSomethingUpInTheWorld) {
    const auto bell = [this] { return InScene<WorldBuilderController>().GetCurrentResourceID("BELL"); };
    // Makes sure the final check can only pass through the gift.
    ASSERT_NE(bell(), "BELL_SHIP");
    Open("Home");
    ASSERT_TRUE(Press("Open a gift"));
    // The bell is read after the gift's popups have been closed.
    EXPECT_TRUE(CloseEverything());
    EXPECT_EQ(bell(), "BELL_SHIP");
}

// What code would have filled in is missing; even so nothing may break.
TEST_F(DebugMenuTest, EveryPopupOpensAndCloses) {
    Open("Popups");
    std::vector<std::string> names;
    for (auto* button : Menu().GetObject().GetAll<engine::Button>(false)) {
        const auto* text = button->GetObject().GetInChildren<engine::Label>();
        // The names are copied out first, because the page is opened anew for each popup and its
        // buttons may not last.
        if (text && text->Text().find("Popup") != std::string::npos) names.push_back(text->Text());
    }
    auto& popups = InScene<PopupManager>();
    for (const std::string& name : names) {
        SCOPED_TRACE(name);
        Open("Popups");
        ASSERT_TRUE(Press(name));
        // Lets the popup appear and run for a while before it is dismissed, so that trouble during
        // its life shows as well.
        for (int i = 0; i < 60; ++i) Frame();
        EXPECT_TRUE(PlayUntil(
            [&] {
                // The current popup is read again at each check, so one that follows another is
                // dismissed too. A popup already on its way out is left alone and not dismissed
                // twice.
                AbstractPopupController* popup = popups.CurrentPopup();
                if (popup && !popup->IsDismissing()) popup->Dismiss();
                return !popup;
            },
            5));
    }
}

// Nor when a tester presses what leads on from a popup that belongs elsewhere.
TEST_F(DebugMenuTest, PopupsOutOfPlaceLeadNowhere) {
    const auto press = [this](const std::string& name, const std::string& part) {
        SCOPED_TRACE(name);
        Open("Popups");
        ASSERT_TRUE(Press(name));
        Wait(3);
        // The reference turns empty when the popup is destroyed. The steps below rely on this, as
        // the click may close the popup by itself.
        const engine::Ref<AbstractPopupController> popup = InScene<PopupManager>().CurrentPopup();
        ASSERT_TRUE(popup);
        (part.empty() ? popup->GetObject() : *popup->GetObject().FindChild(part)).Get<engine::Button>()->Click();
        Wait(1);
        if (popup) popup->Dismiss();
        EXPECT_TRUE(PlayUntil([&] { return !popup; }, 5));
    };
    // Popups that come up by themselves at home are waited for and closed first, or one of them
    // could be taken for the popup under test.
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    press("CaseOverviewPopup", "Panel/Content/Side/Place/Frame/Edit");
    press("LevelCompletePopup", "");
    Open("This match");
    ASSERT_TRUE(Press("Go there"));
    ASSERT_TRUE(ComeTo("MatchGameScene"));
    // This one is meant for outside a match, so it is tried inside one.
    press("ZeVEOutOfMatchContentPopup", "Panel/Content/Primary");
}

// Operators can open the menu from afar.
struct DebugDoorTest : PlayedGame, IRemoteSettingsSource {
    // The fixture is itself the source of the remote settings and hands out a single block with
    // whatever was sent last.
    std::optional<std::vector<RemoteSettingsBlock>> UpdateAndGetBlocks() override {
        return std::vector<RemoteSettingsBlock>{{DebugMenuOTASettings::k_typeAndVersion, sent}};
    }
    void Send(const std::string& settings) {
        // Replaces the whole block, so a setting left out here is absent and does not keep its
        // earlier value. The refresh then passes the block on at once.
        sent = engine::ParseJson(settings, "test");
        sent["TypeAndVersion"] = DebugMenuOTASettings::k_typeAndVersion;
        sent["Priority"] = 1;
        remote.RefreshSettingsFromContentEngine();
    }
    // The window's text field, and its return key.
    void GivePassword(const std::string& password) {
        auto* field = service.Window()->GetObject().FindChild("Password/PasswordField")->Get<engine::TextInput>();
        field->SetText(password);
        service.Window()->SubmitPassword();
    }
    bool IsOpen() { return service.Window()->GetObject().IsActive(); }

    // The order of these members matters: each service takes the ones declared above it, and
    // members are built from top to bottom.
    engine::JsonValue sent = engine::JsonValue::object();
    RemoteSettingsService remote{this};
    GlobalRemoteSettingsProvider provider{&remote};
    DebugMenuService service{provider, project.Get<engine::Preferences>(), project.Get<GestureService>()};
};

TEST_F(DebugDoorTest, IsShutUnlessSomebodyOpensIt) {
    service.OpenWhenEnabled();
    EXPECT_FALSE(service.IsThere());
    // Without a window this call must simply do nothing; the test passes by getting past it.
    service.OnShowDebugMenu();
}

TEST_F(DebugDoorTest, OpensForThePasswordAndRemembersIt) {
    Send(R"({"enabled": true, "password": "gull", "numClicksToOpen": 3})");
    service.OpenWhenEnabled();
    ASSERT_TRUE(service.IsThere());
    service.OnShowDebugMenu();
    EXPECT_EQ(service.Window()->State(), DebugMenuState::PasswordSection);
    GivePassword("Gull");
    // Case counts, and a wrong password closes the window.
    EXPECT_FALSE(IsOpen());
    service.OnShowDebugMenu();
    GivePassword("gull");
    EXPECT_EQ(service.Window()->State(), DebugMenuState::LandingPage);
    // Closing keeps the password accepted, so the menu comes back at the landing page. Hide,
    // further down, forgets it, and the next opening asks again.
    service.CloseDebugMenu();
    service.OnShowDebugMenu();
    EXPECT_EQ(service.Window()->State(), DebugMenuState::LandingPage);
    service.Window()->Hide();
    service.OnShowDebugMenu();
    EXPECT_EQ(service.Window()->State(), DebugMenuState::PasswordSection);
    // Shut from afar while it is open.
    Send(R"({"enabled": false})");
    EXPECT_FALSE(IsOpen());
}

TEST_F(DebugDoorTest, AnEmptyPasswordOpensNothing) {
    // No password is named in these settings, and an empty entry must not count as a match for
    // that.
    Send(R"({"enabled": true})");
    service.OpenWhenEnabled();
    service.OnShowDebugMenu();
    GivePassword("");
    EXPECT_FALSE(IsOpen());
}

}  // namespace
}  // namespace Velmora
