#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "core/services/haptic_feedback.h"
#include "engine/base/signal_bus.h"
#include "engine/ui/toggle.h"
#include "services/notifications/local_notification_service_initialiser.h"
#include "services/records/customer_support.h"
#include "ui/text/localised_text.h"

namespace Velmora {

class CrossPromoFlowController;

// The player's control panel: what he hears and feels, whether the game may write to him, and the way to everything
// else that is about him and the game. What it leads to opens over it.
class SettingsMenuPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/SettingsMenuPopup";

    void OnNotificationsChanged(bool areOn);
    void OnProfilePressed();
    void OnLanguagePressed();
    void OnHelpPressed();
    void OnSupportPressed();
    void OnCrossPromoPressed();
    void OnRatePressed();
    void OnInfoPressed();

protected:
    void OnAwake() override;

private:
    engine::Ref<engine::Toggle> m_notificationsSwitch;
    engine::Ref<engine::Object> m_vibrationHint;  // while nothing is connected that could
    engine::Ref<engine::Object> m_rateButton;
    engine::Ref<UI::LocalisedText> m_versionText;

    engine::Inject<LocalNotificationServiceInitialiser> m_notifications;
    engine::Inject<IHapticFeedbackService> m_haptics;
    engine::Inject<ICustomerSupport> m_support;
    engine::Inject<CrossPromoFlowController> m_otherGames;
    engine::Inject<engine::SignalBus> m_signalBus;
    DESCRIBE(SettingsMenuPopup, (AbstractPopupController), m_notificationsSwitch, m_vibrationHint, m_rateButton,
             m_versionText, OnNotificationsChanged, OnProfilePressed, OnLanguagePressed, OnHelpPressed,
             OnSupportPressed, OnCrossPromoPressed, OnRatePressed, OnInfoPressed)
};

}  // namespace Velmora
