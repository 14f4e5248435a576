/*
 * Gives the tutorial controller small libraries written as JSON and watches how tutorials follow
 * each other, run side by side, break off with a level and give way when they are stuck. Teach
 * replaces the library, Notify sends a game event, Play lets time pass, and the list of ended ids
 * shows the order. Later tests use the arrows, the pointer and the mask without any tutorial, and
 * the last one loads files that belong to the game.
 */
#include "core/finder/object_identifier.h"
#include "core/input/gesture_service.h"
#include "core/popups/screen_covering_service.h"
#include "engine/base/log.h"
#include "story/tutorials/guidance/screen_masking_system.h"
#include "story/tutorials/guidance/tutorial_arrow_controller.h"
#include "story/tutorials/guidance/tutorial_pointer_controller.h"
#include "story/tutorials/tutorial_controller.h"
#include "story/tutorials/tutorial_state_providers.h"
#include "story_game.h"

namespace Velmora::Tutorial {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// A game with tutorials that a test writes down.
struct Tutorials : StoryGame {
    Tutorials() {
        // Nothing is saved here.
        engine::Log::SetPrintedLevel(engine::LogLevel::Error);
        // This service and the next four are bound only where the base has none yet, and before
        // the tutorials that are bound after them.
        if (!project.Has<UpdateController>()) project.Instance(UpdateController::Create());
        if (!project.Has<InputService>()) project.Single<InputService>().AtStart();
        if (!project.Has<GestureService>()) project.Single<GestureService>().AtStart();
        if (!project.Has<ObjectFinderSystem>()) project.Single<ObjectFinderSystem>();
        if (!project.Has<ScreenCoveringService>()) project.Single<ScreenCoveringService>();
        BindTutorials(project);
        // Asking for the controller here also makes sure that it exists before a test sends its
        // first event.
        Controller().OnTutorialComplete.Add(this, [this](const std::string& id) { ended.push_back(id); });
    }
    // The container is disposed of first, while what the base fixture cleans up afterwards is
    // still there.
    void TearDown() override {
        project.Dispose();
        StoryGame::TearDown();
    }
    TutorialController& Controller() { return project.Get<TutorialController>(); }
    // The library is built completely before the controller gets it. If the data is wrong, an
    // exception leaves this function and the controller keeps the library it had.
    void Teach(const std::string& tutorials) {
        const auto raw = engine::FromJson<RawTutorialLibrary>(engine::ParseJson(tutorials, "test"));
        Controller().SetTutorialLibrary(std::make_shared<TutorialLibrary>(
            raw.tutorials, project.Get<TutorialPrerequisiteAndActionProvider>(), "test"));
    }
    void Notify(const std::string& event) { project.Get<EventNotifier>().NotifyListeners(event); }
    // Tests put a SetActionComplete step behind the one they are interested in, and ask here
    // whether the tutorial has got that far.
    bool Reached(const char* step) { return Controller().IsActionComplete(step); }

    std::vector<std::string> ended;
};

TEST_F(Tutorials, ComeOneAfterTheOtherAndNeverAgain) {
    // The top one isn't due until "first" is complete, but then it comes before "second", which
    // was due all along. The wait is written in lower case, type and data alike, and has to be
    // understood all the same.
    Teach(R"({"tutorials": [
        {"tutorialID": "later", "prerequisites": [{"type": "IsTutorialCompleted", "data": {"TutorialID": "first"}}]},
        {"tutorialID": "first", "actions": [{"type": "waitforseconds", "data": {"secondstowait": 0.5}},
                                            {"type": "SetActionComplete", "data": {"ActionID": "waited"}}]},
        {"tutorialID": "second"}]})");
    // Still within the wait of half a second, so the step behind it can't have been made.
    Play(0.3);
    EXPECT_EQ(Controller().ActiveTutorialName(), "first");
    EXPECT_FALSE(Reached("waited"));
    Play(1);
    EXPECT_THAT(ended, ElementsAre("first", "later", "second")) << "in the order of the file, as soon as they are due";
    EXPECT_TRUE(Reached("waited"));
    EXPECT_FALSE(Controller().HasActiveTutorial());
}

TEST_F(Tutorials, RunBesideEachOtherWhenTheyPersist) {
    // The usual one needs both events, and the gull only with a count of exactly 2. The persistent
    // one must get through its short wait meanwhile.
    Teach(R"({"tutorials": [
        {"tutorialID": "usual", "actions": [{"type": "WaitForGameEvent", "data": {"EventID": "bell;gull?count=2"}}]},
        {"tutorialID": "beside", "options": {"isPersistent": true, "onlyRunOnce": true},
         "actions": [{"type": "WaitForSeconds", "data": {"SecondsToWait": 0.1}},
                     {"type": "SetActionComplete", "data": {"ActionID": "beside"}}]}]})");
    Play(0.5);
    EXPECT_TRUE(Reached("beside"));
    EXPECT_FALSE(Controller().HasActivePersistentTutorial());
    // Half of what is awaited. The gull with a count of 3 that follows doesn't match, so the
    // tutorial stays active.
    Notify("bell");
    project.Get<EventNotifier>().NotifyListeners({"gull", {{"count", 3}}});
    Play(0.1);
    EXPECT_TRUE(Controller().HasActiveTutorial()) << "it waits for another gull";
    project.Get<EventNotifier>().NotifyListeners({"gull", {{"count", 2}}});
    Play(0.1);
    // The persistent one has finished as well, but it isn't reported through OnTutorialComplete.
    EXPECT_THAT(ended, ElementsAre("usual"));
}

TEST_F(Tutorials, CountOnlyWhenTheLevelIsWon) {
    Teach(
        R"({"tutorials": [{"tutorialID": "bomb", "prerequisites": [{"type": "WaitForEvent", "data": {"EventID": "level"}}],
              "actions": [{"type": "ExpectLevelWin", "data": {"TutorialID": "bomb"}},
                          {"type": "WaitForSeconds", "data": {"SecondsToWait": 0.2}}]}]})");
    Notify("level");
    Play(0.5);
    // The steps take 0.2 of the 0.5 seconds played, so they are over by now. Having asked for a
    // win, the tutorial isn't complete without one.
    EXPECT_FALSE(Controller().IsTutorialComplete("bomb"));
    // The event "level" isn't sent a second time: the tutorial has to be active after this without
    // it.
    Notify("OnLevelQuit");
    Play(0.1);
    EXPECT_EQ(Controller().ActiveTutorialName(), "bomb") << "once more";
    Notify("OnMatchThreeLevelWon");
    // No frame is played after the notice, so the win has to be dealt with while the listeners are
    // being told.
    EXPECT_TRUE(Controller().IsTutorialComplete("bomb"));
    EXPECT_FALSE(Controller().HasActiveTutorial()) << "others may come now";
}

TEST_F(Tutorials, EndWithTheLevelTheyAreAbout) {
    // The result isn't needed, only the listener itself: the prerequisite asks for a flag that
    // follows the events sent below, and somebody has to be there to set it.
    project.Get<GlobalFlagsListener>();
    Teach(
        R"({"tutorials": [{"tutorialID": "anchor", "prerequisites": [{"type": "GlobalFlagCheck", "data": {"FlagID": "PlayingMatchThreeLevel"}}],
              "actions": [{"type": "BlockUIInput"}, {"type": "WaitForGameEvent", "data": {"EventID": "OnMatchThreeBoardSettle"}}]}]})");
    // The three ends share one controller and one library. If one of them completed the tutorial,
    // it couldn't become active again in the next round.
    for (const char* end : {"OnLevelQuit", "OnMatchThreeLevelWon", "OnSceneChanged"}) {
        SCOPED_TRACE(end);
        Notify("OnMatchGameGameplayBegan");
        Play(0.1);
        EXPECT_EQ(Controller().ActiveTutorialName(), "anchor");
        Notify(end);
        EXPECT_FALSE(Controller().HasActiveTutorial());
        // The first step blocks the interface, and breaking off must take that away too, although
        // no later step would have done so.
        EXPECT_FALSE(engine::TouchRouter::IsInterfaceAt({500, 500}));
        EXPECT_FALSE(Controller().IsTutorialComplete("anchor")) << "it has taught nothing yet";
        EXPECT_THAT(ended, testing::IsEmpty()) << "nor has it ended for those who wait for it";
    }
}

TEST_F(Tutorials, OnlyThoseThatHaveDarkenedTheSceneEndWithIt) {
    // Both wait for the same event, which doesn't come. What sets them apart is that only the
    // first dims the screen and only the second is persistent.
    Teach(R"({"tutorials": [
        {"tutorialID": "dark", "actions": [{"type": "DimScreen"}, {"type": "WaitForGameEvent", "data": {"EventID": "bell"}}]},
        {"tutorialID": "planes", "options": {"isPersistent": true}, "actions": [{"type": "WaitForGameEvent", "data": {"EventID": "bell"}}]}]})");
    Play(0.1);
    ASSERT_EQ(Controller().ActiveTutorialName(), "dark");
    // Takes the first one off and leaves the other running. The one broken off isn't reported as
    // ended.
    Notify("OnSceneChanged");
    EXPECT_FALSE(Controller().HasActiveTutorial());
    EXPECT_TRUE(Controller().HasActivePersistentTutorial());
    EXPECT_THAT(ended, testing::IsEmpty());
}

TEST_F(Tutorials, PersistentOnesThatALevelBrokeOffComeAgain) {
    project.Get<GlobalFlagsListener>();
    Teach(R"({"tutorials": [{"tutorialID": "hint", "options": {"isPersistent": true, "onlyRunOnce": true},
              "prerequisites": [{"type": "GlobalFlagCheck", "data": {"FlagID": "PlayingMatchThreeLevel"}}],
              "actions": [{"type": "WaitForGameEvent", "data": {"EventID": "bell"}}]}]})");
    // Raises the flag for the first time. The level is quit before the bell, so this run doesn't
    // use up the only one that onlyRunOnce allows.
    Notify("OnMatchGameGameplayBegan");
    Play(0.1);
    Notify("OnLevelQuit");
    EXPECT_FALSE(Controller().HasActivePersistentTutorial());
    // In the first round the hint is back, and the bell completes it. In the second it has had its
    // one run and stays away although the flag is raised again.
    for (const bool comesAgain : {true, false}) {
        Notify("OnMatchGameGameplayBegan");
        Play(0.1);
        EXPECT_EQ(Controller().HasActivePersistentTutorial(), comesAgain);
        Notify("bell");
        Play(0.1);
    }
}

// However long that takes, as long as the player is free meanwhile.
TEST_F(Tutorials, WaitForEachOther) {
    Teach(R"({"tutorials": [
        {"tutorialID": "listener", "options": {"isPersistent": true, "onlyRunOnce": true},
         "actions": [{"type": "WaitForTutorialComplete", "data": {"TutorialID": "lesson"}},
                     {"type": "SetActionComplete", "data": {"ActionID": "heard"}}]},
        {"tutorialID": "lesson", "prerequisites": [{"type": "WaitForEvent", "data": {"EventID": "bell"}}],
         "actions": [{"type": "WaitForSeconds", "data": {"SecondsToWait": 0.1}}]}]})");
    // As long as the stuck tutorials of the next test are given before they must have stepped
    // aside. This one has to be spared, since its wait takes nothing from the player.
    Play(10);
    EXPECT_FALSE(Reached("heard"));
    Notify("bell");
    Play(0.5);
    EXPECT_TRUE(Reached("heard"));
}

// Whatever a tutorial's data does, the player can go on.
TEST_F(Tutorials, StepAsideWhenTheyCantGoOn) {
    // Each entry is a row of steps that is pasted into a list of actions. Some block or narrow the
    // input and then wait for something that doesn't come, which would lock the player out for
    // good if the tutorial were not given up.
    const char* broken[] = {
        R"({"type": "BlockUIInput"}, {"type": "WaitForTapAnywhere"})",
        R"({"type": "BlockUIInput"}, {"type": "WaitForGameEvent", "data": {"EventID": "never"}})",
        R"({"type": "SetEnableInputSystem", "data": {"IsEnabled": false}}, {"type": "WaitForTap"})",
        R"({"type": "SetAllowedGestures", "data": {"AllowedGestures": "Drag, Pinch"}}, {"type": "WaitForTap"})",
        R"({"type": "HighlightObject", "data": {"Request": "@Nowhere"}}, {"type": "WaitForButtonPress", "data": {"ButtonID": "@Nowhere"}})",
        R"({"type": "HighlightObject", "data": {"Request": "@Nowhere"}}, {"type": "WaitForGameEvent", "data": {"EventID": "never"}})",
        R"({"type": "DimScreen"}, {"type": "PressButton", "data": {"ButtonID": "nobody"}})",
        R"({"type": "ZoomTo", "data": {"Request": "nobody"}})",
        R"({"type": "WaitForTutorialComplete", "data": {"TutorialID": "nobody"}})",
        R"({"type": "AnnotatedTap", "data": {"Request": ""}}, {"type": "WaitForTap"})",
        R"({"type": "DisableAutoArrow"}, {"type": "PressButton", "data": {"ButtonID": "nobody"}})",
        // These end, and have forgotten something.
        R"({"type": "BlockUIInput"})",
        R"({"type": "SetEnableInputSystem", "data": {"IsEnabled": false}})",
        R"({"type": "HighlightObject", "data": {"Request": "@Canvas"}})",
    };
    int number = 0;
    auto& arrows = project.Get<TutorialArrowController>();
    // A known state to begin with, as every case is checked for leaving it like this.
    arrows.SetPresetArrowsDisabled(false);
    for (const char* actions : broken) {
        SCOPED_TRACE(actions);
        const engine::LogCapture log;
        // The number gives each case its own ids: the third has "3" and "3 next". What an earlier
        // case completed can't satisfy the check of a later one. Braces that belong to the JSON
        // are doubled for fmt.
        Teach(fmt::format(R"({{"tutorials": [{{"tutorialID": "{0}", "actions": [{1}]}},
                              {{"tutorialID": "{0} next"}}]}})",
                          ++number, actions));
        Play(10);
        EXPECT_FALSE(Controller().HasActiveTutorial());
        // The follower has no steps and no conditions. That it is complete shows that the one
        // before it has really made way.
        EXPECT_TRUE(Controller().IsTutorialComplete(fmt::format("{} next", number)));
        EXPECT_FALSE(arrows.ArePresetArrowsDisabled());
        // Input, gestures and the screen have to be as they were, whether the tutorial was given
        // up or simply ended without tidying up.
        EXPECT_TRUE(project.Get<InputService>().Active());
        EXPECT_EQ(project.Get<GestureService>().AllowedGesturesMask, GestureType::All);
        EXPECT_FALSE(engine::TouchRouter::IsInterfaceAt({500, 500})) << "nothing lies over the screen";
    }
}

TEST_F(Tutorials, SayWhereTheirDataIsWrong) {
    // Gives the text of the data error, or an empty string if the library was accepted. Only
    // DataError is caught, so any other exception fails the test.
    const auto load = [this](const std::string& tutorial) {
        try {
            Teach(R"({"tutorials": [{"tutorialID": "gull", )" + tutorial + "}]}");
        } catch (const engine::DataError& error) { return std::string(error.what()); }
        return std::string();
    };
    // The first step is fine and the second unknown, so the message has to name index 1, along
    // with the tutorial and the type.
    EXPECT_THAT(load(R"("actions": [{"type": "ShowText"}, {"type": "ShowGull"}])"),
                testing::AllOf(HasSubstr("gull"), HasSubstr("actions[1]"), HasSubstr("ShowGull")));
    const engine::LogCapture log;
    // Neither the step that is left out nor the unknown member Wings may stop the library from
    // loading. They turn up in the log, which is read at the end.
    EXPECT_EQ(
        load(
            R"("actions": [{"type": "ShowTextInput"}, {"type": "SetActionComplete", "data": {"ActionID": "on", "Wings": 2}}])"),
        "");
    Play(0.1);
    EXPECT_TRUE(Reached("on")) << "steps that nobody can make are left out";
    EXPECT_EQ(load(R"("prerequisites": [{"type": "VaultState"}])"), "");
    EXPECT_EQ(Controller().Library()->Count(), 0) << "a condition that nobody can judge is never met";
    std::string all;
    // Joined into one text, so that a single matcher can look for all the names, whatever entry
    // they are in and in whatever order.
    for (const auto& entry : log.Entries()) all += testing::PrintToString(entry);
    EXPECT_THAT(all, testing::AllOf(HasSubstr("ShowTextInput"), HasSubstr("Wings"), HasSubstr("VaultState")));
}

TEST_F(Tutorials, PointAtWhatIsThereAndFollowIt) {
    engine::Object& lamp =
        Make(R"({"name": "Lamp", "at": [100, 0], "size": [50, 40], "ObjectIdentifier": {"key": "lamp"}})");
    // Switched off before anything points at it. The requests below then come too early and have
    // to be kept until the lamp can be found.
    lamp.SetActive(false);
    auto& arrows = project.Get<TutorialArrowController>();
    arrows.AddArrowRequest("lamp", {0, 10}, TutorialArrowDirection::Right, 0);
    project.Get<TutorialPointerController>().AddPointerTapObjectRequest("lamp", 0);
    Play(0.2);
    // Looks through the roots of the kept scenes, because the arrow and the hand don't hang below
    // the objects of the test. Gives null if no part has that name.
    const auto find = [](std::string_view name) -> engine::Object* {
        for (const engine::Object* root : engine::Scenes::Kept().Roots()) {
            for (auto* part : root->GetAll<AnimatedGameComponent>())
                if (part->GetObject().Name() == name) return &part->GetObject();
        }
        return nullptr;
    };
    EXPECT_FALSE(find("TutorialArrow")) << "there is no lamp yet";
    lamp.SetActive(true);
    Play(0.5);
    const engine::Object* arrow = find("TutorialArrow");
    const engine::Object* hand = find("TutorialPointer");
    // Both are dereferenced from here on, so the test can't go on without them.
    ASSERT_TRUE(arrow && hand);
    EXPECT_NEAR(hand->WorldPosition().x, lamp.WorldPosition().x, 1);
    // The offset of the request, 10 in y, is added to the place of the lamp. An arrow that points
    // right has to stand to the left of the lamp's edge.
    EXPECT_NEAR(arrow->WorldBounds().Center().y, lamp.WorldPosition().y + 10, 1);
    EXPECT_LT(arrow->WorldPosition().x, lamp.WorldBounds().x);
    // The arrow and the hand found above are used again after this move, so the same objects have
    // to follow the lamp and not be replaced by new ones.
    lamp.SetAnchoredPosition({-300, 200});
    Play(0.1);
    EXPECT_NEAR(hand->WorldPosition().x, lamp.WorldPosition().x, 1);
    EXPECT_LT(arrow->WorldPosition().x, lamp.WorldBounds().x);
    // The request itself isn't withdrawn: the arrow has to go because its target is no longer
    // active.
    lamp.SetActive(false);
    Play(0.5);
    EXPECT_FALSE(find("TutorialArrow"));
}

// Only what stays in the light can be touched.
TEST_F(Tutorials, DarkenAllButWhatTheyShow) {
    Make(R"({"name": "Lamp", "at": [0, 0], "size": [200, 200]})");
    auto& masking = project.Get<ScreenMaskingSystem>();
    masking.AddUnmaskedObjectRequest("@Lamp");
    // Asking twice for the same object must still leave it in the light.
    masking.AddUnmaskedObjectRequest("@Lamp");
    Play(0.1);
    EXPECT_TRUE(engine::TouchRouter::IsInterfaceAt({100, 100}));
    // The lamp covers 200 by 200 around the middle of the 1920 by 1080 screen, so (960, 540) lies
    // on it and (100, 100) far outside.
    EXPECT_FALSE(engine::TouchRouter::IsInterfaceAt({960, 540}));
    // From here on the dark part no longer counts as interface, so touches there aren't held back
    // although the lamp is still requested.
    masking.ToggleInputConsumption(false);
    EXPECT_FALSE(engine::TouchRouter::IsInterfaceAt({100, 100}));
    masking.RemoveUnmaskedObjectRequest("@Lamp");
    Play(0.1);
    EXPECT_FALSE(engine::TouchRouter::IsInterfaceAt({100, 100}));
}

// Every tutorial of the game can be made, and says something that exists.
TEST_F(Tutorials, OfTheGameAreWhole) {
    // Loading is enough here: the files are turned into tutorials, but none of them is given to
    // the controller or played.
    const auto& loader = project.Get<TutorialLibraryLoader>();
    for (const char* file :
         {"TUTORIALS/E01_E01C01", "TUTORIALS/E01_E01C02", "TUTORIALS/E02_E02C01", "TUTORIALS/universal"})
        EXPECT_NO_THROW(loader.LoadTutorialFile(file)) << file;
    // A file that loads but has lost its content would pass the check above, so this one must hold
    // at least 21 tutorials.
    EXPECT_GT(loader.LoadTutorialFile("TUTORIALS/universal").size(), 20u);
}

}  // namespace
}  // namespace Velmora::Tutorial
