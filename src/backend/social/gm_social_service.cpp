/*
 * Signs in with social accounts, links and unlinks them, and moves an account from one player to
 * another. Requests for the current player use his session, those for another player a session
 * built from the login answer. What is learnt about links goes through NoteLink or GetSocialLinks,
 * which update m_links and the device's flags and raise OnLinksKnown. A takeover that may still
 * work goes on in a background loop: m_takeovers tells it when it is outdated, m_takeoverRests
 * holds it back, and m_attempt lets others wait for its current try.
 */
#include "backend/social/gm_social_service.h"

#include <algorithm>
#include <stdexcept>

#include "backend/client/game_manager_service.h"
#include "backend/client/relinking_players.h"
#include "backend/social/gm_link_connector.h"
#include "backend/transport/backend_log.h"
#include "backend/transport/gm_exceptions.h"

namespace Velmora {

namespace {

std::string LoginBody(const IGMConfigProvider& config, const SocialAuth& auth, SocialNetwork network) {
    // The login models differ in their fields, so each gets a userId only if it has one, and the
    // token goes into jwtToken where that exists, else into authToken.
    const auto fill = [&](auto model) {
        model.gameCode = config.GameCode();
        model.version = config.ClientVersion();
        model.platform = VendorToPlatformString(config.Vendor());
        model.socialPlatform = SocialNetworkToString(network);
        if constexpr (requires { model.userId; }) model.userId = auth.Id;
        if constexpr (requires { model.jwtToken; }) model.jwtToken = auth.Token;
        else model.authToken = auth.Token;
        return Json::Serialize(model);
    };
    switch (network) {
        case SocialNetwork::Facebook: return fill(LoginAsFacebookPlayerModel());
        case SocialNetwork::AppleID: return fill(LoginAsSocialPlayerModel());
        case SocialNetwork::FacebookLimited: return fill(LoginAsFacebookLimitedPlayerModel());
    }
    // Only a value outside the three networks gets here, since each of them returns above.
    throw std::invalid_argument(
        fmt::format("Attempting to sign in with unknown network: {0}", static_cast<int>(network)));
}

// Signs for the other player; his session is never renewed.
std::shared_ptr<GMCAuthenticator> SessionOf(const LoginModel& player, const std::string& gameCode) {
    auto session = std::make_shared<GMCAuthenticator>(nullptr, gameCode);
    session->SetSession(player.sessionId.value_or(""), player.sessionSecret.value_or(""),
                        player.sessionToken.value_or(""), DateTime::k_max);
    return session;
}

}  // namespace

// Only finds out whose account it is: the session in the answer is not put to use here.
// ConnectWithSocial and GetRelinkingPlayers decide what follows from it.
engine::Task<DataResponse<LoginModel>> GMSocialService::SocialLogin(SocialAuth auth, SocialNetwork network) {
    RouteRequest request;
    request.outboundContentType = LoginModel::k_contentType;
    request.body = LoginBody(m_gameManagerService->GetConfigProvider(), auth, network);
    const auto sending = Fetch<LoginModel>(
        Route(RouteKeys::PostLoginAsSocialPlayer, MethodType::POST, "/players/login"), std::move(request));
    co_return co_await sending;
}

engine::Task<GMSocialService::ConnectWithSocialResult> GMSocialService::ConnectWithSocial(
    SocialAuth auth, SocialNetwork network, std::function<void()> onPlayerSwitched) {
    using Type = ConnectWithSocialResultType;
    if (!IsOnline()) co_return ConnectWithSocialResult{Type::Error, "Offline"};
    const auto loggingIn = SocialLogin(std::move(auth), network);
    const DataResponse<LoginModel> login = co_await loggingIn;
    if (login.WasError) {
        BackendLog().ErrorFormat("{0} - {1}", login.StatusCode, login.ErrorMessage);
        co_return ConnectWithSocialResult{Type::Error, login.ErrorMessage};
    }
    const LoginModel& player = login.Data;
    // The account leads to the player who is already here, so there is nothing to switch and
    // onPlayerSwitched is not called.
    if (player.playerId == PlayerId()) co_return ConnectWithSocialResult{Type::CurrentOrNewLinkCreated, ""};
    const auto switching = m_gameManagerService->SwitchPlayer(player);
    if (co_await switching != ResponseType::Success)
        co_return ConnectWithSocialResult{Type::Error, "the other player could not be reached"};
    if (onPlayerSwitched) onPlayerSwitched();
    co_return ConnectWithSocialResult{Type::SwitchedAccounts, ""};
}

// --- two players

engine::Task<GetRelinkingPlayersResult> GMSocialService::GetRelinkingPlayers(SocialAuth auth, SocialNetwork network) {
    // It may just be changing whose account this is.
    co_await engine::Until([attempt = m_attempt] { return !attempt.IsValid() || attempt.IsDone(); });
    // A copy, taken only after the wait. The result has to show the player as he was before the
    // login, even if Auth() changes while the requests are under way.
    const AuthData local = m_gameManagerService->Auth();
    if (!IsOnline()) co_return GetRelinkingPlayersResult::Offline(local);
    const auto loggingIn = SocialLogin(std::move(auth), network);
    const DataResponse<LoginModel> login = co_await loggingIn;
    if (login.WasError) co_return GetRelinkingPlayersResult::Error(local, login.ErrorMessage);
    GetRelinkingPlayersResult result;
    result.localAuth = local;
    result.remoteAuth = login.Data;
    result.playerChanging = login.Data.playerId != local.PlayerID;
    // With the same player on both sides there is nothing to choose between, so the states are not
    // gathered.
    if (!result.playerChanging) co_return result;
    try {
        const auto gathering = GetChangingPlayerData(result);
        co_await gathering;
    } catch (const GMAPIException& error) {
        // Half of what somebody has is nothing to choose from.
        co_return GetRelinkingPlayersResult::Error(local, error.what());
    }
    co_return result;
}

// Fills the caller's result in place, so the caller must keep it alive until this task is done, as
// GetRelinkingPlayers does by awaiting it. The requests run one after another, and an exception
// from one of them leaves the result half filled.
engine::Task<> GMSocialService::GetChangingPlayerData(GetRelinkingPlayersResult& result) {
    const GameManagerService& root = *m_gameManagerService;
    const OtherPlayer other{result.remoteAuth.playerId.value_or(""),
                            SessionOf(result.remoteAuth, root.GetConfigProvider().GameCode())};
    const auto state = root.PlayerStateService->GetRemote(other);
    result.remotePlayerState = co_await state;
    result.localPlayerState = root.PlayerStateService->GetLocalData();

    GMInventoryService& inventory = *root.InventoryService;
    // Transactions still pending could change the inventory after it was copied, so they are
    // waited for first. Without a manager or a state, localInventoryState is left untouched.
    if (const auto manager = inventory.ItemManager()) {
        const auto waiting = manager->WaitForPendingTransactionsCompleteAsync();
        co_await waiting;
        if (const InventoryState* mine = manager->GetInventoryState()) result.localInventoryState = *mine;
    }
    const auto goods = inventory.GetRemoteInventory(other);
    result.remoteInventory = co_await goods;

    const auto profile = root.PlayerProfileService->GetRemoteAsync(other);
    result.remotePlayerProfile = co_await profile;
    result.localPlayerProfile = root.PlayerProfileService->GetData();
    const auto consent = root.ConsentService->GetRemoteConsentList(other);
    result.remoteConsent = co_await consent;
    result.localConsent = root.ConsentService->LoadAllLocal();
}

// An account's way from another player to this one.
struct GMSocialService::Takeover {
    // The first try and the later ones share one such record, so what one of them learns in isFree
    // still holds for the next.
    SocialNetwork network;
    SocialAuth auth;
    std::string playerUrl, otherUrl;
    std::shared_ptr<GMCAuthenticator> otherSession;
    bool isFree = false;  // the other player has let it go; whoever has it now took it later
};

engine::Task<GmResponse> GMSocialService::SwitchPlayerWithLocalState(GetRelinkingPlayersResult player, SocialAuth auth,
                                                                     SocialNetwork network) {
    // Raised before FinishTakeover takes its copy: the new loop then holds the current number,
    // while a loop of an earlier takeover sees a different one and ends.
    ++m_takeovers;
    const auto takeover = std::make_shared<Takeover>(Takeover{
        network, std::move(auth), player.localAuth.PlayerUrl, AuthData::UrlOf(player.remoteAuth.playerId.value_or("")),
        SessionOf(player.remoteAuth, m_gameManagerService->GetConfigProvider().GameCode())});
    // Nobody needs to have such a link; what counts is whether the new one can be made.
    const auto unlinkingMine = Unlink(takeover->playerUrl, network);
    co_await unlinkingMine;
    const auto trying = TryTakeover(takeover);
    const TakeoverResult result = co_await trying;
    if (result == TakeoverResult::Done) co_return GmResponse{};
    // The tries go on in the background although the caller hears of a failure now. A later
    // success shows only through NoteLink.
    if (result == TakeoverResult::MayWorkLater) FinishTakeover(takeover).Forget();
    co_return GmResponse{ResponseType::NetworkError, "the account could not be taken over"};
}

engine::Task<GMSocialService::TakeoverResult> GMSocialService::TryTakeover(std::shared_ptr<Takeover> takeover) {
    const Takeover& account = *takeover;
    if (!account.isFree) {
        const auto unlinkingTheirs = Unlink(account.otherUrl, account.network, account.otherSession);
        const ResponseLinks answer = co_await unlinkingTheirs;
        // A 404 counts like a success, because there is no such link left to remove. Once this is
        // true, later tries go straight to the linking.
        takeover->isFree = !answer.WasError || answer.StatusCode == 404;
    }
    // Tried even when the unlinking failed, since perhaps only its answer got lost. The status of
    // this request decides what comes next.
    const auto linking = PutLink(account.playerUrl, account.auth, account.network);
    const ResponseLinks answer = co_await linking;
    if (!answer.WasError) {
        NoteLink(account.network, true);
        co_return TakeoverResult::Done;
    }
    const int status = answer.StatusCode;
    // A 422 while the other player has not let go means that he still holds the account, so
    // another try makes sense. After he has let go, a 422 means that somebody else has it, and it
    // is final.
    const bool isTheirs = status == 422 && !account.isFree;
    // Status 0, as Call gives when offline, is below 400 and may work later, and so may a timeout
    // (408), too many requests (429) or a 503. A 403 falls through: the link is put back and the
    // takeover is refused.
    if (isTheirs || status < 400 || status == 408 || status == 429 || status >= 500)
        co_return TakeoverResult::MayWorkLater;
    // Else nobody could find the account's progress any more.
    const auto restoring = PutLink(account.otherUrl, account.auth, account.network, account.otherSession);
    co_await restoring;
    co_return TakeoverResult::Refused;
}

engine::Task<> GMSocialService::FinishTakeover(std::shared_ptr<Takeover> takeover) {
    constexpr double k_shortestPause = 5, k_longestPause = 60;  // seconds
    // The service may be gone when a wait ends, so the loop asks this before it touches a member.
    const engine::LifeWatch life(this);
    const int number = m_takeovers;
    // Meanwhile somebody else may play, or he may have signed in again.
    const auto isWanted = [&] {
        // IsAlive has to stay first, because the conditions after it read members. A link made in
        // the meantime, a newer takeover or another player each end the loop.
        return life.IsAlive() && number == m_takeovers && !IsSocialNetworkLinked(takeover->network) &&
               m_gameManagerService->Auth().PlayerUrl == takeover->playerUrl;
    };
    // The pauses are 5, 10, 20 and 40 seconds, then 60 each time, as 80 is cut to the limit.
    for (double pause = k_shortestPause;; pause = std::min(2 * pause, k_longestPause)) {
        co_await engine::RealSeconds(pause);
        // No new try starts while somebody holds what LetTakeoverRest returned. A try that is
        // already running is not interrupted.
        co_await engine::Until([&] { return !life.IsAlive() || m_takeoverRests.expired(); });
        // Asked after both waits, since either can last long enough for the answer to change.
        if (!isWanted()) co_return;
        // Kept in m_attempt too, so that GetRelinkingPlayers can wait for the end of this try
        // before it signs in with an account that may be moving.
        const auto trying = m_attempt = TryTakeover(takeover);
        if (co_await trying != TakeoverResult::MayWorkLater) co_return;
    }
}

// Callers at the same time share one token, and the takeover goes on when the last of them drops
// it. The member holds it only weakly, or the rest would never end. The char has no meaning; only
// its lifetime counts.
std::shared_ptr<void> GMSocialService::LetTakeoverRest() {
    std::shared_ptr<void> rest = m_takeoverRests.lock();
    if (!rest) m_takeoverRests = rest = std::make_shared<char>();
    return rest;
}

engine::Task<ResponseType> GMSocialService::SwitchPlayerWithRemoteState(GetRelinkingPlayersResult player) {
    // Stops a takeover that is still being tried in the background at its next check, whether or
    // not this switch succeeds.
    ++m_takeovers;
    const auto switching = m_gameManagerService->SwitchPlayerWithRemoteState(std::move(player));
    co_return co_await switching;
}

// --- links

engine::Task<bool> GMSocialService::GetSocialLinks() {
    // Kept by value to compare with later. If the player changes while the request is under way,
    // the answer belongs to the former one and is dropped, and LearnSocialLinks asks again because
    // of the false.
    const std::string player = PlayerId();
    const auto fetching = Call<SocialLinksResponse>(
        Route(RouteKeys::GetSocialLinks, MethodType::GET, "/players/" + player + "/social-links"));
    SocialLinksResponse links = co_await fetching;
    if (links.WasError || player != PlayerId()) co_return false;
    m_links.Take(std::move(links.networks));
    m_linksBelongTo = player;
    // Goes through all three networks, so flags are cleared as well as set. SaveLinking commits
    // only those that differ.
    for (const auto network : {SocialNetwork::Facebook, SocialNetwork::AppleID, SocialNetwork::FacebookLimited})
        GmLinkConnector(*m_gameManagerService, network).SaveLinking(IsSocialNetworkLinked(network));
    OnLinksKnown.Raise();
    co_return true;
}

engine::Task<> GMSocialService::LearnSocialLinks() {
    constexpr double k_shortestPause = 5, k_longestPause = 30;  // seconds
    const engine::LifeWatch life(this);
    // Each call takes a new number, so an older loop ends at its next check and only the latest
    // goes on asking.
    const int attempt = ++m_attempts;
    // The first question goes out at once. After failures the pauses are 5, 10 and 20 seconds,
    // then 30 each time, as 40 is cut to the limit.
    for (double pause = k_shortestPause; life.IsAlive() && attempt == m_attempts;
         pause = std::min(2 * pause, k_longestPause)) {
        const auto asking = GetSocialLinks();
        if (co_await asking) co_return;
        co_await engine::RealSeconds(pause);
    }
}

void GMSocialService::NoteLink(SocialNetwork network, bool isLinked) {
    // Links noted for another player must not count for this one. They have to go before
    // SetLinked, or the new entry could go with them.
    if (m_linksBelongTo != PlayerId()) m_links.ForgetLinked();
    m_linksBelongTo = PlayerId();
    m_links.SetLinked(network, isLinked);
    GmLinkConnector(*m_gameManagerService, network).SaveLinking(isLinked);
    OnLinksKnown.Raise();
}

engine::Task<GmResponse> GMSocialService::LinkSocial(SocialAuth auth, SocialNetwork network) {
    const std::string name = SocialNetworkToString(network);
    // Checked before the connection, so an unavailable network is reported as such even offline.
    if (!IsSocialLinkAvailable(network))
        co_return GmResponse{ResponseType::NetworkError, "Network unavailable: " + name};
    if (!IsOnline()) co_return GmResponse{ResponseType::Offline, "Offline"};
    const auto linking = PutLink(m_gameManagerService->Auth().PlayerUrl, std::move(auth), network);
    const ResponseLinks response = co_await linking;
    if (response.WasError) {
        // A 422 tells that the account belongs to another player. It gets a result of its own, so
        // that the caller can tell it from a plain failure and offer a choice between the two
        // players.
        const bool isTaken = response.StatusCode == 422;
        co_return GmResponse{isTaken ? ResponseType::UnprocessableEntity : ResponseType::NetworkError,
                             response.ErrorMessage};
    }
    NoteLink(network, true);
    co_return GmResponse{};
}

// Only sends and notes nothing, because TryTakeover also uses it for the other player, whose links
// must not end up on this device. Whoever links the current player has to call NoteLink after a
// success.
engine::Task<ResponseLinks> GMSocialService::PutLink(std::string playerUrl, SocialAuth auth, SocialNetwork network,
                                                     std::shared_ptr<GMCAuthenticator> signedBy) {
    RouteRequest request;
    request.signedBy = std::move(signedBy);
    request.outboundContentType = SocialLinkModel::k_contentType;
    request.body = SocialLinkModelFactory::Create(network, auth.Id, auth.Token)->ToJson();
    const auto route = RouteTo(RouteKeys::PutLinkOrUpdateSocialNetwork, MethodType::PUT,
                               playerUrl + "/social-link/" + SocialNetworkToString(network),
                               {std::string(SocialLinkModel::k_contentType)});
    const auto linking = Call<ResponseLinks>(route, std::move(request));
    co_return co_await linking;
}

// Like PutLink, it leaves m_links and the flags alone. The caller passes signedBy when playerUrl
// is not the current player's.
engine::Task<ResponseLinks> GMSocialService::Unlink(std::string playerUrl, SocialNetwork network,
                                                    std::shared_ptr<GMCAuthenticator> signedBy) {
    RouteRequest request;
    request.signedBy = std::move(signedBy);
    const auto route = RouteTo(RouteKeys::DeleteUnlinkSocial, MethodType::DELETE,
                               playerUrl + "/social-link/" + SocialNetworkToString(network));
    const auto unlinking = Call<ResponseLinks>(route, std::move(request));
    co_return co_await unlinking;
}

engine::Task<GmResponse> GMSocialService::UnlinkSocial(SocialNetwork network) {
    if (!IsOnline()) co_return GmResponse{ResponseType::Offline, "Offline"};
    const auto unlinking = Unlink(m_gameManagerService->Auth().PlayerUrl, network);
    const ResponseLinks response = co_await unlinking;
    if (response.WasError) co_return GmResponse{ResponseType::NetworkError, response.ErrorMessage};
    // Reached only when the backend has confirmed, so a failed request leaves the link noted as
    // before.
    NoteLink(network, false);
    co_return GmResponse{};
}

}  // namespace Velmora
