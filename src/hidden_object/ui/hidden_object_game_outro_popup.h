#pragma once

#include "content/asset_resolution.h"
#include "core/audio/background_music_dispatcher.h"
#include "core/popups/abstract_popup_controller.h"
#include "core/utils/state_machine.h"
#include "economy/ui/gifts/gift_award_utils.h"
#include "hidden_object/game/hidden_object_game_controller.h"
#include "hidden_object/ui/energy_spend_ceremony.h"
#include "hidden_object/ui/mastery_panel.h"
#include "hidden_object/ui/outro_bonus_controller.h"
#include "ui/characters/ceremony_characters.h"

namespace Velmora::HiddenObject {

// The ceremony after a win. In the story it shows the clue that was found; after a replay it counts the score into the
// level's mastery, hands out what that brings, and offers another try.
class HiddenObjectGameOutroPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/HiddenObject/HiddenObjectGameOutroPopup";

    engine::Event<> ScoreCountingFinishedEvent;

    // Credits score and rewards at once, before anything is shown. After a refill of energy only the end is shown
    // again.
    void Setup(const HiddenObjectGameController::WinCeremonyData& data, bool isAfterRefill);

    // The player wanted to play again and lacked the energy.
    bool IsRequestingMoreEnergy() const { return m_isRequestingMoreEnergy; }
    bool IsExiting() const { return m_isExiting; }

    void Launch() override;
    // Not while the way out is decided already, such as a replay that is being paid.
    void OnBackButtonPressed() override { m_wasBackButtonPressed = m_isInputEnabled; }
    // What the player's tap anywhere calls.
    void OnTap();
    void TriggerExit();
    void TriggerReplay();

protected:
    void Update() override;
    void OnDestroying() override;

private:
    using StateAction = CoreFramework::StateManagement::StateAction;
    using Rules = std::vector<CoreFramework::StateManagement::StateTransitionRule>;
    // Collects the states of one ceremony.
    struct Course;

    void PopulateTaskStates();
    void PopulateMasteryStates();
    void PlayAnimation(const std::string& trigger, engine::Object* panel);
    void ShowPanel(engine::Object* panel);
    bool ShouldPlayerAdvance();
    bool WasBackButtonPressed() { return std::exchange(m_wasBackButtonPressed, false); }

    void ShowClue();
    void CreditScore();
    bool IsNewMastery() const;
    void BeginScore();
    void CountBonusScore(const char* titleKey, int bonus);
    engine::Routine CountUp(int from, int bonus);
    void CountMasteryScore();
    void FlyScoreToMastery(std::function<void()> onComplete);
    void ShowScore(int score);
    // All four bonuses at a glance.
    void ShowSummary();
    int ReplayCost() const;
    void SetupReplayCosts();
    void HandleReplay(const ReplayEventArgs& args);
    engine::Routine LeaveForReplay(ReplayEventArgs args);
    void Exit();
    void DismissEnergyCounter();

    engine::Ref<UI::LocalisedText> m_titleText, m_clueFoundText, m_promptText, m_clueName, m_bannerText;
    engine::Ref<engine::Object> m_sceneCompletePanel, m_cluePanel, m_bannerPanel, m_scorePanel, m_rewardPanel;
    engine::Ref<engine::Object> m_endButtons;
    engine::Ref<AnimatedGameComponent> m_stage;  // moves all of it
    engine::Ref<engine::Image> m_clueImage;
    engine::Ref<UI::UIAnimatedGameComponent> m_tapToContinue;
    engine::Ref<CeremonyCharacterPlace> m_friend;
    engine::Ref<MasteryPanel> m_masteryPanel;
    engine::Ref<HOGOutroPopupBonusController> m_bonusController;
    engine::Ref<engine::Label> m_baseScoreText, m_summaryText, m_replayCostText;
    engine::Ref<engine::Object> m_replayCost, m_replayFree, m_energyStreamTarget, m_startPoint;
    engine::Ref<EnergySpendCeremony> m_spendCeremony;
    engine::TemplateLink m_scoreTemplate, m_launchFX, m_landFX;
    float m_scoreCountBeforeDelay = 0.05f, m_scoreCountUpDuration = 0.45f, m_scoreCountAfterDelay = 0.2f;  // seconds
    int m_scoreStreamCount = 8;
    float m_scoreStreamTravelDuration = 0.5f, m_scoreStreamTimeBetween = 0.07f, m_scoreStreamFinishedDelay = 0.1f;

    std::optional<HiddenObjectGameController::WinCeremonyData> m_data;
    std::vector<std::string> m_clueItemIDs;
    std::size_t m_currentClueIndex = 0;
    CoreFramework::StateManagement::StateMachineController m_states;
    int m_score = 0;  // of this replay
    int m_previousMasteryScore = 0;
    GiftAward m_award;  // for a new mastery level; the player has it already
    int m_shownScore = 0;
    bool m_isAfterRefill = false;
    bool m_isLaunched = false;
    bool m_isTapAllowed = false, m_hasTapped = false, m_wasBackButtonPressed = false;
    bool m_animationComplete = false;
    int m_animation = 0;  // the running one; older ones don't report any more
    bool m_isCountingScore = false, m_isShowingReward = false;
    engine::RoutineHandle m_scoreRoutine;
    bool m_isInputEnabled = true;
    bool m_isRequestingMoreEnergy = false, m_isExiting = false;

    engine::Inject<Content::ResolvedAssetProvider> m_resolvedAssetProvider;
    engine::Inject<HOGManager> m_replays;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<BackgroundMusicDispatcher> m_music;

    DESCRIBE(HiddenObjectGameOutroPopup, (AbstractPopupController), m_titleText, m_clueFoundText, m_promptText,
             m_clueName, m_bannerText, m_sceneCompletePanel, m_cluePanel, m_bannerPanel, m_scorePanel, m_rewardPanel,
             m_endButtons, m_stage, m_clueImage, m_tapToContinue, m_friend, m_masteryPanel, m_bonusController,
             m_baseScoreText, m_summaryText, m_replayCostText, m_replayCost, m_replayFree, m_energyStreamTarget,
             m_startPoint, m_spendCeremony, m_scoreTemplate, m_launchFX, m_landFX, m_scoreCountBeforeDelay,
             m_scoreCountUpDuration, m_scoreCountAfterDelay, m_scoreStreamCount, m_scoreStreamTravelDuration,
             m_scoreStreamTimeBetween, m_scoreStreamFinishedDelay, OnTap, TriggerExit, TriggerReplay)
};

}  // namespace Velmora::HiddenObject
