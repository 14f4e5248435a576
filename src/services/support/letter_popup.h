#pragma once

#include <vector>

#include "core/popups/abstract_popup_controller.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/text_input.h"
#include "services/support/customer_support_service.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// A letter to the people who make the game: what it is about, and a few words. It stays open until the letter is on its
// way, so that nothing has to be typed twice.
class LetterPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/LetterPopup";

    void OnTextChanged();
    void OnSendPressed();

protected:
    void OnAwake() override;

private:
    void ChooseTopic(std::size_t index);
    engine::Routine Send();

    engine::TemplateLink m_topicTemplate;  // a button with "Label" and "Selected"
    engine::Ref<engine::Object> m_topics;
    engine::Ref<engine::TextInput> m_text;
    engine::Ref<engine::Button> m_sendButton;
    std::vector<engine::Ref<engine::Object>> m_buttons;
    std::size_t m_topic = 0;
    bool m_isSending = false;
    engine::Inject<CustomerSupportService> m_support;
    DESCRIBE(LetterPopup, (AbstractPopupController), m_topicTemplate, m_topics, m_text, m_sendButton, OnTextChanged,
             OnSendPressed)
};

}  // namespace Velmora
