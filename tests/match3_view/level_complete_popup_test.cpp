/*
 * Lets the popup after a win run its course with a real match, the top menu and the inventory. The
 * fixture wins by force, books the rewards without showing them and enqueues the popup; tests then
 * let time pass with Frames and step in by touching, going back or listening to events. They check
 * when the totals in the menu change, which sounds are heard, and that nothing is counted twice.
 */
#include "match3/flow/level_complete_popup.h"

#include "../match3/played_match.h"
#include "core/popups/popup_factory.h"
#include "core/popups/popup_manager.h"
#include "core/views/arcing_self_destructor.h"
#include "match3/flow/bonus_ceremonies.h"
#include "match3/levels/level_configuration_data_provider.h"
#include "ui/game_with_player.h"

namespace Velmora::MatchThree {
namespace {

constexpr const char* k_wonObjectives =
    R"([{"type": "RemoveEntities", "data": {"goal": 9, "entries": [{"id": "Token", "properties": [{"name": "MatchCategory", "value": "Red"}]}]}}])";

// A won level whose rewards the player has but has not been shown.
struct WonLevel : GameWithPlayer {
    WonLevel() {
        project.Single<LevelLibrary>();
        project.Single<LevelConfigurationDataProvider>();
        project.Single<SceneRemoteSettingsDataProvider>().As<ISceneRemoteSettingsDataProvider>();
        project.Instance(match.game);
        match.game.ForceLevelWin();
        match.LetRest();
        menu = &project.Get<UI::TopMenuController>().GetTopMenu();
        for (const ItemInformation& item :
             {ItemInformation{"Star", 1}, ItemInformation{"Heart", 1}, ItemInformation{"Coin", 60}}) {
            // With false the inventory has the items while the menu still shows the old totals.
            // The tracker gets the same items, so that the popup can show them later.
            Inventory().AddItemToInventory(item.ItemID, item.Quantity, false);
            rewards.AddReward(item);
        }
        popups = engine::Instantiate<PopupManager>("Prefabs/UI/PopupLayer");
        popup = ExtendedPopupFactory<LevelCompletePopup>(project, LevelCompletePopup::PopupPath).Create();
        popup->Initialise(rewards);
        popups->EnqueuePopup(*popup);
    }
    // Moves the match and the interface on together. The popup goes away when it is done, and its
    // Ref then turns false. That can happen within Play, so it is asked again before inEach, which
    // may use the popup.
    void Frames(double seconds, const std::function<void()>& inEach = {}) {
        for (double time = 0; time < seconds && popup; time += k_frame) {
            match.Frames(1);
            Play(k_frame);
            if (inEach && popup) inEach();
        }
    }
    int Heard(const char* sound) {
        return static_cast<int>(std::ranges::count(project.Get<QuietAudio>().played, sound));
    }
    engine::Image& Friend() const { return *popup->GetObject().FindChild("Rewards/Friend")->Get<engine::Image>(); }
    // Has to be called before the first Frames, since the picture is exchanged when the intro
    // starts.
    void LetVadiComeInPlaceOfPepper() {
        popup->OnIntroStart.Add(this, [this] {
            popup->GetObject().FindChild("Rewards")->SetActive(true);
            Friend().SetSprite(engine::PictureLibrary::Find("characters/vadi_happy"));
        });
    }
    // What the menu shows, which may lag behind the inventory.
    int Shown(const char* type) const { return menu->FindView(type)->TotalCurrency(); }

    Match match{MakeLevel({k_boardWithMoves}, k_wonObjectives, 9)};
    MatchCompleteRewardTracker rewards{project.Get<PlayerProvider>()};
    engine::Ref<UI::TopMenuView> menu;
    engine::Ref<PopupManager> popups;
    engine::Ref<LevelCompletePopup> popup;
};

TEST_F(WonLevel, SendsAsManyCoinsAsItsSettingsSay) {
    Frames(30);
    popup->OnTouched();
    // A coin is seen in many frames, so the objects go into a set that holds each once.
    std::set<const engine::Object*> coins;
    Frames(10, [&] {
        for (const auto* flight : popup->GetObject().GetAll<ArcingSelfDestructor>()) {
            if (flight->GetObject().Name() == "FlyingCurrency") coins.insert(&flight->GetObject());
        }
    });
    const auto settings =
        project.Get<ISceneRemoteSettingsDataProvider>().GetSettingsData<MatchThreeGameSettingsModel>();
    EXPECT_EQ(static_cast<int>(coins.size()), settings->heroModeMaximumAmountOfCoins);
}

TEST_F(WonLevel, ShowsItsRewardsUntilThePlayerTakesThem) {
    Frames(30);
    ASSERT_TRUE(popup) << "it must wait for the player";
    // 500 is what the player had before the win. The 60 won coins are booked already but appear
    // only after the touch.
    EXPECT_EQ(Shown("Coin"), 500);
    popup->OnTouched();
    Frames(10);
    EXPECT_FALSE(popup);
    EXPECT_EQ(Shown("Coin"), 560);
    EXPECT_EQ(Shown("Star"), 1);
}

TEST_F(WonLevel, IsApplaudedByVadiUntilThePlayerGoesOn) {
    LetVadiComeInPlaceOfPepper();
    Frames(20, [this] {
        // Touched after the second clap; a third one would show that the applause outlasts the
        // touch.
        if (Heard("victory_clap") == 2) popup->OnTouched();
    });
    EXPECT_FALSE(popup);
    EXPECT_EQ(Heard("victory_clap"), 2);
}

TEST_F(WonLevel, LetsVadiRestAfterAFewClaps) {
    LetVadiComeInPlaceOfPepper();
    std::set<std::string> poses;
    // Pictures are noted from the moment the rewards are heard. After 5 claps Vadi is back in the
    // picture of the beginning, though nobody touches the popup.
    Frames(30, [&] {
        if (Heard("victory_rewards") == 1) poses.insert(Friend().GetSprite()->name);
    });
    EXPECT_EQ(Heard("victory_clap"), 5);
    EXPECT_EQ(poses.size(), 3u);
    EXPECT_EQ(Friend().GetSprite()->name, "characters/vadi_happy");
}

// Without the change of picture the friend from the prefab stays, for whom no clap is played.
TEST_F(WonLevel, IsNotApplaudedByTheDog) {
    Frames(30);
    EXPECT_EQ(Heard("victory_rewards"), 1);
    EXPECT_EQ(Heard("victory_clap"), 0);
}

TEST_F(WonLevel, ShowsWhatAnEventPaysAfterWhatElseTheWinBrings) {
    project.Single<EventCurrencyService>();
    auto& currencies = project.Get<EventCurrencyService>();
    const EventCurrencyHandler tokens =
        currencies.RegisterEventCurrency({.ID = "regatta", .DefaultIconType = ItemIconType::DropShadow});
    // These 30 already include the 20 of the reward. So the bar has to go back to 10 first and
    // then climb to 30 again.
    tokens.SetQuantity(30);
    rewards.AddReward({"regatta", 20});
    std::vector<int> counted;  // as the bar at the top does
    currencies.PrimaryCurrencyViewChangedEvent.Add(this,
                                                   [&](const std::string&) { counted.push_back(tokens.Quantity()); });
    // Adds to the last number, so a change of the view has to come before the first increment.
    currencies.PrimaryCurrencyViewQuantityIncrementedEvent.Add(
        this, [&](int amount) { counted.push_back(counted.back() + amount); });
    std::function<void()> endBonus;
    project.Single<BonusCeremonies>();
    // Keeps the callback and does not call it, so the ceremony lasts until the test ends it. The
    // rewards must stay hidden until then.
    project.Get<BonusCeremonies>().Add([&endBonus](engine::Object&, auto onEnd) { endBonus = onEnd; });

    Frames(30);
    ASSERT_TRUE(endBonus);
    const engine::Object* shown = popup->GetObject().FindChild("Rewards");
    EXPECT_FALSE(shown->IsActive());
    endBonus();
    Frames(5);
    EXPECT_TRUE(shown->IsActive());
    // Even with the rewards in sight, the event's bar does not move before the touch.
    EXPECT_TRUE(counted.empty());
    popup->OnTouched();
    Frames(10);
    ASSERT_GE(counted.size(), 3u);
    EXPECT_EQ(counted[1], 10);
    EXPECT_EQ(counted.back(), 30);
}

TEST_F(WonLevel, NeverHoldsAnImpatientPlayer) {
    int heroModes = 0;
    popup->OnHeroModeCompleteEvent.Add(this, [&heroModes] { ++heroModes; });
    bool isIntroSkipped = false;
    // This intro does not end by itself. Only the skip event lets it go on, so a popup that
    // ignored the back button would still be there after 10 seconds.
    popup->HeroModeIntro = [&isIntroSkipped]() -> engine::Routine {
        const auto untilSkipped = engine::Until([&isIntroSkipped] { return isIntroSkipped; });
        co_await untilSkipped;
    };
    popup->OnHeroModeSkippedEvent.Add(this, [&isIntroSkipped] { isIntroSkipped = true; });
    Frames(10, [this] { popup->OnBackButtonPressed(); });
    EXPECT_FALSE(popup);
    EXPECT_EQ(heroModes, 1);
    EXPECT_EQ(Shown("Coin"), 560);
    EXPECT_EQ(Shown("Star"), 1);
    // Frames would return at once without a popup, so Play has to move the time on.
    Play(2);
    EXPECT_EQ(Shown("Coin"), 560) << "coins that were still flying must not count again";
}

}  // namespace
}  // namespace Velmora::MatchThree
