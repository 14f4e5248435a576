#include "backend/transport/data_store.h"

#include "backend/models/clan_models.h"
#include "backend/models/consent_models.h"
#include "backend/models/inventory_models.h"
#include "backend/models/leaderboard_models.h"
#include "backend/models/player_state_models.h"
#include "backend/models/session_models.h"
#include "core/utils/date_time.h"

namespace Velmora {

namespace {

// Calls with every place that keeps a model.
template <class Action>
void ForEachPlace(DataStore& store, Action action) {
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
    const engine::JsonValue json = engine::ParseJson(contentJson, "the backend's answer");
    if (json.is_null()) throw engine::DataError("the backend's answer: expected an object, found null");
    auto response = Json::Deserialize<ResponseLinks>(json);
    const std::string* self = FindLink(response.links, "self");
    ForEachPlace(*this, [&]<class T>(std::shared_ptr<T>& place) {
        if (T::k_contentType != contentType) return;
        auto model = std::make_shared<T>(Json::Deserialize<T>(json, "the backend's answer"));
        if constexpr (requires { model->Href; }) {
            if (self) model->Href = *self;
        }
        place = model;
        response.filed = model;
    });
    if (contentType == PlayerStateGetModel::k_contentType) {
        TakeUpdateTime(PlayerState->last_modified);
        TakeEtag(headers);
    }
    return response;
}

void DataStore::HandleResponse(std::string_view contentType, const engine::Headers& headers) {
    if (contentType != PlayerStateGetModel::k_contentType) return;
    TakeEtag(headers);
    if (const std::string* modified = engine::FindHeader(headers, "LastModified")) TakeUpdateTime(*modified);
}

void DataStore::TakeEtag(const engine::Headers& headers) {
    // The tag stands in quotes, like a text in JSON.
    if (const std::string* tag = engine::FindHeader(headers, "ETag"))
        PlayerStateEtag = Json::Deserialize<std::string>(*tag, "the ETag header");
}

void DataStore::TakeUpdateTime(const std::string& text) {
    std::optional<DateTime> time = DateTime::FromText(text);
    if (!time) {
        if (const auto webTime = engine::ParseHttpDate(text)) time = DateTime::From(*webTime);
    }
    if (!time) return;
    static const DateTime k_epoch(1970, 1, 1, 0, 0, 0, DateTime::Kind::Utc);
    PlayerStateUpdatedAt =
        static_cast<std::uint64_t>(std::chrono::duration_cast<std::chrono::seconds>(time->ToUtc() - k_epoch).count());
}

}  // namespace Velmora
