/*
 * Describes the JSON for gifts between players: sending one to several recipients, the answer to
 * that, the list of gifts that wait, and the answer to collecting one. The payload that is sent
 * and the gift_data that arrives are raw JSON, so their shape is up to the game's code on both
 * ends. Spelling differs: sending uses hyphens, the waiting list underscores.
 */
#pragma once

#include <string>
#include <vector>

#include "backend/transport/responses.h"

namespace Velmora {

// Sends a gift to other players.
struct GiftCreateAssignmentsModel {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.gifts.assigned-list.v2+json";
    using Naming = HyphenatedNamingStrategy;

    std::vector<std::string> recipients;
    std::string platform;
    engine::JsonValue payload;
    DESCRIBE(GiftCreateAssignmentsModel, (), recipients, platform, payload)
};
struct GiftAssignmentsCreatedResponse : BaseResponse {
    // Follows the request's v2, while the list of waiting gifts below is at v3; the two must not
    // be mixed up.
    static constexpr std::string_view k_contentType = GiftCreateAssignmentsModel::k_contentType;
    using Naming = HyphenatedNamingStrategy;

    struct CreatedGiftAssignmentDataModel {
        using Naming = HyphenatedNamingStrategy;

        std::string id, playerId;
        bool collected = false;
        // A map from name to address text here, but a list of GenericLink in the gifts that wait,
        // so code for one doesn't fit the other.
        engine::OrderedMap<std::string, std::string> links;
        DESCRIBE(CreatedGiftAssignmentDataModel, (), id, playerId, collected, links)
    };
    // Recipients can be reported here while others got their gift, so an answer may be a partial
    // success.
    std::vector<std::string> notFound;
    std::vector<CreatedGiftAssignmentDataModel> gifts;
    DESCRIBE(GiftAssignmentsCreatedResponse, (BaseResponse), notFound, gifts)
};

// The gifts that wait for the player.
struct GiftAssignmentsListResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.gifts.assigned-list.v3+json";

    struct SenderProfileDataModel {
        std::string player_id, clan_id, clan_name;
        engine::JsonValue data;
        DESCRIBE(SenderProfileDataModel, (), player_id, clan_id, clan_name, data)
    };
    struct GiftSenderDataModel {
        std::string id;
        SenderProfileDataModel profile;
        DESCRIBE(GiftSenderDataModel, (), id, profile)
    };
    // Has no naming strategy, so gift_data keeps its underscore in the JSON.
    struct GiftAssignmentDataModel {
        std::string id;
        bool collected = false;
        GiftSenderDataModel sender;
        engine::JsonValue gift_data;
        std::vector<GenericLink> links;
        DESCRIBE(GiftAssignmentDataModel, (), id, collected, sender, gift_data, links)
    };
    std::vector<GiftAssignmentDataModel> assigned;
    DESCRIBE(GiftAssignmentsListResponse, (BaseResponse), assigned)
};
// Has no fields beyond those of BaseResponse.
struct GiftCollectedResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/json";
    DESCRIBE(GiftCollectedResponse, (BaseResponse))
};

}  // namespace Velmora
