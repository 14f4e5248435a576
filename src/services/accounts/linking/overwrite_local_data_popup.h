#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "engine/ui/button.h"
#include "services/accounts/linking/social_linking_results.h"
#include "services/accounts/save_card.h"
#include "ui/text/text_input_component.h"

namespace Velmora {

// Shows the progress that is about to be given up. Only who types a certain phrase can do that: nobody should lose the
// work of months by a tap.
class OverwriteLocalDataPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/SettingsPopUps/OverwriteLocalDataPopup";

    void Setup(const SaveConflict& conflict, RelinkingResult choice);
    ConfirmResult Result() const { return m_result; }

    bool IsClosableByUser() const override { return false; }
    void OnTextEntered();
    void ConfirmButtonCallback() { Answer(ConfirmResult::Confirmed); }
    void CancelButtonCallback() { Answer(ConfirmResult::Cancelled); }

protected:
    void OnIntroComplete() override { m_inputField->Select(); }

private:
    void Answer(ConfirmResult result);

    engine::Ref<SaveCard> m_lost;
    engine::Ref<UI::LocalisedText> m_infoText;
    engine::Ref<UI::LocalisedText> m_request;
    engine::Ref<UI::TextInputComponent> m_inputField;
    engine::Ref<engine::Button> m_confirmButton;
    ConfirmResult m_result = ConfirmResult::Unknown;
    DESCRIBE(OverwriteLocalDataPopup, (AbstractPopupController), m_lost, m_infoText, m_request, m_inputField,
             m_confirmButton, OnTextEntered, ConfirmButtonCallback, CancelButtonCallback)
};

}  // namespace Velmora
