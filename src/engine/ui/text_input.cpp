/*
 * Edits a text from the keyboard while its object is the selected one, and draws a blinking caret
 * in the label. Update runs the frame in a fixed order: caret keys, typed characters, Delete,
 * Return, then the caret's look. Typing edits a copy and hands it to SetText, which stores it,
 * shows it and tells listeners. The text is kept as UTF-32, so caret index and length limit count
 * code points, and is turned into UTF-8 for the label and listeners.
 */
#include "engine/ui/text_input.h"

#include <cmath>

#include "engine/base/frame_time.h"
#include "engine/base/utf8.h"
#include "engine/input/input.h"
#include "engine/scene/object.h"

namespace engine {

REGISTER_COMPONENT(TextInput);

namespace {

constexpr float k_caretGap = 3;  // to the letters beside it

}  // namespace

void TextInput::OnCreated() {
    Control::OnCreated();
    // The label's starting place is what ShowCaret counts from when it shifts a long text.
    if (m_label) m_labelPlace = m_label->GetObject().AnchoredPosition().x;
    // A text that was set before creation wins over the one from data.
    if (m_content.empty()) SetTextSilently(m_text);
    Show();
}

std::string TextInput::Text() const { return ToUtf8(m_content); }

// Neither the character rules nor the length limit apply here; those belong to Type.
void TextInput::SetText(const std::string& text) {
    const std::u32string before = m_content;
    SetTextSilently(text);
    if (m_content == before) return;
    const Ref<TextInput> self = this;
    // Listeners get a copy of their own, so one that sets another text doesn't change what the
    // next one hears.
    const std::string now = Text();
    m_changeEvent.Raise(now);
    if (self) m_onChange.Run(GetObject(), now);
}

void TextInput::SetTextSilently(const std::string& text) {
    m_content = FromUtf8(text);
    m_caretIndex = m_content.size();
    Show();
}

void TextInput::SetPlaceholder(const std::string& text) {
    if (m_placeholder) m_placeholder->SetText(text);
}

void TextInput::Focus() { TouchRouter::Select(&GetObject()); }

bool TextInput::IsFocused() const { return IsAnswering() && TouchRouter::Selected() == &GetObject(); }

// Control characters are refused first, whatever the data or the check would say, so a line break
// can't be typed in.
bool TextInput::IsAllowed(char32_t character) const {
    if (character < U' ' || character == 0x7F) return false;
    if (!m_characters.empty() && FromUtf8(m_characters).find(character) == std::u32string::npos) return false;
    return !m_check || m_check(character);
}

void TextInput::OnTouchDown(Vec2 point) {
    Control::OnTouchDown(point);
    if (!IsAnswering() || !m_label) return;
    // The caret goes to the gap nearest to the finger.
    const Vec2 touched = m_label->GetObject().WorldToLocal(point);
    const auto distanceTo = [&](std::size_t index) {
        constexpr float k_lineCounts = 100;  // more than the place within it
        const Vec2 place = PlaceOf(index) + Vec2{0, MiddleOfLetters()};
        const float lines = std::round((place.y - touched.y) / m_label->GetLayout().FittedSize());
        return std::abs(lines) * k_lineCounts * k_lineCounts + std::abs(place.x - touched.x);
    };
    m_caretIndex = 0;
    for (std::size_t i = 1; i <= m_content.size(); ++i) {
        // The strict comparison keeps the earlier of two equally near gaps.
        if (distanceTo(i) < distanceTo(m_caretIndex)) m_caretIndex = i;
    }
    m_lastTyped = Time::UnscaledNow();
}

void TextInput::Update() {
    if (IsFocused()) {
        MoveCaret();
        if (!Input::TypedText().empty()) Type(FromUtf8(Input::TypedText()));
        if (Input::WasKeyPressed("Delete") && m_caretIndex < m_content.size()) {
            // Delete is a step to the right and then a backspace: in "abc" with the caret at 1, it
            // goes to 2, erases the "b" and is back at 1.
            ++m_caretIndex;
            Type(U"\b");
        }
        // Submitting ends the update, since a listener may have destroyed the input by then.
        if (Input::WasKeyPressed("Return") || Input::WasKeyPressed("Keypad Enter")) return Submit();
    }
    ShowCaret();
}

// Works through all characters on copies and calls SetText once, so a burst of typing raises at
// most one change. At the length limit further characters are dropped, but a backspace in the same
// burst makes room again.
void TextInput::Type(std::u32string_view typed) {
    std::u32string content = m_content;
    std::size_t caret = m_caretIndex;
    for (const char32_t character : typed) {
        if (character == U'\b') {
            if (caret > 0) content.erase(--caret, 1);
        } else if (IsAllowed(character) && (m_longest <= 0 || content.size() < static_cast<std::size_t>(m_longest))) {
            content.insert(caret++, 1, character);
        }
    }
    m_lastTyped = Time::UnscaledNow();
    SetText(ToUtf8(content));
    // SetText leaves the caret at the end, so it is put back here: typing "x" into "ab" at 1 gives
    // "axb", where SetText leaves 3 and this line restores 2.
    m_caretIndex = std::min(caret, m_content.size());  // a listener may have set another text
}

void TextInput::MoveCaret() {
    const std::size_t before = m_caretIndex;
    for (const std::string& key : Input::PressedKeys()) {
        if (key == "Left" && m_caretIndex > 0) --m_caretIndex;
        else if (key == "Right" && m_caretIndex < m_content.size()) ++m_caretIndex;
        else if (key == "Home") m_caretIndex = 0;
        else if (key == "End") m_caretIndex = m_content.size();
    }
    // Restarts the blinking, so that a caret that moves is seen at once.
    if (m_caretIndex != before) m_lastTyped = Time::UnscaledNow();
}

void TextInput::Submit() {
    // The keyboard is given up before listeners run, so one that calls Focus again keeps it.
    TouchRouter::Select(nullptr);
    const Ref<TextInput> self = this;
    const std::string text = Text();
    m_submitEvent.Raise(text);
    if (self) m_onSubmit.Run(GetObject(), text);
}

void TextInput::Show() {
    if (m_label) m_label->SetText(Text());
    if (m_placeholder) m_placeholder->GetObject().SetActive(m_content.empty());
}

// Above their base line.
float TextInput::MiddleOfLetters() const { return m_label->GetLayout().FittedSize() * 0.34f; }

Vec2 TextInput::PlaceOf(std::size_t index) {
    const auto& characters = m_label->GetLayout().Characters();
    const Rect rect = m_label->GetObject().LocalRect();
    // With no letters to go by, the caret takes the left edge, one letter size below the top.
    if (characters.empty()) return {rect.x, rect.y + rect.height - m_label->GetLayout().FittedSize()};
    // Past the last character the caret stands behind it, on the same line.
    if (index >= characters.size()) return {characters.back().topRight.x + k_caretGap, characters.back().baseLine};
    return {characters[index].bottomLeft.x - k_caretGap, characters[index].baseLine};
}

void TextInput::ShowCaret() {
    if (!m_caret || !m_label) return;
    constexpr double k_blinkSeconds = 1;
    const double sinceTyped = Time::UnscaledNow() - m_lastTyped;
    // Seen in the first half of each second since the last typing: at 1.3 seconds it shows, at 1.7
    // it is hidden.
    m_caret->SetActive(IsFocused() && std::fmod(sinceTyped, k_blinkSeconds) < k_blinkSeconds / 2);
    if (!IsFocused()) return;
    Object& label = m_label->GetObject();
    const Rect rect = label.LocalRect();
    const Vec2 caret = PlaceOf(m_caretIndex);
    const float place = caret.x - rect.x;
    // A wrapped text has several lines, so the caret follows them up and down, counted from the
    // label's middle, and the label stays where it is.
    if (m_label->GetLayout().Style().wraps)
        return m_caret->SetAnchoredPosition({place, caret.y + MiddleOfLetters() - rect.Center().y});
    m_caret->SetAnchoredPosition({place, m_caret->AnchoredPosition().y});
    // A text that is longer than its box moves on, so that the caret stays in sight.
    label.SetAnchoredPosition({m_labelPlace - std::max(0.0f, place - rect.width), label.AnchoredPosition().y});
}

}  // namespace engine
