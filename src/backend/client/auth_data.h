#pragma once

#include <cstdint>
#include <string>

#include "core/persistence/datastores/data_store_base.h"
#include "core/utils/date_time.h"

namespace Velmora {

struct LoginModel;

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
    DESCRIBE(AuthData, (), PlayerUrl, PlayerID, SessionID, SessionSecret, DeviceID, DeviceSecret, FacebookLinked,
             FacebookLimitedLinked, AppleLinked)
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
