#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/scenes/task_context.h"
#include "core/scenes/transition_service.h"
#include "economy/unlockables/unlockable_service.h"
#include "events/season/home/world_builder_season_pass_ui_controller.h"
#include "events/season/popups/season_pass_messages.h"
#include "events/season/popups/season_pass_purchase_popup.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "match3/levels/match_complete_event_reward_provider.h"
#include "operators.h"
#include "played_game.h"
#include "services/localisation/localisation_manager.h"
#include "store/front/store_view_controller.h"
#include "support/texts_that_do_not_fit.h"
#include "world/scene/world_builder_scene.h"

namespace Velmora {
namespace {

// The season that ships with the game.
struct Season : PlayedGame {
    template <class Model>
    Model& Saved() {
        return project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<Model>();
    }
    SeasonPassEventController& Seasons() { return project.Get<SeasonPassEventController>(); }
    SeasonPassEventData& Vash() { return *Seasons().TryGetEventData("VASH"); }
    SeasonPassEventProgress& Record() { return *Saved<SeasonPassProgressModel>().Events.Find("VASH"); }
    static engine::Container& Home() { return engine::Scenes::Active().GetContainer(); }
    int Coins() { return *project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity("Coin"); }

    void ComeHome() {
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(5);
    }
    void StartAtHomeBeforeLevel(int level) {
        StartAtHome();
        Wait(3);
        ASSERT_TRUE(CloseEverything());
        Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = level;
    }
    // Its beginning takes a while to be told.
    void StartInSeason() {
        StartAtHomeBeforeLevel(7);
        Record().HasSeenSeasonStartPopup = true;
        ComeHome();
        ASSERT_EQ(Vash().EventState, SeasonPassEventState::Active);
        ASSERT_TRUE(CloseEverything());
    }
    template <class Popup>
    bool IsShown() {
        return PlayUntil([] { return FindInScenes<Popup>() != nullptr; }, 5);
    }
    void EndOnItsScreenAfter(double seconds) {
        ASSERT_TRUE(Home().Get<WorldBuilderSeasonPassUIController>().TryPresentRelevantPopup());
        ASSERT_TRUE(IsShown<SeasonPassPopup>());
        Wait(seconds);
        auto& time = project.Get<ServerSyncedTimeService>();
        time.SetOffset(time.Offset() + std::chrono::hours(24 * 28));
        Wait(0.3);
    }
    void WinLevel() {
        for (const auto& promise :
             project.Get<MatchThree::MatchCompleteEventRewardProvider>().GetPromises(LevelKind::Standard, "Easy"))
            promise.event->Credit(promise.rewards);
    }
    static std::string Plate() {
        const TransientIcon* icon = Home().Get<TransientIconManager>().FindIcon("VASH");
        return icon ? icon->GetObject().FindChild("Plate/Text")->Get<engine::Label>()->Text() : "";
    }
};

TEST_F(Season, ComesGoesAndDoesNotReturn) {
    StartAtHomeBeforeLevel(4);
    ComeHome();
    EXPECT_EQ(Plate(), "");
    Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = 5;
    ComeHome();
    ASSERT_TRUE(IsShown<SeasonPassHypePopup>());
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Plate(), "Soon");

    Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = 7;
    Record().CompletedTaskIDs.insert("T[VASH_INTRO]");
    ComeHome();
    ASSERT_TRUE(IsShown<SeasonPassHypePopup>());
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

    auto& time = project.Get<ServerSyncedTimeService>();
    time.SetOffset(time.Offset() + std::chrono::hours(24 * 28));
    ComeHome();
    ASSERT_TRUE(IsShown<SeasonPassEventOverPopup>());
    ASSERT_TRUE(CloseEverything());
    ComeHome();
    EXPECT_TRUE(IsHomeFree());
    EXPECT_EQ(Plate(), "");
    EXPECT_TRUE(Record().IsArchived);
}

// What the player has reached is celebrated to its end, and then he hears that it was the last time.
TEST_F(Season, TakesLeaveBehindTheCeremonyInWhichItsTimeRunsOut) {
    StartInSeason();
    WinLevel();
    EndOnItsScreenAfter(1);
    ASSERT_TRUE(FindInScenes<SeasonPassPopup>());
    EXPECT_FALSE(FindInScenes<SeasonPassPopup>()->IsDismissing());
    EXPECT_TRUE(IsShown<SeasonPassEventOverPopup>());
    EXPECT_EQ(Record().LastSeenTier, 1);
}

TEST_F(Season, TakesLeaveAtOnceOfWhoOnlyLooksAtItsScreen) {
    StartInSeason();
    EndOnItsScreenAfter(3);
    EXPECT_TRUE(IsShown<SeasonPassEventOverPopup>());
    EXPECT_FALSE(FindInScenes<SeasonPassPopup>());
}

// One whose length can't be read, and one whose files are nowhere.
struct BrokenSeasons : Season {
    BrokenSeasons() {
        const engine::Path package = folder / "package";
        auto season = *engine::Resources::Json("LiveEvents/VASH");
        auto& criteria = season["Content"]["component-views"];
        criteria[2]["data"]["value"] = "four weeks";
        engine::Files::Write(package / "LiveEvents/ENDLESS.json", engine::FormatJson(season));
        criteria[1]["data"]["value"] = "NOWHERE";
        engine::Files::Write(package / "LiveEvents/LOST.json", engine::FormatJson(season));
        engine::Resources::AddRoot(package);
    }
};

TEST_F(BrokenSeasons, HarmNobody) {
    const engine::LogCapture log;
    StartInSeason();
    EXPECT_TRUE(log.Has("Couldn't parse Duration value into int from four weeks"));
    EXPECT_TRUE(log.Has("EVENTS/SEASONPASS/NOWHERE/EventData.json is missing"));
    EXPECT_EQ(Seasons().GetEvents().size(), 1u);
}

TEST_F(Season, KeepsItsIconInTheMiddleOfATask) {
    StartInSeason();
    auto search = std::make_shared<GenericSceneParameters>();
    search->SetParameterOfType<TaskContext>(TaskContext::k_sceneParameter,
                                            {.Step = 1, .Key = "T[E01C01T05_SEARCH_THE_ATTIC]"});
    project.Get<TransitionService>().StartTransition(
        {.targetScene = "Scenes/WorldBuilderScene", .parameters = std::move(search)});
    Wait(5);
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
        SeasonPassTierReward strange = gift;
        strange.ItemRewards.push_back({"Moonlight", 1});
        EXPECT_TRUE(project.Get<SeasonPassRewards>().Collect(Vash(), strange).empty());
        EXPECT_TRUE(log.Has("Nobody knows Moonlight"));
        EXPECT_EQ(Coins(), before) << "the gift can still be taken, whole";
    }
    EXPECT_EQ(project.Get<SeasonPassRewards>().Collect(Vash(), gift).size(), 1u);
    EXPECT_TRUE(project.Get<SeasonPassRewards>().Collect(Vash(), gift).empty());
    EXPECT_EQ(Coins(), before + 100);

    Vash().Tokens().SetQuantity(Vash().Tiers.back().TotalTokensNeeded);
    WinLevel();
    EXPECT_EQ(Vash().Tokens().Quantity(), Vash().Tiers.back().TotalTokensNeeded) << "there is nothing left to reach";
    project.Get<UnlockableService>().AwardUnlockable(Vash().PremiumPassUnlockableID());
    for (const SeasonPassTier& tier : Vash().Tiers) {
        for (const auto* reward : {&tier.FreeReward, &tier.PremiumReward}) {
            if (Vash().IsCollected(*reward)) continue;
            EXPECT_EQ(project.Get<SeasonPassRewards>().Collect(Vash(), *reward).size(), reward->AllRewards().size())
                << reward->ID();
        }
    }
    Seasons().Refresh();
    EXPECT_EQ(Vash().EventState, SeasonPassEventState::Ended) << "he has everything";
}

TEST_F(Season, RestsWhileItIsWithdrawn) {
    StartInSeason();
    WinLevel();
    ASSERT_TRUE(Home().Get<IWorldBuilderScene>().PresentSeasonPassEvent("VASH", 0));
    ASSERT_TRUE(IsShown<SeasonPassPopup>());
    Operators operators(project);
    operators.Withdraw("VASH");
    Wait(3);
    const int before = Coins();
    EXPECT_FALSE(
        project.Get<SeasonPassRewards>().Collect(Vash(), *Vash().TryGetTierReward(0, TierRewardType::Free)).empty())
        << "he sees it, so he can take it";
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Coins(), before + 100);
    EXPECT_EQ(Plate(), "") << "its icon would lead nowhere";
    WinLevel();
    EXPECT_EQ(Vash().Tokens().Quantity(), 5);
    ComeHome();
    EXPECT_EQ(Plate(), "");

    operators.BringBack();
    ASSERT_TRUE(PlayUntil([this] { return project.Get<EventService>().GetEventById("VASH") != nullptr; }, 10));
    ComeHome();
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Plate(), "3w 6d");
    EXPECT_EQ(Vash().Tokens().Quantity(), 5);
    EXPECT_TRUE(Vash().IsCollected(*Vash().TryGetTierReward(0, TierRewardType::Free)));
}

TEST_F(Season, LeavesItsSceneBehindWhenItIsDropped) {
    Operators(project).Withdraw("VASH");
    StartAtHomeBeforeLevel(7);
    auto& record = Saved<SeasonPassProgressModel>().Events["VASH"];
    record.ID = record.Theme = "VASH";
    record.HasBeenActivated = true;
    ComeHome();
    EXPECT_FALSE(Seasons().TryGetEventData("VASH"));
    const auto& scenes = project.Get<HiddenObject::EventBasedHOGReplayDataProvider>();
    ASSERT_TRUE(scenes.TryGetEventBasedHOGReplayData("VASH_HARBOUR"));
    EXPECT_TRUE(scenes.TryGetEventBasedHOGReplayData("VASH_HARBOUR")->Thumbnail);
}

TEST_F(Season, ShowsThePassInTheShopUnlessThePlayerHasComeForCoins) {
    StartInSeason();
    for (const bool lacksCoins : {false, true}) {
        Home().Get<IShopDoor>().LaunchShop(lacksCoins, {});
        ASSERT_TRUE(PlayUntil([] { return engine::Scenes::Find("StoreFrontScene") != nullptr; }, 5));
        Wait(1);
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
        project.Get<GameIapService>().ProcessPurchase(
            {.id = SeasonPassRewards::k_midEventPurchasable, .transactionID = "one"}, false);
    }
    EXPECT_TRUE(Vash().HasPurchasedPremiumPass());
    EXPECT_EQ(Coins(), before + 2000);
}

TEST_F(Season, SellsNoPassWhenItIsOver) {
    StartInSeason();
    Home().Get<PopupManager>().Push<SeasonPassPurchasePopup>([&](auto& popup) { popup.Setup(Vash(), "dravel_pass"); });
    Wait(2);
    ASSERT_TRUE(FindInScenes<SeasonPassPurchasePopup>());
    auto& time = project.Get<ServerSyncedTimeService>();
    time.SetOffset(time.Offset() + std::chrono::hours(24 * 28));
    EXPECT_TRUE(PlayUntil([] { return !FindInScenes<SeasonPassPurchasePopup>(); }, 5));
}

TEST_F(Season, OffersThePassAndWarnsOfTheEnd) {
    StartInSeason();
    Vash().Tokens().SetQuantity(60);
    Record().LastSeenTokenQuantity = 60;
    auto& time = project.Get<ServerSyncedTimeService>();
    const auto comeFromLevel = [&](int hoursLater) {
        time.SetOffset(time.Offset() + std::chrono::hours(hoursLater));
        auto parameters = std::make_shared<GenericSceneParameters>();
        parameters->SetParameterOfType<std::string>("fromScene", "M3");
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
    const std::function<void()> k_screens[] = {
        [&] { Home().Get<WorldBuilderSeasonPassUIController>().TryPresentRelevantPopup(); },
        [&] { popups.Push<SeasonPassInfoPopup>(); },
        [&] {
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
            if (popups.CurrentPopup()) popups.CurrentPopup()->Dismiss(true);
            Wait(0.5);
        }
    }
}

}  // namespace
}  // namespace Velmora
