#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "economy/rewards/daily_reward_system.h"
#include "ui/meters/timer_view.h"

namespace Velmora {

// Offers the gift of the day, or says when the next one comes. Taking it closes the popup and opens the gift.
class DailyRewardPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/DailyReward/DailyRewardPopup";

    void OnOkPressed();
    void OnCloseButtonPressed() override;
    void Launch() override;

private:
    void UpdateContinueButtonView();
    void ShowOffer(bool isDue);

    engine::Ref<engine::Object> m_offer;    // while a gift is due
    engine::Ref<engine::Object> m_waiting;  // until the next one
    engine::Ref<UI::TimerView> m_timerView;
    engine::Inject<DailyRewardSystem> m_dailyRewardSystem;
    DESCRIBE(DailyRewardPopup, (AbstractPopupController), m_offer, m_waiting, m_timerView, OnOkPressed)
};

}  // namespace Velmora
