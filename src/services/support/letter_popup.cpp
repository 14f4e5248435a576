/*
 * Lets the player choose a topic and write a text, and hands both to the support service. The send
 * button follows two things, whether there is text and whether a letter is under way, so
 * OnTextChanged() runs again whenever either changes. What the service reports decides whether the
 * popup stays or gives way to the news.
 */
#include "services/support/letter_popup.h"

#include "core/popups/popup_manager.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

REGISTER_COMPONENT(LetterPopup);

void LetterPopup::OnAwake() {
    for (const std::string& topic : m_support->Settings().topics) {
        engine::Object& button = m_topicTemplate.Instantiate(m_topics);
        button.FindChild("Label")->Get<UI::LocalisedText>()->SetKey(topic);
        button.Get<engine::Button>()->ClickEvent().Add(this, [this, index = m_buttons.size()] { ChooseTopic(index); });
        m_buttons.emplace_back(&button);
    }
    ChooseTopic(0);
    OnTextChanged();
}

void LetterPopup::ChooseTopic(std::size_t index) {
    m_topic = index;
    for (std::size_t i = 0; i < m_buttons.size(); ++i) m_buttons[i]->FindChild("Selected")->SetActive(i == index);
}

void LetterPopup::OnTextChanged() {
    // Spaces alone are no text: "   " leaves the button off, " a" turns it on.
    const bool hasText = m_text->Text().find_first_not_of(' ') != std::string::npos;
    m_sendButton->SetInteractable(hasText && !m_isSending);
}

// The button's state isn't relied on alone: a second press while a letter is under way, or one
// while the popup is leaving, starts nothing.
void LetterPopup::OnSendPressed() {
    if (!m_isSending && !IsDismissing()) StartRoutine(Send());
}

engine::Routine LetterPopup::Send() {
    using enum CustomerSupportService::Delivery;
    // The flag must be set before OnTextChanged(), which reads it to switch the button off.
    m_isSending = true;
    OnTextChanged();
    const auto sending = m_support->Send(m_support->Settings().topics[m_topic], m_text->Text());
    const CustomerSupportService::Delivery delivery = co_await sending;
    m_isSending = false;
    OnTextChanged();
    // The popup may have lost its manager during the wait; then there is nobody to show the news.
    if (!manager) co_return;
    auto* news = manager->Make<GenericPopup>();
    if (!news) co_return;
    // A failure is laid over the letter, which keeps its text for another try. Otherwise the news
    // takes the letter's place.
    if (delivery == Failed) {
        news->Populate("T[LETTER_FAILED]", "I[LETTER_FAILED]", "B[OK]");
        manager->PushPopup(*news);
    } else {
        news->Populate("T[LETTER_SENT]", delivery == Sent ? "I[LETTER_SENT]" : "I[LETTER_KEPT]", "B[OK]");
        manager->SwapCurrentPopup(*news);
    }
}

}  // namespace Velmora
