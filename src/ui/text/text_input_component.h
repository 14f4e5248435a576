#pragma once

#include <functional>
#include <string>

#include "engine/scene/component.h"
#include "engine/ui/text_input.h"
#include "ui/text/character_class.h"

namespace Velmora::UI {

// Masks words that nobody wants to read.
class TextFilterService {
public:
    virtual ~TextFilterService() = default;
    virtual std::string FilterText(const std::string& text) const = 0;
};

// A field for a name: takes only characters that the game can show, and tidies up what was typed at the end.
class TextInputComponent : public engine::Component {
public:
    using IsTextValid = std::function<bool(const std::string&)>;
    using Action = std::function<void()>;

    std::string Text() const;
    void SetText(const std::string& text);
    // Takes the keyboard.
    void Select();

    // See CharacterClass.
    void SetFontsCharacterRange(const std::string& range) { m_characters = CharacterClass(range); }
    void SetTextFilterService(const TextFilterService* service) { m_textFilterService = service; }

    // Shows a valid text and tells which of the two it is; an invalid one isn't shown.
    void TextChanged(const std::string& text, const IsTextValid& isValid, const Action& onValid,
                     const Action& onInvalid);
    // Tidies the text in the field and gives it: single blanks, none at the ends, no foreign characters or bad words.
    std::string DisplayValidatedText();

protected:
    void OnStart() override;

private:
    engine::TextInput* Field() const { return m_inputField ? m_inputField.Get() : Get<engine::TextInput>(); }

    engine::Ref<engine::TextInput> m_inputField;  // none: the one on the same object
    CharacterClass m_characters{"\\S\\s"};
    const TextFilterService* m_textFilterService = nullptr;
    DESCRIBE(TextInputComponent, (engine::Component), m_inputField)
};

}  // namespace Velmora::UI
