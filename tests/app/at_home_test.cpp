/*
 * Plays the game from its home scene with touches, keys and direct calls to controllers, then
 * checks what is on screen and what the saved models hold. Every test brings the game up with
 * StartAtHome, lets time pass with Wait and has CloseEverything succeed before the part under test
 * begins. Saved models are reached through Saved, controllers through the container that Home
 * gives, and views through FindInScenes. Since Home asks for the active scene at each call, a
 * controller has to be fetched again once another scene was loaded.
 */
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/transition_service.h"
#include "economy/player/player_models.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "engine/scene/screen.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "match3/flow/level_select_popup.h"
#include "match3/flow/pre_game_boost_button.h"
#include "played_game.h"
#include "story/dialogue/cut_scene_director.h"
#include "story/tutorials/tutorial_controller.h"
#include "ui/text/text_input_popup.h"
#include "world/choices/redeploy_selection_icon.h"
#include "world/choices/world_builder_controller.h"
#include "world/model/world_progress_models.h"
#include "world/scene/held_screen.h"
#include "world/story/story_progress_models.h"
#include "world/story/story_progression_manager.h"
#include "world/story/task_manager.h"
#include "world/story/world_builder_task_controller.h"
#include "world/ui/choices/horizontal_ui_choice_controller.h"
#include "world/ui/level_popup_launcher.h"
#include "world/ui/tasks/story_herald.h"
#include "world/ui/tasks/task_list_ad_entry_view_controller.h"
#include "world/ui/tasks/task_list_view_controller.h"
#include "world/view/world_entity_view.h"
#include "world/view/world_view.h"

namespace Velmora {
namespace {

// Home is static, so that lambdas without a capture can call it; Saved needs the project of the
// running fixture and cannot be.
struct AtHome : PlayedGame {
    static engine::Container& Home() { return engine::Scenes::Active().GetContainer(); }
    template <class Model>
    Model& Saved() {
        // The result is a reference, so an assignment in a test changes the model itself; a model
        // that is not there yet gets registered.
        return project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<Model>();
    }
};

TEST_F(AtHome, TheCatGetsTheNameThatThePlayerTypes) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    Home().Get<WorldBuilderUIController>().PresentDialogue({"DialogueFiles/E01C01T02"}, true, {});
    // The condition counts its own calls: a touch begins at 20, 40, 60 and ends at 25, 45, 65, so
    // each is held for five counts. These taps lead the dialogue on until it asks for the name.
    int frame = 0;
    const engine::Vec2 middle = engine::Screen::Size() / 2;
    ASSERT_TRUE(PlayUntil([&] {
        if (++frame % 20 == 0) engine::Input::FeedTouch(0, engine::TouchPhase::Began, middle);
        if (frame % 20 == 5) engine::Input::FeedTouch(0, engine::TouchPhase::Ended, middle);
        return FindInScenes<TextInputPopup>() != nullptr;
    }));
    Wait(1);
    const engine::Object& popup = FindInScenes<TextInputPopup>()->GetObject();
    Press(*popup.FindChild("Panel/Content/Name"));
    // Twelve backspaces empty the field before the typing. A name of more than twelve letters
    // already in it would leave a rest in front of "Mog".
    engine::Input::FeedText(std::string(12, '\b') + "Mog");
    Wait(0.1);
    EXPECT_EQ(FindInScenes<TextInputPopup>()->Text(), "Mog");
    Press(*popup.FindChild("Panel/Content/Confirm"));
    // The field has to match exactly, the saved name only has to contain what was typed.
    EXPECT_THAT(Saved<PlayerProfileDataModel>().CatName, testing::HasSubstr("Mog"));
}

// With as much on as there are places for.
TEST_F(AtHome, IconsLieOverNoButtonInAnyWindow) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    // Two kinds for each of four numbers, Cup1 to Cup4 and Gift1 to Gift4, make the eight icons
    // that are counted below.
    for (const char* id : {"1", "2", "3", "4"}) {
        Home().Get<TransientIconManager>().RequestAddIcon(TriggerableType::LeagueOfMastery, std::string("Cup") + id);
        Home().Get<TransientIconManager>().RequestAddIcon(TriggerableType::DailyReward, std::string("Gift") + id);
    }
    const engine::Object& interface = *engine::Scenes::Active().FindRoot("Interface");
    for (const engine::Vec2 size : {engine::Vec2{1024, 768}, {1920, 1080}, {2400, 1080}, {1280, 800}}) {
        engine::Screen::Set(size, 96);
        // The layout gets time to follow the new size before any bounds are compared.
        Wait(1);
        const auto icons = interface.GetAll<TransientIcon>();
        ASSERT_EQ(icons.size(), 8u);
        for (const engine::Button* button : interface.GetAll<engine::Button>()) {
            // An icon's own button sits directly below it and would overlap it every time. The
            // parent is used unchecked, so every button here needs one.
            if (button->GetObject().Parent()->Get<TransientIcon>()) continue;
            for (const TransientIcon* icon : icons) {
                EXPECT_FALSE(icon->GetObject().WorldBounds().Overlaps(button->GetObject().WorldBounds()))
                    << icon->ID() << " lies over " << button->GetObject().Path() << " at " << size.x << " x " << size.y;
            }
        }
    }
    // Screen::Set is static, so the last size of the loop, 1280 x 800, would otherwise stay set
    // when the test is over.
    engine::Screen::Set({1920, 1080}, 96);
}

// It aborted when the last of the dialogue gave the screen back to a home that was gone.
TEST_F(AtHome, TheGameCanBeClosedWhileADialogueLeaves) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    Home().Get<WorldBuilderUIController>().PresentDialogue({"DialogueFiles/E01C01T02"}, true, {});
    Wait(1);
    // Nothing may follow this call: the test has to end while the dialogue is still leaving, and a
    // Wait here would let it finish first. There is no expectation because getting through the end
    // is the check.
    FindInScenes<DialogueSystem::CutSceneDirector>()->SkipScene();
}

TEST_F(AtHome, EachBrushOpensItsOwnPlaceAndTheCameraComesBack) {
    StartAtHome();
    // The finished task and the chosen looks go into the models before the scene is entered again,
    // so that the new home finds them when it comes up.
    Saved<TaskProgressModel>().Tasks.Add(TaskStateModel("T[E01C01T01_LIGHT_THE_STOVE]", TaskState::Complete));
    auto& looks = Saved<WorldBuilderProgressModel>().CurrentSelected;
    looks["WINDOWS"] = {"WINDOWS_CHECK", "WINDOWS", "WINDOWS_CHECK"};
    looks["ROOMS"] = {"ROOMS_QUILTS", "ROOMS", "ROOMS_QUILTS"};
    project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    Home().Get<WorldBuilderUIController>().OnEnterEditModeButtonPressed();
    Wait(2);
    const CameraController& camera = Home().Get<WorldBuilderController>().CameraController();
    // Taken before the first brush is pressed, as the measure for both the way in and the way
    // back.
    const float size = camera.GetCameraOrthographicSize();
    for (const std::string place : {"WINDOWS", "ROOMS"}) {
        // The icon may hang below any root, so all are searched by name. If none fits, the pointer
        // stays null and the assertion names the place.
        const engine::Object* brush = nullptr;
        for (engine::Object* root : engine::Scenes::Active().Roots()) {
            for (const auto* icon : root->GetAll<RedeploySelectionIcon>()) {
                if (icon->GetObject().Name() == place) brush = &icon->GetObject();
            }
        }
        ASSERT_TRUE(brush) << place;
        Press(*brush);
        const auto* choice = FindInScenes<ChoiceView>();
        ASSERT_TRUE(choice) << place;
        // Both places have a choice of their own, so the start of the ID tells whether this brush
        // opened the right one.
        EXPECT_THAT(choice->ChoiceID(), testing::StartsWith(place));
        // A smaller orthographic size means that the camera has moved in.
        EXPECT_LT(camera.GetCameraOrthographicSize(), size);
        // Leaves the choice but not the edit mode, as the next brush is still needed. The camera
        // must be all the way back after two seconds, since the comparison allows only rounding
        // errors.
        PressEscape();
        Wait(2);
        EXPECT_FLOAT_EQ(camera.GetCameraOrthographicSize(), size);
    }
    // With no choice open any more, this one leaves the edit mode itself.
    PressEscape();
    Wait(1);
    EXPECT_TRUE(IsHomeFree());
}

TEST_F(AtHome, WhoIsTaughtToChooseMakesTheFirstChoiceHimself) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    auto& tutorials = project.Get<Tutorial::TutorialController>();
    // The earlier lessons are marked before the tutorials are switched on, so that none of them
    // steps in ahead of 012_FirstChoice.
    for (const char* lesson : {"000_Intro", "001_DialogueIntro", "006_Level2LineBomb", "010_FirstStar"})
        Saved<TutorialProgressModel>().MarkTutorialComplete(lesson);
    tutorials.Disabled = false;
    Home().Get<WorldBuilderTaskController>().StartActionsForTasks(TaskSourceType::Main, {},
                                                                  "T[E01C01T01_LIGHT_THE_STOVE]", "E01C01");
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<ChoiceView>() != nullptr; }));
    Wait(2);
    EXPECT_EQ(tutorials.ActiveTutorialName(), "012_FirstChoice");
    // Asks for the view anew at each call, so it also sees a stove whose view was replaced in
    // between.
    const auto shownStove = [] {
        return Home().Get<WorldBuilderController>().SceneWorldView().GetEntityView("STOVE")->ResourceID;
    };
    const engine::Object& accept = *FindInScenes<HorizontalUIChoiceController>()->GetObject().FindChild("Accept");
    // The first press comes before anything is chosen and must change nothing: the choice stays
    // open and the stove keeps its old look.
    Press(accept);
    EXPECT_TRUE(FindInScenes<ChoiceView>()) << "nothing is chosen yet";
    EXPECT_EQ(shownStove(), "STOVE_BEFORE");
    // Touching a look shows it in the room at once; only the second press on the same button
    // closes the choice and completes the lesson.
    Press(FindInScenes<ChoiceView>()->GetObject());
    EXPECT_NE(shownStove(), "STOVE_BEFORE");
    Press(accept);
    EXPECT_FALSE(FindInScenes<ChoiceView>());
    EXPECT_TRUE(tutorials.IsTutorialComplete("012_FirstChoice"));
}

TEST_F(AtHome, APosterBesideTheTasksBringsCoins) {
    StartAtHome();
    Saved<TaskProgressModel>().Tasks.Add(TaskStateModel("T[E01C02T01_POLISH_THE_DESK]", TaskState::Complete));
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    Home().Get<WorldBuilderUIController>().PresentTaskList();
    Wait(3);
    const auto* note = FindInScenes<TaskListAdEntryViewController>();
    ASSERT_TRUE(note && note->GetObject().IsActiveInTree());
    // A player who has no entry for coins counts as having 0.
    const auto coins = [this] {
        return project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Coin").value_or(0);
    };
    const int before = coins();
    Press(note->GetObject());
    // The amount is left open; any rise over the count from before the press will do.
    ASSERT_TRUE(PlayUntil([&] { return coins() > before; }));
    // Taps the gift each time the condition is asked and ends as soon as none is found.
    ASSERT_TRUE(PlayUntil([] {
        auto* gift = FindInScenes<GiftAwardController>();
        if (gift) gift->OnTapped();
        return !gift;
    }));
    Wait(1);
    EXPECT_FALSE(FindInScenes<TaskListAdEntryViewController>()) << "one is enough for now";
    PressEscape();
    EXPECT_TRUE(PlayUntil([] { return IsHomeFree(); })) << "the tasks had come back";
}

TEST_F(AtHome, TheBackKeyEndsABanner) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    // Declared before the banner and in scope until the end of the test, so it is there for as
    // long as the banner runs.
    const HeldScreen screen(&Home().Get<WorldBuilderUIController>(), WorldBuilderUIMode::TaskListMode);
    const engine::RoutineHandle banner = engine::RoutineRunner::Start(
        StoryHerald::Play(StoryHerald::Kind::ChapterComplete, "Chapter 1", {}), &Home().Get<PopupManager>());
    Wait(1);
    // Without this, a banner that had ended by itself would pass the last check too.
    EXPECT_TRUE(banner.IsRunning());
    PressEscape();
    Wait(2);
    EXPECT_FALSE(banner.IsRunning());
}

// All chapters are done and were seen, so that no episode is the current one.
TEST_F(AtHome, TheLastPageIsThereAgainAfterTheNextStart) {
    StartAtHome();
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    auto& story = Home().Get<StoryProgressionManager>();
    for (const char* chapter : {"E01C01", "E01C02", "E02C01"}) {
        // After E02C01 no other chapter can become the current one, so its end is told by
        // OutOfContent instead.
        const bool isLast = chapter == std::string("E02C01");
        for (const std::string& task : story.ChapterManager().GetTaskListFromChapter(chapter))
            story.TaskManager().SetTaskState(task, TaskState::Complete);
        Home().Get<WorldBuilderUIController>().PresentTaskList();
        int frame = 0;
        ASSERT_TRUE(PlayUntil([&] {
            // Every sixtieth count the back key clears away whatever waits for the player, until
            // the story has moved on.
            if (++frame % 60 == 0) PressEscape();
            return isLast ? story.OutOfContent() : story.CurrentChapter() != chapter;
        }));
        ASSERT_TRUE(CloseEverything());
    }
    // The manager held in story belongs to the home that is left here, which is why it is fetched
    // again below.
    engine::Scenes::Load("Scenes/WorldBuilderScene");
    Wait(5);
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Home().Get<StoryProgressionManager>().CurrentEpisode(), "");
    Home().Get<WorldBuilderUIController>().PresentTaskList();
    Wait(2);
    auto* tasks = FindInScenes<TaskListViewController>();
    ASSERT_TRUE(tasks);
    EXPECT_TRUE(tasks->GetObject().FindChild("Shore")->IsActive());
}

// Whoever closes the game before he has used it is given another one at the next start.
TEST_F(AtHome, TheFirstRocketsStayFreeUntilTheyAreUsed) {
    StartAtHome();
    Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = 5;
    Wait(3);
    ASSERT_TRUE(CloseEverything());
    auto& tutorials = project.Get<Tutorial::TutorialController>();
    tutorials.Disabled = false;
    // Gives null if no popup is there after two seconds, so each caller checks the result first.
    const auto open = [&]() -> MatchThree::LevelSelectPopup* {
        Home().Get<LevelPopupLauncher>().LaunchLevelPopup();
        Wait(2);
        return FindInScenes<MatchThree::LevelSelectPopup>();
    };
    auto* popup = open();
    ASSERT_TRUE(popup);
    // Counted while the first popup is open, as the number that must be found again once a rocket
    // was used in the level.
    const int owned = project.Get<PlayerProvider>()
                          .Player()
                          .Inventory()
                          .TryGetItemQuantity("BoostM3PreGameDoubleRocketBombs")
                          .value_or(0);
    popup->OnCloseButtonPressed();
    Wait(1);
    ASSERT_TRUE(CloseEverything());
    // Closing the popup without playing must leave the lesson open, or the second visit would not
    // offer it again.
    EXPECT_FALSE(tutorials.IsActionComplete("050_Rockets"));

    popup = open();
    ASSERT_TRUE(popup);
    popup->GetObject().GetInChildren<MatchThree::PreGameBoostButton>()->ButtonPressed();
    popup->PlayButtonPressed();
    // The scene is asked for first and the game for null next, so InputEnabled is read only from a
    // game that exists.
    ASSERT_TRUE(PlayUntil([this] { return IsIn("MatchGameScene") && Game() && Game()->InputEnabled; }));
    Wait(0.1);
    EXPECT_TRUE(tutorials.IsActionComplete("050_Rockets"));
    // A missing entry is an empty value and differs even from 0, so the boost must still be listed
    // in the inventory.
    EXPECT_EQ(project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("BoostM3PreGameDoubleRocketBombs"),
              owned);
}

}  // namespace
}  // namespace Velmora
