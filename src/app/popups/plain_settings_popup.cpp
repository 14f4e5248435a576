#include "app/popups/plain_settings_popup.h"

#include "app/popups/about_info_popup.h"
#include "core/popups/popup_manager.h"
#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(PlainSettingsPopup);

void PlainSettingsPopup::ChooseLanguage(const std::string& code) {
    m_localisation->SetCurrentLanguage(m_localisation->GetLanguageWithCode(code));
    m_localisation->SavePersistedLanguage();
}

void PlainSettingsPopup::OnAboutPressed() {
    manager->Push<AboutInfoPopup>();
}

}  // namespace Velmora
