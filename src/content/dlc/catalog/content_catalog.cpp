/*
 * Builds the catalogue of live events and over-the-air entries that the content engine offers this
 * player. Fetch asks for the list of references, drops repeated ones, and has FetchEvent and
 * FetchOTA follow the links of each to its content. A failed event is kept and marked, while one
 * failed over-the-air entry empties that whole part of the catalogue. JSON entries meant for other
 * players are left out by their segmentation conditions.
 */
#include "content/dlc/catalog/content_catalog.h"

#include <algorithm>

#include "backend/client/game_manager_service.h"
#include "backend/services/content/gm_content_engine_service.h"
#include "content/dlc/catalog/content_engine_log.h"

namespace Velmora {

namespace {

constexpr const char* k_selfLinkRel = "self";
constexpr const char* k_contentLinkRel = "content";

// Turns a missing link into an empty string, which the callers test for instead of a null pointer.
std::string LinkOr(const std::vector<GenericLink>& links, std::string_view rel) {
    const std::string* address = FindLink(links, rel);
    return address ? *address : "";
}

// What every reference says of its entry.
template <class Model, class Reference>
Model Begin(const Reference& reference) {
    Model model;
    model.ContentId = LinkOr(reference.links, k_selfLinkRel);
    model.ContentDataUrl = LinkOr(reference.links, k_contentLinkRel);
    model.StartAt = reference.startAt;
    model.EndAt = reference.endAt;
    // A missing link is logged but doesn't stop the entry. The fetching methods check for an empty
    // ContentDataUrl themselves.
    for (const auto& [rel, address] :
         {std::pair{k_selfLinkRel, &model.ContentId}, std::pair{k_contentLinkRel, &model.ContentDataUrl}}) {
        if (address->empty())
            ContentEngineLog().ErrorFormat("[ContentCatalog] An entry from {} has no link \"{}\"", model.StartAt, rel);
    }
    return model;
}

// References to the same entry count once, and those to none not at all.
template <class Reference>
std::vector<Reference> Distinct(const std::vector<Reference>& references) {
    // The set starts with the empty id, so a reference without a "self" link fails to insert just
    // like a repeated one. The first of equal references wins, and their order is kept.
    std::set<std::string> ids{""};
    std::vector<Reference> distinct;
    for (const Reference& reference : references) {
        if (ids.insert(LinkOr(reference.links, k_selfLinkRel)).second) distinct.push_back(reference);
    }
    return distinct;
}

}  // namespace

engine::Task<ContentCatalogModel> ContentCatalog::Fetch() {
    ContentCatalogModel catalog(m_gameManagerService.Id());
    const auto service = m_gameManagerService.ContentEngineService;
    const auto asking = m_contentRequestManager.Request<ContentEngineResponse>(
        "content-engine-request", [service] { return service->GetContent(); });
    const ContentEngineResponse offers = co_await asking;
    // The source is set to Remote only past this point, so a failed request returns the catalogue
    // without that mark.
    if (offers.WasError) co_return catalog;
    catalog.DataSource = ContentCatalogModel::Source::Remote;

    std::vector<engine::Task<EventModel>> events;
    for (const auto& reference : Distinct(offers.liveOps.gameEvents)) events.push_back(FetchEvent(reference));
    std::vector<engine::Task<std::optional<OTAModel>>> entries;
    for (const auto& reference : Distinct(offers.liveOps.ota)) entries.push_back(FetchOTA(reference));

    // Awaited in the order of the references, so the result doesn't depend on which answer arrives
    // first.
    for (const auto& fetching : events) {
        EventModel event = co_await fetching;
        // The id is copied first because the event is moved away in the same call that needs it as
        // key.
        const std::string id = event.ContentId;
        catalog.EventCatalog.Catalog.emplace(id, std::move(event));
    }
    OTACatalogModel& overTheAir = catalog.OtaCatalog;
    for (const auto& fetching : entries) {
        std::optional<OTAModel> entry = co_await fetching;
        // The flag stays set once an entry has failed. The loop still goes on, so the remaining
        // tasks are awaited too.
        overTheAir.RequestFailed |= !entry;
        if (!entry) continue;
        const auto& conditions = entry->JsonData.segmentationConditions;
        // Only JSON entries that carry conditions can be turned away; other types and entries
        // without conditions are kept for everybody.
        const bool isForOthers =
            entry->Type == OTAModel::k_jsonType && conditions && !MatchSegmentationConditions(*conditions);
        const std::string id = entry->ContentId;
        if (!isForOthers) overTheAir.Catalog.emplace(id, std::move(*entry));
    }
    // Half of the settings might not go together.
    if (overTheAir.RequestFailed) overTheAir.Catalog.clear();
    co_return catalog;
}

// The reference is taken by value, since the coroutine may outlive the one it was made from.
engine::Task<EventModel> ContentCatalog::FetchEvent(GameEventReferenceModel reference) {
    EventModel event = Begin<EventModel>(reference);
    event.PlayerData.PlayerDataUrl = LinkOr(reference.links, "player-data");
    // An event without a content link is returned as it is and doesn't count as failed.
    if (event.ContentDataUrl.empty()) co_return event;
    // Returned in place of the event when a request fails. It carries just the id and the mark, so
    // nobody gets an event that is filled in halfway.
    EventModel failed;
    failed.ContentId = event.ContentId;
    failed.RequestFailed = true;

    const auto service = m_gameManagerService.ContentEngineService;
    const auto asking = m_contentRequestManager.Request<EventContentResponse>(
        event.ContentDataUrl, [service, url = event.ContentDataUrl, header = EventsAcceptHeader] {
            return service->GetEventContent(url, header);
        });
    const EventContentResponse content = co_await asking;
    if (content.WasError) co_return failed;
    event.Content = content.content;
    event.Assets = content.assets;
    event.LocaleText = content.localeText;
    event.ContentAnalyticsId = AnalyticsModelEvent(content.contentAnalyticsId);
    // Parameters may follow, as in "...+json; charset=utf-8".
    event.ContentType = content.ResponseContentType.substr(0, content.ResponseContentType.find_first_of("; "));

    EventPlayerDataModel& own = event.PlayerData;
    // Without a link to player data the event is complete already.
    if (own.PlayerDataUrl.empty()) co_return event;
    const auto askingForPlayer = m_contentRequestManager.Request<EventPlayerDataResponse>(
        own.PlayerDataUrl, [service, url = own.PlayerDataUrl] { return service->GetPlayerData(url); });
    const EventPlayerDataResponse player = co_await askingForPlayer;
    // Content that did arrive is given up here as well: an event with a player link needs both
    // answers.
    if (player.WasError) co_return failed;
    own.CollectableItemId = player.collectableItemId;
    own.LeagueUrl = LinkOr(player.links, "league");
    own.ClansLeaderboardUrl = LinkOr(player.links, "clan-leaderboard");
    own.GiveawayUrl = LinkOr(player.links, "giveaway");
    co_return event;
}

// None means that the request failed, which makes Fetch clear all over-the-air entries. An entry
// without a content link is returned with its type and data unset and causes no such failure.
engine::Task<std::optional<OTAModel>> ContentCatalog::FetchOTA(OTAReferenceModel reference) {
    OTAModel entry = Begin<OTAModel>(reference);
    if (entry.ContentDataUrl.empty()) co_return entry;
    const auto service = m_gameManagerService.ContentEngineService;
    const auto asking = m_contentRequestManager.Request<OTAContentResponse>(
        entry.ContentDataUrl, [service, url = entry.ContentDataUrl] { return service->GetOTAContent(url); });
    const OTAContentResponse content = co_await asking;
    if (content.WasError) co_return std::nullopt;
    entry.Type = content.type;
    entry.ContentAnalyticsId = AnalyticsModelOta(content.contentAnalyticsId);
    entry.JsonData = content.jsonData;
    entry.ZipData = content.zipData;
    co_return entry;
}

// The version, the user and the vendor must all match. An empty list sets no limit: with no
// userIds and one vendor listed, every user of that vendor passes.
bool ContentCatalog::MatchSegmentationConditions(const SegmentationContentModel& conditions) const {
    const auto isAmong = [](const auto& list, const auto& own) {
        return list.empty() || std::ranges::find(list, own) != list.end();
    };
    return MatchClientVersion(conditions.clientVersion) && isAmong(conditions.userIds, m_gameManagerService.Id()) &&
           isAmong(conditions.vendorIds, m_gameManagerService.GetConfigProvider().Vendor());
}

bool ContentCatalog::MatchClientVersion(const VersionCompareCondition& condition) const {
    // Tested before the versions are looked at, so a condition for any version needs no target.
    if (condition.comparisonOperator == ComparisonOperator::Any) return true;
    const auto own = Version::FromText(m_gameManagerService.GetConfigProvider().ClientVersion());
    // When either version is unknown nothing matches, not even NotEqualTo.
    if (!own || !condition.targetVersion) return false;
    // The player's version stands on the left: own 1.2 against target 1.3 satisfies SmallerThan
    // and NotEqualTo, but not GreaterThanOrEqualTo.
    const auto order = *own <=> *condition.targetVersion;
    switch (condition.comparisonOperator) {
        case ComparisonOperator::EqualTo: return order == 0;
        case ComparisonOperator::NotEqualTo: return order != 0;
        case ComparisonOperator::GreaterThan: return order > 0;
        case ComparisonOperator::SmallerThan: return order < 0;
        case ComparisonOperator::GreaterThanOrEqualTo: return order >= 0;
        case ComparisonOperator::SmallerThanOrEqualTo: return order <= 0;
        // An operator that isn't listed above sets no limit.
        default: return true;
    }
}

}  // namespace Velmora
