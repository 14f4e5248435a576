/*
 * Offers shortcuts for the home scene, from opening gifts and switching its helpers on and off to
 * starting the game from scratch. Most buttons and toggles go straight to the service concerned.
 * The mixed gift is a routine instead: it credits the rewards, waits for the popup and then for
 * the ceremonies in the world. That routine is run by PopupManager and holds a share of MixedGift,
 * so it doesn't depend on the page that began it.
 */
#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "economy/ui/gifts/gift_unlock_button.h"
#include "engine/base/signal_bus.h"
#include "events/timed/gift_of_the_day/daily_reward_scene_controller.h"
#include "story/tutorials/tutorial_controller.h"
#include "world/scene/held_screen.h"
#include "world/story/story_progression_manager.h"
#include "world/story/story_signals.h"
#include "world/ui/gifts/world_object_reward_ceremony.h"
#include "world/view/world_pigeon_manager.h"

namespace Velmora {

namespace {

// One of everything that can be in a gift: coins, something for the world, and more of it for who watches an advert.
class MixedGift {
public:
    MixedGift(WorldObjectRewardCeremony& worldObjects, PlayerProvider& players, IWorldBuilderUI& ui,
              engine::SignalBus& signals)
        : m_worldObjects(worldObjects), m_players(players), m_ui(ui) {
        // Until somebody opens the gift there may be an advert.
        signals.Fire(CacheAdSignal{"TaskBar"});
    }

    // It outlives the page.
    static engine::Routine Open(const std::shared_ptr<MixedGift> gift, PopupManager& popups) {
        // Lives as long as the coroutine, thus across both waits below and not just up to the
        // first one.
        const HeldScreen screen(&gift->m_ui, WorldBuilderUIMode::TaskListMode);
        GiftAward award{
            .rewards = {{ItemBankTypes::k_coin, 50}, {"WorldBuilder.Collections.Harbour.BELL.BELL_SHIP", 1}},
            .textKey = "T[GIFT]",
            .isCredited = true};
        // If an advert is possible, the boost is kept apart in adLockedRewards and isn't credited
        // below. Otherwise it joins the ordinary rewards, which are then three instead of two.
        const bool hasAdvert = GiftUnlockButton::IsPossible(engine::Scenes::Active().GetContainer());
        (hasAdvert ? award.adLockedRewards : award.rewards).push_back({"BoostM3InGameRemoveMultiple", 50});
        // The player gets the rewards before the popup appears, in keeping with isCredited. What
        // AddRewards returns replaces the list that was asked for, so the popup and the ceremonies
        // go by what was given.
        const std::vector<ItemInformation> given = gift->m_players.Player().AddRewards(award.rewards, false);
        award.rewards = given;
        // Done before the first wait, so it doesn't depend on how long the popup stays open.
        gift->m_worldObjects.Save(given);
        // The routine rests here until the popup calls done. The award is moved away in this step,
        // so what follows has to use given.
        co_await engine::UntilDone(
            [&](auto done) { GiftAwardPlaceholderPopup::EnqueueGift(popups, std::move(award), done); });
        co_await gift->m_worldObjects.PerformCeremonies(given);
    }

private:
    WorldObjectRewardCeremony& m_worldObjects;
    PlayerProvider& m_players;
    IWorldBuilderUI& m_ui;
};

// What is shown at home, and the ways to begin anew there.
class ProgressPage : public DebugPage {
public:
    static constexpr const char* k_scene = "WorldBuilderScene";

    ProgressPage(StoryProgressionManager& story, WorldPigeonManager& pigeons, Tutorial::TutorialController& tutorials,
                 GameDataModelProvider& models, DailyRewardSceneController& giftOfTheDay, PopupManager& popups,
                 DebugTravel& travel, DebugMenuService& menu, engine::Factory<MixedGift>& gifts)
        : m_story(story),
          m_pigeons(pigeons),
          m_tutorials(tutorials),
          m_models(models),
          m_giftOfTheDay(giftOfTheDay),
          m_popups(popups),
          m_travel(travel),
          m_menu(menu),
          m_gift(gifts.Create()) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        // Bound directly to the value in the story manager, as a share between 0 for nothing seen
        // and 1 for the whole chapter.
        items.AddSlider(
            "Chapter Progression Seen By User", 0, 1, [this] { return m_story.ChapterProgressionSeenByUser; },
            [this](float seen) { m_story.ChapterProgressionSeenByUser = seen; });
        items.BeginGrid();
        items.AddButton("Reload home", [this] { m_travel.EnterAgain(); });
        items.AddButton("Open a gift", [this] { AddMixedRewards(); });
        items.AddButton("Gift of the day", [this] {
            m_menu.CloseDebugMenu();
            m_giftOfTheDay.LaunchPopup("debug_menu");
        });
        items.AddToggle(
            "Disable Tutorials", [this] { return m_tutorials.Disabled; },
            [this](bool disables) { m_tutorials.Disabled = disables; });
        items.AddToggle(
            "Pigeons", [this] { return m_pigeons.IsVisible(); }, [this](bool shown) { m_pigeons.SetIsVisible(shown); });
        items.AddRiskyButton("Begin the game anew", [this] { ResetTasks(); });
    }

private:
    void AddMixedRewards() {
        m_menu.CloseDebugMenu();
        // The popup manager runs the routine, since the page may go away with the menu that was
        // just closed.
        m_popups.StartRoutine(MixedGift::Open(m_gift, m_popups));
    }

    // All progress, but not what lies in the inventory. It is on the disk before the start reads it again.
    void ResetTasks() {
        // The reset has to come before the write, or the old progress would be written once more
        // and be back after the start.
        m_models.Reset();
        m_models.RequestWriteProgressSaveDataToExternal("Debug Menu", true, true);
        m_travel.StartGameAgain();
    }

    StoryProgressionManager& m_story;
    WorldPigeonManager& m_pigeons;
    Tutorial::TutorialController& m_tutorials;
    GameDataModelProvider& m_models;
    DailyRewardSceneController& m_giftOfTheDay;
    PopupManager& m_popups;
    DebugTravel& m_travel;
    DebugMenuService& m_menu;
    // Created together with the page, so the advert is requested by its constructor well before
    // the button is pressed. Later gifts from the same page use this one again and send no further
    // request.
    const std::shared_ptr<MixedGift> m_gift;
};
REGISTER_DEBUG_PAGE(ProgressPage);

}  // namespace

}  // namespace Velmora
