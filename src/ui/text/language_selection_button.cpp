/*
 * Labels a button with a language's key, passes its clicks to a callback and shows whether it is
 * selected.
 */
#include "ui/text/language_selection_button.h"

namespace Velmora::UI {

REGISTER_COMPONENT(LanguageSelectionButton);

void LanguageSelectionButton::Initialise(const std::string& languageKey, std::function<void()> callback) {
    if (m_localisedText) m_localisedText->SetKey(languageKey);
    if (m_buttonController) m_buttonController->ClickEvent().Add(this, std::move(callback));
}

void LanguageSelectionButton::SetIsSelected(bool isSelected) {
    // The image's active state is what IsSelected reads back; nothing else stores the selection.
    if (m_selectedImage) m_selectedImage->GetObject().SetActive(isSelected);
    // Not greyed out: the mark says enough.
    if (m_buttonController) m_buttonController->SetEnabled(!isSelected);
}

}  // namespace Velmora::UI
