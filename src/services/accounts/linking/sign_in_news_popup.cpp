/*
 * Fills a generic popup with one network's sign and offers matching texts. Whatever isn't AppleID
 * counts as Facebook here, FacebookLimited too, so a further network would need its own case in
 * all three methods.
 */
#include "services/accounts/linking/sign_in_news_popup.h"

namespace Velmora {

REGISTER_COMPONENT(SignInNewsPopup);

void SignInNewsPopup::Populate(SocialNetwork network, const std::string& title, const std::string& text) {
    GenericPopup::Populate(title, text, "B[OK]");
    m_appleRoot->SetActive(network == SocialNetwork::AppleID);
    m_facebookRoot->SetActive(network != SocialNetwork::AppleID);
}

const char* SignInNewsPopup::SuccessTextFor(SocialNetwork network) {
    return network == SocialNetwork::AppleID ? "I[CONNECTION_SUCCESS_APPLE]" : "I[CONNECTION_SUCCESS_FACEBOOK]";
}

const char* SignInNewsPopup::ThanksTextFor(SocialNetwork network) {
    return network == SocialNetwork::AppleID ? "I[SIGN_IN_THANKS_APPLE]" : "I[SIGN_IN_THANKS_FACEBOOK]";
}

}  // namespace Velmora
