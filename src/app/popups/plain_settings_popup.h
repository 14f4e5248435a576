#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora {

// Sound, music and language, until the real settings menu is there.
class PlainSettingsPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/PlainSettingsPopup";

    // By its code, "fr". The texts change at once and the choice is kept.
    void ChooseLanguage(const std::string& code);
    void OnAboutPressed();

protected:
    void OnAwake() override { MarkLanguage(); }

private:
    void MarkLanguage();

    engine::Inject<Core::Localisation::LocalisationManager> m_localisation;
    DESCRIBE(PlainSettingsPopup, (AbstractPopupController), ChooseLanguage, OnAboutPressed)
};

}  // namespace Velmora
