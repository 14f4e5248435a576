/*
 * Asks for a name and lets it through only at a valid length. OnTextEntered switches the confirm
 * button by that length; OnConfirm tidies the text, checks it again, raises OnConfirmed and
 * dismisses after a delay. Construct has to run before OnAwake, which picks the title by m_name.
 */
#include "ui/text/text_input_popup.h"

#include "core/animation/coroutine_utils.h"
#include "engine/base/utf8.h"

namespace Velmora {

REGISTER_COMPONENT(TextInputPopup);

void TextInputPopup::Construct(NameProperty name, const std::string& charactersRange) {
    m_name = name;
    if (!m_inputField) return;
    m_inputField->SetFontsCharacterRange(charactersRange);
    m_inputField->SetTextFilterService(m_textFilter.Find());
}

void TextInputPopup::OnAwake() {
    if (m_titleField) m_titleField->SetKey(TitleKey());
    OnTextEntered();
    SetIsInteractive(false);
}

void TextInputPopup::OnIntroComplete() {
    SetIsInteractive(true);
    if (m_inputField) m_inputField->Select();
}

const std::string& TextInputPopup::TitleKey() const {
    if (m_name == NameProperty::Cat) return m_catTitleTranslationKey;
    return m_name == NameProperty::Dog ? m_dogTitleTranslationKey : m_playerTitleTranslationKey;
}

bool TextInputPopup::IsLengthValid(const std::string& text) const {
    // Counted in characters, not bytes, with both limits included: "Zoë" counts as 3.
    const int length = static_cast<int>(engine::FromUtf8(text).size());
    return m_minimumCharacterLimit <= length && length <= m_maximumCharacterLimit;
}

void TextInputPopup::SetText(const std::string& text) {
    if (m_inputField) m_inputField->SetText(text);
    OnTextEntered();
}

void TextInputPopup::OnTextEntered() {
    if (!m_inputField || !m_confirmButton) return;
    m_inputField->TextChanged(
        Text(), [this](const std::string& text) { return IsLengthValid(text); },
        [this] { m_confirmButton->SetInteractable(true); }, [this] { m_confirmButton->SetInteractable(false); });
}

void TextInputPopup::OnConfirm() {
    if (!m_inputField || !IsInteractive() || IsDismissing()) return;
    PlaySound(ConfirmSoundKey);
    const std::string typed = Text();
    // Compared before DisplayValidatedText, which replaces what was typed in the field.
    const bool isMasked = m_textFilter && m_textFilter->FilterText(typed) != typed;
    // Checked again, since tidying may leave fewer characters than the minimum; the popup then
    // stays open.
    if (!IsLengthValid(m_inputField->DisplayValidatedText())) return;
    // He shall see what has become of it, and may think of something else.
    if (isMasked) return;
    // Locked before the event, so that another press during the delay is turned away by the check
    // at the top.
    SetIsInteractive(false);
    OnConfirmed.Raise(Text());
    CoroutineUtils::WaitFor(*this, m_delayDismissTime, [this] { Dismiss(); });
}

}  // namespace Velmora
