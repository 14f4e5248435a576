/*
 * Makes one button for each page of the support settings and shows the title and text of the page
 * whose button was pressed. Buttons and pages share their order, so one index serves both.
 */
#include "services/support/help_popup.h"

#include "core/popups/popup_manager.h"
#include "engine/ui/button.h"

namespace Velmora {

REGISTER_COMPONENT(HelpPopup);

void HelpPopup::OnAwake() {
    for (const SupportSettings::Page& page : m_support->Settings().pages) {
        engine::Object& question = m_questionTemplate.Instantiate(m_questions);
        question.FindChild("Label")->Get<UI::LocalisedText>()->SetKey(page.title);
        // The size is read before the button is added, so it is this button's own index: 0 for the
        // first, 1 for the second.
        question.Get<engine::Button>()->ClickEvent().Add(this, [this, index = m_buttons.size()] { ShowPage(index); });
        m_buttons.emplace_back(&question);
    }
    // Without pages there is no page 0 to read.
    if (!m_buttons.empty()) ShowPage(0);
}

void HelpPopup::ShowPage(std::size_t index) {
    for (std::size_t i = 0; i < m_buttons.size(); ++i) m_buttons[i]->FindChild("Selected")->SetActive(i == index);
    const SupportSettings::Page& page = m_support->Settings().pages[index];
    m_title->SetKey(page.title);
    m_text->SetKey(page.text);
}

void HelpPopup::OnLetterPressed() {
    if (manager) m_support->ShowConversation(*manager);
}

}  // namespace Velmora
