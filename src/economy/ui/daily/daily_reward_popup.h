#pragma once

#include "analytics/advertisement_service.h"
#include "core/popups/abstract_popup_controller.h"
#include "economy/rewards/daily_reward_system.h"
#include "ui/items/item_icon_provider.h"
#include "ui/items/reward_item_views.h"
#include "ui/meters/timer_view.h"

namespace Velmora {

// Offers the gift of the day, or says when the next one comes, and shows what that will be. Taking it closes the popup
// and opens the gift. The operators may have the player watch an advert first (AdPlacements::GiftPost).
class DailyRewardPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/DailyReward/DailyRewardPopup";

    void OnOkPressed();
    void OnCloseButtonPressed() override;
    void Launch() override;
    bool IsAdOffered() const override { return m_wasAdOffered; }

private:
    void UpdateContinueButtonView();
    void ShowOffer(bool isDue);
    bool IsForAdvert() const { return m_adverts && m_adverts->IsAdEnabled(AdPlacements::GiftPost); }
    // Nothing happens when there was none to take.
    void ShowGift(const std::optional<ItemInformation>& reward, bool isForAdvert);

    bool m_wasAdOffered = false;

    engine::Ref<engine::Object> m_offer;    // while a gift is due
    engine::Ref<engine::Object> m_waiting;  // until the next one
    engine::Ref<UI::TimerView> m_timerView;
    engine::Ref<UI::RegularRewardItemView> m_next;
    engine::Inject<DailyRewardSystem> m_dailyRewardSystem;
    engine::Inject<IAdvertisementService> m_adverts;
    engine::Inject<UI::ItemIconProvider> m_icons;
    DESCRIBE(DailyRewardPopup, (AbstractPopupController), m_offer, m_waiting, m_timerView, m_next, OnOkPressed)
};

}  // namespace Velmora
