#pragma once

#include "core/persistence/settings/global_remote_settings_provider.h"
#include "economy/rewards/onboarding_controller.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "match3/boosts/silent_level_complete_reward_controller.h"
#include "world/ui/scene_entry_sequencer.h"

namespace Velmora {

class LevelPopupLauncher;
class WorldBuilderController;
class WorldBuilderUIController;

// What the player is given at home: something to begin with, and the boosts that came with the last level. All of it is
// his before he sees it. Knows too where gifts fly at home.
class HomeGifts : public GiftAwardSettings, public engine::Tracked {
public:
    HomeGifts(SceneEntrySequencer& sequencer, WorldBuilderUIController& ui, LevelPopupLauncher& levelPopups,
              UI::TopMenuController& topMenu, OnboardingController& onboarding, GlobalRemoteSettingsProvider& settings,
              MatchThree::SilentLevelCompleteRewardData* boostGifts);

    engine::Object* BottomRightTarget() const override;
    engine::Object* BottomLeftTarget() const override;

private:
    void PlanSteps(SceneEntryPlan& plan);
    std::vector<GiftAward> CollectGifts();
    engine::Routine ShowGifts(std::vector<GiftAward> gifts, SceneEntryTask::Pointer task);
    engine::Routine ShowInn();
    void OfferStars();

    WorldBuilderUIController& m_ui;
    LevelPopupLauncher& m_levelPopups;
    UI::TopMenuController& m_topMenu;
    OnboardingController& m_onboarding;
    GlobalRemoteSettingsProvider& m_settings;
    MatchThree::SilentLevelCompleteRewardData* m_boostGifts;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<WorldBuilderController> m_world;
    bool m_isFirstVisit = false;
};

}  // namespace Velmora
