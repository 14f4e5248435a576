#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"

namespace Velmora {

// Asks the player to accept the terms before the game begins. There is no way around it but the acceptance.
class TermsOfServicePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/TermsOfServicePopup";

    struct Callbacks {
        std::function<void()> onTerms, onPrivacyPolicy, onAccept;
    };
    void Setup(Callbacks callbacks) { m_callbacks = std::move(callbacks); }

    bool IsClosableByUser() const override { return false; }
    void OnTermsPressed() { Press(m_callbacks.onTerms); }
    void OnPrivacyPolicyPressed() { Press(m_callbacks.onPrivacyPolicy); }
    void OnAcceptPressed() { Press(m_callbacks.onAccept); }

private:
    void Press(const std::function<void()>& callback) {
        PlaySound("ui_select");
        if (callback) callback();
    }
    Callbacks m_callbacks;
    DESCRIBE(TermsOfServicePopup, (AbstractPopupController), OnTermsPressed, OnPrivacyPolicyPressed, OnAcceptPressed)
};

}  // namespace Velmora
