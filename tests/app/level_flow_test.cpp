/*
 * Plays match-three levels in the running game, from the board through the popups to the home
 * scene, and checks what a win, a loss, a quit and a lost focus cost and pay. Autoplay makes the
 * moves; a test sets how many are left, waits for a popup and answers it by calling its button
 * handlers. BeginLevel has to come before any check of outcomes, because it makes the subscription
 * that fills attempts. Items and saved models are reached through project rather than the scene,
 * so they can be compared before and after a change of scene.
 */
#include "core/lifecycle/app_signals.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "economy/player/advance_payments.h"
#include "economy/player/currency_spent_signal.h"
#include "economy/player/player_models.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "economy/ui/refills/lives_popup.h"
#include "engine/base/log.h"
#include "engine/base/signal_bus.h"
#include "engine/graphics/picture_library.h"
#include "engine/scene/screen.h"
#include "hidden_object/replay/hog_manager.h"
#include "match3/boosts/boost_signals.h"
#include "match3/flow/level_complete_popup.h"
#include "match3/flow/level_select_popup.h"
#include "match3/flow/objective_popups.h"
#include "match3/game/match_attempt_recorder.h"
#include "match3/game/match_complete_reward_tracker.h"
#include "match3/levels/match_complete_event_reward_provider.h"
#include "played_game.h"
#include "world/story/story_progress_models.h"
#include "world/ui/replays/hog_hub_popup.h"

namespace Velmora::MatchThree {
namespace {

using Outcome = MatchThreeSessionModel::Outcome;

// An event that begins and ends with the test.
struct Regatta final : ILevelEventReward {
    // The provider must outlive this object, since the destructor calls it once more. The tests
    // take it from the fixture's project and keep the Regatta as a local of the test body, which
    // ends first.
    explicit Regatta(MatchCompleteEventRewardProvider& events) : events(events) { events.Register(*this); }
    ~Regatta() override { events.UnRegister(*this); }
    // Promises the same for each level, as kind and name are ignored. The amount is read at the
    // moment of the call, so a later change to pays doesn't touch a promise already made.
    std::vector<ItemInformation> GetRewards(LevelKind, const std::string&) const override {
        return {{ItemBankTypes::k_coin, pays}};
    }
    // Reads the first entry without looking, so the list must not be empty.
    void Credit(const std::vector<ItemInformation>& rewards) override { credited += rewards.front().Quantity; }
    // Available means what was there before this win. Credit must have run already: with 5
    // credited and 5 won the attempt shows 5 - 5 = 0 available and 5 collected, while without it
    // the result would be -5.
    void AddTo(MatchThreeSessionModel& attempt, const ItemInformation&, int won) const override {
        attempt.AddEvent("Regatta");
        attempt.EventTokensAvailable = credited - won;
        attempt.EventTokensCollected = won;
    }

    MatchCompleteEventRewardProvider& events;
    int pays = 5;
    int credited = 0;
};

// Plays itself except for what a test does.
struct LevelFlow : PlayedGame {
    // Autoplay is switched on before the start, so that the first level already plays itself.
    // BeginLevel counts on this when it waits for a move that no test makes.
    LevelFlow() {
        project.Get<AutoPlayController::Settings>().enabled = true;
        StartWithLevel(20);
    }

    // Sees only the current popup of the active scene. The result is null without a PopupManager,
    // without a popup and with one of another type, so it can be asked on each frame, also between
    // scenes.
    template <class Popup>
    static Popup* Shown() {
        auto* popups = engine::Scenes::Active().GetContainer().Find<PopupManager>();
        return popups ? dynamic_cast<Popup*>(popups->CurrentPopup()) : nullptr;
    }
    // With a popup that has come in, and takes what the player does.
    template <class Popup>
    Popup* WaitFor() {
        // Null tells the caller that PlayUntil gave up, which is why the tests assert on the
        // result before they use it.
        if (!PlayUntil([] { return Shown<Popup>() != nullptr; })) return nullptr;
        Wait(2);
        // Asked anew, since the popup may have closed or changed during the wait and the earlier
        // pointer would then be stale.
        return Shown<Popup>();
    }
    // Waits for the first move of a new attempt, and leaves it so many more.
    void BeginLevel(int movesLeft) {
        // A failed ASSERT here leaves only this helper; the test that called it goes on. Game() is
        // checked for null before its input is read, as the scene can be active earlier than the
        // game.
        ASSERT_TRUE(PlayUntil([this] { return IsIn("MatchGameScene") && Game() && Game()->InputEnabled; }));
        // The bus belongs to the scene that is active now, so this can't come before the wait
        // above, and a level begun later needs a call of its own. Nothing clears attempts, so
        // sessions of several levels add up in order.
        engine::Scenes::Active().GetContainer().Get<engine::SignalBus>().Subscribe<Match3AccountSignal>(
            this, [this](const Match3AccountSignal& signal) { attempts.push_back(signal.Session); });
        ASSERT_TRUE(PlayUntil([this] { return Game()->StateModel()->PlayerPerformedMove.load(); }));
        // Adds the difference, which may be negative: with 20 moves remaining and movesLeft 1 it
        // adds -19. The first move has been made by then and isn't part of movesLeft, so an
        // attempt begun with 1 and lost has used 2.
        Game()->StateModel()->MoveCount()->AddMoves(movesLeft - Game()->StateModel()->MovesRemaining());
    }
    int Has(const char* item) {
        return project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity(item).value_or(0);
    }
    // Sets the quantity instead of adding to it: all that is there goes first, then the new amount
    // comes. With 0 it stops after the first step.
    void Give(const char* item, int quantity) {
        PlayerInventory& inventory = project.Get<PlayerProvider>().Player().Inventory();
        inventory.SubtractItemFromInventory(item, Has(item), true);
        if (quantity > 0) inventory.AddItemToInventory(item, quantity, true);
    }
    std::vector<Outcome> Outcomes() const {
        std::vector<Outcome> outcomes;
        for (const auto& attempt : attempts) outcomes.push_back(attempt.Result);
        return outcomes;
    }

    // A reference into the current player's model, so a test can assign to it as well as read it.
    std::vector<MatchThreeSessionModel>& UntoldWins() {
        return project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<UntoldWinsModel>().Wins;
    }

    std::vector<MatchThreeSessionModel> attempts;
};

TEST_F(LevelFlow, PaysForAWinAndLeadsBack) {
    // Registered before the level begins, because the promise is made by the time BeginLevel
    // returns: pays is 5 until then, drops to 0 right after, and 5 must still be credited at the
    // end.
    Regatta regatta(project.Get<MatchCompleteEventRewardProvider>());
    BeginLevel(8);
    regatta.pays = 0;  // what was promised holds
    // Only the level that is next pays.
    project.Get<GameDataModelProvider>()
        .GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>()
        .CurrentLevelIndex = 20;
    const int stars = Has(ItemBankTypes::k_star), coins = Has(ItemBankTypes::k_coin),
              hearts = Has(ItemBankTypes::k_lives);
    engine::Screen::Set({1200, 900}, 96);
    struct Lesson : engine::Tracked {
        int wonLevel = 0, stars = 0;
    } lesson;
    // The rewards are read inside the callback, while they are still pending. The event brings
    // only a pointer to the tracker, so nothing is kept of it but the number.
    project.Get<EventNotifier>().AddListener(&lesson, [&lesson](const EventNotifierArgs& args) {
        const std::any* level = args.Parameters.Find("Match3LevelIndex");
        if (args.EventID != "OnMatchThreeLevelWon" || !level) return;
        lesson.wonLevel = std::any_cast<int>(*level);
        const std::any& rewards = args.Parameters.at("MatchCompleteRewardTracker");
        // The cast must name the stored type exactly, const included; any_cast throws on a pointer
        // to a non-const tracker.
        lesson.stars =
            std::any_cast<const MatchCompleteRewardTracker*>(rewards)->GetPendingRewards().at(ItemBankTypes::k_star);
    });
    Game()->ForceLevelWin();
    engine::Scenes::Active().GetContainer().Get<engine::SignalBus>().Fire(
        SelectBoostSignal{ItemBankTypes::k_boostM3InGameRemoveOne, true});
    ASSERT_TRUE(PlayUntil([] { return Shown<LevelCompletePopup>() != nullptr; }));
    EXPECT_EQ(Game()->Resolver()->RuleContainer().CurrentBoostData().SelectedBoostID, "")
        << "a boost that was picked while the last pieces fell is put away";
    // The key is pressed at each check, so whatever popups stand between the win and home are
    // closed without being named here.
    ASSERT_TRUE(PlayUntil([this] {
        PressEscape();
        return IsIn("WorldBuilderScene");
    }));
    EXPECT_EQ(Has(ItemBankTypes::k_star), stars + 1);
    // No exact sum, since the event's 5 coins come on top of what the level and its last moves
    // bring.
    EXPECT_GT(Has(ItemBankTypes::k_coin), coins);
    EXPECT_EQ(regatta.credited, 5);
    EXPECT_EQ(lesson.wonLevel, 20);
    EXPECT_EQ(lesson.stars, 1) << "who hears of the win hears what it brings";
    EXPECT_GE(Has(ItemBankTypes::k_lives), hearts);
    ASSERT_THAT(Outcomes(), testing::ElementsAre(Outcome::Won));
    EXPECT_EQ(attempts[0].EventId, "Regatta");
    EXPECT_EQ(attempts[0].EventTokensAvailable, 0);
    EXPECT_EQ(attempts[0].EventTokensCollected, 5);
    // A win that has been accounted for must not stay behind, or the next start would tell it a
    // second time.
    EXPECT_THAT(UntoldWins(), testing::IsEmpty());
}

// Also on the way to a level that was won long ago.
TEST_F(LevelFlow, ShowsOnTheCurtainsWhatTheLevelIsAbout) {
    ASSERT_TRUE(PlayUntil([] { return IsIn("MatchGameScene"); }));
    // The fixture has started level 20, so the hint has to follow the index set here and not the
    // level on the board.
    project.Get<LevelConfigurationDataProvider>().SetLevelIndex(5);
    const auto hint = project.Get<ILoadingHintProvider>().RequestHint("Scenes/WorldBuilderScene",
                                                                      project.Get<SceneSettings>().matchGameScene, "");
    EXPECT_EQ(hint, engine::PictureLibrary::Find("backgrounds/hint_thin_ice"));
}

TEST_F(LevelFlow, TellsAtTheNextStartOfAWinThatTheGameDidNotSurvive) {
    BeginLevel(8);
    Game()->ForceLevelWin();
    ASSERT_TRUE(PlayUntil([] { return Shown<LevelCompletePopup>() != nullptr; }));
    EXPECT_THAT(attempts, testing::IsEmpty()) << "the last moves still bring coins";
    // The win is in the player's models before it is accounted for. This is what lets a later
    // start tell of it if the game ends while the popup is open.
    ASSERT_EQ(UntoldWins().size(), 1u);
    // Goes through JSON and back as a saved game does, so a field that isn't written or read would
    // be missing from the checks at the end.
    const UntoldWinsModel saved = engine::FromJson<UntoldWinsModel>(
        engine::ToJson(project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<UntoldWinsModel>()));
    UntoldWins() = saved.Wins;
    // Two starts in a row: the first must tell the win and the second must find nothing, or
    // Outcomes would hold Won twice.
    for (int start = 0; start < 2; ++start)
        project.Get<engine::SignalBus>().Fire(Core::Analytics::Signals::AppLaunchedSignal{});
    ASSERT_THAT(Outcomes(), testing::ElementsAre(Outcome::Won));
    EXPECT_EQ(attempts[0].LevelId, 20);
    EXPECT_GT(attempts[0].MovesUsed, 0);
    EXPECT_GT(attempts[0].CoinsPreHero, 0);
}

TEST_F(LevelFlow, SellsMovesAndTakesOneHeartForAllThatWasLost) {
    BeginLevel(1);
    // Set to a known sum, so that after the refund below anything under 2000 proves that the price
    // was kept.
    Give(ItemBankTypes::k_coin, 2000);
    const int hearts = Has(ItemBankTypes::k_lives);
    auto* lost = WaitFor<LevelLostPopup>();
    ASSERT_TRUE(lost);
    std::vector<CurrencySpentSignal> spent;
    // The handler writes to a local vector, so it is taken off again right after the button. The
    // signal must therefore come during the callback itself, not some frames later.
    project.Get<engine::SignalBus>().Subscribe<CurrencySpentSignal>(
        this, [&spent](const CurrencySpentSignal& signal) { spent.push_back(signal); });
    lost->PrimaryButtonCallback();
    project.Get<engine::SignalBus>().Unsubscribe<CurrencySpentSignal>(this);
    ASSERT_EQ(spent.size(), 1u);
    EXPECT_EQ(spent[0].PurchasedItemId, "game_continue");
    EXPECT_EQ(spent[0].LevelId, 20);
    // Autoplay goes on by itself, so the 4 are what remains after the first of the bought moves.
    ASSERT_TRUE(PlayUntil([this] { return Game()->StateModel()->MovesRemaining() == 4; })) << "the game goes on";
    project.Get<AdvancePayments>().RefundAll();
    EXPECT_LT(Has(ItemBankTypes::k_coin), 2000) << "the first move is made, so the next start gives nothing back";
    // Of the 4 moves 3 are taken away, which leaves autoplay one before the level is lost again.
    Game()->StateModel()->MoveCount()->AddMoves(-3);
    lost = WaitFor<LevelLostPopup>();
    ASSERT_TRUE(lost);
    EXPECT_EQ(Has(ItemBankTypes::k_lives), hearts);
    lost->OnCloseButtonPressed();
    auto* again = WaitFor<LevelSelectPopup>();
    ASSERT_TRUE(again);
    // The heart goes when the offer of moves is turned down, not when the moves run out. That is
    // why two losses cost one heart, and why none was missing while the popup was still open.
    EXPECT_EQ(Has(ItemBankTypes::k_lives), hearts - 1);
    again->PlayButtonPressed();
    ASSERT_TRUE(PlayUntil([this] { return attempts.size() == 3; }));
    // The loss before the purchase and the one after it are separate entries; the third comes from
    // pressing Play.
    EXPECT_THAT(Outcomes(), testing::ElementsAre(Outcome::Lost, Outcome::Lost, Outcome::Retried));
    EXPECT_EQ(attempts[0].MovesUsed, 2);
    // The count runs on across the purchase: 2 moves before it, one that left 4 remaining, and the
    // last one after the cut make 4.
    EXPECT_EQ(attempts[1].MovesUsed, 4);
    EXPECT_EQ(attempts[1].MovesRemaining, 0);
    // Waits until the new attempt has made a move, to show that starting again takes no further
    // heart.
    BeginLevel(5);
    EXPECT_EQ(Has(ItemBankTypes::k_lives), hearts - 1);
}

TEST_F(LevelFlow, BeginsWithWhatAPosterHasWon) {
    BeginLevel(1);
    auto* lost = WaitFor<LevelLostPopup>();
    ASSERT_TRUE(lost);
    lost->OnCloseButtonPressed();
    auto* again = WaitFor<LevelSelectPopup>();
    ASSERT_TRUE(again);
    project.Get<PlayerProvider>().Player().AddRewards({{ItemBankTypes::k_rewardableExtraMove, 5}}, false);
    again->PlayAdPressed();
    // A reference to the manager's own list, not a copy: it is watched as it grows to 2 and is
    // empty at the end. Quantities must be read before the level uses them up.
    const auto& won = project.Get<PreGameBoostsManager>().AdRewards();
    ASSERT_TRUE(PlayUntil([&won] { return won.size() == 2; }));
    // The first entry is the 5 moves added above. What the poster adds isn't fixed: if it were 3
    // more moves, 8 would be expected, and with any other item 5.
    const int moves = 5 + (won[1].ItemID == ItemBankTypes::k_rewardableExtraMove ? won[1].Quantity : 0);
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<GiftAwardController>() != nullptr; })) << "he is shown what he has";
    ASSERT_TRUE(PlayUntil([this] {
        // Looked up at each check, since a gift may be gone after a tap and another may follow.
        if (auto* gift = FindInScenes<GiftAwardController>()) gift->OnTapped();
        return Game() && Game()->InputEnabled;
    }));
    // Compared as soon as input is enabled and before a move is waited for, so the sum is still
    // whole.
    EXPECT_EQ(Game()->StateModel()->MovesRemaining(), Game()->RawLevelData().mode.moves + moves);
    ASSERT_TRUE(PlayUntil([this] { return Game()->StateModel()->PlayerPerformedMove.load(); }));
    EXPECT_THAT(won, testing::IsEmpty()) << "he has had them";
}

TEST_F(LevelFlow, AsksBeforeAHeartIsLostAndLetsNobodyOnWithoutOne) {
    BeginLevel(9);
    // The last heart, so that quitting leaves 0 and Play has to ask for lives instead of starting
    // a level.
    Give(ItemBankTypes::k_lives, 1);
    PressEscape();
    auto* question = WaitFor<QuitLevelPopup>();
    ASSERT_TRUE(question) << "as soon as the board rests";
    question->QuitActionCallback();
    auto* again = WaitFor<LevelSelectPopup>();
    ASSERT_TRUE(again);
    EXPECT_EQ(Has(ItemBankTypes::k_lives), 0);
    again->PlayButtonPressed();
    auto* lives = WaitFor<LivesPopup>();
    ASSERT_TRUE(lives);
    lives->OnCloseButtonPressed();
    EXPECT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene"); }));
    EXPECT_EQ(Has(ItemBankTypes::k_lives), 0);
    // Play without a heart began nothing, so no Retried follows the Quit.
    EXPECT_THAT(Outcomes(), testing::ElementsAre(Outcome::Quit));
}

TEST_F(LevelFlow, SaysWhatElseIsLostBeforeALevelIsGivenUp) {
    const Regatta regatta(project.Get<MatchCompleteEventRewardProvider>());
    BeginLevel(9);
    const int hearts = Has(ItemBankTypes::k_lives);
    PressEscape();
    auto* question = WaitFor<QuitLevelPopup>();
    ASSERT_TRUE(question);
    // With an event registered the first yes doesn't quit yet. The same popup stays, as the
    // comparison of pointers shows, and only the second yes costs the heart; without an event one
    // yes is enough.
    question->QuitActionCallback();
    Wait(2);
    ASSERT_EQ(Shown<QuitLevelPopup>(), question);
    EXPECT_EQ(Has(ItemBankTypes::k_lives), hearts);
    question->QuitActionCallback();
    EXPECT_TRUE(WaitFor<LevelSelectPopup>());
    EXPECT_EQ(Has(ItemBankTypes::k_lives), hearts - 1);
    EXPECT_EQ(regatta.credited, 0);
}

TEST_F(LevelFlow, LeadsThePlayerWithoutHeartsToScenesThatHeCanSearchAgain) {
    BeginLevel(9);
    project.Get<HiddenObject::HOGManager>().UnlockHogReplay("ATTIC");
    // Everything is set while the level still runs, since the home scene that has to offer the
    // search is loaded only after the lives popup.
    auto& models = project.Get<GameDataModelProvider>();
    models.GetOrRegisterForCurrentPlayer<OnboardingModel>().HasReceivedOnboardingReward = true;
    models.GetOrRegisterForCurrentPlayer<TaskProgressModel>().Tasks.Add(
        TaskStateModel("T[E01C01T05_SEARCH_THE_ATTIC]", TaskState::Complete));
    Give(ItemBankTypes::k_lives, 1);
    Give(ItemBankTypes::k_energy, 100);
    PressEscape();
    auto* question = WaitFor<QuitLevelPopup>();
    ASSERT_TRUE(question);
    question->QuitActionCallback();
    auto* again = WaitFor<LevelSelectPopup>();
    ASSERT_TRUE(again);
    again->PlayButtonPressed();
    auto* lives = WaitFor<LivesPopup>();
    ASSERT_TRUE(lives);
    lives->OnCrossFeatureSelected();
    ASSERT_TRUE(PlayUntil([] { return IsIn("WorldBuilderScene"); }));
    // The choice was made in a popup of the match scene and must survive the change of scene to
    // open this one at home.
    EXPECT_TRUE(WaitFor<HOGHubPopup>());
}

TEST_F(LevelFlow, TakesAHeartFromWhoLeavesTheGameUntilHeComesBack) {
    BeginLevel(9);
    const int hearts = Has(ItemBankTypes::k_lives);
    // Several rounds, so that a heart taken or given back twice would show: the count must swing
    // between hearts - 1 and hearts and not drift.
    for (int i = 0; i < 3; ++i) {
        engine::Input::FeedFocus(false);
        Frame();
        EXPECT_EQ(Has(ItemBankTypes::k_lives), hearts - 1);
        engine::Input::FeedFocus(true);
        Frame();
        EXPECT_EQ(Has(ItemBankTypes::k_lives), hearts);
    }
}

// The back key comes whenever it likes, and the player always gets out, for one heart at most.
TEST_F(LevelFlow, BearsTheBackKeyAtEveryMoment) {
    const engine::LogCapture log;
    int hearts = 0;
    for (int attempt = 0; attempt < 12; ++attempt) {
        SCOPED_TRACE(attempt);
        // Attempt 0 uses the level that the fixture started; the others begin at home, where the
        // round before ended.
        if (attempt > 0) project.Get<ILevelMenu>().Play({.level = 1});
        PlayUntil([] { return IsIn("MatchGameScene"); }, 20);
        // Filled up each round, so that losses don't add up until Play is refused for want of
        // hearts.
        Give(ItemBankTypes::k_lives, 3);
        hearts = Has(ItemBankTypes::k_lives);
        // Moves the first press to another moment each time: 0, 0.37, 0.74 and so on up to 4.07 in
        // the last attempt.
        Wait(0.37 * attempt);
        int frames = 0;
        ASSERT_TRUE(PlayUntil([&] {
            // The rhythm changes too, from every 7th frame in attempt 0 to every 18th in attempt
            // 11.
            if (++frames % (7 + attempt) == 0) PressEscape();
            // The key alone closes questions without an answer.
            if (auto* quit = Shown<QuitLevelPopup>(); quit && frames % 200 == 0) quit->QuitActionCallback();
            // Being home isn't enough: the next round starts a transition of its own, so this one
            // must be over.
            return IsIn("WorldBuilderScene") && project.Get<TransitionService>().IsAvailableToStartTransition();
        }));
        // None or one may be gone, depending on where in the level the key struck.
        EXPECT_GE(Has(ItemBankTypes::k_lives), hearts - 1);
    }
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}

}  // namespace
}  // namespace Velmora::MatchThree
