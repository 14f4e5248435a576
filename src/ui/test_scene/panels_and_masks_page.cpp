/*
 * Drives the page on which popups, notifications, panels, masks and widgets are tried out. OnStart
 * makes the screen mask and connects the events; after that each public method performs one
 * demonstration. Several of them are switches that keep their state in members between calls, and
 * OnDisabled takes back the mask and the widget, so that these two begin afresh when the page is
 * shown again.
 */
#include "ui/test_scene/panels_and_masks_page.h"

#include "core/popups/popup_factory.h"
#include "engine/scene/scene.h"
#include "ui/layout/fitting_components.h"
#include "ui/popups/generic_popup.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(PanelsAndMasksPage);

namespace {

constexpr const char* k_words = "Prefabs/Tutorial/Templates/Core/Words";

}  // namespace

void PanelsAndMasksPage::OnStart() {
    // A canvas of its own, over all others.
    m_mask = engine::Instantiate<UIScreenMask>("Prefabs/UI/ScreenMask/ScreenMask");
    if (m_slidingBar && m_barMark) m_slidingBar->AttachObject(0.75f, *m_barMark);
    if (m_panel) m_panel->OnActionButtonPressedEvent.Add(this, &PanelsAndMasksPage::ShowToast);
    if (m_darkening) {
        // Lifts the darkness as soon as it is complete, so one call of Darken() runs the whole
        // cycle.
        m_darkening->ShowDarkeningCompleteEvent.Add(this, [this] { m_darkening->SetDarkening(false); });
    }
    // Texts change their size with the language, so the layouts are computed again after each
    // change.
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &PanelsAndMasksPage::FitTexts);
}

void PanelsAndMasksPage::FitTexts() {
    for (ManualLayout* layout : GetObject().GetAll<ManualLayout>()) layout->ForceUpdate();
}

void PanelsAndMasksPage::OnDisabled() {
    // SwitchMask() toggles, so it may be called here only while the mask is on; otherwise it would
    // show it.
    if (m_isMasked) SwitchMask();
    m_widgets.reset();
    // Goes back together with the controller: a count left odd would make the next press dismiss a
    // widget that the new controller never showed.
    m_widgetsShown = 0;
}

void PanelsAndMasksPage::TellNews() {
    for (const char* text : {"I[NEW_TASK]", "I[NEW_CLUE]"}) {
        auto* card = engine::Instantiate<NotificationViewController>("Prefabs/UI/Notifications/NotificationCard");
        if (!card) return;
        card->GetObject().GetInChildren<LocalisedText>(true)->SetKey(text);
        m_notifications->AddNotificationView(*card);
    }
}

void PanelsAndMasksPage::ShowToast() {
    // As long as the reference holds a toast, further calls do nothing.
    if (!m_toast) m_toast = m_toastViewFactory->LaunchOutOfMoves(GetObject());
}

void PanelsAndMasksPage::ShowPopup() {
    m_popups->Enqueue<GenericPopup>([](GenericPopup& popup) { popup.Populate("T[OFFLINE]", "S[OFFLINE]", "B[OK]"); });
}

void PanelsAndMasksPage::AskQuestion() {
    const ExtendedPopupFactory<GenericTwoButtonPopup> factory(GetObject().GetScene().GetContainer(),
                                                              "Prefabs/UI/Popups/QuestionPopup");
    GenericTwoButtonPopup* popup = factory.Create();
    if (!popup || !m_popups) return;
    // No actions are set and closing is left to the buttons, so either answer just plays its sound
    // and closes the popup, in spite of the quit texts.
    popup->SetupTwoButtonPopup("T[QUIT]", "I[QUIT_GAME_POP_UP]", "B[QUIT]", "B[KEEP_PLAYING]");
    m_popups->EnqueuePopup(*popup);
}

void PanelsAndMasksPage::ShowPanel() {
    // The second parameter goes unused: the picture is found by its reference alone.
    const auto findPicture = [](const std::string& reference, std::shared_ptr<Content::CASK>&) {
        return engine::PictureLibrary::Find(reference);
    };
    m_panel->Setup(
        {"T[CROSS_FEATURE]", "L[HARBOUR_MARKET]", "I[CROSS_FEATURE]", "characters/pepper_happy", findPicture});
    m_panel->SetInteractionEnabled(true);
    m_audioDispatcher->Play(m_panel->IntroAudioEvent());
    m_panel->Present();
}

void PanelsAndMasksPage::SwitchMask() {
    m_isMasked = !m_isMasked;
    std::vector<RectDefinition> lit;
    for (const auto& part : m_litParts) {
        // Parts that are missing or hidden get no hole in the mask.
        if (!part || !part->IsActiveInTree()) continue;
        const auto rects = UIObjectPositionProvider(*part).GetViewportRects(*engine::Camera::Main());
        lit.insert(lit.end(), rects.begin(), rects.end());
    }
    if (!m_mask) return;
    // The holes are cut before the mask is shown, so it appears with the present places of the
    // parts.
    m_mask->Rebuild(lit);
    m_mask->SetActive(m_isMasked);
}

void PanelsAndMasksPage::Darken() { m_darkening->SetDarkening(true); }

// At another place each time, from the side that lies nearer.
void PanelsAndMasksPage::SwitchWidget() {
    if (!m_widgets) m_widgets = std::make_unique<UIWidgetController>(*m_widgetCanvas);
    // Even counts show and odd ones dismiss. The count has gone up by the next line, so presses 1,
    // 3 and 5 see 1, 3 and 5 there: left, right, left, as 1 % 4 and 5 % 4 are 1 but 3 % 4 is 3.
    if (m_widgetsShown++ % 2 == 1) return m_widgets->DismissWidget(false);
    const bool isLeft = m_widgetsShown % 4 == 1;
    // Made on first use and handed over again for later widgets.
    if (!m_words) m_words = engine::Instantiate<ContainableUIComponent>(k_words, m_widgetCanvas);
    m_widgets->CreateWidget(m_words, isLeft ? WidgetPosition::BottomLeft : WidgetPosition::TopRight,
                            isLeft ? SlideInDirection::Left : SlideInDirection::Right);
    m_widgets->ShowWidget(false);
}

void PanelsAndMasksPage::SwitchShine() {
    m_isShining = !m_isShining;
    if (m_isShining) m_callToAction->StartCallToAction("Shine");
    else m_callToAction->StopCallToAction("Shine");
}

}  // namespace Velmora::UI
