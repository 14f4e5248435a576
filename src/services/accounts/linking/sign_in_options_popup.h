/*
 * Declares a menu that knows nothing of linking itself: its opener passes in what is linked and
 * one action for each button. Every button ends in Press, so only the first tap counts, and the
 * popup closes after it.
 */
#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Offers to connect or disconnect each network, and tells who has none yet what he gets for it.
class SignInOptionsPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/SettingsPopUps/SignInOptionsPopup";
    using Action = std::function<void()>;

    // Paints what it is given and doesn't follow later changes, so it must be called again when a
    // link changes.
    void RefreshVisuals(bool isAppleLinked, bool isFacebookLinked, int coinReward);
    // Like the other setters it hands the popup back for chaining, and a second call replaces the
    // first action.
    SignInOptionsPopup& SetCloseButtonAction(Action action) { return Set(m_closeAction, std::move(action)); }
    SignInOptionsPopup& SetFacebookLinkButtonAction(Action action) { return Set(m_facebookLink, std::move(action)); }
    SignInOptionsPopup& SetFacebookUnlinkButtonAction(Action action) {
        return Set(m_facebookUnlink, std::move(action));
    }
    SignInOptionsPopup& SetAppleLinkButtonAction(Action action) { return Set(m_appleLink, std::move(action)); }
    SignInOptionsPopup& SetAppleUnlinkButtonAction(Action action) { return Set(m_appleUnlink, std::move(action)); }

    void OnCloseButtonPressed() override { Press(m_closeAction); }
    void OnFacebookLinkButtonPressed() { Press(m_facebookLink); }
    void OnFacebookUnlinkButtonPressed() { Press(m_facebookUnlink); }
    void OnAppleLinkButtonPressed() { Press(m_appleLink); }
    void OnAppleUnlinkButtonPressed() { Press(m_appleUnlink); }

private:
    // Takes the member by reference, so each setter only has to name the action it fills.
    SignInOptionsPopup& Set(Action& action, Action value) {
        action = std::move(value);
        return *this;
    }
    void Press(const Action& action);

    engine::Ref<UI::LocalisedText> m_title, m_status;
    // After RefreshVisuals exactly one button of each network's pair is active.
    engine::Ref<engine::Object> m_connectAppleButton, m_connectFacebookButton;
    engine::Ref<engine::Object> m_disconnectAppleButton, m_disconnectFacebookButton;
    // An action that was never set is empty, and its button only closes the popup.
    Action m_closeAction, m_facebookLink, m_facebookUnlink, m_appleLink, m_appleUnlink;
    DESCRIBE(SignInOptionsPopup, (AbstractPopupController), m_title, m_status, m_connectAppleButton,
             m_connectFacebookButton, m_disconnectAppleButton, m_disconnectFacebookButton, OnFacebookLinkButtonPressed,
             OnFacebookUnlinkButtonPressed, OnAppleLinkButtonPressed, OnAppleUnlinkButtonPressed)
};

}  // namespace Velmora
