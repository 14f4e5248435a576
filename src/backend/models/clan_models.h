/*
 * Describes the JSON of the clan service: clans, their members, requests to join, and gift
 * requests. In most cases a DataModel holds the fields, and a Model around it puts them under data
 * and names the content type. DESCRIBE lists the members for the mapping, so a new field belongs
 * there as well. Where HyphenatedNamingStrategy is set, a member such as maxMembers is called
 * max-members in the JSON.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "backend/transport/responses.h"
#include "core/utils/date_time.h"

namespace Velmora {

struct ClanDataModel {
    using Naming = HyphenatedNamingStrategy;

    // None for a player who isn't banned.
    std::optional<DateTime> PlayerBanEndTime() const;

    std::string description;
    bool flagged = false;
    std::string gameCode, id, image, language, locale;
    int maxMembers = 0, minimumLevel = 0;
    bool myClan = false;
    std::string name;
    int numMembers = 0;
    std::string owner;
    // Comes separately from playerBanEndTime. PlayerBanEndTime() doesn't look at this flag, so a
    // ban without an end is seen only here.
    bool playerBanned = false;
    std::optional<std::uint64_t> playerBanEndTime;  // seconds since 1970
    bool requireApproval = false;
    int score = 0;
    std::string type;
    int weeklyHelps = 0;
    DESCRIBE(ClanDataModel, (), description, flagged, gameCode, id, image, language, locale, maxMembers, minimumLevel,
             myClan, name, numMembers, owner, playerBanned, playerBanEndTime, requireApproval, score, type, weeklyHelps)
};
struct ClanModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.clan.v1+json";

    ClanDataModel data;
    DESCRIBE(ClanModel, (), data)
};
struct ClanListModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.clan-list.v1+json";

    // Each clan keeps its own data wrapper, so a name is at data[0].data.name. The lists of
    // assignments and requests below hold their DataModels directly, as in data[0].clan.
    std::vector<ClanModel> data;
    DESCRIBE(ClanListModel, (), data)
};

// A player's place in a clan.
struct ClanAssignmentDataModel {
    using Naming = HyphenatedNamingStrategy;

    struct PlayerProfileModel {
        // Kept as raw JSON, so whoever reads it must check its shape.
        engine::JsonValue data;
        bool flagged = false;
        DESCRIBE(PlayerProfileModel, (), data, flagged)
    };
    std::string id, clan, player;
    bool isOwner = false, isFirstClan = false;
    int joinedAt = 0;
    PlayerProfileModel playerProfile;
    std::string type;
    int weeklyHelps = 0;
    DESCRIBE(ClanAssignmentDataModel, (), id, clan, player, isOwner, isFirstClan, joinedAt, playerProfile, type,
             weeklyHelps)
};
struct ClanAssignmentModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.clan-assignment.v1+json";

    ClanAssignmentDataModel data;
    DESCRIBE(ClanAssignmentModel, (), data)
};
struct ClanAssignmentListModel {
    // The list is at v2 while a single assignment is at v1; the two versions change independently.
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.clan-assignment-list.v2+json";

    std::vector<ClanAssignmentDataModel> data;
    DESCRIBE(ClanAssignmentListModel, (), data)
};

// A player's wish to join a clan.
struct ClanRequestDataModel {
    using Naming = HyphenatedNamingStrategy;

    std::string id, clan, requester, type;
    DESCRIBE(ClanRequestDataModel, (), id, clan, requester, type)
};
struct ClanRequestModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.clan-request.v1+json";

    ClanRequestDataModel data;
    DESCRIBE(ClanRequestModel, (), data)
};
struct ClanRequestListModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.clan-request-list.v1+json";

    std::vector<ClanRequestDataModel> data;
    DESCRIBE(ClanRequestListModel, (), data)
};
// Has the same fields as ClanAssignmentDataModel::PlayerProfileModel, and can print itself as part
// of a request.
struct RequesterProfileDataModel {
    engine::JsonValue data;
    bool flagged = false;
    std::string ToString() const;
    DESCRIBE(RequesterProfileDataModel, (), data, flagged)
};
// A ClanRequestDataModel with the requester's profile added, so that the player can be shown
// without asking for the profile separately.
struct PlayerRequestDataModel {
    using Naming = HyphenatedNamingStrategy;

    std::string clan, id, requester;
    RequesterProfileDataModel requesterProfile;
    std::string type;
    std::string ToString() const;
    DESCRIBE(PlayerRequestDataModel, (), clan, id, requester, requesterProfile, type)
};
struct ClanRequestsByPlayerModel : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.player-request-list.v1+json";

    std::vector<PlayerRequestDataModel> data;
    // Naming BaseResponse here maps its described members along with data.
    DESCRIBE(ClanRequestsByPlayerModel, (BaseResponse), data)
};

// Founds or changes a clan; what is none stays as it is.
struct ClanPostModel {
    // A general type that ClansGenericRequestModel uses too, so it doesn't tell which of the two a
    // body is.
    static constexpr std::string_view k_contentType = "application/vnd.api+json";
    using Naming = HyphenatedNamingStrategy;

    // An empty string is a value and differs from none: an empty description is a change, a
    // missing one isn't.
    std::optional<std::string> name, description, language, locale, image;
    std::optional<bool> requireApproval;
    // Has no none, unlike the others. It is 0 unless set, so a caller that changes only the name
    // has to fill in the clan's present level, too.
    int minimumLevel = 0;
    DESCRIBE(ClanPostModel, (), name, description, language, locale, image, requireApproval, minimumLevel)
};
// Has no fields; it gives requests that have nothing to say a body and a content type.
struct ClansGenericRequestModel {
    static constexpr std::string_view k_contentType = "application/vnd.api+json";
    DESCRIBE(ClansGenericRequestModel, ())
};

// --- gifts that members ask each other for

struct PostGiftRequestModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.clan-gift-request.v2+json";

    // Without a naming strategy the members go out as written, as max_contributors and gift_data.
    // The answer below spells the same data gift-data, so the two can't share a struct.
    struct Attributes {
        int max_contributors = 0;
        engine::JsonValue gift_data;
        DESCRIBE(Attributes, (), max_contributors, gift_data)
    };
    struct Data {
        Attributes attributes;
        DESCRIBE(Data, (), attributes)
    };
    Data data;
    // The backend has always got these, too.
    bool WasError = false;
    // These three lines are written with capitals because their names go out unchanged; renaming a
    // member would change the JSON.
    int StatusCode = 0;
    engine::JsonValue ResponseContentType, ErrorMessage, Headers;
    DESCRIBE(PostGiftRequestModel, (), data, WasError, StatusCode, ResponseContentType, ErrorMessage, Headers)
};
struct GetGiftRequestDataModel {
    using Naming = HyphenatedNamingStrategy;

    // Needs its own Naming: a nested struct doesn't take over the alias of the struct around it,
    // and contributorCount would no longer match contributor-count.
    struct Attributes {
        using Naming = HyphenatedNamingStrategy;

        std::string clanId;
        int contributorCount = 0;
        std::vector<std::string> contributors;
        std::uint64_t createdAt = 0;
        engine::JsonValue giftData;
        std::string playerId;
        DESCRIBE(Attributes, (), clanId, contributorCount, contributors, createdAt, giftData, playerId)
    };
    Attributes attributes;
    std::string id, type;
    std::vector<GenericLink> links;
    DESCRIBE(GetGiftRequestDataModel, (), attributes, id, type, links)
};
struct GetGiftRequestModel : BaseResponse {
    // Taken from the request, so that sending and reading a single gift request move to a new
    // version together.
    static constexpr std::string_view k_contentType = PostGiftRequestModel::k_contentType;

    GetGiftRequestDataModel data;
    std::vector<GenericLink> links;
    DESCRIBE(GetGiftRequestModel, (BaseResponse), data, links)
};
struct GetListOfGiftRequestsModel : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.clans.clan-gift-request-list.v2+json";

    // The same entries as in the answer for one request. Each brings its own links, apart from
    // those of the whole list below.
    std::vector<GetGiftRequestDataModel> data;
    std::vector<GenericLink> links;
    DESCRIBE(GetListOfGiftRequestsModel, (BaseResponse), data, links)
};

}  // namespace Velmora
