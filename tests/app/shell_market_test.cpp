/*
 * Plays the shell market event in a running game, from its opening through purchases, gifts and
 * refusals to its expiry or withdrawal. The fixture writes the needed progress into the save,
 * checks that no event is active while the gate holds its content back, then opens the gate and
 * keeps the active event in a reference. Tests set a number of shells, open the stall and buy
 * through it, then read the result from the save, the coin count and the popup on show. Time, the
 * operators' event list and the saved event states are changed from outside, and a visit home
 * usually follows so that the game takes notice.
 */
#include "analytics/signals/event_signals.h"
#include "analytics/signals/player_signals.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "economy/ui/gifts/gift_award_controller.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "events/token_shop/token_and_shop_event_popup.h"
#include "events/token_shop/token_and_shop_event_purchase_popup.h"
#include "events/token_shop/token_and_shop_event_ui_action.h"
#include "events/token_shop/token_shop_event_ceremonies.h"
#include "match3/flow/level_select_popup.h"
#include "match3/levels/level_menu.h"
#include "match3/levels/match_complete_event_reward_provider.h"
#include "operators.h"
#include "played_game.h"
#include "services/localisation/localisation_manager.h"
#include "story/tutorials/tutorial_controller.h"
#include "support/texts_that_do_not_fit.h"
#include "world/choices/redeploy_selection_icon.h"
#include "world/choices/world_changes.h"
#include "world/story/story_progress_models.h"
#include "world/ui/choices/horizontal_ui_choice_controller.h"

namespace Velmora {
namespace {

// Brings the market's pictures when a test says so, and all else at once.
struct SlowGate final : Content::IContentGate {
    // Finishes at once, so nobody who awaits content here is held up; what is missing shows
    // through IsThere alone.
    engine::Routine Pass(std::string) override { co_return; }
    void Leave(const std::string&) override {}
    // The name is not looked at: one flag answers for whatever is asked about.
    bool IsThere(const std::string&) override { return isOpen; }
    // Nothing is loaded, and a later request overwrites an earlier one. SetUp therefore finds the
    // last name that was asked for.
    void Fetch(const std::string& dependency) override { asked = dependency; }

    bool isOpen = false;
    std::string asked;
};

// Somebody who has got so far that Mrs Quill sells him things.
struct ShellMarket : PlayedGame {
    void SetUp() override {
        // Registered before the game starts, so that the start already meets this gate.
        project.Instance(gate).As<Content::IContentGate>();
        StartAtHome();
        Wait(3);
        ASSERT_TRUE(CloseEverything());
        auto& tasks = Saved<TaskProgressModel>().Tasks;
        // Written straight into the save instead of being played. The ComeHome below lets the home
        // start anew with these tasks done.
        for (const char* task :
             {"T[E01C01T01_LIGHT_THE_STOVE]", "T[E01C02T01_POLISH_THE_DESK]", "T[E01C02T02_FIRE_UP_THE_KITCHEN]"})
            tasks.Add(TaskStateModel(task, TaskState::Complete));
        // Comes from the active scene's container, so this reference is for use before ComeHome
        // and not after it.
        auto& world = Home().Get<WorldChanges>();
        // The choice and the ownership are two records, and both are written. The lantern is also
        // what a later purchase has to replace at the same place.
        world.SaveChoice("SIGN", "SIGN_LANTERN");
        world.AddChoiceToPurchasedItems("SIGN", "SIGN_LANTERN");
        ComeHome();
        ASSERT_TRUE(CloseEverything());
        const auto& events = project.Get<TokenAndShopEventController>();
        EXPECT_FALSE(events.GetActiveEvent()) << "its pictures aren't there";
        EXPECT_EQ(gate.asked, "TokenAndShopEvent_SHELLS");
        gate.isOpen = true;
        // No trip home comes between opening the gate and this wait: the controller has to notice
        // by itself, within three seconds, that its content has arrived.
        ASSERT_TRUE(PlayUntil([&events] { return events.GetActiveEvent() != nullptr; }, 3));
        event = events.GetActiveEvent();
    }
    // Waits a fixed time and doesn't check the arrival, so what a caller expects at home must be
    // there after three seconds or be waited for.
    void ComeHome() {
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(3);
    }
    template <class Model>
    Model& Saved() {
        return project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<Model>();
    }
    static engine::Container& Home() { return engine::Scenes::Active().GetContainer(); }
    void Give(int shells) {
        // Sets the amount and doesn't add to it: after Give(15) there are 15 shells, whatever was
        // there before.
        project.Get<EventCurrencyService>().GetEventCurrencyHandler(event->ID()).SetQuantity(shells);
    }
    int Coins() {
        return *project.Get<PlayerProvider>().Player().Inventory().TryGetItemQuantity(ItemBankTypes::k_coin);
    }
    bool Owns(const std::string& unlockable) {
        return project.Get<UnlockableService>().IsExactUnlockableOwned(unlockable);
    }
    // An empty string stands for a place where nothing has been chosen, and tests compare with it
    // to show that a purchase didn't happen.
    std::string Chosen(const std::string& place) {
        const auto* chosen = Saved<WorldBuilderProgressModel>().CurrentSelected.Find(place);
        return chosen ? chosen->ChoiceID : std::string();
    }

    // Null both when no popup is open and when the current one is of another type, so a popup that
    // lies beneath another isn't found.
    template <class Popup>
    static Popup* Shown() {
        return dynamic_cast<Popup*>(Home().Get<PopupManager>().CurrentPopup());
    }
    // After the popup appears it gets one more second to settle, and is then looked up again,
    // since it may have closed or been covered meanwhile. The result can thus be null even after a
    // successful wait, and callers have to check it.
    template <class Popup>
    Popup* WaitFor() {
        if (!PlayUntil([] { return Shown<Popup>() != nullptr; }, 20)) return nullptr;
        Wait(1);
        return Shown<Popup>();
    }
    // As events do after each start.
    void WalkFromTheBeginning() {
        // The saved states are copied out and loaded back, so the service starts over from the
        // same data. A test that goes on with the event afterwards fetches it again from the
        // controller.
        auto& saves = project.Get<EventService>().PlayerState();
        const engine::JsonValue saved = saves.GetStateData();
        saves.LoadStateData(&saved);
        for (int visit = 0; visit < 2; ++visit) ComeHome();
    }
    // Asks for whichever popup suits the event's state and doesn't wait for it; callers follow
    // with WaitFor or Buy.
    void Enter() { Home().Get<TokenAndShopEventUIAction>().TryOpenRelevantPopup(event.Get()); }
    // Looks at it in its place, and says yes.
    void Buy(const std::string& choiceID) {
        // Waiting for the stall first lets purchases follow one another, as the stall has to
        // return after each. A failed assertion leaves this helper but not the test that called
        // it.
        auto* stall = WaitFor<TokenAndShopEventPopup>();
        ASSERT_TRUE(stall);
        stall->ItemPressedEvent.Raise(choiceID);
        ASSERT_TRUE(WaitFor<TokenAndShopEventPurchasePopup>());
        // The button hangs below the choice strip and not below the purchase popup, hence the
        // search for another controller.
        Press(*FindInScenes<HorizontalUIChoiceController>()->GetObject().FindChild("Accept"));
    }
    void OpenGifts(const std::function<bool()>& isOver) {
        int frame = 0;
        EXPECT_TRUE(PlayUntil([&] {
            // Frames count only while a gift is on screen, and each thirtieth brings a press: a
            // gift that stays for 95 frames gets them at 30, 60 and 90. Repeating helps where a
            // single press would fall into an animation.
            if (FindInScenes<GiftAwardController>() && ++frame % 30 == 0) PressEscape();
            return isOver();
        }));
    }

    SlowGate gate;
    Operators operators{project};
    // Becomes false when the event is over although no test clears it, and several tests rely on
    // that to see the end.
    engine::Ref<TokenAndShopEventInstance> event;
};

TEST_F(ShellMarket, SellsThingsAndGivesMoreToWhoBuysThemAll) {
    // Enough for all six things with 50 shells to spare. The first three cost 15, 20 and 25 and
    // leave 155, so the other three cost 105 together.
    Give(215);
    Enter();
    const auto items = event->PurchasableItems;
    ASSERT_EQ(items.size(), 6u);
    const int before = Coins();
    for (int i = 0; i < 3; ++i) {
        // Checked before each of the three purchases: the first two must not pay any coins, and
        // the 300 come with the third.
        EXPECT_EQ(Coins(), before);
        Buy(items[static_cast<std::size_t>(i)].ChoiceID);
    }
    EXPECT_EQ(event->Tokens(), 215 - 15 - 20 - 25);
    EXPECT_EQ(Chosen("RAIN_BARREL"), "RAIN_BARREL");
    EXPECT_EQ(Coins(), before + 300) << "paid before the gift is seen";
    // The stall may already be the current popup while a gift is still on screen, so both
    // conditions are needed before the next purchase.
    const auto isBack = [] { return Shown<TokenAndShopEventPopup>() && !FindInScenes<GiftAwardController>(); };
    OpenGifts(isBack);
    Buy(items[3].ChoiceID);
    Buy(items[4].ChoiceID);
    // One of the two purchases above replaces the lantern that SetUp had saved for this place.
    EXPECT_EQ(Chosen("SIGN"), "SIGN_FIGUREHEAD");
    Buy(items[5].ChoiceID);
    EXPECT_TRUE(Owns("WorldBuilder.Collections.Shells.FOUNTAIN.TERN_FOUNTAIN"));
    EXPECT_EQ(Chosen("FOUNTAIN"), "TERN_FOUNTAIN");
    // The 500 for the full collection are booked before its gift is opened. The other 500, for the
    // shells left over, follow while the gifts are being opened.
    EXPECT_EQ(Coins(), before + 300 + 500);
    OpenGifts([] { return IsHomeFree(); });
    EXPECT_EQ(Coins(), before + 300 + 500 + 500) << "for the 50 shells that were left";
    EXPECT_FALSE(event) << "there is nothing more to it";
    EXPECT_FALSE(project.Get<TokenAndShopEventController>().GetActiveEvent());

    WalkFromTheBeginning();
    EXPECT_TRUE(IsHomeFree()) << "it says goodbye once";
    EXPECT_EQ(Coins(), before + 300 + 500 + 500);
}

TEST_F(ShellMarket, TellsTheAccountsOnceThatItIsOnAndWhatItSells) {
    auto& signals = project.Get<engine::SignalBus>();
    // One tracked object owns the three subscriptions below and collects what they report.
    struct Accounts : engine::Tracked {
        int begun = 0;
        std::vector<EventRewardClaimedSignal> sold;
        std::vector<std::string> popups;
    } told;
    signals.Subscribe<EventStartedSignal>(&told, [&told](const auto&) { ++told.begun; });
    signals.Subscribe<EventRewardClaimedSignal>(&told, [&told](const auto& signal) { told.sold.push_back(signal); });
    signals.Subscribe<PopupShownSignal>(&told,
                                        [&told](const auto& signal) { told.popups.push_back(signal.PopupName); });
    // The event began during SetUp, before anyone listened. Starting over from its saved state
    // must not announce it a second time.
    WalkFromTheBeginning();
    EXPECT_EQ(told.begun, 0) << "it has been on before";
    event = project.Get<TokenAndShopEventController>().GetActiveEvent();
    ASSERT_TRUE(event);
    // Exactly the price of the rain barrel, so the sale empties the purse and the signal has to
    // name 15 shells as spent.
    Give(15);
    Enter();
    Buy("RAIN_BARREL");
    ASSERT_EQ(told.sold.size(), 1u);
    EXPECT_EQ(told.sold[0].RewardType, "Currency");
    EXPECT_EQ(told.sold[0].Purchase, "RAIN_BARREL");
    EXPECT_EQ(told.sold[0].EventTokensSpent, 15);
    EXPECT_GT(told.sold[0].TokenShopProgress, 0);
    ASSERT_TRUE(CloseEverything());
    EXPECT_THAT(told.popups, testing::Contains("TokenAndShopEventPopup"));
}

// Each of them wants some taps before the player is free.
TEST_F(ShellMarket, ItsLessonComesWithNoBoostersGift) {
    auto& tutorials = project.Get<Tutorial::TutorialController>();
    for (const Tutorial::TutorialModel& other : *tutorials.Library()) {
        // With the others marked as complete, an active tutorial further down can only be the one
        // for this event.
        if (other.TutorialID != "Tutorial_TokenAndShopEvent")
            Saved<TutorialProgressModel>().MarkTutorialComplete(other.TutorialID);
    }
    tutorials.Disabled = false;
    bool isTaught = false;
    // Tries levels 9 to 13 in turn and stops at the first whose return home brings the lesson. If
    // none does, the last check fails.
    for (int level = 9; level < 14 && !isTaught; ++level) {
        Saved<MatchThreeLevelsProgressModel>().CurrentLevelIndex = level;
        project.Get<ILevelMenu>().Play({.level = level});
        ASSERT_TRUE(PlayUntil([this] { return Game() && Game()->InputEnabled && Game()->IsAtRest(); }));
        Game()->ForceLevelWin();
        int frame = 0;
        bool hasGift = false;
        ASSERT_TRUE(PlayUntil([&] {
            if (++frame % 60 == 0) PressEscape();
            return IsIn("WorldBuilderScene");
        }));
        // The result is dropped on purpose: after a level without a lesson the 20 seconds run out
        // and the loop tries the next one.
        PlayUntil(
            [&] {
                // Stays true once a gift was seen, so a gift that is closed before the lesson
                // starts still counts for this visit.
                hasGift |= FindInScenes<GiftAwardController>() != nullptr;
                if (++frame % 60 == 0 && !IsHomeFree()) PressEscape();
                isTaught = tutorials.HasActiveTutorial();
                return isTaught;
            },
            20);
        // A gift alone is fine, and so is a lesson alone; they just must not fall on the same
        // visit.
        EXPECT_FALSE(isTaught && hasGift) << "after level " << level;
    }
    EXPECT_TRUE(isTaught);
}

// Both send the camera somewhere.
TEST_F(ShellMarket, LetsGoOfWhoPressesTwoThingsAtOnce) {
    Enter();
    auto* stall = WaitFor<TokenAndShopEventPopup>();
    ASSERT_TRUE(stall);
    // No frame passes between the two presses, so the second arrives before the first has had any
    // effect on screen. Closing everything afterwards shows that the player isn't stuck.
    stall->PreviewPressedEvent.Raise();
    stall->ItemPressedEvent.Raise("RAIN_BARREL");
    EXPECT_TRUE(CloseEverything());
}

TEST_F(ShellMarket, CountsItsDaysFromTheFirstVisit) {
    const auto plate = [this] {
        const TransientIcon* icon = Home().Get<TransientIconManager>().FindIcon(event->ID());
        // A missing icon gives a text like any other, so the wait goes on and a failure message
        // tells the two cases apart.
        return icon ? icon->GetObject().FindChild("Plate/Text")->Get<engine::Label>()->Text() : "no icon";
    };
    // That is 5 * 7 + 6 = 41 days, fewer than the 43 by which other tests move the clock to get
    // past the end.
    EXPECT_TRUE(PlayUntil([&] { return plate() == "5w 6d"; }, 3)) << plate();
}

TEST_F(ShellMarket, SendsWhoHasTooFewShellsToWhereThereAreSome) {
    const auto levelsPay = [this](const char* difficulty) {
        const auto promises =
            project.Get<MatchThree::MatchCompleteEventRewardProvider>().GetPromises(LevelKind::Standard, difficulty);
        // Looks at the first reward of the first promise, and takes no promise at all as 0.
        return promises.empty() ? 0 : promises.front().rewards.front().Quantity;
    };
    EXPECT_EQ(levelsPay("Easy"), 5);
    EXPECT_EQ(levelsPay("Medium"), 10);
    EXPECT_EQ(levelsPay("Hard"), 20);
    // One shell short of the barrel's 15. The refusal comes after Accept, and neither shells nor
    // choice may change.
    Give(14);
    Enter();
    Buy("RAIN_BARREL");
    EXPECT_EQ(event->Tokens(), 14);
    EXPECT_EQ(Chosen("RAIN_BARREL"), "");
    auto* refusal = WaitFor<TokenAndShopEventNotEnoughTokensPopup>();
    ASSERT_TRUE(refusal);
    refusal->OnPrimaryButtonPressed();
    EXPECT_TRUE(WaitFor<MatchThree::LevelSelectPopup>());
}

TEST_F(ShellMarket, SellsOnceMoreWhenItsTimeIsOverAndBuysBackWhatIsLeft) {
    Give(60);
    const int before = Coins();
    auto& clock = project.Get<ServerSyncedTimeService>();
    // Shifts the present offset instead of setting a fixed one, so that the same step can be taken
    // back exactly.
    clock.SetOffset(clock.Offset() + std::chrono::hours(24 * 43));
    ComeHome();
    // Nobody calls Enter here: the stall has to open by itself on the first visit after the time
    // is over.
    Buy("RAIN_BARREL");
    auto* stall = WaitFor<TokenAndShopEventPopup>();
    ASSERT_TRUE(stall);
    // Leaving the stall gives up the last chance to buy, and what is left of the 60 shells, 45
    // after the barrel, is turned into coins.
    stall->OnCloseButtonPressed();
    ASSERT_TRUE(WaitFor<TokenShopEventFinalRewardPopup>());
    EXPECT_EQ(Coins(), before + 200) << "for 45 shells";
    OpenGifts([] { return IsHomeFree(); });
    EXPECT_FALSE(event);

    // The clock was ahead.
    clock.SetOffset(clock.Offset() - std::chrono::hours(24 * 43));
    // With the clock set back the event is within its time again, so it must return, though its
    // shells have been bought back.
    WalkFromTheBeginning();
    EXPECT_TRUE(project.Get<TokenAndShopEventController>().GetActiveEvent()) << "it goes on";
    clock.SetOffset(clock.Offset() + std::chrono::hours(24 * 43));
    ComeHome();
    ASSERT_TRUE(CloseEverything());
    EXPECT_FALSE(project.Get<TokenAndShopEventController>().GetActiveEvent());
    EXPECT_EQ(Coins(), before + 200) << "no shells, and no second gift";
}

TEST_F(ShellMarket, SellsNothingOnceItIsWithdrawn) {
    Give(200);
    const std::string& thing = event->PurchasableItems.front().ChoiceID;
    Enter();
    auto* stall = WaitFor<TokenAndShopEventPopup>();
    ASSERT_TRUE(stall);
    stall->ItemPressedEvent.Raise(thing);
    ASSERT_TRUE(WaitFor<TokenAndShopEventPurchasePopup>());
    // Withdrawn while the purchase popup is open, the worst moment for it: the game has to go back
    // to the stall by itself, with nothing placed and no shells taken.
    operators.Withdraw("SHELLS");
    ASSERT_TRUE(WaitFor<TokenAndShopEventPopup>()) << "nobody could note what a purchase brings";
    EXPECT_EQ(Chosen(thing), "");
    EXPECT_EQ(event->Tokens(), 200);
    // A second press must not lead into another purchase but out of the stall, to a free home.
    stall->ItemPressedEvent.Raise(thing);
    EXPECT_TRUE(PlayUntil([] { return IsHomeFree(); }, 5));
    EXPECT_FALSE(Home().Get<TransientIconManager>().FindIcon("SHELLS")) << "it would lead nowhere";

    operators.BringBack();
    // The service has to know the event again before the visit home, and the controller makes it
    // active after that. Hence two waits with ComeHome between them.
    ASSERT_TRUE(PlayUntil([this] { return project.Get<EventService>().GetEventById("SHELLS") != nullptr; }, 10));
    ComeHome();
    const auto& events = project.Get<TokenAndShopEventController>();
    ASSERT_TRUE(PlayUntil([&events] { return events.GetActiveEvent() != nullptr; }, 10));
    EXPECT_EQ(events.GetActiveEvent()->Tokens(), 200);
    // The event lasts less than 43 days, so its end has to fall before this date. It is polled
    // because the end may be set a little after the event is active.
    const DateTime spring = project.Get<ServerSyncedTimeService>().UtcNow() + std::chrono::days(43);
    EXPECT_TRUE(PlayUntil([&] { return events.GetActiveEvent()->EndTime() < spring; }, 3))
        << "it doesn't stay for ever";
}

TEST_F(ShellMarket, OwesNothingToWhoWasAwayForAllOfIt) {
    operators.Change([](engine::JsonValue& events) {
        // A copy, so the running event stays as it is. The update replaces three entries and keeps
        // the rest, which gives a complete event whose time ended in 2020.
        engine::JsonValue spring = events["SHELLS"];
        spring.update(
            {{"ContentId", "SPRING"}, {"StartAt", "2020-03-01T00:00:00Z"}, {"EndAt", "2020-06-01T00:00:00Z"}});
        events["SPRING"] = std::move(spring);
    });
    const auto& events = project.Get<EventService>();
    ASSERT_TRUE(PlayUntil([&events] { return events.GetEventById("SPRING") != nullptr; }, 10));
    const int before = Coins();
    ComeHome();
    EXPECT_TRUE(PlayUntil(
        [&events] { return events.GetEventById("SPRING")->IsInCategory(EventStateCategory::Terminated); }, 3));
    EXPECT_FALSE(Home().Get<TransientIconManager>().FindIcon("SPRING"));
    EXPECT_TRUE(CloseEverything());
    EXPECT_EQ(Coins(), before);
}

// One picture among its files takes Mrs Quill's place.
TEST_F(ShellMarket, MayHaveAStallOfItsOwn) {
    const engine::Path pictures = folder / "package" / "PrePackedContent";
    std::filesystem::create_directories(pictures);
    // Four bytes for each pixel, 4 * 2 * 4 = 32 in all. The width of 4 is the mark by which the
    // picture is recognised on the stall below.
    engine::Bitmap{4, 2, std::vector<std::uint8_t>(4 * 2 * 4, 200)}.SavePng(pictures / "harvest_stall.png");
    engine::Resources::AddRoot(folder / "package");
    operators.Change([this](engine::JsonValue& events) {
        events[event->ID()]["Assets"].push_back(
            {{"href", "package/harvest_stall.png"}, {"type", "png"}, {"rel", "stall"}});
    });
    // Gives the changed event list time to arrive before the stall is opened.
    Wait(3);
    Enter();
    const auto* stall = WaitFor<TokenAndShopEventPopup>();
    ASSERT_TRUE(stall);
    const auto* picture = stall->GetObject().FindChild("Panel/Content/Stall")->Get<engine::Image>();
    EXPECT_EQ(picture->GetSprite()->texture->Width(), 4);
}

TEST_F(ShellMarket, SpeaksFiveLanguages) {
    auto& languages = project.Get<Core::Localisation::LocalisationManager>();
    auto& popups = Home().Get<PopupManager>();
    // The first screen opens the usual way; the other three are pushed directly, as they would
    // otherwise need a certain state of the game.
    const std::function<void()> screens[] = {
        [this] { Enter(); },
        [&] { popups.Push<TokenAndShopEventInfoPopup>([this](auto& popup) { popup.Setup(*event); }); },
        [&] { popups.Push<TokenAndShopEventMinimumTaskPopup>([this](auto& popup) { popup.Setup(*event); }); },
        [&] { popups.Push<TokenAndShopEventNotEnoughTokensPopup>([this](auto& popup) { popup.Setup(*event); }); }};
    for (const char* code : {"en", "de", "fr", "es", "it"}) {
        languages.SetCurrentLanguage(languages.GetLanguageWithCode(code));
        for (const auto& show : screens) {
            show();
            Wait(1.5);
            // The search returns the offending texts, so an empty result means that all of them
            // fit, and a failure names the text and the language.
            EXPECT_EQ(FindTextsThatDoNotFit(), "") << code;
            ASSERT_TRUE(CloseEverything());
        }
    }
}

TEST_F(ShellMarket, IsWhereALockedLookLeads) {
    Home().Get<WorldBuilderUIController>().OnEnterEditModeButtonPressed();
    Wait(2);
    for (const engine::Object* root : engine::Scenes::Active().Roots()) {
        // Places each have a brush of their own, so the name decides which one is pressed.
        for (const auto* brush : root->GetAll<RedeploySelectionIcon>()) {
            if (brush->GetObject().Name() == "SIGN") Press(brush->GetObject());
        }
    }
    Wait(2);
    const auto* strip = FindInScenes<HorizontalUIChoiceController>();
    ASSERT_TRUE(strip);
    for (ChoiceView* look : strip->GetObject().GetAll<ChoiceView>()) {
        // A look that the market sells and this player doesn't own. Choosing it brings up the
        // advice whose button leads to the stall.
        if (look->ChoiceID() == "SIGN_FIGUREHEAD") Press(look->GetObject());
    }
    Press(*strip->GetObject().FindChild("Advice/Go"));
    EXPECT_TRUE(WaitFor<TokenAndShopEventPopup>());
}

}  // namespace
}  // namespace Velmora
