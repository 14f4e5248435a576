#pragma once

#include <vector>

#include "core/popups/abstract_popup_controller.h"
#include "engine/scene/template.h"
#include "engine/ui/scroll_view.h"
#include "services/support/customer_support_service.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Questions on the left, the answer to one of them on the right.
class HelpPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/HelpPopup";

    void OnLetterPressed();

protected:
    void OnAwake() override;

private:
    void ShowPage(std::size_t index);

    engine::TemplateLink m_questionTemplate;  // a button with "Label" and "Selected"
    engine::Ref<engine::Object> m_questions;
    engine::Ref<UI::LocalisedText> m_title;
    engine::Ref<UI::LocalisedText> m_text;
    std::vector<engine::Ref<engine::Object>> m_buttons;
    engine::Inject<CustomerSupportService> m_support;
    DESCRIBE(HelpPopup, (AbstractPopupController), m_questionTemplate, m_questions, m_title, m_text, OnLetterPressed)
};

}  // namespace Velmora
