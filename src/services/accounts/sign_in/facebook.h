/*
 * Answers the questions of ISocialLogger straight from the library's present state and keeps no
 * copy of it, so a sign-out there shows here at once.
 */
#pragma once

#include "services/accounts/sign_in/facebook_sdk.h"
#include "services/accounts/sign_in/social_logger.h"

namespace Velmora {

// Signs the player in through the network's own library.
class Facebook : public ISocialLogger {
public:
    explicit Facebook(IFacebookSdk& sdk) : m_sdk(sdk) {}

    engine::Task<> Init() override;
    bool IsLoggedIn() const override { return m_sdk.IsLoggedIn(); }
    SocialAuth Auth() const override;
    // Looks at the access token only, so it is also true while nobody is signed in.
    bool IsTokenUnavailable() const override { return m_sdk.CurrentAccessToken() == nullptr; }
    engine::Task<LoginResult> Login() override;
    void Logout() override;
    bool IsAskingPlayer() const override { return m_sdk.IsAskingPlayer(); }

private:
    static LoginResult ConvertFbLoginResultToLoginResult(const IFacebookSdk::LoginAnswer& answer);

    // Not owned; it has to outlive this object.
    IFacebookSdk& m_sdk;
};

}  // namespace Velmora
