/*
 * Fills popups of one or two buttons with localised texts, and answers their presses. Callers hand
 * over the text keys and the actions first; a press then plays its sound, runs the stored action
 * if there is one, and dismisses the popup. The two-button popup can leave that last step to its
 * actions.
 */
#include "ui/popups/generic_popup.h"

#include "engine/scene/object.h"

namespace Velmora {

REGISTER_COMPONENT(GenericPopup);
REGISTER_COMPONENT(GenericTwoButtonPopup);

namespace {

void Fill(const engine::Ref<UI::LocalisedText>& text, const std::string& key,
          const UI::LocalisedText::Values& values = {}) {
    // A label that is not assigned is skipped, so a popup may do without one.
    if (text) text->Populate(key, values);
}

}  // namespace

GenericPopup& GenericPopup::Populate(const std::string& title, const std::string& description,
                                     const std::string& button, const UI::LocalisedText::Values& values) {
    Fill(m_titleText, title);
    Fill(m_descriptionText, description, values);
    Fill(m_primaryButtonText, button);
    return *this;
}

GenericPopup& GenericPopup::SetPrimaryButtonAction(std::function<void()> action) {
    m_primaryAction = std::move(action);
    return *this;
}

void GenericPopup::PrimaryButtonCallback() {
    PlaySound(m_primaryButtonSoundKey);
    if (m_primaryAction) m_primaryAction();
    Dismiss();
}

void GenericTwoButtonPopup::SetupTwoButtonPopup(const std::string& title, const std::string& description,
                                                const std::string& primaryButton, const std::string& secondaryButton,
                                                bool overridesDismiss) {
    Fill(m_titleText, title);
    Fill(m_descriptionText, description);
    Fill(m_primaryButtonText, primaryButton);
    Fill(m_secondaryButtonText, secondaryButton);
    // Written on each call: a later setup that omits the argument makes the buttons close the
    // popup again.
    m_dismissOverriden = overridesDismiss;
}

GenericTwoButtonPopup& GenericTwoButtonPopup::SetPrimaryButtonAction(std::function<void()> action) {
    m_primaryAction = std::move(action);
    return *this;
}

GenericTwoButtonPopup& GenericTwoButtonPopup::SetSecondaryButtonAction(std::function<void()> action) {
    m_secondaryAction = std::move(action);
    return *this;
}

void GenericTwoButtonPopup::Press(const std::string& sound, const std::function<void()>& action) {
    PlaySound(sound);
    if (action) action();
    // Read after the action has run, so an action that sets up the popup anew also decides whether
    // this press closes it.
    if (!m_dismissOverriden) Dismiss();
}

void StackedPopupController::OnBackButtonPressed() {
    // While its object is inactive the key press is dropped here and does not reach the base
    // class.
    if (GetObject().IsActive()) AbstractPopupController::OnBackButtonPressed();
}

}  // namespace Velmora
