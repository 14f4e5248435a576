#include "debug/framework/debug_menu_items.h"
#include "debug/framework/debug_menu_service.h"
#include "debug/framework/debug_travel.h"
#include "economy/rewards/daily_reward_system.h"
#include "economy/ui/gifts/gift_award_placeholder_popup.h"
#include "story/tutorials/tutorial_controller.h"
#include "world/story/story_progression_manager.h"
#include "world/view/world_pigeon_manager.h"

namespace Velmora {

namespace {

// What is shown at home, and the ways to begin anew there.
class ProgressPage : public DebugPage {
public:
    static constexpr const char* k_scene = "WorldBuilderScene";

    ProgressPage(StoryProgressionManager& story, WorldPigeonManager& pigeons, Tutorial::TutorialController& tutorials,
                 GameDataModelProvider& models, PopupManager& popups, DebugTravel& travel, DebugMenuService& menu)
        : m_story(story),
          m_pigeons(pigeons),
          m_tutorials(tutorials),
          m_models(models),
          m_popups(popups),
          m_travel(travel),
          m_menu(menu) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddSlider(
            "Chapter Progression Seen By User", 0, 1, [this] { return m_story.ChapterProgressionSeenByUser; },
            [this](float seen) { m_story.ChapterProgressionSeenByUser = seen; });
        items.BeginGrid();
        items.AddButton("Reload home", [this] { m_travel.EnterAgain(); });
        items.AddButton("Open a gift", [this] { AddMixedRewards(); });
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
        GiftAwardPlaceholderPopup::EnqueueGift(
            m_popups, {.rewards = {{"Star", 50}, {"Heart", 50}, {"BoostM3InGameRemoveMultiple", 50}}});
    }

    // All progress, but not what lies in the inventory. It is on the disk before the start reads it again.
    void ResetTasks() {
        m_models.Reset();
        m_models.RequestWriteProgressSaveDataToExternal("Debug Menu", true, true);
        m_travel.StartGameAgain();
    }

    StoryProgressionManager& m_story;
    WorldPigeonManager& m_pigeons;
    Tutorial::TutorialController& m_tutorials;
    GameDataModelProvider& m_models;
    PopupManager& m_popups;
    DebugTravel& m_travel;
    DebugMenuService& m_menu;
};
REGISTER_DEBUG_PAGE(ProgressPage);

}  // namespace

}  // namespace Velmora
