#pragma once

#include <string>

#include "engine/scene/template.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

// The languages of the game. Whoever chooses another one is asked in that language, so that nobody ends up where he
// can't read the way back; the answers are the names of both.
class LanguageSelectPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/SettingsPopUps/LanguageSelectPopup";

    void TryUpdateLanguage(const std::string& code);

protected:
    void OnAwake() override;

private:
    void MarkCurrentLanguage();

    engine::TemplateLink m_buttonTemplate;  // a LanguageSelectionButton
    engine::Ref<engine::Object> m_gridLayout;
    DESCRIBE(LanguageSelectPopup, (AbstractPopupController), m_buttonTemplate, m_gridLayout)
};

// Listens only while it is wholly there, so that a hasty second touch doesn't answer.
class LanguageAreYouSurePopup : public GenericTwoButtonPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/LanguageAreYouSurePopup";

protected:
    void OnAwake() override { SetIsInteractive(false); }
    void OnIntroComplete() override { SetIsInteractive(true); }
    DESCRIBE(LanguageAreYouSurePopup, (GenericTwoButtonPopup))
};

}  // namespace Velmora
