/*
 * Shows for each network either the button to connect or the one to disconnect, and runs the
 * stored action of the one pressed.
 */
#include "services/accounts/linking/sign_in_options_popup.h"

#include "services/accounts/linking/sign_in_news_popup.h"

namespace Velmora {

REGISTER_COMPONENT(SignInOptionsPopup);

void SignInOptionsPopup::RefreshVisuals(bool isAppleLinked, bool isFacebookLinked, int coinReward) {
    m_connectAppleButton->SetActive(!isAppleLinked);
    m_connectFacebookButton->SetActive(!isFacebookLinked);
    m_disconnectAppleButton->SetActive(isAppleLinked);
    m_disconnectFacebookButton->SetActive(isFacebookLinked);
    if (isAppleLinked || isFacebookLinked) {
        m_title->Populate("T[SIGN_IN_OPTIONS_TITLE]");
        // There is one status line for both networks: when both are linked it names Apple.
        const auto shown = isAppleLinked ? SocialNetwork::AppleID : SocialNetwork::Facebook;
        m_status->Populate(SignInNewsPopup::SuccessTextFor(shown));
        return;
    }
    m_title->Populate("T[SOCIAL_LOGIN_TITLE]");
    // With a reward of 50 the text gets the 50, with 0 it gives a reason to sign in instead.
    m_status->Populate(coinReward > 0 ? "I[UNLINKED_USER_STATUS_REWARD]" : "I[SIGN_IN_REASON]", {coinReward});
}

void SignInOptionsPopup::Press(const Action& action) {
    if (IsDismissing()) return;
    PlaySound("ui_select");
    if (action) action();
    Dismiss();
}

}  // namespace Velmora
