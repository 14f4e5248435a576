#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "backend/models/social_models.h"
#include "core/persistence/datastores/data_store_base.h"
#include "core/utils/date_time.h"

namespace Velmora {

struct LoginModel;

// A social account that the player has chosen for this device's progress, and that the backend hasn't given him yet.
struct AwaitedAccount {
    SocialNetwork Network = SocialNetwork::Facebook;
    std::string Id, Token;                         // what proves there who he is
    std::string OtherPlayerID, OtherSessionToken;  // whose it was
    bool IsFree = false;                           // the other player has let it go; whoever has it now took it later
    DESCRIBE(AwaitedAccount, (), Network, Id, Token, OtherPlayerID, OtherSessionToken, IsFree)
};

// Who the player and this device are at the backend, and how to renew the session. There is one record, in the client
// root's store manager; change it there and commit. Texts are empty before the first login.
class AuthData : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.GameManager.PersistentData.AuthData";

    AuthData() = default;
    // The player that a login returned; nothing is known of his links.
    explicit AuthData(const LoginModel& login);

    // A session that can be renewed.
    bool HasSession() const { return !SessionID.empty() && !PlayerID.empty() && !SessionSecret.empty(); }
    static std::string UrlOf(const std::string& playerId);

    std::string PlayerUrl, PlayerID;
    std::string SessionID, SessionSecret;
    std::string DeviceID, DeviceSecret;  // from the first login of this device
    bool FacebookLinked = false, FacebookLimitedLinked = false, AppleLinked = false;
    std::optional<AwaitedAccount> Awaited;
    DESCRIBE(AuthData, (), PlayerUrl, PlayerID, SessionID, SessionSecret, DeviceID, DeviceSecret, FacebookLinked,
             FacebookLimitedLinked, AppleLinked, Awaited)
};

// What this device knows of the backend's inventory.
class InventoryData : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.GameManager.PersistentData.InventoryData";

    std::int64_t InventoryVersion = 0;
    DateTime LastSyncTime;
    bool HasBeenFetched = false;
    DESCRIBE(InventoryData, (), InventoryVersion, LastSyncTime, HasBeenFetched)
};

}  // namespace Velmora
