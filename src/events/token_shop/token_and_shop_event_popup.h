#pragma once

#include "core/popups/popup_manager.h"
#include "events/token_shop/token_and_shop_event_browser_view_controller.h"
#include "ui/meters/timer_view.h"
#include "world/ui/progress/progressbar_ui_controller.h"

namespace Velmora {

// The stall of a token-and-shop event: what it sells, how much of it the player has, and what he gets for that. When
// the event is over, it shows what can still be bought.
class TokenAndShopEventPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/TokenAndShopEvent/TokenAndShopEventPopup";

    // The player wants to see one of the things in its place in the world, or all of them.
    engine::Event<const std::string&> ItemPressedEvent;
    engine::Event<> PreviewPressedEvent;

    // One of its things may be what the player came for.
    void Setup(const TokenAndShopEventInstance& event, const std::string& focusedChoiceID = {});
    void Launch() override;
    void Show(AnimationCallback onViewShown = {}) override;
    std::string TryGetReasonForPopup() const override { return "token_and_shop_event"; }

    void OnEventInfoPressed();
    void PreviewAllWorldItems();

protected:
    void OnInteractiveChanging(bool isInteractive) override;

private:
    void ShowProgress();

    engine::Ref<const TokenAndShopEventInstance> m_event;
    std::string m_focusedChoiceID;
    engine::Ref<UI::LocalisedText> m_description;
    engine::Ref<UI::TimerView> m_timer;
    engine::Ref<engine::Image> m_grandPrize;
    engine::Ref<ProgressbarUIController> m_progressBar;
    engine::Ref<TokenAndShopEventBrowserViewController> m_browser;
    engine::Inject<UI::RewardIconProvider> m_icons;
    engine::Inject<EventCurrencyService> m_currencies;
    DESCRIBE(TokenAndShopEventPopup, (AbstractPopupController), m_description, m_timer, m_grandPrize, m_progressBar,
             m_browser, OnEventInfoPressed, PreviewAllWorldItems)
};

// Something that an event tells in a popup of its own, with its own words, and perhaps something to do about it.
class TokenAndShopEventNoticePopup : public AbstractPopupController {
public:
    void Setup(const TokenAndShopEventInstance& event, std::function<void()> onPrimaryButton = {});
    void OnPrimaryButtonPressed();

private:
    std::function<void()> m_onPrimaryButton;
    DESCRIBE(TokenAndShopEventNoticePopup, (AbstractPopupController), OnPrimaryButtonPressed)
};

// The event can be seen, but the player must get a little further first.
class TokenAndShopEventMinimumTaskPopup : public TokenAndShopEventNoticePopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/TokenAndShopEvent/TokenAndShopEventMinimumTaskPopup";
    std::string TryGetReasonForPopup() const override { return "token_and_shop_event_minimum_task"; }
    DESCRIBE(TokenAndShopEventMinimumTaskPopup, (TokenAndShopEventNoticePopup))
};

class TokenAndShopEventNotEnoughTokensPopup : public TokenAndShopEventNoticePopup {
public:
    static constexpr const char* PopupPath =
        "Prefabs/UI/Popups/TokenAndShopEvent/TokenAndShopEventNotEnoughTokensPopup";
    std::string TryGetReasonForPopup() const override { return "token_and_shop_event_not_enough_tokens"; }
    DESCRIBE(TokenAndShopEventNotEnoughTokensPopup, (TokenAndShopEventNoticePopup))
};

// How it works.
class TokenAndShopEventInfoPopup : public TokenAndShopEventNoticePopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/WorldBuilder/TokenAndShopEvent/TokenAndShopEventInfoPopup";
    DESCRIBE(TokenAndShopEventInfoPopup, (TokenAndShopEventNoticePopup))
};

}  // namespace Velmora
