#include "app/popups/plain_settings_popup.h"

#include "app/popups/about_info_popup.h"
#include "core/popups/popup_factory.h"
#include "core/popups/popup_manager.h"
#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(PlainSettingsPopup);

void PlainSettingsPopup::ChooseLanguage(const std::string& code) {
    m_localisation->SetCurrentLanguage(m_localisation->GetLanguageWithCode(code));
    m_localisation->SavePersistedLanguage();
}

void PlainSettingsPopup::OnAboutPressed() {
    const ExtendedPopupFactory<AboutInfoPopup> factory(GetObject().GetScene().GetContainer(),
                                                       AboutInfoPopup::PopupPath);
    if (AboutInfoPopup* popup = factory.Create()) manager->PushPopup(*popup);
}

}  // namespace Velmora
