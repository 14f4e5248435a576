/*
 * Guards a text field in two stages: a check on each character as it is entered, and a tidying of
 * the whole text in DisplayValidatedText. Without a field, reading gives an empty text and writing
 * does nothing.
 */
#include "ui/text/text_input_component.h"

namespace Velmora::UI {

REGISTER_COMPONENT(TextInputComponent);

namespace {

void JoinBlanks(std::string& text) {
    const auto end = std::unique(text.begin(), text.end(), [](char a, char b) { return a == ' ' && b == ' '; });
    text.erase(end, text.end());
}

std::string Trimmed(const std::string& text) {
    constexpr const char* k_blanks = " \t\r\n";
    const std::size_t first = text.find_first_not_of(k_blanks);
    return first == std::string::npos ? std::string() : text.substr(first, text.find_last_not_of(k_blanks) + 1 - first);
}

}  // namespace

void TextInputComponent::OnStart() {
    engine::TextInput* field = Field();
    if (!field) return;
    // The field's former check is kept and asked first. The range is looked up at each character,
    // so one that is set later applies too. Once this component is gone, only the former check
    // counts.
    field->SetCharacterCheck([self = engine::Ref(this), before = field->GetCharacterCheck()](char32_t character) {
        return (!before || before(character)) && (!self || self->m_characters.Has(character));
    });
}

std::string TextInputComponent::Text() const { return Field() ? Field()->Text() : std::string(); }

void TextInputComponent::SetText(const std::string& text) {
    if (engine::TextInput* field = Field(); field && field->Text() != text) field->SetText(text);
}

void TextInputComponent::Select() {
    if (engine::TextInput* field = Field()) field->Focus();
}

void TextInputComponent::TextChanged(const std::string& text, const IsTextValid& isValid, const Action& onValid,
                                     const Action& onInvalid) {
    // isValid must be callable, while either action may be empty.
    const bool accepted = isValid(text);
    if (const Action& action = accepted ? onValid : onInvalid) action();
    if (accepted) SetText(text);
}

std::string TextInputComponent::DisplayValidatedText() {
    std::string text = m_characters.Filter(Text());
    if (m_textFilterService) text = m_textFilterService->FilterText(text);
    // Joining and trimming come last, since the filters before them may leave blanks side by side
    // or at the ends.
    JoinBlanks(text);
    SetText(Trimmed(text));
    return Text();
}

}  // namespace Velmora::UI
