/*
 * Turns an answer of the backend into a model and files it in the member whose content type
 * matches. The longer HandleResponse parses the body once and reads both the links and the model
 * from that JSON; an answer without a body goes to the shorter one, which looks at headers alone.
 * The tag and the update time change only for the player state's content type.
 */
#include "backend/transport/data_store.h"

#include "backend/models/clan_models.h"
#include "backend/models/consent_models.h"
#include "backend/models/inventory_models.h"
#include "backend/models/leaderboard_models.h"
#include "backend/models/player_state_models.h"
#include "backend/models/session_models.h"
#include "backend/time/time_service.h"

namespace Velmora {

namespace {

constexpr const char* k_source = "the backend's answer";

// The tag stands in quotes, like a text in JSON.
std::optional<std::string> EtagOf(const engine::Headers& headers) {
    const std::string* tag = engine::FindHeader(headers, "ETag");
    if (!tag) return std::nullopt;
    // A header of "abc", quotes included, gives abc. Without the header, callers keep the tag they
    // have.
    return Json::Deserialize<std::string>(*tag, "the ETag header");
}

// Calls with every place that keeps a model.
template <class Action>
void ForEachPlace(DataStore& store, Action action) {
    // HandleResponse finds its places only through this list, so a new model must be added here
    // too, or its answers are never filed.
    action(store.Session), action(store.Login), action(store.Player);
    action(store.Inventory), action(store.InventoryVersion), action(store.InventoryDefinition);
    action(store.Consent), action(store.ConsentList), action(store.PlayerSecret), action(store.PlayerState);
    action(store.PlayerScores), action(store.LeaderboardsList), action(store.LeaderboardMetadata);
    action(store.LeaderboardRanks), action(store.FlushingLeaderboard);
    action(store.Clan), action(store.ClanList), action(store.ClanAssignment), action(store.ClanAssignmentList);
    action(store.ClanRequest), action(store.ClanRequestList), action(store.ClansFlushingLeaderboard);
    action(store.ClanLeaderboards), action(store.ClanRanks), action(store.ClanRanksAroundMe);
}

}  // namespace

ResponseLinks DataStore::HandleResponse(std::string_view contentType, const std::string& contentJson,
                                        const engine::Headers& headers) {
    if (contentJson.empty()) {
        HandleResponse(contentType, headers);
        return {};
    }
    const engine::JsonValue json = engine::ParseJson(contentJson, k_source);
    // The text null is valid JSON and gets through the parser, so it needs its own check.
    if (json.is_null()) throw engine::DataError("the backend's answer: expected an object, found null");
    const bool isPlayerState = contentType == PlayerStateGetModel::k_contentType;
    // Read before anything is kept: a state with another state's tag would never be accepted again.
    const std::optional<std::string> tag = isPlayerState ? EtagOf(headers) : std::nullopt;
    auto response = Json::Deserialize<ResponseLinks>(json, k_source);
    const std::string* self = FindLink(response.links, "self");
    ForEachPlace(*this, [&]<class T>(std::shared_ptr<T>& place) {
        if (T::k_contentType != contentType) return;
        auto model = std::make_shared<T>(Json::Deserialize<T>(json, k_source));
        // Only models with an Href member compile this part.
        if constexpr (requires { model->Href; }) {
            if (self) model->Href = *self;
        }
        // The place gets a new object, so whoever holds the earlier model keeps it unchanged. The
        // caller and the store share the new one.
        place = model;
        response.filed = model;
    });
    // PlayerState can't be null here: the loop has just filed a model under this content type.
    if (isPlayerState) TakeUpdateTime(PlayerState->last_modified);
    if (tag) PlayerStateEtag = *tag;
    return response;
}

void DataStore::HandleResponse(std::string_view contentType, const engine::Headers& headers) {
    if (contentType != PlayerStateGetModel::k_contentType) return;
    if (const auto tag = EtagOf(headers)) PlayerStateEtag = *tag;
    // The backend's own name, and everybody else's.
    for (const char* name : {"LastModified", "Last-Modified"}) {
        // The first header found decides, even if its text turns out to be no readable time.
        if (const std::string* modified = engine::FindHeader(headers, name)) return TakeUpdateTime(*modified);
    }
}

void DataStore::TakeUpdateTime(const std::string& text) {
    // DateTime's own format is tried first, then a web date such as "Sun, 06 Nov 1994 08:49:37
    // GMT". Text that fits neither leaves the old time in place.
    std::optional<DateTime> time = DateTime::FromText(text);
    if (!time) {
        if (const auto webTime = engine::ParseHttpDate(text)) time = DateTime::From(*webTime);
    }
    if (time) PlayerStateUpdatedAt = TimeService::ToEpochSeconds(time->ToUtc());
}

}  // namespace Velmora
