/*
 * Plays the first steps of a new player and checks when lessons appear, which moves they allow and
 * when they count as done. The helpers of Opening skip films and dialogues, swap pieces, open
 * gifts and win levels, so that a test is left with the lessons themselves. Most waits end only
 * when the board is at rest or home has no popup, because a swap or a lesson needs that. The later
 * tests start at a chosen level and switch the tutorials on themselves, once the board is as they
 * need it.
 */
#include "board/rules/swaps.h"
#include "core/popups/popup_manager.h"
#include "core/utils/startup_work.h"
#include "engine/base/log.h"
#include "match3/flow/level_ending.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "played_game.h"
#include "services/consent/gdpr_service.h"
#include "story/cinematics/cinematic_player.h"
#include "story/dialogue/cut_scene_director.h"
#include "story/tutorials/tutorial_controller.h"
#include "story/tutorials/tutorial_state_providers.h"
#include "wild_hands.h"
#include "world/ui/world_builder_ui_controller.h"

namespace Velmora {
namespace {

// Somebody who has never played, and only does what he is shown.
struct Opening : PlayedGame {
    Tutorial::TutorialController& Tutorials() { return project.Get<Tutorial::TutorialController>(); }
    // Films and dialogues are looked for at each check, since several may follow one another. The
    // board must also be at rest, so that the caller can swap at once.
    bool PlayUntilLevel(const char* level) {
        return PlayUntil([&] {
            if (auto* film = FindInScenes<CinematicEngine::CinematicPlayer>()) film->SkipAll();
            auto* dialogue = FindInScenes<DialogueSystem::CutSceneDirector>();
            if (dialogue && dialogue->IsPlaying()) dialogue->SkipScene();
            return Game() && Game()->InputEnabled && Game()->IsAtRest() &&
                   project.Get<MatchThree::LevelConfigurationDataProvider>().LevelID() == level;
        });
    }
    // The target is the neighbour itself, as in a drag that ends one cell further. The result
    // tells whether the move was accepted.
    bool Swap(Grid::GridIndex from, Grid::GridIndex to, Grid::Direction direction) {
        return Game()->OnDragged({.StartIndex = from, .AdjacentIndex = to, .TargetIndex = to, .Direction = direction});
    }
    // Opens the gifts that wait at home.
    bool PlayUntilAlone() {
        WildHands hands(1);
        // Counts only checks that find a popup open, and a button is tapped at every 30th of them.
        int frame = 0;
        return PlayUntil([&] {
            if (!IsIn("WorldBuilderScene")) return false;
            engine::Container& home = engine::Scenes::Active().GetContainer();
            if (!home.Get<PopupManager>().HasNoActivePopup()) {
                if (++frame % 30 == 0) hands.TapAButton();
                return false;
            }
            auto& ui = home.Get<WorldBuilderUIController>();
            // A frame count above 0 means that a popup has been open. Without this the quiet
            // moment before the first gift would already pass for being alone.
            return ui.CurrentUIModeIsTopLevel() && !ui.UIIsUpdating() && frame > 0;
        });
    }
    // Ends when the match scene is left, not when home is reached, since the first level leads
    // straight to the second.
    void WinLevel() {
        Game()->ForceLevelWin();
        PlayUntil([this] {
            PressEscape();
            return !IsIn("MatchGameScene");
        });
    }
};

TEST_F(Opening, LeadsANewPlayerThroughTwoLevelsAndHome) {
    project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
    engine::Scenes::Load("Scenes/LauncherScene");
    ASSERT_TRUE(PlayUntilLevel("FirstCatch")) << "after the film and the jetty";
    Wait(1);
    EXPECT_EQ(Tutorials().ActiveTutorialName(), "003_FirstSwap");
    EXPECT_FALSE(Swap({4, 2}, {3, 2}, Grid::Direction::Left)) << "something else";
    PressEscape();
    // Quitting is also called directly, so the lesson must hold the player even when the back key
    // isn't what asks.
    FindInScenes<MatchThree::LevelEnding>()->OnQuitPressed();
    Wait(2);
    EXPECT_TRUE(IsIn("MatchGameScene")) << "nobody leaves in the middle of a lesson";
    EXPECT_TRUE(Swap({4, 3}, {4, 2}, Grid::Direction::Down)) << "what the hand shows is a move";
    PlayUntil([this] { return Game()->IsAtRest(); });
    EXPECT_TRUE(PlayUntil([this] { return Tutorials().ActiveTutorialName() == "004_Goals"; }, 1));
    EXPECT_LT(Game()->StateModel()->MovesRemaining(), 13);
    WinLevel();

    ASSERT_TRUE(PlayUntilLevel("LongPlanks")) << "without a stop at home";
    Wait(1);
    EXPECT_EQ(Tutorials().ActiveTutorialName(), "006_Level2LineBomb");
    EXPECT_FALSE(Swap({0, 0}, {0, 1}, Grid::Direction::Up)) << "something else";
    EXPECT_TRUE(Swap({3, 4}, {3, 3}, Grid::Direction::Down));
    PlayUntil([this] { return Game()->IsAtRest(); });
    Wait(1);
    // The tap goes to the cell where the swap ended, which is why the board has to come to rest
    // first.
    EXPECT_TRUE(Game()->OnDoubleTapped({.gridIndex = {3, 3}}));
    PlayUntil([this] { return Game()->IsAtRest(); });
    // Doing what the lesson shows isn't enough; it is complete only once the level is won, as the
    // check after WinLevel shows.
    EXPECT_FALSE(Tutorials().IsTutorialComplete("006_Level2LineBomb")) << "the level isn't won yet";
    WinLevel();
    EXPECT_TRUE(Tutorials().IsTutorialComplete("006_Level2LineBomb"));
    EXPECT_TRUE(IsIn("WorldBuilderScene"));
    ASSERT_TRUE(PlayUntilAlone());
    const auto isShownTheTasks = [this] { return Tutorials().ActiveTutorialName() == "010_FirstStar"; };
    EXPECT_FALSE(PlayUntil(isShownTheTasks, 2)) << "he looks at the inn first";
    // The lesson didn't come by itself within 2, so the list is opened as the player would do it,
    // and that completes the lesson.
    engine::Scenes::Active().GetContainer().Get<WorldBuilderUIController>().PresentTaskList();
    EXPECT_TRUE(PlayUntil([this] { return Tutorials().IsTutorialComplete("010_FirstStar"); }, 5))
        << "he has found them";
    EXPECT_TRUE(IsIn("WorldBuilderScene")) << "the player is free";
}

TEST_F(Opening, LessonsAtHomeWaitUntilThePlayerHasHadTheScreenForAWhile) {
    project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
    // Only registered here and run when startup reaches that step, so it must stand before
    // LauncherScene is loaded. The same holds for the two settings of startup below.
    project.Get<StartupWork>().CallAt("InitSystemsPostPlayerSaveLoaded", [this] {
        for (const char* opening : {"000_Intro", "001_DialogueIntro", "006_Level2LineBomb"})
            Tutorials().ForceNonCurrentTutorialToComplete(opening);
    });
    auto& startup = project.Get<Core::Initialisation::InitialisationController>();
    startup.StartWithScene("Scenes/WorldBuilderScene");
    startup.StartWithTutorials();
    engine::Scenes::Load("Scenes/LauncherScene");
    const auto isTaught = [this] { return Tutorials().HasActiveTutorial(); };
    ASSERT_TRUE(PlayUntilAlone());
    EXPECT_FALSE(PlayUntil(isTaught, 2)) << "he looks at the inn first";
    auto& ui = engine::Scenes::Active().GetContainer().Get<WorldBuilderUIController>();
    ui.PushUIMode(WorldBuilderUIMode::UIHiddenMode, false);
    Wait(3);
    EXPECT_FALSE(isTaught()) << "a gift";
    ui.PopUIMode(WorldBuilderUIMode::UIHiddenMode, false);
    // The wait begins anew when the hidden mode ends: nothing comes within 2, but a lesson does
    // within the 3 after that, so the pause lies between 2 and 5.
    EXPECT_FALSE(PlayUntil(isTaught, 2)) << "the next one may follow";
    EXPECT_TRUE(PlayUntil(isTaught, 3));
    Wait(0.1);
    EXPECT_FALSE(project.Get<GlobalFlags>().HasFlag(GlobalFlags::Flags::SafeForTransientIconTutorial))
        << "one is enough";
}

// The hand would show a move that can't be made any more.
TEST_F(Opening, LeavesThoseAloneWhoWereFaster) {
    StartWithLevel(2);
    const auto isReady = [this] { return Game() && Game()->InputEnabled && Game()->IsAtRest(); };
    const auto findMoves = [this] { return Grid::GridRuleUtils::GetValidSwapActions(*Game()->Resolver(), 999); };
    // True for the swap between (3,3) and (3,4) in either direction: neighbours in column 3 whose
    // rows add up to 7 can only be 3 and 4.
    const auto isShown = [](const auto& move) {
        const Grid::GridIndex from = move->entity->Origin(), to = from + move->offset;
        return from.x == 3 && to.x == 3 && from.y + to.y == 7;
    };
    ASSERT_TRUE(PlayUntil(isReady));
    // Makes other moves until the shown one is no longer valid. The list can't be empty inside the
    // loop, since any_of has just found an entry, so front is allowed.
    while (std::ranges::any_of(findMoves(), isShown)) {
        const auto move = findMoves().front();
        const Grid::GridIndex from = move->entity->Origin(), to = from + move->offset;
        ASSERT_TRUE(Swap(from, to, Game()->Resolver()->Layout().GetDirectionFromCoordinateOffset(move->offset)));
        Wait(1);
        ASSERT_TRUE(PlayUntil(isReady));
    }
    std::string ended;
    // The ids are joined, so the comparison below holds only if this one lesson has ended and no
    // other with it.
    Tutorials().OnTutorialComplete.Add(&ended, [&ended](const std::string& id) { ended += id; });
    // Switched on only now, so that the lesson meets a board without its move. It must then end by
    // itself instead of becoming active.
    Tutorials().Disabled = false;
    EXPECT_TRUE(PlayUntil([&ended] { return ended == "006_Level2LineBomb"; }, 1));
    EXPECT_FALSE(Tutorials().HasActiveTutorial()) << "the board is his";
}

TEST_F(Opening, TeachesToCombineSpecialTokens) {
    StartWithLevel(6);
    ASSERT_TRUE(PlayUntilLevel("CagedGulls"));
    // Marked as done before the tutorials are switched on, so that 010_Together is the lesson that
    // comes up.
    Tutorials().ForceNonCurrentTutorialToComplete("023_Cages");
    Tutorials().Disabled = false;
    Wait(1);
    EXPECT_EQ(Tutorials().ActiveTutorialName(), "010_Together");
    EXPECT_TRUE(Swap({3, 3}, {4, 3}, Grid::Direction::Right));
    PlayUntil([this] { return Game()->IsAtRest(); });
    // The next lesson follows without a further move, and the restraints must already be held in
    // its name.
    EXPECT_TRUE(PlayUntil([this] { return Tutorials().ActiveTutorialName() == "024_Anchor"; }, 1));
    EXPECT_TRUE(project.Get<Tutorial::TutorialRestraints>().HoldsAnythingFor("024_Anchor"))
        << "nobody can leave, so he sees why";
}

}  // namespace
}  // namespace Velmora
