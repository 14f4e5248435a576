/*
 * Declares a page whose public methods each set off one demonstration. DESCRIBE lists these
 * methods along with the references that the page expects to be given; what the code makes for
 * itself while running is left out of that list.
 */
#pragma once

#include <memory>

#include "core/audio/audio_dispatcher.h"
#include "core/popups/popup_manager.h"
#include "ui/controls/slider_controller.h"
#include "ui/layout/tutorial_widgets.h"
#include "ui/masks/darkening_input_blocker_controller.h"
#include "ui/masks/ui_screen_mask.h"
#include "ui/notifications/call_to_action.h"
#include "ui/notifications/notifications_view_controller.h"
#include "ui/notifications/toast_view_controller.h"
#include "ui/popups/cross_feature_panel.h"

namespace Velmora::UI {

// The page of controls, popups, notifications and masks: does what the game behind them would do.
class PanelsAndMasksPage : public engine::Component {
public:
    void TellNews();
    void ShowToast();
    void ShowPopup();
    void AskQuestion();
    void ShowPanel();
    void SwitchMask();
    void Darken();
    void SwitchWidget();
    void SwitchShine();

protected:
    void OnStart() override;
    void OnDisabled() override;

private:
    // Called on a change of language; forces each layout under this page to update.
    void FitTexts();

    engine::Ref<NotificationsViewController> m_notifications;
    engine::Ref<CrossFeaturePanel> m_panel;
    // Made by OnStart, so it is not among the described members.
    engine::Ref<UIScreenMask> m_mask;
    std::vector<engine::Ref<engine::Object>> m_litParts;  // what the screen mask leaves in the light
    engine::Ref<DarkeningInputBlockerController> m_darkening;
    engine::Ref<CallToActionComponent> m_callToAction;
    engine::Ref<SliderController> m_slidingBar;
    engine::Ref<engine::Object> m_barMark;
    engine::Ref<engine::Object> m_widgetCanvas;
    engine::Ref<PopupManager> m_popups;
    engine::Inject<ToastViewFactory> m_toastViewFactory;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    // The last toast launched; while it is set, ShowToast() launches no other.
    engine::Ref<ToastViewController> m_toast;
    engine::Ref<ContainableUIComponent> m_words;
    // Made by the first SwitchWidget() and released when the page is disabled.
    std::unique_ptr<UIWidgetController> m_widgets;
    // What SwitchMask() last asked for; it flips even if there is no mask to show.
    bool m_isMasked = false;
    bool m_isShining = false;
    // Counts the presses of SwitchWidget(), dismissals included: odd means that a widget is out.
    int m_widgetsShown = 0;
    DESCRIBE(PanelsAndMasksPage, (engine::Component), m_notifications, m_panel, m_litParts, m_darkening, m_callToAction,
             m_slidingBar, m_barMark, m_widgetCanvas, m_popups, TellNews, ShowToast, ShowPopup, AskQuestion, ShowPanel,
             SwitchMask, Darken, SwitchWidget, SwitchShine)
};

}  // namespace Velmora::UI
