/*
 * Logs the player in and keeps his identity: AuthData for the next start, the authenticator for
 * the requests of this one. Connect leads through ConnectOnline to LogIn, which renews a stored
 * session or logs the device in, and then to FetchPlayer, which ends the offline mode. Renewals
 * that requests ask for take the same path as those of the login. ChangeIdentity runs it all with
 * another player's data and puts the old data back if that fails. What can't be completed ends in
 * offline mode, with the stored identity kept.
 */
#include "backend/client/game_manager_service.h"

#include "backend/client/gm_player_devices_service.h"
#include "backend/client/gm_player_service.h"
#include "backend/inventory/gm_inventory_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/backend_log.h"
#include "backend/transport/connectivity_service.h"

namespace Velmora {

namespace {

// A task that was never started isn't valid, and a finished one doesn't count, so in both cases
// the caller starts a new one.
bool IsRunning(const engine::Task<ResponseType>& task) { return task.IsValid() && !task.IsDone(); }

void ValidateConfig(const IGMConfigProvider& config) {
    IAssertProvider& check = BackendLog().Assert();
    check.IsFalse(config.GameCode().empty(), "No GameCode Provided");
    check.IsFalse(config.ClientVersion().empty(), "No Client Version provided");
    check.IsFalse(config.DefaultLanguage().empty(), "No default language provided");
    check.IsFalse(config.Scale().empty(), "No content scale provided");
}

}  // namespace

GameManagerService::GameManagerService(const IGMConfigProvider& config, ConnectivityService& connectivityService,
                                       TimeService& timeService, const Records& records)
    : m_configProvider(config),
      m_connectivityService(connectivityService),
      m_timeService(timeService),
      m_gmAuth(std::make_shared<GMCAuthenticator>([this] { return FetchNewAccessToken(); }, config.GameCode())),
      m_routeDispatcher(m_gmAuth, &connectivityService) {
    ValidateConfig(config);
    m_persistentDataStore.RegisterDeviceStorage<AuthData>();
    m_routeDispatcher.UtcNow = [&timeService] { return timeService.UtcNow(); };
    CreateServices(records);
}

GameManagerService::~GameManagerService() = default;

// Tells only that all four parts are there. Whether the token has expired isn't looked at.
bool GameManagerService::Authenticated() const {
    return !Id().empty() && !m_gmAuth->SessionId().empty() && !m_gmAuth->SessionSecret().empty() &&
           !m_gmAuth->SessionToken().empty();
}

bool GameManagerService::AuthenticatedAndOnline() const {
    return m_connectivityService.ConnectionStatus() && !IsOffline() && Authenticated();
}

ResponseType GameManagerService::GoOffline() {
    m_dataStore.PlayerID = Id();
    m_dataStore.OfflineMode = true;
    return ResponseType::Offline;
}

void GameManagerService::Hurry(double seconds) {
    constexpr double k_longestSilence = 3, k_longestSilenceAgain = 1;
    m_routeDispatcher.Hurry(seconds, m_connectivityService.ReachesNobody() ? k_longestSilenceAgain : k_longestSilence);
}

bool GameManagerService::KnowsItself() {
    // An unreadable file gets a second chance here, because it may be readable by now. If it still
    // isn't, Connect stays offline instead of logging in without the stored identity.
    if (m_persistentDataStore.StateOf<AuthData>() == engine::FileState::Unreadable)
        m_persistentDataStore.RegisterDeviceStorage<AuthData>();
    return m_persistentDataStore.StateOf<AuthData>() != engine::FileState::Unreadable;
}

engine::Task<ResponseType> GameManagerService::Connect(bool forceOfflineMode) {
    if (forceOfflineMode || !Routes::HasBackend() || !m_connectivityService.ConnectionStatus()) co_return GoOffline();
    // The backend would take him for a new one.
    if (!KnowsItself()) co_return GoOffline();
    // Callers that come while a login runs share it, so two of them can't write different sessions
    // into the same AuthData.
    if (!IsRunning(m_connecting)) m_connecting = ConnectOnline();
    const auto connecting = m_connecting;
    co_return co_await connecting;
}

engine::Task<ResponseType> GameManagerService::ConnectOnline() {
    // Only a login from here may give up a known device and begin as a new one. Renewals at other
    // times may not, and neither may a change of player, so the flag is taken back on every way
    // out.
    m_mayBeginAnew = !m_isSwitching;
    try {
        const auto loggingIn = LogIn();
        const ResponseType result = co_await loggingIn;
        m_mayBeginAnew = false;
        // SessionUnrecoverable is passed on as it is, since LogIn has already gone offline for it.
        // Other failures become Offline below.
        if (result == ResponseType::Success || result == ResponseType::SessionUnrecoverable) co_return result;
        BackendLog().WarnFormat("result: {0}", engine::EnumName(result));
    } catch (const std::exception& error) { BackendLog().Error("Connect Error: ", &error); }
    m_mayBeginAnew = false;
    co_return GoOffline();
}

engine::Task<ResponseType> GameManagerService::LogIn() {
    m_gmAuth->SetSessionId(Auth().SessionID);
    m_gmAuth->SetSessionSecret(Auth().SessionSecret);
    const bool resumes = Auth().HasSession();
    // The renewal is sent over this route, so it has to exist before FetchNewAccessToken is
    // called.
    if (resumes) RegisterNewSessionRoute();
    const auto entering = resumes ? FetchNewAccessToken() : PerformFirstLaunch();
    const ResponseType entered = co_await entering;
    // A session that can't be renewed is one attempt lost, no more.
    if (entered != ResponseType::Success) co_return ResponseType::NetworkError;
    if (m_gmAuth->SessionId().empty() || m_gmAuth->SessionSecret().empty()) {
        BackendLog().Fatal(
            "Player URL has not been saved locally, this is needed for API operation, state will be permanently "
            "disconnected");
        GoOffline();
        co_return ResponseType::SessionUnrecoverable;
    }
    const auto fetching = FetchPlayer();
    const ResponseType fetched = co_await fetching;
    // The login has taken the token along.
    if (fetched == ResponseType::Success && resumes && !RemoteNotificationsToken.empty())
        PlayerDevicesService->PutDevicesAsync(RemoteNotificationsToken).Forget();
    co_return fetched;
}

engine::Task<ResponseType> GameManagerService::FetchPlayer() {
    const auto fetching = PlayerService->GetPlayer();
    const ResponseLinks response = co_await fetching;
    const auto player = response.Model<PlayerModel>();
    if (response.WasError || !player || player->playerId.empty()) {
        BackendLog().Error("Connect Error: " + response.ErrorMessage);
        co_return ResponseType::NetworkError;
    }
    if (player->playerId != Auth().PlayerID) {
        // Whom the login named is the one who plays here. Nobody would find him again under another's name.
        BackendLog().Error("Connect Error: the backend answers with another player than the one who has logged in");
        co_return ResponseType::NetworkError;
    }
    // The id is set and announced while the offline mode still holds, so that services know the
    // player before they may send.
    m_dataStore.PlayerID = player->playerId;
    OnIdChanged(player->playerId);
    // From here on services may send.
    m_dataStore.OfflineMode = false;
    FollowLinks(response.links);
    co_return ResponseType::Success;
}

engine::Task<ResponseType> GameManagerService::FetchNewAccessToken() {
    // Several requests may find the token expired at once. They all get the same task, and the
    // session is renewed a single time.
    if (!IsRunning(m_renewal)) m_renewal = RenewSession();
    return m_renewal;
}

engine::Task<ResponseType> GameManagerService::RenewSession() {
    // Kept because ChangeIdentity can put in another session while the request is under way. A
    // late answer for the old one must not overwrite it.
    const std::string renewed = m_gmAuth->SessionId();
    const auto sending = PlayerService->PutNewSession();
    const ResponseLinks response = co_await sending;
    if (response.WasError) {
        // Only 401 means that the session is refused. After other errors it is kept, and a later
        // attempt can still renew it.
        if (response.StatusCode != 401) {
            BackendLog().Error(response.ErrorMessage);
            co_return ResponseType::NetworkError;
        }
        // The session has ended for good, but the device is still known.
        const auto beginning = PerformFirstLaunch();
        co_return co_await beginning;
    }
    const auto session = response.Model<SessionModel>();
    // Another player may have taken over meanwhile.
    if (!session || m_gmAuth->SessionId() != renewed) co_return ResponseType::NetworkError;
    TakeSession(session->sessionId, session->sessionSecret, session->sessionToken, session->sessionExpires);
    if (const std::string* player = FindLink(response.links, "player"))
        RegisterRoute(RouteKeys::GetPlayer, *player, PlayerModel::k_contentType);
    // During a change of player the new session stays in memory, so that the old identity can be
    // restored.
    if (!m_isSwitching) CommitAuth();
    co_return ResponseType::Success;
}

engine::Task<ResponseType> GameManagerService::PerformFirstLaunch() {
    LoginModel login;
    login.platform = VendorToPlatformString(m_configProvider.Vendor());
    login.version = m_configProvider.ClientVersion();
    login.gameCode = m_configProvider.GameCode();
    login.deviceToken = RemoteNotificationsToken;
    login.utcOffset = GMPlayerDevicesService::LocalUtcOffset();
    std::optional<ResponseLinks> response;
    if (!Auth().DeviceID.empty()) {
        const auto returning = LogInAsKnownDevice(login);
        response = co_await returning;
    }
    // Not an else: LogInAsKnownDevice may clear DeviceID and return nothing, and then the login is
    // sent again from here. It had its own copy of the model, so this one still names no device.
    if (Auth().DeviceID.empty()) {
        const auto beginning = LogInAsNewDevice(login);
        response = co_await beginning;
    }
    if (!response) co_return ResponseType::NetworkError;
    if (response->WasError) {
        BackendLog().ErrorFormat("{0} - {1}", response->StatusCode, response->ErrorMessage);
        co_return ResponseType::NetworkError;
    }
    const auto answer = response->Model<LoginModel>();
    // From here on playerId is known to hold a value, which the dereferences below rely on.
    if (!answer || answer->playerId.value_or("").empty()) co_return ResponseType::NetworkError;
    for (const GenericLink& link : response->links) {
        // The link is kept as PlayerUrl only if the route could be made from it.
        if (link.rel != "self") BackendLog().Info(link.ToString());
        else if (RegisterRoute(RouteKeys::GetPlayer, link.href, PlayerModel::k_contentType))
            Auth().PlayerUrl = link.href;
    }
    // Missing session parts become empty strings. LogIn finds them afterwards and reports
    // SessionUnrecoverable.
    TakeSession(answer->sessionId.value_or(""), answer->sessionSecret.value_or(""), answer->sessionToken.value_or(""),
                answer->sessionExpires);
    // An answer that names no device means the one that asked.
    if (answer->deviceId) {
        Auth().DeviceID = *answer->deviceId;
        Auth().DeviceSecret = answer->deviceSecret.value_or("");
    }
    // Has to be compared before PlayerID is overwritten below. At the very first login the stored
    // id is empty, so it differs too and the same clearing takes place.
    if (Auth().PlayerID != *answer->playerId) {
        // The accounts that were linked are the other player's, and so are the goods that the backend has confirmed.
        Auth().FacebookLinked = Auth().FacebookLimitedLinked = Auth().AppleLinked = false;
        InventoryService->ForgetBackend();
    }
    Auth().PlayerID = *answer->playerId;
    if (!m_isSwitching) CommitAuth();
    OnIdChanged(Auth().PlayerID);
    // The path contains the id: for "p1" it is "/session/p1". It must be made anew once PlayerID
    // has changed.
    RegisterNewSessionRoute();
    co_return ResponseType::Success;
}

engine::Task<std::optional<ResponseLinks>> GameManagerService::LogInAsKnownDevice(LoginModel login) {
    login.deviceId = Auth().DeviceID;
    login.deviceSecret = Auth().DeviceSecret;
    const auto sending = PlayerService->Login(login);
    const ResponseLinks response = co_await sending;
    AuthData& auth = Auth();
    const auto answer = response.Model<LoginModel>();
    const std::string player = answer ? answer->playerId.value_or("") : "";
    // An answer without a player is returned unchanged, and PerformFirstLaunch judges it. The same
    // goes for one that names the expected player, or any player while none is stored.
    if (player.empty() || auth.PlayerID.empty() || player == auth.PlayerID) co_return response;
    constexpr const char* k_warning = "This device's login leads to another player than the one who plays here";
    if (!m_mayBeginAnew) co_return BuildErrorResponse<ResponseLinks>(response.StatusCode, k_warning);
    BackendLog().Warn(k_warning);
    // The id and its secret go together. The empty id is what makes PerformFirstLaunch go on with
    // a new device.
    auth.DeviceID = auth.DeviceSecret = "";
    co_return std::nullopt;
}

engine::Task<std::optional<ResponseLinks>> GameManagerService::LogInAsNewDevice(LoginModel login) {
    // A first login that is still unanswered is taken up again instead of sending a second one,
    // which could make a second player of the same person.
    if (!m_firstLogin.IsValid()) {
        // Who can't keep what the answer tells would be somebody new again next time.
        if (!m_persistentDataStore.Commit<AuthData>() || !engine::PlayerFiles::WriteDue()) co_return std::nullopt;
        m_firstLogin = PlayerService->Login(login);
    }
    const auto answering = m_firstLogin;
    // Whether there is a hurry is noted once, at the start. A login that began without one waits
    // for its answer, even if somebody hurries later.
    const auto isOver = engine::Until([this, answering, isHurried = m_routeDispatcher.IsHurrying()] {
        return answering.IsDone() || (isHurried && m_routeDispatcher.IsTooLate());
    });
    co_await isOver;
    // Too late for this attempt, but the task stays in m_firstLogin. The next attempt takes its
    // answer, even if that arrived in between.
    if (!answering.IsDone()) co_return std::nullopt;
    // Emptied once answered, so that a later login as a new device sends its own request.
    m_firstLogin = {};
    co_return answering.Result();
}

void GameManagerService::TakeSession(const std::string& id, const std::string& secret, const std::string& token,
                                     const DateTime& expires) {
    // The token and its expiry live only in the authenticator. AuthData keeps the id and the
    // secret, with which LogIn gets a new token at the next start.
    m_gmAuth->SetSession(id, secret, token, expires);
    Auth().SessionID = id;
    Auth().SessionSecret = secret;
}

void GameManagerService::RegisterNewSessionRoute() {
    m_routeDispatcher.Add(RouteKeys::PutNewSession, MethodType::PUT, "/session/" + Id(), AuthType::NewSession,
                          {std::string(SessionModel::k_contentType)});
}

bool GameManagerService::RegisterRoute(RouteKeys key, const std::string& url, std::string_view accepted) {
    // A link that can't be used costs its route and not the login: the exception ends here and
    // becomes false.
    try {
        m_routeDispatcher.RouteList.AddFromUrl(key, MethodType::GET, url, AuthType::SessionAuth,
                                               {std::string(accepted)});
        return true;
    } catch (const std::invalid_argument& error) {
        BackendLog().ErrorFormat("{0}: {1}", engine::EnumName(key), error.what());
        return false;
    }
}

engine::Task<ResponseType> GameManagerService::ChangeIdentity(LoginModel login) {
    // A login still running would write its answer into the AuthData that is exchanged below, so
    // it has to end first.
    if (IsRunning(m_connecting)) {
        const auto connecting = m_connecting;
        co_await connecting;
    }
    OnSwitchingPlayer.Raise();
    const AuthData before = Auth();
    // AuthData doesn't contain the token and its expiry, so they are saved separately for the way
    // back.
    const std::string tokenBefore = m_gmAuth->SessionToken();
    const DateTime expiryBefore = m_gmAuth->SessionExpiry;
    const bool wasOffline = IsOffline();

    // With what the login says of the device he is found again when his session has ended.
    AuthData next(login);
    // Id and secret are taken over as a pair, since one is of no use with the other's counterpart.
    if (next.DeviceID.empty()) {
        next.DeviceID = before.DeviceID;
        next.DeviceSecret = before.DeviceSecret;
    }
    // Not stored yet: after a kill this device's progress would take the place of his.
    Auth() = next;
    m_isSwitching = true;
    const auto connecting = Connect();
    const ResponseType result = co_await connecting;
    m_isSwitching = false;
    // A success for anybody but the requested player counts as a failure, and everything from
    // before is put back.
    if (result == ResponseType::Success && Id() == next.PlayerID) co_return result;
    const bool wasSomebodyElse = result == ResponseType::Success;
    Auth() = before;
    CommitAuth();
    m_gmAuth->SetSession(before.SessionID, before.SessionSecret, tokenBefore, expiryBefore);
    // The route still carries the other player's id, so it is made again after Auth() has been
    // restored.
    RegisterNewSessionRoute();
    m_dataStore.PlayerID = before.PlayerID;
    // A failed Connect has switched to offline mode. Who was online before the attempt is so
    // again.
    m_dataStore.OfflineMode = wasOffline;
    // A success has already announced the wrong id, so the old one is announced again.
    if (wasSomebodyElse) OnIdChanged(before.PlayerID);
    co_return wasSomebodyElse ? ResponseType::NetworkError : result;
}

void GameManagerService::Reset() {
    m_persistentDataStore.Delete<AuthData>();
    m_persistentDataStore.RegisterDeviceStorage<AuthData>();
    ResetServices();
    // Cleared last, so the services are reset while the old id is still there.
    m_dataStore.PlayerID.clear();
}

}  // namespace Velmora
