#pragma once

#include <functional>

#include "content/packs/data_quantity.h"
#include "core/popups/abstract_popup_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Asks the player to accept the terms before the game begins. There is no way around it but the acceptance.
class TermsOfServicePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/TermsOfServicePopup";

    struct Callbacks {
        std::function<void()> onTerms, onPrivacyPolicy, onAccept;
    };
    void Setup(const std::string& text, Callbacks callbacks) {
        m_description->SetKey(text);
        m_callbacks = std::move(callbacks);
    }
    // What a small package fetches once the player has agreed.
    void ShowDownloadSize(std::int64_t bytes) {
        m_downloadSize->GetObject().SetActive(true);
        m_downloadSize->Populate("I[GDPR_DOWNLOADSIZE]", {{{"SIZE", Content::DataQuantity(bytes).AsFloatString(1)}}});
    }

    bool IsClosableByUser() const override { return false; }
    void OnTermsPressed() { Press(m_callbacks.onTerms); }
    void OnPrivacyPolicyPressed() { Press(m_callbacks.onPrivacyPolicy); }
    void OnAcceptPressed() { Press(m_callbacks.onAccept); }

private:
    void Press(const std::function<void()>& callback) {
        PlaySound("ui_select");
        if (callback) callback();
    }
    engine::Ref<UI::LocalisedText> m_description, m_downloadSize;
    Callbacks m_callbacks;
    DESCRIBE(TermsOfServicePopup, (AbstractPopupController), m_description, m_downloadSize, OnTermsPressed,
             OnPrivacyPolicyPressed, OnAcceptPressed)
};

}  // namespace Velmora
