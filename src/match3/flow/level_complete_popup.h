#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "match3/flow/bonus_ceremonies.h"
#include "match3/flow/match_complete_reward_ceremony_controller.h"
#include "match3/game/match_complete_reward_tracker.h"
#include "match3/game/match_game_controller.h"
#include "ui/currency/top_menu_controller.h"

namespace Velmora::MatchThree {

// The feast after a won level: a cheer, hero mode on the board, whatever else the win pays into, and then the rewards,
// which fly to their counters when the player touches the screen. It only shows; what is won belongs to the player
// already.
class LevelCompletePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/LevelCompletePopup";

    // Time to show the coins that hero mode brings.
    engine::Event<> OnToastCompleteEvent;
    engine::Event<> OnHeroModeCompleteEvent;
    // Shown before the moves that are left go off, and cut short by a touch.
    std::function<engine::Routine()> HeroModeIntro;
    engine::Event<> OnHeroModeSkippedEvent;
    // The rewards come, they are there, and the player takes them.
    engine::Event<> OnIntroStart, OnIntroFinish, OnTapped;

    // Begins as soon as the popup is shown. The rewards are read when hero mode has ended.
    void Initialise(const MatchCompleteRewardTracker& rewards) { m_rewards = &rewards; }
    // Anywhere on the screen: hero mode ends early, the rewards are taken, and those that fly have arrived.
    void OnTouched();
    void OnBackButtonPressed() override { OnTouched(); }
    void Launch() override;

private:
    engine::Routine RunCeremony();
    engine::Routine PlayStages();
    engine::Routine HeroMode();
    engine::Routine PlayBonusCeremonies();
    void SetupRewardUI();
    engine::Routine CountUp(UI::ItemInformationView& counter, int quantity);
    engine::Routine PlayRewardStreams();
    void StartStream(MatchCompleteRewardCeremonyController& reward);

    const MatchCompleteRewardTracker* m_rewards = nullptr;
    engine::Ref<engine::Object> m_toastRoot;
    engine::Ref<engine::Object> m_skipHint;
    engine::Ref<engine::Object> m_rewardsRoot;
    engine::Ref<engine::Object> m_rewardCounterContainer;
    engine::Ref<engine::Image> m_starImage;  // what the level was played for: a star, or a league's trophy
    engine::Ref<engine::Object> m_tapHint;
    engine::Ref<engine::Object> m_bonusRoot;
    engine::Ref<engine::Object> m_topLeftRewardTarget;  // for what events have beside the world
    float m_toastSeconds = 1.3f;
    float m_overlayAppearDelay = 0.4f;
    float m_introSeconds = 0.7f;
    float m_countSeconds = 0.8f;

    bool m_isHeroModeActive = false;
    bool m_isWaitingForTap = false;
    std::vector<std::unique_ptr<MatchCompleteRewardCeremonyController>> m_rewardCeremonies;
    int m_streamsUnderWay = 0;

    engine::Inject<MatchGameController> m_game;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<UI::ItemIconProvider> m_itemIcons;
    engine::Inject<ISceneRemoteSettingsDataProvider> m_remoteSettings;
    engine::Inject<EventCurrencyService> m_eventCurrencies;
    engine::Inject<BonusCeremonies> m_bonusCeremonies;
    DESCRIBE(LevelCompletePopup, (AbstractPopupController), m_toastRoot, m_skipHint, m_rewardsRoot,
             m_rewardCounterContainer, m_starImage, m_tapHint, m_bonusRoot, m_topLeftRewardTarget, m_toastSeconds,
             m_overlayAppearDelay, m_introSeconds, m_countSeconds, OnTouched)
};

}  // namespace Velmora::MatchThree
