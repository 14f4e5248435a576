#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "backend/client/auth_data.h"
#include "backend/client/gm_config_provider.h"
#include "backend/transport/data_store.h"
#include "backend/transport/route_dispatcher.h"
#include "core/persistence/datastores/data_store_manager.h"
#include "core/persistence/player_prefs_utils.h"
#include "engine/base/event.h"
#include "engine/base/task.h"

namespace Velmora {

class ConnectivityService;
class ConsentRecords;
class GMChatService;
class GMClanService;
class GMClansLeaderboardsService;
class GMClientSettingsService;
class GMConsentService;
class GMGameDLCService;
class GMGiftService;
class GMInventoryService;
class GMLeaderboardService;
class GMLeaguesService;
class GMModerationService;
class GMPlayerDevicesService;
class GMPlayerProfileService;
class GMPlayerService;
class GMPlayerStateService;
class GMSocialService;
class GmContentEngineService;
class GmGiveawayService;
class GmPromoCodeService;
class PlayerStateRecord;
class TimeService;
struct GetRelinkingPlayersResult;

// Tells whether requests that need a session can be sent now.
class IOnlineAuthenticator {
public:
    virtual ~IOnlineAuthenticator() = default;
    virtual bool AuthenticatedAndOnline() const = 0;
};

// The root of the backend client: owns the session and all services, logs in, renews the session, and decides whether
// the client works offline. Lives as long as the game.
class GameManagerService : public IOnlineAuthenticator, public IBackendIdentity, public engine::Tracked {
public:
    // What the game keeps on this device and some services keep in step with the backend.
    struct Records {
        std::shared_ptr<PlayerStateRecord> playerState;
        ConsentRecords* consents = nullptr;
    };
    GameManagerService(const IGMConfigProvider& config, ConnectivityService& connectivityService,
                       TimeService& timeService, const Records& records);
    ~GameManagerService() override;

    // Resumes the stored session, or logs in for the first time. Whatever fails, the client then works offline. Calls
    // that come meanwhile share the attempt.
    engine::Task<ResponseType> Connect(bool forceOfflineMode = false);
    // Renews the session; calls that come meanwhile share the renewal and its result.
    engine::Task<ResponseType> FetchNewAccessToken();
    // Goes on as another player, with what the backend has of him. When he can't be reached, everything stays as it
    // was.
    engine::Task<ResponseType> SwitchPlayer(LoginModel login);
    // The same with what was gathered of him, as somebody has seen and chosen it.
    engine::Task<ResponseType> SwitchPlayerWithRemoteState(GetRelinkingPlayersResult player);
    // Forgets the player, and that this device was ever known.
    void Reset();
    void EnterOfflineMode() { m_dataStore.OfflineMode = true; }
    // For a player who waits: what is asked from now on has so many seconds to be answered, all together; fewer when
    // nobody seems to be there.
    void Hurry(double seconds = 10);
    // He waits no longer.
    void TakeTime() { m_routeDispatcher.TakeTime(); }

    // A player who has logged in since the game started.
    bool Authenticated() const;
    bool AuthenticatedAndOnline() const override;
    bool IsOffline() const { return m_dataStore.OfflineMode; }
    std::string Id() const override { return Auth().PlayerID; }
    std::string DeviceId() const { return Auth().DeviceID; }
    engine::Event<const std::string& /* player id */> OnIdChanged;
    // Between the two nothing of the old player may be sent.
    engine::Event<> OnSwitchingPlayer;
    engine::Event<bool /* as another player */> OnSwitchedPlayer;

    const IGMConfigProvider& GetConfigProvider() const { return m_configProvider; }
    // The stored identity. Every change needs CommitAuth.
    AuthData& Auth() { return m_persistentDataStore.Get<AuthData>(); }
    const AuthData& Auth() const { return m_persistentDataStore.Get<AuthData>(); }
    void CommitAuth() { m_persistentDataStore.Commit<AuthData>(); }
    const std::shared_ptr<GMCAuthenticator>& Authenticator() const { return m_gmAuth; }
    // What services of other parts send their requests with.
    RouteDispatcher& Dispatcher() { return m_routeDispatcher; }
    DataStore& Answers() { return m_dataStore; }
    std::string RemoteNotificationsToken;  // how the device is reached with notifications; may be empty

    std::shared_ptr<GMPlayerService> PlayerService;
    std::shared_ptr<GMPlayerDevicesService> PlayerDevicesService;
    std::shared_ptr<GMClientSettingsService> ClientSettingsService;
    std::shared_ptr<GMSocialService> SocialService;
    std::shared_ptr<GMInventoryService> InventoryService;
    std::shared_ptr<GMConsentService> ConsentService;
    std::shared_ptr<GMPlayerStateService> PlayerStateService;
    std::shared_ptr<GMPlayerProfileService> PlayerProfileService;
    std::shared_ptr<GMLeaderboardService> LeaderboardService;
    std::shared_ptr<GMLeaguesService> LeaguesService;
    std::shared_ptr<GMGameDLCService> GameDLCService;
    std::shared_ptr<GmContentEngineService> ContentEngineService;
    std::shared_ptr<GMGiftService> GiftService;
    std::shared_ptr<GMClanService> ClanService;
    std::shared_ptr<GMClansLeaderboardsService> ClansLeaderboardsService;
    std::shared_ptr<GMModerationService> ModerationService;
    std::shared_ptr<GMChatService> ChatService;
    std::shared_ptr<GmPromoCodeService> PromoCodeService;
    std::shared_ptr<GmGiveawayService> GiveawayService;

private:
    // In game_manager_services.cpp.
    void CreateServices(const Records& records);
    void FollowLinks(const std::vector<GenericLink>& links);
    void ResetServices();

    // While his identity lies there and can't be read, nobody may log in as somebody new.
    bool KnowsItself();
    engine::Task<ResponseType> ConnectOnline();
    engine::Task<ResponseType> LogIn();
    engine::Task<ResponseType> RenewSession();
    // Also for a device that was here before, whose session has ended for good. When its login leads to another player,
    // because this one came by a social account, or the backend has mixed them up, he begins there anew: what he has on
    // this device goes with him, and nobody's progress is replaced.
    engine::Task<ResponseType> PerformFirstLaunch();
    // None when he has to log in as a new device.
    engine::Task<std::optional<ResponseLinks>> LogInAsKnownDevice(LoginModel login);
    // None when the time is over before the answer has come; the next attempt goes on waiting for it.
    engine::Task<std::optional<ResponseLinks>> LogInAsNewDevice(LoginModel login);
    engine::Task<ResponseType> FetchPlayer();
    ResponseType GoOffline();
    engine::Task<ResponseType> ChangeIdentity(LoginModel login);
    void TakeSession(const std::string& id, const std::string& secret, const std::string& token,
                     const DateTime& expires);
    // Addresses come from outside: a broken one is logged.
    bool RegisterRoute(RouteKeys key, const std::string& url, std::string_view accepted);
    void RegisterNewSessionRoute();

    const IGMConfigProvider& m_configProvider;
    ConnectivityService& m_connectivityService;
    TimeService& m_timeService;
    mutable DataStoreManager m_persistentDataStore;
    DataStore m_dataStore;
    std::shared_ptr<GMCAuthenticator> m_gmAuth;
    RouteDispatcher m_routeDispatcher;
    engine::Task<ResponseType> m_connecting;
    engine::Task<ResponseType> m_renewal;
    engine::Task<ResponseLinks> m_firstLogin;
    bool m_isSwitching = false;   // to a player who is known
    bool m_mayBeginAnew = false;  // never in the middle of a session: progress would change under the player's hands
};

}  // namespace Velmora
