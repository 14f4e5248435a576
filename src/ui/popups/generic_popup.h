#pragma once

#include <functional>
#include <string>

#include "core/popups/abstract_popup_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// A popup with a title, a description and one button: news that the player only has to read.
class GenericPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/GenericPopup";

    // Keys of the texts, and the values that the description names.
    GenericPopup& Populate(const std::string& title, const std::string& description, const std::string& button,
                           const UI::LocalisedText::Values& values = {});
    GenericPopup& SetPrimaryButtonAction(std::function<void()> action);
    void PrimaryButtonCallback();

private:
    std::string m_primaryButtonSoundKey = "ui_select";
    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<UI::LocalisedText> m_descriptionText;
    engine::Ref<UI::LocalisedText> m_primaryButtonText;
    std::function<void()> m_primaryAction;

    DESCRIBE(GenericPopup, (AbstractPopupController), m_primaryButtonSoundKey, m_titleText, m_descriptionText,
             m_primaryButtonText, PrimaryButtonCallback)
};

// A popup that asks something: a title, a description and two buttons.
class GenericTwoButtonPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/GenericTwoButtonPopup";

    // Keys of the texts. The buttons close the popup unless the actions are to decide about that.
    void SetupTwoButtonPopup(const std::string& title, const std::string& description, const std::string& primaryButton,
                             const std::string& secondaryButton, bool overridesDismiss = false);
    GenericTwoButtonPopup& SetPrimaryButtonAction(std::function<void()> action);
    GenericTwoButtonPopup& SetSecondaryButtonAction(std::function<void()> action);
    void PrimaryButtonCallback() { Press(m_primaryButtonSoundKey, m_primaryAction); }
    void SecondaryButtonCallback() { Press(m_secondaryButtonSoundKey, m_secondaryAction); }

private:
    void Press(const std::string& sound, const std::function<void()>& action);

    std::string m_primaryButtonSoundKey = "ui_select";
    std::string m_secondaryButtonSoundKey = "ui_select";
    engine::Ref<UI::LocalisedText> m_titleText;
    engine::Ref<UI::LocalisedText> m_descriptionText;
    engine::Ref<UI::LocalisedText> m_primaryButtonText;
    engine::Ref<UI::LocalisedText> m_secondaryButtonText;
    std::function<void()> m_primaryAction;
    std::function<void()> m_secondaryAction;
    bool m_dismissOverriden = false;

    DESCRIBE(GenericTwoButtonPopup, (AbstractPopupController), m_primaryButtonSoundKey, m_secondaryButtonSoundKey,
             m_titleText, m_descriptionText, m_primaryButtonText, m_secondaryButtonText, PrimaryButtonCallback,
             SecondaryButtonCallback)
};

// A popup that lies under others for a while and must not answer the back key meanwhile.
class StackedPopupController : public AbstractPopupController {
public:
    void OnBackButtonPressed() override;
    DESCRIBE(StackedPopupController, (AbstractPopupController))
};

}  // namespace Velmora
