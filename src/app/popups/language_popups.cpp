/*
 * Makes a button for each available language and, when one is chosen, pushes a question whose
 * primary button changes the language. The name of each button's object is its language code,
 * which is how the current one is found again and marked.
 */
#include "app/popups/language_popups.h"

#include <boost/algorithm/string/case_conv.hpp>

#include "core/popups/popup_manager.h"
#include "ui/text/language_selection_button.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(LanguageSelectPopup);
REGISTER_COMPONENT(LanguageAreYouSurePopup);

void LanguageSelectPopup::OnAwake() {
    for (const std::string& code : LocalisationUtils::GetAvailableLanguageOptionCodes()) {
        auto* button = m_buttonTemplate.Instantiate(m_gridLayout).Get<UI::LanguageSelectionButton>();
        if (!button) continue;
        // MarkCurrentLanguage compares this name with the current locale code, so it has to be set
        // before the marking below.
        button->GetObject().SetName(code);
        button->Initialise(LocalisationUtils::LanguageNameKey(code), [this, code] { TryUpdateLanguage(code); });
    }
    MarkCurrentLanguage();
}

void LanguageSelectPopup::MarkCurrentLanguage() {
    const std::string current = LocalisationUtils::GetCurrentLocaleCode();
    for (auto* button : GetObject().GetAll<UI::LanguageSelectionButton>())
        button->SetIsSelected(button->GetObject().Name() == current);
}

void LanguageSelectPopup::TryUpdateLanguage(const std::string& code) {
    manager->Push<LanguageAreYouSurePopup>([&](LanguageAreYouSurePopup& popup) {
        // Serves as title and as primary answer; the secondary answer names the current language.
        // For "fr" the question's key is I[SPEAK_FR].
        const std::string language = LocalisationUtils::LanguageNameKey(code);
        popup.SetupTwoButtonPopup(language, "I[SPEAK_" + boost::algorithm::to_upper_copy(code) + "]", language,
                                  LocalisationUtils::LanguageNameKey(LocalisationUtils::GetCurrentLocaleCode()));
        // Runs only when the button is pressed, after this method has returned, so it holds its
        // own copy of the code.
        popup.SetPrimaryButtonAction([this, code] {
            LocalisationUtils::ChangeLanguage(code);
            MarkCurrentLanguage();
        });
    });
}

}  // namespace Velmora
