#include "app/popups/plain_settings_popup.h"

namespace Velmora {

REGISTER_COMPONENT(PlainSettingsPopup);

void PlainSettingsPopup::ChooseLanguage(const std::string& code) {
    m_localisation->SetCurrentLanguage(m_localisation->GetLanguageWithCode(code));
    m_localisation->SavePersistedLanguage();
}

}  // namespace Velmora
