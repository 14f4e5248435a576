#pragma once

#include <functional>
#include <string>

#include "engine/ui/control.h"
#include "engine/ui/label.h"
#include "engine/ui/wired_calls.h"

namespace engine {

// What the player writes: one line, or as many as its label has room for when that wraps. It listens to the keyboard
// while it is the thing touched last.
class TextInput : public Control {
public:
    // Whether a typed character may enter the text.
    using CharacterCheck = std::function<bool(char32_t)>;

    std::string Text() const;
    // Tells listeners when it changes something; the silent one never does.
    void SetText(const std::string& text);
    void SetTextSilently(const std::string& text);

    // Takes the keyboard, as a touch does.
    void Focus();
    bool IsFocused() const;

    // Comes after the characters that data allows.
    void SetCharacterCheck(CharacterCheck check) { m_check = std::move(check); }
    const CharacterCheck& GetCharacterCheck() const { return m_check; }
    void SetPlaceholder(const std::string& text);

    Event<const std::string&>& ChangeEvent() { return m_changeEvent; }
    // The return key was pressed.
    Event<const std::string&>& SubmitEvent() { return m_submitEvent; }

    void OnTouchDown(Vec2 point) override;

protected:
    void OnCreated() override;
    void Update() override;

private:
    bool IsAllowed(char32_t character) const;
    void Type(std::u32string_view typed);
    void MoveCaret();
    void Submit();
    void Show();
    void ShowCaret();
    // Where the caret stands before the character of that index, on its base line; in the label's space.
    Vec2 PlaceOf(std::size_t index);
    float MiddleOfLetters() const;

    std::u32string m_content;
    std::string m_text;        // what stands in it at first
    std::string m_characters;  // all that may be typed; empty: everything
    int m_longest = 0;         // in characters; 0: no limit
    WiredCalls m_onChange;
    WiredCalls m_onSubmit;
    Ref<Label> m_label;
    Ref<Label> m_placeholder;
    Ref<Object> m_caret;  // lies in the label, and holds on to its left edge

    std::size_t m_caretIndex = 0;
    double m_lastTyped = 0;
    float m_labelPlace = 0;
    CharacterCheck m_check;
    Event<const std::string&> m_changeEvent, m_submitEvent;
    DESCRIBE(TextInput, (Control), m_text, m_characters, m_longest, m_onChange, m_onSubmit, m_label, m_placeholder,
             m_caret, SetText, SetTextSilently, Focus)
};

}  // namespace engine
