#pragma once

#include "core/popups/popup_manager.h"
#include "events/token_shop/token_and_shop_event_controller.h"
#include "ui/currency/currency_stream_utils.h"
#include "ui/currency/top_menu_controller.h"
#include "world/ui/progress/progressbar_ui_controller.h"

// What the player gets at a token-and-shop event. It is his before he sees it.

namespace Velmora {

// After a purchase: the bar grows, and every gift that it passes opens.
class TokenShopEventProgressPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/WorldBuilder/TokenAndShopEvent/TokenAndShopEventProgressPopup";

    void Setup(TokenAndShopEventInstance& event);
    void OnBackButtonPressed() override {}

protected:
    void OnIntroComplete() override { StartRoutine(ShowProgress(), true); }

private:
    engine::Routine ShowProgress();

    engine::Ref<TokenAndShopEventInstance> m_event;
    engine::Ref<ProgressbarUIController> m_progressBar;
    DESCRIBE(TokenShopEventProgressPopup, (AbstractPopupController), m_progressBar)
};

// At the end: the tokens that are left go back, and something comes out for them.
class TokenShopEventFinalRewardPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath =
        "Prefabs/UI/WorldBuilder/TokenAndShopEvent/TokenAndShopEventFinalRewardPopup";

    void Setup(TokenAndShopEventInstance& event);
    void OnBackButtonPressed() override {}

protected:
    void OnIntroComplete() override { StartRoutine(PlayCeremony(), true); }

private:
    engine::Routine PlayCeremony();
    engine::Routine FlyTokens();

    std::string m_tokenID;
    int m_tokens = 0;
    std::vector<ItemInformation> m_rewards;
    engine::Ref<engine::Object> m_prize;  // where the tokens go, and the gift comes from
    engine::Inject<TokenAndShopEventController> m_events;
    engine::Inject<EventCurrencyService> m_currencies;
    engine::Inject<UI::TopMenuController> m_topMenu;
    engine::Inject<UI::ItemIconProvider> m_pictures;
    DESCRIBE(TokenShopEventFinalRewardPopup, (AbstractPopupController), m_prize)
};

}  // namespace Velmora
