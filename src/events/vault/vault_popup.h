#pragma once

#include "core/utils/event_notifier.h"
#include "engine/ui/button.h"
#include "events/vault/coin_amount_container_controller.h"
#include "events/vault/vault_event_controller.h"
#include "store/purchase/ceremony/iap_ceremony_controller.h"
#include "ui/controls/slider_controller.h"
#include "ui/currency/currency_stream_service.h"
#include "ui/meters/timer_view.h"

namespace Velmora {

// Shows a vault to the player: how full it is, from when on it can be opened and how long it is there. Who buys its lid
// sees the coins fly out; they are his already.
class VaultPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Vault/VaultPopUp";

    // For a vault that has just begun it says what it is.
    void Setup(const std::string& key, bool isFirstOpen);
    void Launch() override;

    void OnPrimaryButtonPressed();
    void OnPrimaryButtonPressedWhileDisabled();
    void OnInfoButtonPressed();
    void OnBackButtonPressed() override;

protected:
    void BeginDismissing() override;

private:
    enum class State {
        Filling,     // too little is in it
        Ready,       // it can be opened
        LastChance,  // the same, but it is over
        Over,
        Bought
    };

    State GetState() const;
    bool IsFull() const { return m_coins >= m_tier.MaxCoins; }
    void UpdateView();
    void UpdateTimer(State state) const;
    void UpdateMarks(State state) const;
    std::string CaptionKey(State state) const;
    void ShowCoins(int coins) const;
    std::string ProductID() const;

    void Buy();
    void ShowBought();
    engine::Routine CollectCoins();

    std::string m_key;
    std::string m_vaultID;
    bool m_isFirstOpen = false;
    VaultTierSettingsModel m_tier;  // as it is when the popup opens: a purchase brings the next one
    int m_coins = 0;                // the same
    bool m_isBought = false;

    engine::Ref<UI::LocalisedText> m_caption;
    engine::Ref<engine::Object> m_vaultImage;
    engine::Ref<engine::Object> m_closedTin;
    engine::Ref<engine::Object> m_openTin;
    std::vector<engine::Ref<engine::Object>> m_progressImages;  // the more there are, the fuller it looks
    engine::Ref<engine::Object> m_coinContainer;
    engine::Ref<UI::LocalisedText> m_coinLabel;
    engine::Ref<engine::Object> m_warning;  // of what is lost at its end
    engine::Ref<UI::SliderController> m_progressBar;
    engine::Ref<CoinAmountContainerController> m_zeroCoinAmount;
    engine::Ref<CoinAmountContainerController> m_thresholdCoinAmount;
    engine::Ref<CoinAmountContainerController> m_maxCoinAmount;
    engine::Ref<UI::TimerView> m_timer;
    engine::Ref<engine::Button> m_primaryButton;
    engine::Ref<UI::LocalisedText> m_primaryText;
    engine::Ref<engine::Button> m_disabledButton;
    engine::Ref<UI::LocalisedText> m_disabledText;
    engine::Ref<engine::Object> m_infoButton;
    engine::Ref<engine::Animator> m_notReachedMinPrompt;
    engine::Ref<UI::LocalisedText> m_notReachedMinText;

    engine::Inject<VaultEventController> m_vaults;
    engine::Inject<IAPCeremonyController> m_ceremony;
    engine::Inject<GameIapService> m_purchases;
    engine::Inject<GlobalRemoteSettingsProvider> m_settings;
    engine::Inject<ServerSyncedTimeService> m_timeService;
    engine::Inject<UI::CurrencyStreamService> m_currencyStreams;
    engine::Inject<EventNotifier> m_eventNotifier;
    DESCRIBE(VaultPopup, (AbstractPopupController), m_caption, m_vaultImage, m_closedTin, m_openTin, m_progressImages,
             m_coinContainer, m_coinLabel, m_warning, m_progressBar, m_zeroCoinAmount, m_thresholdCoinAmount,
             m_maxCoinAmount, m_timer, m_primaryButton, m_primaryText, m_disabledButton, m_disabledText, m_infoButton,
             m_notReachedMinPrompt, m_notReachedMinText, OnPrimaryButtonPressed, OnPrimaryButtonPressedWhileDisabled,
             OnInfoButtonPressed)
};

// How vaults work.
class VaultInfoPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Vault/VaultInfo";
    void Setup(const VaultTierSettingsModel& tier);

private:
    engine::Ref<UI::LocalisedText> m_coinText;
    engine::Ref<UI::LocalisedText> m_vaultText;
    DESCRIBE(VaultInfoPopup, (AbstractPopupController), m_coinText, m_vaultText)
};

}  // namespace Velmora
