#pragma once

#include <optional>
#include <string>
#include <vector>

#include "backend/models/content_models.h"
#include "core/persistence/clock/personal_period.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// Which package, segment and experiment an entry came with, for the reports.
struct AnalyticsModel {
    static constexpr WireRules k_wire{.required = "*", .optional = "experiment-label"};
    using Naming = HyphenatedNamingStrategy;

    AnalyticsModel() = default;
    explicit AnalyticsModel(const AnalyticsContentModel& answer);

    std::string experimentId, package_id, segmentId, experimentLabel;
    DESCRIBE(AnalyticsModel, (), experimentId, package_id, segmentId, experimentLabel)
};
struct AnalyticsModelEvent : AnalyticsModel {
    AnalyticsModelEvent() = default;
    explicit AnalyticsModelEvent(const AnalyticsContentModelEvent& answer);

    int iteration = 0;
    std::string eventName, packageInstanceUuid;
    DESCRIBE(AnalyticsModelEvent, (AnalyticsModel), iteration, eventName, packageInstanceUuid)
};
struct AnalyticsModelOta : AnalyticsModel {
    AnalyticsModelOta() = default;
    explicit AnalyticsModelOta(const AnalyticsContentModelOta& answer);

    std::string iteration, otaName;
    DESCRIBE(AnalyticsModelOta, (AnalyticsModel), iteration, otaName)
};

// What every entry of the catalogue has.
struct BaseDataModel {
    std::string ContentId;  // the address that the backend knows it by
    std::string StartAt, EndAt;
    std::string ContentDataUrl;
    DESCRIBE(BaseDataModel, (), ContentId, StartAt, EndAt, ContentDataUrl)
};

// Where the backend keeps what belongs to this player in an event.
struct EventPlayerDataModel {
    std::string PlayerDataUrl, CollectableItemId, LeagueUrl, ClansLeaderboardUrl, GiveawayUrl;
    DESCRIBE(EventPlayerDataModel, (), PlayerDataUrl, CollectableItemId, LeagueUrl, ClansLeaderboardUrl, GiveawayUrl)
};

// A live event: its data, the files that it needs and its texts.
struct EventModel : BaseDataModel {
    EventContentResponse::Components Content;
    std::vector<EventContentResponse::AssetsModel> Assets;
    std::vector<EventContentResponse::LocaleTextModel> LocaleText;
    AnalyticsModelEvent ContentAnalyticsId;
    EventPlayerDataModel PlayerData;
    std::string ContentType;     // the media type that it came with; it tells the kind of event
    bool RequestFailed = false;  // it is not here completely, so that an earlier version counts
    // Of an event that ships with the game, from which its end is told.
    std::optional<PersonalPeriod> Period;

    std::string GetAnalyticsId() const;
    const std::string& GetExperimentLabel() const { return ContentAnalyticsId.experimentLabel; }
    DESCRIBE(EventModel, (BaseDataModel), Content, Assets, LocaleText, ContentAnalyticsId, PlayerData, ContentType,
             RequestFailed, Period)
};

// Something that comes over the air: a block of settings, or a packed file to download.
struct OTAModel : BaseDataModel {
    static constexpr const char* k_jsonType = "json";
    static constexpr const char* k_zipType = "zip";

    AnalyticsModelOta ContentAnalyticsId;
    JsonPayloadContentModel JsonData;
    ZipPayloadContentModel ZipData;
    std::string Type;

    std::string GetAnalyticsId() const;
    const std::string& GetExperimentLabel() const { return ContentAnalyticsId.experimentLabel; }
    DESCRIBE(OTAModel, (BaseDataModel), ContentAnalyticsId, JsonData, ZipData, Type)
};

struct EventCatalogModel {
    engine::OrderedMap<std::string, EventModel> Catalog;  // by ContentId
    DESCRIBE(EventCatalogModel, (), Catalog)
};
struct OTACatalogModel {
    engine::OrderedMap<std::string, OTAModel> Catalog;
    bool RequestFailed = false;  // one of them is missing, so that the earlier catalogue counts
    DESCRIBE(OTACatalogModel, (), Catalog, RequestFailed)
};

// Everything that the operators offer this player at the moment.
struct ContentCatalogModel {
    enum class Source { None, Remote };

    ContentCatalogModel() = default;
    explicit ContentCatalogModel(std::string userId) : UserId(std::move(userId)) {}

    EventCatalogModel EventCatalog;
    OTACatalogModel OtaCatalog;
    std::string UserId;                // whom it was fetched for
    Source DataSource = Source::None;  // None: nothing was ever fetched

    // Each label once.
    std::vector<std::string> GetExperimentLabels() const;
    // Of every entry, the events' first.
    std::vector<std::string> GetAnalyticsIds() const;

    DESCRIBE_NESTED_ENUM(Source, None, Remote)
    DESCRIBE(ContentCatalogModel, (), EventCatalog, OtaCatalog, UserId, DataSource)
};

}  // namespace Velmora
