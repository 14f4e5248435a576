#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "core/utils/event_notifier.h"
#include "events/season/popups/season_pass_reward_panel.h"
#include "events/season/popups/tier_progress_meter.h"
#include "ui/meters/timer_view.h"
#include "world/view/sprite_streaming_manager.h"

namespace Velmora {

// The season's main screen: how far the player is, what he has won and can win, and how long there is time. While
// something is celebrated it takes no touches; then Escape closes it.
class SeasonPassPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SeasonPass/SeasonPassPopup";

    // Who has opened it.
    enum class LaunchContext { User_Input, Forced };

    // What the player wants. The first two close the popup.
    engine::Event<> OnPlayButtonPressed;
    engine::Event<const std::string& /* task */> OnTaskRewardEvent;
    engine::Event<> OnPurchasePremiumButtonPressed;
    engine::Event<> OnInfoButtonPressed;
    engine::Event<const std::vector<std::string>& /* unlockables */> OnPreviewPressed;

    // Behind the story of a gift, that gift is collected at once.
    void Init(SeasonPassEventData& season, std::string finishedTask = {});
    // The player has bought the pass.
    void ShowPremiumPassPurchased();

    void Launch() override;
    void Show(AnimationCallback onViewShown = {}) override;
    void Hide(AnimationCallback onViewHidden = {}) override;
    void InstantHide() override;
    bool IsPossibleToClosePopup() const override {
        return m_isInputEnabled && AbstractPopupController::IsPossibleToClosePopup();
    }

    // --- what the player presses
    void OnPlay();
    void OnPurchase();
    void OnInfo();
    void OnPreviewAll();

protected:
    void OnIntroComplete() override;
    void OnBeginDismissing() override { CoverWorld(false); }

private:
    // Nobody sees the world behind it, so its pictures can wait.
    void CoverWorld(bool isCovered);
    void SetInput(bool isEnabled);
    void ShowPass();
    void EndCeremony();
    engine::Routine PlayIntroCeremony();
    std::vector<std::string> AllThingsForTheWorld() const;

    engine::Ref<UI::LocalisedText> m_title, m_subTitle;
    engine::Ref<SeasonPassRewardPanel> m_rewardPanel;
    engine::Ref<TierProgressMeter> m_tierProgressMeter;
    engine::Ref<UI::TimerView> m_timer;
    engine::Ref<engine::Object> m_purchaseButton, m_purchasedMark;
    engine::Ref<engine::Object> m_grandPrize;  // a look at all that the second row has for the world
    engine::Ref<engine::Image> m_grandPrizePicture;

    engine::Ref<SeasonPassEventData> m_season;
    std::string m_pendingCompleteRewardTaskID;
    bool m_isInputEnabled = false;
    bool m_isTimeOver = false;
    engine::Inject<EventNotifier> m_eventNotifier;
    engine::Inject<SeasonPassRewardAssetProvider> m_pictures;
    engine::Inject<SpriteStreamingManager> m_worldPictures;
    DESCRIBE(SeasonPassPopup, (AbstractPopupController), m_title, m_subTitle, m_rewardPanel, m_tierProgressMeter,
             m_timer, m_purchaseButton, m_purchasedMark, m_grandPrize, m_grandPrizePicture, OnPlay, OnPurchase, OnInfo,
             OnPreviewAll)
};

}  // namespace Velmora
