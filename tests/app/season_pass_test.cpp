/*
 * Plays a season pass through a running game, from its announcement to its farewell, and checks
 * event state, save record, coins and screens on the way. The fixture starts the game at home
 * before a chosen level, writes into the save what a player would have done, and comes home again
 * so that the game takes notice. Time is moved by shifting the server clock's offset, so four
 * weeks pass in a moment and can be taken back. The last tests build a second season into a copied
 * package and play the two side by side and in turn.
 */
#include "content/packs/content_pack_manager.h"
#include "content/packs/pack_maker.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/task_context.h"
#include "core/scenes/transition_service.h"
#include "economy/unlockables/unlockable_service.h"
#include "engine/base/storage/player_files.h"
#include "events/season/home/world_builder_season_pass_ui_controller.h"
#include "events/season/popups/season_pass_messages.h"
#include "events/season/popups/season_pass_purchase_popup.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "match3/levels/match_complete_event_reward_provider.h"
#include "operators.h"
#include "played_game.h"
#include "services/localisation/localisation_manager.h"
#include "store/front/store_view_controller.h"
#include "store/purchase/ceremony/purchase_success_popup.h"
#include "store/purchase/practice/practice_shop.h"
#include "support/texts_that_do_not_fit.h"
#include "ui/text/localisation_utils.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {
namespace {

// The season that ships with the game.
struct Season : PlayedGame {
    using PlayedGame::PlayedGame;
    // Gives the current player's live model, registered if there was none, so what a test writes
    // here is what the game reads next.
    template <class Model>
    Model& Saved() {
        return project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<Model>();
    }
    SeasonPassEventController& Seasons() { return project.Get<SeasonPassEventController>(); }
    // Dereferences the lookup at once, so the game must be running and the event known to it.
    // Record() below has the same need: an entry in the save.
    SeasonPassEventData& Vash() { return *Seasons().TryGetEventData("VASH"); }
    SeasonPassEventProgress& Record() { return *Saved<SeasonPassProgressModel>().Events.Find("VASH"); }
    // Asks for the active scene on each call. ComeHome starts the home scene again, so what was
    // taken from the container before should not be kept beyond it.
    static engine::Container& Home() { return engine::Scenes::Active().GetContainer(); }
    int Coins() { return *project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Coin"); }

    // Goes home even when the player is there already, because the season's popups and its icon
    // are checked on arrival. The five seconds let the transition and what it brings up play out.
    void ComeHome() {
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(5);
    }
    // The chosen level is written only after the popups of the first arrival are closed. A test
    // that wants the season to answer to it comes home once more.
    void StartAtHomeBeforeLevel(int level) {
        StartAtHome();
        Wait(3);
        ASSERT_TRUE(CloseEverything());
        Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = level;
    }
    // Its beginning takes a while to be told.
    void StartInSeason() {
        StartAtHomeBeforeLevel(7);
        EnterSeason();
    }
    // Enters without the story: the start popup counts as seen and the intro task as done, both
    // before ComeHome, which then finds the way clear and makes the event Active. It stands apart
    // from StartInSeason so that a test can withdraw another season between the start and the
    // entry.
    void EnterSeason() {
        Record().HasSeenSeasonStartPopup = true;
        Record().CompletedTaskIDs.insert("T[VASH_INTRO]");
        ComeHome();
        ASSERT_EQ(Vash().EventState, SeasonPassEventState::Active);
        ASSERT_TRUE(CloseEverything());
    }
    // Returns at the first frame that has such a popup, so it may still be opening, or gives up
    // after five seconds.
    template <class Popup>
    bool IsShown() {
        return PlayUntil([] { return FindInScenes<Popup>() != nullptr; }, 5);
    }
    // What was reached and not collected comes first, at a tap.
    bool IsFarewellShown() {
        int frame = 0;
        return PlayUntil(
            [&] {
                // The farewell is looked for before Escape is pressed, so the key closes what
                // stands in front of it and not the farewell itself.
                if (FindInScenes<SeasonPassEventOverPopup>()) return true;
                if (++frame % 60 == 0) PressEscape();
                return false;
            },
            20);
    }
    // Adds to the offset instead of replacing it, so jumps add up and a negative one takes an
    // earlier one back: +28 days and then -28 days ends where it began.
    void LetTimePass(TimeSpan time) {
        auto& clock = project.Get<ServerSyncedTimeService>();
        clock.SetOffset(clock.Offset() + time);
    }
    // The seconds decide what the screen is doing when time runs out: one second after a win it is
    // still celebrating, three seconds without one it has nothing left to show. The jump is the
    // season's whole length, so it is over wherever the player stood in it.
    void EndOnItsScreenAfter(double seconds) {
        ASSERT_TRUE(Home().Get<WorldBuilderSeasonPassUIController>().TryPresentRelevantPopup());
        ASSERT_TRUE(IsShown<SeasonPassPopup>());
        Wait(seconds);
        LetTimePass(std::chrono::hours(24 * 28));
        Wait(0.3);
    }
    // Credits all that an easy standard level promises, without playing the level. In a fresh
    // season that is 5 tokens, enough to bring CurrentTier() to 1.
    void WinLevel() {
        for (const auto& promise :
             project.Get<MatchThree::MatchCompleteEventRewardProvider>().GetPromises(LevelKind::Standard, "Easy"))
            promise.event->Credit(promise.rewards);
    }
    // A missing icon is no failure here, since tests also ask after the season has gone. An icon
    // that exists must have a label at Plate/Text.
    static std::string Plate() {
        const TransientIcon* icon = Home().Get<TransientIconManager>().FindIcon("VASH");
        return icon ? icon->GetObject().FindChild("Plate/Text")->Get<engine::Label>()->Text() : "";
    }
};

TEST_F(Season, ComesGoesAndDoesNotReturn) {
    StartAtHomeBeforeLevel(4);
    ComeHome();
    EXPECT_EQ(Plate(), "");
    // One level makes the difference: at 4 there is no word of the season, at 5 it is announced.
    // It can be entered at 7, once the intro task is done as well.
    Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = 5;
    ComeHome();
    ASSERT_TRUE(IsShown<SeasonPassHypePopup>());
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Plate(), "Soon");

    Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = 7;
    Record().CompletedTaskIDs.insert("T[VASH_INTRO]");
    ComeHome();
    ASSERT_TRUE(IsShown<SeasonPassHypePopup>());
    // The popup is of the same type as at level 5, but now the event is LockedPending, and the
    // main button both makes it Active and leads to the season's screen.
    EXPECT_EQ(Vash().EventState, SeasonPassEventState::LockedPending);
    FindInScenes<SeasonPassHypePopup>()->OnPrimaryPressed();
    ASSERT_TRUE(IsShown<SeasonPassPopup>());
    EXPECT_EQ(Vash().EventState, SeasonPassEventState::Active);
    ASSERT_TRUE(CloseEverything()) << "by Escape";
    // Looks that only the season gives lead there.
    EXPECT_FALSE(Home().Get<IWorldBuilderScene>().PresentSeasonPassEvent("ANOTHER", 7));
    EXPECT_TRUE(Home().Get<IWorldBuilderScene>().PresentSeasonPassEvent("VASH", 7));
    ASSERT_TRUE(IsShown<SeasonPassPopup>());
    ASSERT_TRUE(CloseEverything());

    LetTimePass(std::chrono::hours(24 * 28));
    ComeHome();
    ASSERT_TRUE(IsFarewellShown());
    ASSERT_TRUE(CloseEverything());
    // The farewell is said once. This second arrival must find a home without popups or icon, and
    // a record that is archived but still in the save.
    ComeHome();
    EXPECT_TRUE(IsHomeFree());
    EXPECT_EQ(Plate(), "");
    EXPECT_TRUE(Record().IsArchived);

    // Fetched after the last ComeHome, so it belongs to the scene that is now active. The look is
    // hidden until it is awarded and then shows as unlocked, though the season is over both times:
    // owning it decides.
    const auto& choices = Home().Get<WorldBuilderChoiceDataProvider>();
    EXPECT_EQ(choices.GetChoiceVisibility("TERRACE_KITES"), WorldBuilderChoiceVisibility::NotVisible);
    project.Get<UnlockableService>().AwardUnlockable("WorldBuilder.Collections.Vash.TERRACE.TERRACE_KITES");
    EXPECT_EQ(choices.GetChoiceVisibility("TERRACE_KITES"), WorldBuilderChoiceVisibility::VisibleUnlocked)
        << "what it has given stays on offer";
}

// What the player has reached is celebrated to its end, and then he hears that it was the last time.
TEST_F(Season, TakesLeaveBehindTheCeremonyInWhichItsTimeRunsOut) {
    // The win comes before the screen opens, so there is a new tier to celebrate when the time
    // runs out. LastSeenTier ends at 1, the tier that 5 tokens reach, which shows that the
    // ceremony was not cut short.
    StartInSeason();
    WinLevel();
    EndOnItsScreenAfter(1);
    ASSERT_TRUE(FindInScenes<SeasonPassPopup>());
    EXPECT_FALSE(FindInScenes<SeasonPassPopup>()->IsDismissing());
    EXPECT_TRUE(IsFarewellShown());
    EXPECT_EQ(Record().LastSeenTier, 1);
}

// Nothing was won, so no ceremony holds the screen, and it must be gone by the time the farewell
// stands there.
TEST_F(Season, TakesLeaveAtOnceOfWhoOnlyLooksAtItsScreen) {
    StartInSeason();
    EndOnItsScreenAfter(3);
    EXPECT_TRUE(IsFarewellShown());
    EXPECT_FALSE(FindInScenes<SeasonPassPopup>());
}

// One whose length can't be read, and one whose files are nowhere.
struct BrokenSeasons : Season {
    // Runs before the game is started, so the altered seasons are among the resources when it
    // first looks for events. The season is a copy, and the shipped one stays as it is.
    BrokenSeasons() {
        const engine::Path package = folder / "package";
        auto season = *engine::Resources::Json("LiveEvents/VASH");
        // Refers into the season, so each change made through it is in the next file that is
        // written.
        auto& criteria = season["Content"]["component-views"];
        criteria[2]["data"]["value"] = "four weeks";
        engine::Files::Write(package / "LiveEvents/ENDLESS.json", engine::FormatJson(season));
        criteria[1]["data"]["value"] = "NOWHERE";
        engine::Files::Write(package / "LiveEvents/LOST.json", engine::FormatJson(season));
        engine::Resources::AddRoot(package);
    }
};

// The log is captured before the start, because the complaints come while the events are read.
// Entering Vash next to the broken seasons is part of the check, and it must be the one event that
// is left.
TEST_F(BrokenSeasons, HarmNobody) {
    const engine::LogCapture log;
    StartInSeason();
    EXPECT_TRUE(log.Has("Couldn't parse Duration value into int from four weeks"));
    EXPECT_TRUE(log.Has("EVENTS/SEASONPASS/NOWHERE/EventData.json is missing"));
    EXPECT_EQ(Seasons().GetEvents().size(), 1u);
}

TEST_F(Season, KeepsItsIconInTheMiddleOfATask) {
    StartInSeason();
    // The parameters name a task that is under way, so home opens in the middle of it and not at
    // rest.
    auto search = std::make_shared<GenericSceneParameters>();
    search->SetParameterOfType<TaskContext>(TaskContext::k_sceneParameter,
                                            {.Step = 1, .Key = "T[E01C01T05_SEARCH_THE_ATTIC]"});
    project.Get<TransitionService>().StartTransition(
        {.targetScene = "Scenes/WorldBuilderScene", .parameters = std::move(search)});
    Wait(5);
    // The season lasts 28 days and some seconds of it are gone, so 27 whole days remain: 3 weeks
    // and 6 days.
    EXPECT_EQ(Plate(), "3w 6d");
}

TEST_F(Season, PaysEachGiftOnce) {
    StartInSeason();
    WinLevel();
    EXPECT_EQ(Vash().Tokens().Quantity(), 5);
    EXPECT_EQ(Vash().CurrentTier(), 1);
    const auto& gift = *Vash().TryGetTierReward(0, TierRewardType::Free);
    const int before = Coins();
    {
        const engine::LogCapture log;
        // A copy, so the Moonlight added to it does not get into the real gift, which is collected
        // further down.
        SeasonPassTierReward strange = gift;
        strange.ItemRewards.push_back({"Moonlight", 1});
        // One item that nobody can pay stops the whole gift. No coins are credited and it does not
        // count as collected, or the next call with the real gift would come back empty.
        EXPECT_TRUE(project.Get<SeasonPassRewards>().Collect(Vash(), strange).empty());
        EXPECT_TRUE(log.Has("Nobody knows Moonlight"));
        EXPECT_EQ(Coins(), before) << "the gift can still be taken, whole";
    }
    EXPECT_EQ(project.Get<SeasonPassRewards>().Collect(Vash(), gift).size(), 1u);
    // Collecting again is no error: it gives an empty list and no coins, so two tries bring 100
    // and not 200.
    EXPECT_TRUE(project.Get<SeasonPassRewards>().Collect(Vash(), gift).empty());
    EXPECT_EQ(Coins(), before + 100);

    // With the tokens of the last tier in hand a further win adds nothing, while the first win of
    // this test added 5.
    Vash().Tokens().SetQuantity(Vash().Tiers.back().TotalTokensNeeded);
    WinLevel();
    EXPECT_EQ(Vash().Tokens().Quantity(), Vash().Tiers.back().TotalTokensNeeded) << "there is nothing left to reach";
    project.Get<UnlockableService>().AwardUnlockable(Vash().PremiumPassUnlockableID());
    for (const SeasonPassTier& tier : Vash().Tiers) {
        for (const auto* reward : {&tier.FreeReward, &tier.PremiumReward}) {
            // The first tier's free gift was taken above and would give an empty list. Each of the
            // others must give as many rewards as it holds.
            if (Vash().IsCollected(*reward)) continue;
            EXPECT_EQ(project.Get<SeasonPassRewards>().Collect(Vash(), *reward).size(), reward->AllRewards().size())
                << reward->ID();
        }
    }
    // The time is not up yet. A refresh must end the season just because both rows are empty.
    Seasons().Refresh();
    EXPECT_EQ(Vash().EventState, SeasonPassEventState::Ended) << "he has everything";
}

// Operators list a season no longer than they must.
TEST_F(Season, GoesOnToItsEndForWhoIsInIt) {
    StartInSeason();
    // Withdrawn after the entry. The season must keep its remaining time, go on taking tokens and
    // pay at its end: the 100 coins are the free gift that 5 tokens reach.
    Operators(project).Withdraw("VASH");
    Wait(2);
    ComeHome();
    EXPECT_EQ(Plate(), "3w 6d");
    WinLevel();
    EXPECT_EQ(Vash().Tokens().Quantity(), 5);
    const int before = Coins();
    LetTimePass(std::chrono::hours(24 * 28));
    ComeHome();
    ASSERT_TRUE(IsFarewellShown());
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Coins(), before + 100);
    EXPECT_TRUE(Record().IsArchived);
    EXPECT_EQ(Plate(), "");
}

// As it is after a start that finds no such event any more.
TEST_F(Season, GoesOnFromWhatTheSaveKnowsOfIt) {
    const std::string terms = *engine::Resources::Text("PrePackedContent/vash_season");
    // Withdrawn before the start, so the record written below is all that the game has of this
    // season.
    Operators(project).Withdraw("VASH");
    StartAtHomeBeforeLevel(7);
    // The index operator makes the record, which Record() would expect to find already.
    auto& record = Saved<SeasonPassProgressModel>().Events["VASH"];
    record.ID = record.Theme = "VASH";
    record.HasBeenActivated = record.HasSeenSeasonStartPopup = true;
    record.IndividualStartTime = project.Get<ServerSyncedTimeService>().UtcNow();
    // 50 hours are 2 days and 2 hours. Some seconds later 49 whole hours remain, which the plate
    // shows as 2d 01h. So the length comes from the record and not from the usual 28 days.
    record.IndividualEndTime = record.IndividualStartTime + std::chrono::hours(50);
    // The record keeps the terms as raw text, and the product ID checked below has to be read out
    // of them.
    record.RawGMCData = terms;
    record.Localisations["T[TIER_2]"] = "The tail of the tail";
    ComeHome();
    EXPECT_EQ(Plate(), "2d 01h");
    EXPECT_EQ(Vash().Terms.PremiumPassPurchasableID, "dravel_pass");
    EXPECT_EQ(LocalisationUtils::GetLocalisedTextFromKey("T[TIER_2]"), "The tail of the tail");
    const auto& scenes = project.Get<HiddenObject::EventBasedHOGReplayDataProvider>();
    ASSERT_TRUE(scenes.TryGetEventBasedHOGReplayData("VASH_HARBOUR"));
    EXPECT_TRUE(scenes.TryGetEventBasedHOGReplayData("VASH_HARBOUR")->Thumbnail);
}

TEST_F(Season, ComesBackWithTheClock) {
    StartInSeason();
    LetTimePass(std::chrono::hours(24 * 28));
    ComeHome();
    ASSERT_TRUE(IsFarewellShown());
    ASSERT_TRUE(CloseEverything());
    ASSERT_EQ(Plate(), "");
    // Takes the jump back in full. Nobody comes home after it: the icon must return while the
    // player stays where he is, even though he has seen the farewell.
    LetTimePass(-std::chrono::hours(24 * 28));
    Wait(2);
    EXPECT_EQ(Plate(), "3w 6d");
}

TEST_F(Season, ComesWithTheRightClockToWhoHasNeverEnteredIt) {
    StartAtHomeBeforeLevel(7);
    Wait(2);
    // He has not entered, so the end is set on the event itself, 28 days from now. The jump of 60
    // days passes it and archives the record, and once the clock is right the invitation must come
    // all the same.
    Vash().GlobalEndTime = project.Get<ServerSyncedTimeService>().UtcNow() + std::chrono::hours(24 * 28);
    LetTimePass(std::chrono::hours(24 * 60));
    Wait(2);
    ASSERT_TRUE(Record().IsArchived);
    LetTimePass(-std::chrono::hours(24 * 60));
    ComeHome();
    EXPECT_TRUE(IsShown<SeasonPassHypePopup>());
}

// The payment may take longer than the season.
TEST_F(Season, BringsWhatItsPassWouldHaveBrought) {
    StartInSeason();
    WinLevel();
    LetTimePass(std::chrono::hours(24 * 28));
    ComeHome();
    ASSERT_TRUE(IsFarewellShown());
    ASSERT_TRUE(CloseEverything());
    // Counted after the farewell, which has already paid the free gift. The 300 coins are the
    // premium row alone, and of that the two rewards within reach of 5 tokens.
    const int before = Coins();
    project.Get<GameIapService>().ProcessPurchase({.id = "dravel_pass", .transactionID = "late"}, false);
    ComeHome();
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Coins(), before + 300);
    EXPECT_EQ(Record().CollectedPremiumTierRewards.size(), 2u) << "the others were not reached";
}

TEST_F(Season, ShowsThePassInTheShopUnlessThePlayerHasComeForCoins) {
    StartInSeason();
    for (const bool lacksCoins : {false, true}) {
        Home().Get<IShopDoor>().LaunchShop(lacksCoins, {});
        ASSERT_TRUE(PlayUntil([] { return engine::Scenes::Find("StoreFrontScene") != nullptr; }, 5));
        Wait(1);
        // One comparison serves both rounds: without the flag the pack must be there, with it the
        // pack must be missing.
        EXPECT_EQ(FindInScenes<PassPack>() == nullptr, lacksCoins);
        PressEscape();
        ASSERT_TRUE(PlayUntil([] { return IsHomeFree(); }, 5));
    }
}

TEST_F(Season, GivesThePassWithThePayment) {
    StartInSeason();
    const int before = Coins();
    // Some platforms report a payment again until the game has confirmed it.
    for (int report = 0; report < 2; ++report) {
        // Both reports carry the same transaction ID and so are one payment: 2000 coins in all,
        // not 4000.
        project.Get<GameIapService>().ProcessPurchase(
            {.id = SeasonPassRewards::k_midEventPurchasable, .transactionID = "one"}, false);
    }
    EXPECT_TRUE(Vash().HasPurchasedPremiumPass());
    EXPECT_EQ(Coins(), before + 2000);
}

TEST_F(Season, SellsNoPassThatHasBeenPaidLate) {
    StartInSeason();
    auto& season = Home().Get<WorldBuilderSeasonPassUIController>();
    season.TryPresentRelevantPopup();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<SeasonPassPopup>() != nullptr; }, 5));
    Wait(2);
    FindInScenes<SeasonPassPopup>()->OnPurchase();
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<SeasonPassPurchasePopup>() != nullptr; }, 5));
    Wait(1);
    // The payment arrives while the pass is still on offer. The offer must close by itself, or he
    // could pay for the same pass again, and the season's screen beneath it must stay.
    project.Get<GameIapService>().ProcessPurchase({.id = "dravel_pass", .transactionID = "late"}, false);
    EXPECT_TRUE(PlayUntil([] { return !FindInScenes<SeasonPassPurchasePopup>(); }, 5));
    Wait(1);
    ASSERT_TRUE(FindInScenes<SeasonPassPopup>());
    FindInScenes<SeasonPassPopup>()->Dismiss();
    EXPECT_TRUE(PlayUntil([] { return FindInScenes<PurchaseSuccessPopup>() != nullptr; }, 10)) << "he hears of it";
}

TEST_F(Season, SellsNoPassWhenItIsOver) {
    StartInSeason();
    Home().Get<PopupManager>().Push<SeasonPassPurchasePopup>([&](auto& popup) { popup.Setup(Vash(), "dravel_pass"); });
    Wait(2);
    ASSERT_TRUE(FindInScenes<SeasonPassPurchasePopup>());
    LetTimePass(std::chrono::hours(24 * 28));
    // Nothing is pressed here: the popup has to go by itself when the season ends beneath it.
    EXPECT_TRUE(PlayUntil([] { return !FindInScenes<SeasonPassPurchasePopup>(); }, 5));
}

TEST_F(Season, OffersThePassAndWarnsOfTheEnd) {
    StartInSeason();
    Vash().Tokens().SetQuantity(60);
    // Equal to the tokens he has, so the season sees no gain to tell him about and the popups
    // under test are not held up.
    Record().LastSeenTokenQuantity = 60;
    auto& time = project.Get<ServerSyncedTimeService>();
    const auto comeFromLevel = [&](int hoursLater) {
        time.SetOffset(time.Offset() + std::chrono::hours(hoursLater));
        auto parameters = std::make_shared<GenericSceneParameters>();
        parameters->SetParameterOfType<std::string>("fromScene", "M3");
        // Offer and warning are meant for a player who returns from a level, so the session state
        // and the scene's parameters both say that he does.
        project.Get<WorldBuilderSessionState>().TransitionOrigin = WorldBuilderTransitionOrigin::MatchThree;
        project.Get<TransitionService>().StartTransition(
            {.targetScene = "Scenes/WorldBuilderScene", .parameters = std::move(parameters)});
        Wait(5);
        const std::string shown = FindInScenes<SeasonPassMidEventPurchasePopup>() ? "offer"
                                  : FindInScenes<SeasonPassEndingSoonPopup>()     ? "warning"
                                                                                  : "";
        EXPECT_TRUE(CloseEverything());
        return shown;
    };
    // The jumps add up to 24, 192, 216, 601, 602 and 603 hours, all short of the season's 672. At
    // 601 the offer is due again and comes before the warning, which follows an hour later with 70
    // hours left. The last arrival brings neither, as both have just been shown.
    EXPECT_EQ(comeFromLevel(24), "") << "the season has only begun";
    EXPECT_EQ(comeFromLevel(24 * 7), "offer");
    EXPECT_EQ(comeFromLevel(24), "") << "not every day";
    EXPECT_EQ(comeFromLevel(24 * 16 + 1), "offer");
    EXPECT_EQ(comeFromLevel(1), "warning");
    EXPECT_EQ(comeFromLevel(1), "");
}

TEST_F(Season, SpeaksFiveLanguages) {
    StartInSeason();
    Vash().Tokens().SetQuantity(60);
    auto& manager = project.Get<Core::Localisation::LocalisationManager>();
    auto& popups = Home().Get<PopupManager>();
    // Each screen is opened anew in each language, so it is built with that language's texts: 7
    // screens in 5 languages make 35 looks.
    const std::function<void()> k_screens[] = {
        [&] { Home().Get<WorldBuilderSeasonPassUIController>().TryPresentRelevantPopup(); },
        [&] { popups.Push<SeasonPassInfoPopup>(); },
        [&] {
            // Locked just while the popup is set up, then Active again for the screens that
            // follow.
            Vash().EventState = SeasonPassEventState::Locked;
            popups.Push<SeasonPassHypePopup>([&](auto& popup) { popup.Init(Vash()); });
            Vash().EventState = SeasonPassEventState::Active;
        },
        [&] { popups.Push<SeasonPassEndingSoonPopup>([&](auto& popup) { popup.Init(Vash()); }); },
        [&] { popups.Push<SeasonPassEventOverPopup>(); },
        [&] { popups.Push<SeasonPassPurchasePopup>([&](auto& popup) { popup.Setup(Vash(), "dravel_pass"); }); },
        [&] {
            popups.Push<SeasonPassMidEventPurchasePopup>(
                [&](auto& popup) { popup.Setup(Vash(), SeasonPassRewards::k_midEventPurchasable); });
        }};
    for (const char* code : {"en", "de", "fr", "es", "it"}) {
        manager.SetCurrentLanguage(manager.GetLanguageWithCode(code));
        for (const auto& show : k_screens) {
            show();
            Wait(1.5);
            EXPECT_EQ(FindTextsThatDoNotFit(), "") << code;
            // Closed before the next one opens, so that texts are checked one screen at a time.
            if (popups.CurrentPopup()) popups.CurrentPopup()->Dismiss(true);
            Wait(0.5);
        }
    }
}

// The game with a second season, made as CONTRIBUTING.md says.
engine::Path MakePackageWithTwoSeasons() {
    // The process ID in the name keeps test runs apart that go on side by side. Within one process
    // the name is the same each time, so one package must be removed before the next is made, or
    // its links would already exist.
    const engine::Path built = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "data",
                       made = engine::Path(testing::TempDir()) / ("two_seasons_" + std::to_string(::getpid()));
    std::filesystem::create_directories(made);
    // Only the resources are copied, because files among them are changed. Everything else is
    // linked to the built package.
    for (const auto& entry : std::filesystem::directory_iterator(built)) {
        if (entry.path().filename() != "resources")
            std::filesystem::create_directory_symlink(entry, made / entry.path().filename());
    }
    const engine::Path resources = made / "resources";
    std::filesystem::copy(std::filesystem::canonical(built / "resources"), resources,
                          std::filesystem::copy_options::recursive);
    // Reads from the built package and writes into the copy, so a second call with the same target
    // would undo the first. All changes to one file belong in one call.
    const auto change = [&](const std::string& from, const std::string& to, const auto& edit) {
        engine::JsonValue json = engine::ParseJson(*engine::Files::Read(built / "resources" / from), from);
        edit(json);
        engine::Files::Write(resources / to, engine::FormatJson(json));
    };
    change("LiveEvents/VASH.json", "LiveEvents/NEB.json", [](engine::JsonValue& event) {
        event["Content"]["component-views"][1]["data"]["value"] = "NEB";
        event["Assets"][0]["href"] = "package/neb_season.json";
        event["LocaleText"] = {{{"rel", "T[TIER_2]"}, {"text", "A bell in the fog"}}};
    });
    change("PrePackedContent/vash_season.json", "PrePackedContent/neb_season.json",
           [](engine::JsonValue& season) { season["PremiumPassPurchasableID"] = "dravel_pass_NEB"; });
    change("Settings/PurchaseCatalogue.json", "Settings/PurchaseCatalogue.json", [](engine::JsonValue& catalogue) {
        catalogue["products"].push_back({{"id", "dravel_pass_NEB"}, {"type", "NonConsumable"}, {"price", 4.99}});
    });
    change("Settings/GameSettings.json", "Settings/GameSettings.json", [](engine::JsonValue& settings) {
        engine::JsonValue& models = settings["DataModels"];
        // What the product gives is an unlockable of Neb's own, so that owning the pass for Vash
        // does not count for Neb.
        models["Velmora.EconomySettingsModel"]["purchasebaleBundles"]["dravel_pass_NEB"] = {
            {"Content", {{{"ID", "SeasonPass.NEB.PremiumPass"}, {"Amount", 1}}}}};
        engine::JsonValue& sold = models["Velmora.IAPSettingsModel"]["IAPData"];
        // A copy of the sold pass, which must be in the list. It gets the new ID in all three
        // places before it is added.
        engine::JsonValue pass =
            *std::ranges::find(sold, "dravel_pass", [](const auto& one) { return one["purchaseableIdentifier"]; });
        pass["purchaseableIdentifier"] = pass["bundleIdentifier"] = pass["storeIDs"]["productIdPerStore"]["All"] =
            "dravel_pass_NEB";
        sold.push_back(pass);
    });
    return made;
}

// Somebody plays it, on one device after the other.
struct TwoSeasons : Season {
    TwoSeasons() : Season(MakePackageWithTwoSeasons()) {
        // Neb gets the files of Vash under its own name, packed into one pack. The source path is
        // relative, so the tests must run from the folder that holds the assets.
        const engine::Path files = *content / "neb/EVENTS/SEASONPASS/NEB", pack = *content / "NEB";
        std::filesystem::create_directories(files.parent_path());
        std::filesystem::copy("assets/content/EVENTS/SEASONPASS/VASH", files, std::filesystem::copy_options::recursive);
        std::filesystem::rename(files / "SeasonPass.VASH.PremiumPass.sprite",
                                files / "SeasonPass.NEB.PremiumPass.sprite");
        Content::PackMaker(*content / "neb", pack, "NEB").Make();
        project.Get<Content::ContentAbstractionSystem>();  // hears of packs only from now on
        project.Get<Content::ContentPackManager>().AddPackWithPath(pack);
        // Nobody is there to answer the shop's question while Buy() waits.
        project.Get<PracticeShop>().settings.asksFirst = false;
    }
    // The tests make this object themselves, so gtest does not call TearDown for it. That comes
    // first, while the game's files still exist. Removing the folder takes the links away and not
    // what they point to.
    ~TwoSeasons() override {
        TearDown();
        std::filesystem::remove_all(*content);
    }
    // Pure virtual in gtest's base class; without a body no test could make such a game as a local
    // variable.
    void TestBody() override {}

    // Writes the record of a player who entered at the given time. With a start 14 days ago, 14 of
    // the 28 days remain.
    void HasEnteredVash(DateTime start) {
        auto& vash = Saved<SeasonPassProgressModel>().Events["VASH"];
        vash.ID = vash.Theme = "VASH";
        vash.HasBeenActivated = vash.HasSeenSeasonStartPopup = true;
        vash.Begin(start, std::chrono::hours(24 * 28));
    }
    SeasonPassEventData& Neb() { return *Seasons().TryGetEventData("NEB"); }
    // True if the success callback comes within five seconds. A failed purchase is not told apart:
    // it ends as a wait that ran out.
    bool Buy(const std::string& product) {
        bool isBought = false;
        project.Get<GameIapService>().PurchaseProduct(
            product, [&](auto&&...) { isBought = true; }, [](auto&&...) {});
        return PlayUntil([&] { return isBought; }, 5);
    }
};

// The first season's files are still on their way.
struct GateBeforeVash : Content::IContentGate {
    engine::Routine Pass(std::string) override { co_return; }
    void Leave(const std::string&) override {}
    // Holds back one name and lets all others pass, Neb's files included, until a test opens it.
    bool IsThere(const std::string& name) override { return isOpen || name != "SeasonPassEventBase_VASH"; }
    bool isOpen = false;
};

TEST(Seasons, WaitForTheOneThatThePlayerIsIn) {
    using namespace std::chrono_literals;
    // Declared before the game and so destroyed after it, as the game goes on asking this very
    // object.
    GateBeforeVash gate;
    TwoSeasons game;
    game.project.Instance(gate).As<Content::IContentGate>();
    game.StartAtHomeBeforeLevel(7);
    const DateTime now = game.project.Get<ServerSyncedTimeService>().UtcNow();
    game.HasEnteredVash(now - 24h * 14);
    game.ComeHome();
    EXPECT_FALSE(game.FindInScenes<SeasonPassHypePopup>()) << "nobody invites him into the next one";
    EXPECT_FALSE(game.Home().Get<TransientIconManager>().FindIcon("NEB"));
    // Neb could be played, yet no season is current while the files of the one he has entered are
    // awaited.
    EXPECT_FALSE(game.Seasons().Current());
    gate.isOpen = true;
    game.ComeHome();
    EXPECT_EQ(game.Seasons().GetActiveEvent(), &game.Vash());
}

TEST(Seasons, DoNotWaitForOneThatIsBroken) {
    using namespace std::chrono_literals;
    const engine::LogCapture log;
    GateBeforeVash gate;
    TwoSeasons game;
    game.project.Instance(gate).As<Content::IContentGate>();
    game.StartAtHomeBeforeLevel(7);
    game.HasEnteredVash(game.project.Get<ServerSyncedTimeService>().UtcNow() - 24h * 14);
    // Enough tokens for a gift, put there before the season breaks, so that the end of the test
    // can see it paid.
    game.project.Get<EventCurrencyService>().GetEventCurrencyHandler("VASH").SetQuantity(5);
    Operators operators(game.project);
    operators.Change([](engine::JsonValue& events) {
        // Points Vash to files that exist nowhere. The gate is then opened, so what keeps the
        // season away is no longer a delay but a fault, and Neb may take its place.
        events["VASH"]["Content"]["component-views"][1]["data"]["value"] = "NOWHERE";
    });
    gate.isOpen = true;
    game.ComeHome();
    ASSERT_EQ(game.Seasons().Current(), &game.Neb());
    auto& neb = game.Neb().SaveData();
    neb.HasSeenSeasonStartPopup = true;
    neb.CompletedTaskIDs.insert("T[VASH_INTRO]");
    game.ComeHome();
    EXPECT_EQ(game.Seasons().GetActiveEvent(), &game.Neb());

    operators.BringBack();
    game.ComeHome();
    ASSERT_TRUE(game.Seasons().TryGetEventData("VASH"));
    EXPECT_EQ(game.Seasons().GetActiveEvent(), &game.Neb()) << "which he has entered meanwhile";
    // Puts Neb out of the way, so the farewell that follows is the one for Vash, which was entered
    // 14 days ago and is 42 days old after the jump.
    neb.IsArchived = true;
    const int before = game.Coins();
    game.LetTimePass(24h * 28);
    game.ComeHome();
    ASSERT_TRUE(game.IsFarewellShown());
    EXPECT_GT(game.Coins(), before) << "what he has reached is still his";
}

TEST(Seasons, FollowOneAnother) {
    std::string purchases;
    engine::Path ledger;
    {
        TwoSeasons game;
        game.StartAtHomeBeforeLevel(7);
        Operators operators(game.project);
        // With Neb off the list the entry can only lead into Vash. Once brought back, Neb is known
        // but has to wait.
        operators.Withdraw("NEB");
        game.EnterSeason();
        operators.BringBack();
        ASSERT_TRUE(game.PlayUntil([&] { return game.project.Get<EventService>().GetEventById("NEB"); }, 10));
        game.ComeHome();
        EXPECT_EQ(game.Neb().EventState, SeasonPassEventState::LockedPending);
        EXPECT_FALSE(game.Home().Get<TransientIconManager>().FindIcon("NEB")) << "its turn is to come";
        game.WinLevel();
        EXPECT_EQ(game.Vash().Tokens().Quantity(), 5);
        EXPECT_TRUE(game.Buy("dravel_pass"));
        EXPECT_TRUE(game.Vash().HasPurchasedPremiumPass());

        // He is away when it ends.
        const int before = game.Coins();
        game.LetTimePass(std::chrono::hours(24 * 60));
        game.ComeHome();
        ASSERT_TRUE(game.IsFarewellShown());
        // 100 coins come from the free row and 300 from the premium row.
        EXPECT_EQ(game.Coins(), before + 400) << "of two tiers in both rows";
        ASSERT_TRUE(game.CloseEverything());
        EXPECT_TRUE(game.Home().Get<TransientIconManager>().FindIcon("NEB"));

        game.Saved<SeasonPassProgressModel>().Events.Find("NEB")->CompletedTaskIDs.insert("T[VASH_INTRO]");
        game.ComeHome();
        ASSERT_TRUE(game.IsShown<SeasonPassHypePopup>());
        ASSERT_TRUE(game.CloseEverything());
        EXPECT_EQ(game.Seasons().GetActiveEvent(), &game.Neb());
        // The text that the package put into Neb's event, so the words have changed along with the
        // season.
        EXPECT_EQ(LocalisationUtils::GetLocalisedTextFromKey("T[TIER_2]"), "A bell in the fog");
        game.WinLevel();
        EXPECT_EQ(game.Neb().Tokens().Quantity(), 5);
        EXPECT_FALSE(game.Neb().HasPurchasedPremiumPass());
        EXPECT_TRUE(game.Buy("dravel_pass_NEB"));
        EXPECT_TRUE(game.Neb().HasPurchasedPremiumPass());

        game.Wait(2);  // until the game has confirmed it
        // Writes out what is still waiting to be saved, so the ledger on disk holds both purchases
        // when it is read, before the game is destroyed at the closing brace.
        engine::PlayerFiles::WriteDue();
        ledger = engine::Folders::Persistent() / "PracticeShop.json";
        purchases = *engine::Files::Read(ledger);
    }
    // Only the platform remembers what he has bought.
    engine::Files::Write(ledger, purchases);
    TwoSeasons game;
    game.StartAtHome();
    const auto& owned = game.project.Get<UnlockableService>();
    // The new game owns nothing of a season by itself, so what it owns at the end can only come
    // from the restored purchases.
    EXPECT_FALSE(owned.IsOwned("SeasonPass"));
    bool isRestored = false;
    game.project.Get<GameIapService>().RestoreProducts([&] { isRestored = true; }, [] {});
    EXPECT_TRUE(game.PlayUntil([&] { return isRestored; }, 5));
    for (const char* theme : {"VASH", "NEB"})
        EXPECT_TRUE(owned.IsOwned(SeasonPassEventData::PremiumPassUnlockableID(theme))) << theme;
}

}  // namespace
}  // namespace Velmora
