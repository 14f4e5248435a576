#pragma once

#include "economy/rewards/daily_reward_system.h"
#include "economy/rewards/onboarding_controller.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "match3/boosts/silent_level_complete_reward_controller.h"

namespace Velmora {

class KZRPrerequisitesService;
class LevelPopupLauncher;
class SceneEntryPlan;
class SceneEntrySequencer;
class WorldBuilderUIController;

// What the player is given at home: something to begin with, the boosts that came with the last level, the gift of the
// day. All of it is his before he sees it. Knows too where gifts fly at home.
class HomeGifts : public GiftAwardSettings, public engine::Tracked {
public:
    HomeGifts(SceneEntrySequencer& sequencer, WorldBuilderUIController& ui, LevelPopupLauncher& levelPopups,
              UI::TopMenuController& topMenu, OnboardingController& onboarding, DailyRewardSystem& dailyRewardSystem,
              GlobalRemoteSettingsProvider& settings, MatchThree::SilentLevelCompleteRewardData* boostGifts);

    engine::Object* BottomRightTarget() const override;
    engine::Object* BottomLeftTarget() const override;
    // Whether the player has put it off or not.
    bool IsGiftOfTheDayWaiting() const;

private:
    void PlanSteps(SceneEntryPlan& plan);
    std::vector<GiftAward> CollectGifts();
    void OfferStars();

    WorldBuilderUIController& m_ui;
    LevelPopupLauncher& m_levelPopups;
    UI::TopMenuController& m_topMenu;
    OnboardingController& m_onboarding;
    DailyRewardSystem& m_dailyRewardSystem;
    GlobalRemoteSettingsProvider& m_settings;
    MatchThree::SilentLevelCompleteRewardData* m_boostGifts;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<KZRPrerequisitesService> m_prerequisites;
};

}  // namespace Velmora
