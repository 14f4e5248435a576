#pragma once

#include <string>

#include "core/popups/abstract_popup_controller.h"
#include "engine/ui/button.h"
#include "ui/text/localised_text.h"
#include "ui/text/text_input_component.h"

namespace Velmora {

// Whose name the player is asked for.
enum class NameProperty { Player, Cat, Dog };
DESCRIBE_ENUM(NameProperty, Player, Cat, Dog)

// Asks the player for one name. It can only be confirmed while its length is right.
class TextInputPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/TextInputPopup";

    // The name that the player wants; not when he changes his mind.
    engine::Event<const std::string&> OnConfirmed;

    // The characters that may be typed are written as CharacterClass says.
    void Construct(NameProperty name, const std::string& charactersRange);

    std::string Text() const { return m_inputField ? m_inputField->Text() : std::string(); }
    void SetText(const std::string& text);
    void OnTextEntered();
    void OnConfirm();

protected:
    void OnAwake() override;
    void OnIntroComplete() override;

private:
    const std::string& TitleKey() const;
    bool IsLengthValid(const std::string& text) const;

    std::string ConfirmSoundKey = "ui_select";
    std::string m_playerTitleTranslationKey;
    std::string m_catTitleTranslationKey;
    std::string m_dogTitleTranslationKey;
    engine::Ref<UI::LocalisedText> m_titleField;
    int m_minimumCharacterLimit = 1;
    int m_maximumCharacterLimit = 12;
    engine::Ref<engine::Button> m_confirmButton;
    engine::Ref<UI::TextInputComponent> m_inputField;
    float m_delayDismissTime = 0;  // seconds between confirming and closing
    NameProperty m_name = NameProperty::Player;
    engine::Inject<UI::TextFilterService> m_textFilter;
    DESCRIBE(TextInputPopup, (AbstractPopupController), ConfirmSoundKey, m_playerTitleTranslationKey,
             m_catTitleTranslationKey, m_dogTitleTranslationKey, m_titleField, m_minimumCharacterLimit,
             m_maximumCharacterLimit, m_confirmButton, m_inputField, m_delayDismissTime, OnTextEntered, OnConfirm)
};

}  // namespace Velmora
