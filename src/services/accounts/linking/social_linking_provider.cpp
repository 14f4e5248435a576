/*
 * Signs the player in to one social network and then has the backend record whose account it is.
 * RelinkPlayer comes first: it signs in, asks the backend about the account, keeps the answer in
 * m_lastRelinkingPlayersResult, and links only when nothing in that answer speaks against it. The
 * two switches work from the kept answer, so they throw when it was never fetched. The logger
 * holds the sign-in and the connector talks to the backend.
 */
#include "services/accounts/linking/social_linking_provider.h"

#include <stdexcept>

#include "backend/client/game_manager_service.h"
#include "core/lifecycle/app_lifecycle.h"

namespace Velmora {

namespace {

constexpr double k_onResumeTimeoutSeconds = 5;

// Since when the player is back in the game from another program.
class Return : public engine::Tracked {
public:
    Return() {
        // Leaving the game clears the time and coming back sets it, so a second trip starts the
        // count anew. Back at 100 s, IsLongAgo turns true at 105 s; without any change of focus it
        // stays false.
        Core::AppLifecycle::AppLifecycle::GetInstance().OnApplicationFocusStateChanged.Add(
            this, [this](bool hasFocus) { m_time = hasFocus ? std::optional(engine::Time::RealNow()) : std::nullopt; });
    }
    bool IsLongAgo() const { return m_time && engine::Time::RealNow() - *m_time >= k_onResumeTimeoutSeconds; }

private:
    std::optional<double> m_time;
};

LinkingResult ToLinkingResult(LoginResult result) {
    switch (result) {
        case LoginResult::Success: return LinkingResult::Success;
        case LoginResult::Cancelled: return LinkingResult::Cancelled;
        case LoginResult::TokenExpired: return LinkingResult::TokenExpired;
        case LoginResult::UnknownError: return LinkingResult::LoginFailed;
    }
    return LinkingResult::LoginFailed;
}

}  // namespace

bool SocialLinkingProvider::IsLinked() const {
    const GMSocialService& social = *m_gameManagerService.SocialService;
    // A limited Facebook login is recorded as a network of its own, yet it counts as Facebook
    // here.
    return social.IsSocialNetworkLinked(m_network) ||
           (m_network == SocialNetwork::Facebook && social.IsSocialNetworkLinked(SocialNetwork::FacebookLimited));
}

engine::Task<LoginResult> SocialLinkingProvider::SignIn() {
    if (m_logger->IsLoggedIn()) co_return LoginResult::Success;
    // Must exist before Login starts, or a change of focus caused by the login could be missed.
    const Return back;
    const auto loggingIn = m_logger->Login();
    // Ends with the login's own answer, or when the player has been back long enough and the
    // logger has no question open to him.
    const auto isOver =
        engine::Until([&] { return loggingIn.IsDone() || (back.IsLongAgo() && !m_logger->IsAskingPlayer()); });
    co_await isOver;
    co_return loggingIn.IsDone() ? loggingIn.Result() : LoginResult::Cancelled;
}

engine::Task<RelinkingPlayerResult> SocialLinkingProvider::RelinkPlayer() {
    const auto signingIn = SignIn();
    const LoginResult login = co_await signingIn;
    if (login != LoginResult::Success) co_return RelinkingPlayerResult{ToLinkingResult(login)};
    // Without a token there is nothing to show the backend, so the result carries no players.
    if (m_logger->IsTokenUnavailable()) co_return RelinkingPlayerResult{LinkingResult::RelinkNotAccepted};
    const auto relinking = m_connector.Relink(m_logger->Auth());
    m_lastRelinkingPlayersResult = co_await relinking;
    // A copy of its own, because the member could be replaced while Link is awaited below.
    const GetRelinkingPlayersResult players = *m_lastRelinkingPlayersResult;
    if (players.WasServerErrorOnGetState())
        co_return RelinkingPlayerResult{LinkingResult::ServerErrorOnGetState, players};
    if (players.IsRelinkUnacceptable()) co_return RelinkingPlayerResult{LinkingResult::RelinkNotAccepted, players};
    const auto linking = Link();
    const LinkingResult linked = co_await linking;
    // AlreadyLinked counts as success too, so with no state found it also becomes
    // OkButStateNotFound, while a Fail stays Fail.
    const bool hasNoState = IsSuccess(linked) && players.WasStateNotFound();
    co_return RelinkingPlayerResult{hasNoState ? LinkingResult::OkButStateNotFound : linked, players};
}

engine::Task<LinkingResult> SocialLinkingProvider::Link() {
    if (IsLinked()) co_return LinkingResult::AlreadyLinked;
    const auto linking = m_connector.Link(m_logger->Auth());
    const ResponseType response = co_await linking;
    if (response == ResponseType::Success) co_return LinkingResult::Success;
    // The account has an owner already, or an answer got lost. Only the backend's list tells whose it is.
    const auto asking = m_gameManagerService.SocialService->GetSocialLinks();
    co_await asking;
    co_return IsLinked() ? LinkingResult::AlreadyLinked : LinkingResult::Fail;
}

engine::Task<ResponseType> SocialLinkingProvider::SwitchWithRemoteRelinkingState() {
    if (!m_lastRelinkingPlayersResult) throw std::logic_error("Nobody has asked whose account it is");
    const auto switching = m_connector.SwitchPlayerWithRemoteState(*m_lastRelinkingPlayersResult);
    const ResponseType response = co_await switching;
    // Who looks now must see the new player's accounts.
    const auto asking = m_gameManagerService.SocialService->GetSocialLinks();
    co_await asking;
    // The answer is that of the switch; how the request for the links went doesn't change it.
    co_return response;
}

engine::Task<ResponseType> SocialLinkingProvider::SwitchWithLocalRelinkingState() {
    if (!m_lastRelinkingPlayersResult) throw std::logic_error("Nobody has asked whose account it is");
    // Not a coroutine: the check above throws at the call itself, and the connector's task is
    // handed on as it is.
    return m_connector.SwitchPlayerWithLocalState(*m_lastRelinkingPlayersResult, m_logger->Auth());
}

engine::Task<ResponseType> SocialLinkingProvider::Unlink() {
    const auto unlinking = m_connector.Unlink();
    const ResponseType response = co_await unlinking;
    // After a refusal the account is still linked, so the sign-in is kept as well.
    if (response == ResponseType::Success) Logout();
    co_return response;
}

}  // namespace Velmora
