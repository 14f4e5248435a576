/*
 * Describes the records for a player's saved state and public profile, both of which carry the
 * game's own content as raw JSON in data. Reading and writing use separate records, since an
 * answer holds more than the game sends, such as bans, name changes and the time of the last
 * update.
 */
#pragma once

#include <cstdint>
#include <string>

#include "backend/transport/responses.h"

namespace Velmora {

struct PlayerStateGetModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-state.state.v1+json";

    engine::JsonValue data;
    std::string last_modified;
    // Left out of DESCRIBE on purpose, so it is neither read from the answer nor written out;
    // whoever needs it must fill it in after reading.
    std::string digest;  // of the data; no part of the answer
    DESCRIBE(PlayerStateGetModel, (), data, last_modified)
};
struct PlayerStatePutModel {
    // Taken from the record for reading, so that a new version of the media type there applies to
    // writing as well.
    static constexpr std::string_view k_contentType = PlayerStateGetModel::k_contentType;
    using Naming = HyphenatedNamingStrategy;

    engine::JsonValue data;
    DESCRIBE(PlayerStatePutModel, (), data)
};

struct PutPlayerProfileRequest {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-profiles.profile.v1+json";
    using Naming = HyphenatedNamingStrategy;

    engine::JsonValue data;
    DESCRIBE(PutPlayerProfileRequest, (), data)
};
// One shape for three separate bans in GetPlayerProfileResponse: chat, custom name and reports.
struct BanModel {
    using Naming = HyphenatedNamingStrategy;

    std::string expireAt, id, updatedAt;
    DESCRIBE(BanModel, (), expireAt, id, updatedAt)
};
struct ClanNameChangedModel {
    using Naming = HyphenatedNamingStrategy;

    std::string clanId, id, updatedAt;
    DESCRIBE(ClanNameChangedModel, (), clanId, id, updatedAt)
};
struct PlayerNameChangedModel {
    using Naming = HyphenatedNamingStrategy;

    std::string id, updatedAt;
    DESCRIBE(PlayerNameChangedModel, (), id, updatedAt)
};
struct GetPlayerProfileResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.player-profiles.profile.v3+json";
    using Naming = HyphenatedNamingStrategy;

    // None means that the answer held no such ban. Test the optional before reading expireAt,
    // which is text and has to be parsed before it can be compared with a time.
    std::optional<BanModel> chatBan;
    std::optional<ClanNameChangedModel> clanNameChanged;
    std::optional<BanModel> customNameBan;
    engine::JsonValue data;
    bool flagged = false;
    std::optional<PlayerNameChangedModel> playerNameChanged;
    std::optional<BanModel> reportBan;
    std::uint64_t updated_at = 0;
    std::string clanId, clanName;
    DESCRIBE(GetPlayerProfileResponse, (BaseResponse), chatBan, clanNameChanged, customNameBan, data, flagged,
             playerNameChanged, reportBan, updated_at, clanId, clanName)
};
struct PutPlayerProfileResponse : BaseResponse {
    using Naming = HyphenatedNamingStrategy;

    std::uint64_t updatedAt = 0;
    DESCRIBE(PutPlayerProfileResponse, (BaseResponse), updatedAt)
};
struct DeletePlayerProfileResponse : BaseResponse {
    DESCRIBE(DeletePlayerProfileResponse, (BaseResponse))
};

}  // namespace Velmora
