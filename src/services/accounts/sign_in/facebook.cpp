/*
 * Wraps the callbacks of the network's library in tasks that can be awaited, and sorts its answers
 * into LoginResult. The library keeps the session, so Login returns at once when somebody is
 * signed in, and Auth reads the current token afresh.
 */
#include "services/accounts/sign_in/facebook.h"

namespace Velmora {

engine::Task<> Facebook::Init() {
    if (m_sdk.IsInitialised()) co_return;
    const engine::TaskSource<> initialised;
    // The callback holds its own copy of the source, so it can still complete the task while this
    // coroutine is suspended.
    m_sdk.Init([initialised] { initialised.Complete(); });
    const auto initialising = initialised.GetTask();
    co_await initialising;
}

SocialAuth Facebook::Auth() const {
    const IFacebookSdk::AccessToken* token = m_sdk.CurrentAccessToken();
    return token ? SocialAuth{token->UserId, token->TokenString} : SocialAuth();
}

engine::Task<LoginResult> Facebook::Login() {
    if (IsLoggedIn()) co_return LoginResult::Success;
    const engine::TaskSource<IFacebookSdk::LoginAnswer> answered;
    m_sdk.LogInWithReadPermissions({"public_profile", "email"},
                                   [answered](const IFacebookSdk::LoginAnswer& answer) { answered.Complete(answer); });
    const auto answering = answered.GetTask();
    const LoginResult result = ConvertFbLoginResultToLoginResult(co_await answering);
    // The next attempt begins with a fresh sign-in.
    if (result == LoginResult::TokenExpired) Logout();
    co_return result;
}

// The order matters: an answer with both an error and Cancelled gives TokenExpired. An
// authentication token alone is a Success, even if Auth then has nothing to return.
LoginResult Facebook::ConvertFbLoginResultToLoginResult(const IFacebookSdk::LoginAnswer& answer) {
    if (!answer.Error.empty()) return LoginResult::TokenExpired;
    if (answer.Cancelled) return LoginResult::Cancelled;
    return answer.HasAccessToken || answer.HasAuthenticationToken ? LoginResult::Success : LoginResult::UnknownError;
}

void Facebook::Logout() {
    if (IsLoggedIn()) m_sdk.LogOut();
}

}  // namespace Velmora
