/*
 * Describes the records for logging in, keeping a session and registering a device, along with the
 * client's settings. LoginModel goes both ways: the game sends what it knows of itself and reads
 * its player and session from the same fields. Those values are secrets in part, so take care
 * where a filled record is written out.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/transport/responses.h"
#include "backend/transport/wire_record.h"
#include "core/utils/date_time.h"

namespace Velmora {

// What the game sends to log in, and what it gets back: who it is from now on, and its session.
struct LoginModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.players.login.v1+json";
    // These are the hyphenated names of the wire and not the members' names: deviceId appears as
    // device-id. An optional field that should be left out when it is none must be listed here in
    // that form.
    static constexpr WireRules k_wire{.omittedWhenNone =
                                          "device-id device-secret player-id session-id session-secret session-token"};
    using Naming = HyphenatedNamingStrategy;

    std::optional<std::string> Href;  // from the answer's link to itself
    std::string gameCode, version, platform;
    // Optional so that an unknown device can be told from one with empty text; together with the
    // list in k_wire, a none is omitted from the message.
    std::optional<std::string> deviceId, deviceSecret;
    std::string deviceToken, utcOffset;
    std::optional<std::string> playerId, sessionId, sessionSecret, sessionToken;
    DateTime sessionExpires;
    DESCRIBE(LoginModel, (), Href, gameCode, version, platform, deviceId, deviceSecret, deviceToken, utcOffset,
             playerId, sessionId, sessionSecret, sessionToken, sessionExpires)
};

struct SessionModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.players.session.v1+json";
    using Naming = HyphenatedNamingStrategy;

    // Plain strings, unlike the optional ones in LoginModel, so a missing value can't be told from
    // an empty one here.
    std::string Href, sessionToken, sessionSecret, sessionId;
    DateTime sessionExpires;
    DESCRIBE(SessionModel, (), Href, sessionToken, sessionSecret, sessionId, sessionExpires)
};

struct PlayerModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.players.player.v2+json";
    using Naming = HyphenatedNamingStrategy;

    std::string Href, playerId, gameCode;
    DESCRIBE(PlayerModel, (), Href, playerId, gameCode)
};

struct OfflineSessionModel {
    using Naming = HyphenatedNamingStrategy;

    std::vector<std::string> offlineSessions;
    DESCRIBE(OfflineSessionModel, (), offlineSessions)
};

// The device and how to reach it with notifications.
struct DevicesModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.devices.device.v2+json";
    using Naming = HyphenatedNamingStrategy;

    std::string token, deviceSecret, utcOffset;
    DESCRIBE(DevicesModel, (), token, deviceSecret, utcOffset)
};
struct DevicesResponse : BaseResponse {
    using Naming = HyphenatedNamingStrategy;

    std::string platform, utcOffset, token;
    DESCRIBE(DevicesResponse, (BaseResponse), platform, utcOffset, token)
};

struct ClientSettingsModel : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.settings.setting.v1+json";

    // Raw JSON, so new settings need no change to this record.
    engine::JsonValue data;
    DESCRIBE(ClientSettingsModel, (BaseResponse), data)
};

}  // namespace Velmora
