/*
 * Fills the identity record from a login's answer, with empty texts for what the answer lacks.
 */
#include "backend/client/auth_data.h"

#include "backend/models/session_models.h"
#include "backend/transport/routes.h"

namespace Velmora {

// Without a player id PlayerUrl is still not empty, so test PlayerID instead.
AuthData::AuthData(const LoginModel& login)
    : PlayerUrl(UrlOf(login.playerId.value_or(""))),
      PlayerID(login.playerId.value_or("")),
      SessionID(login.sessionId.value_or("")),
      SessionSecret(login.sessionSecret.value_or("")),
      DeviceID(login.deviceId.value_or("")),
      DeviceSecret(login.deviceSecret.value_or("")) {}

std::string AuthData::UrlOf(const std::string& playerId) { return Routes::HttpDomain() + "/players/" + playerId; }

}  // namespace Velmora
