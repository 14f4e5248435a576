#pragma once

#include <functional>
#include <string>

#include "core/popups/abstract_popup_controller.h"
#include "engine/ui/button.h"
#include "ui/text/text_input_component.h"

namespace Velmora {

// Asks for the name of an account, and says that it is none of a real network.
class PracticeSignInPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/PracticeSignInPopup";

    // Tells the name once; closing the popup tells an empty one.
    void Setup(std::function<void(const std::string& name)> answer) { m_answer = std::move(answer); }
    void OnTextEntered();
    void OnSignInPressed();

protected:
    void OnAwake() override { OnTextEntered(); }
    void OnIntroComplete() override { m_name->Select(); }
    void OnBeginDismissing() override { Answer(""); }

private:
    void Answer(const std::string& name);

    engine::Ref<UI::TextInputComponent> m_name;
    engine::Ref<engine::Button> m_signIn;
    std::function<void(const std::string&)> m_answer;
    DESCRIBE(PracticeSignInPopup, (AbstractPopupController), m_name, m_signIn, OnTextEntered, OnSignInPressed)
};

}  // namespace Velmora
