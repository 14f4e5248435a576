/*
 * Describes the JSON for what the backend offers: running events and settings, the contents of an
 * event, content over the air, and lists of files to download. ContentEngineResponse holds
 * references with links; the other responses hold the details. WireRules tell the mapping which
 * fields must be there, and the naming strategy turns jsonData into json-data. OTAContentResponse
 * needs a second step after it is read: TakeData() turns its raw payload into a typed one.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "backend/transport/responses.h"
#include "backend/transport/wire_record.h"
#include "core/utils/date_time.h"
#include "core/utils/version.h"

namespace Velmora {

using TextMap = engine::OrderedMap<std::string, std::string>;

// --- what the backend offers at the moment

struct GameEventReferenceModel {
    // The star stands for all fields of the struct. Where one may be missing or null, it is named
    // in optional or nullable, in the spelling of the JSON.
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    // The times stay text here, unlike updatedAt in the manifests; who compares them has to parse
    // them first.
    std::string contentAnalyticsId, endAt, startAt;
    std::vector<GenericLink> links;
    DESCRIBE(GameEventReferenceModel, (), contentAnalyticsId, endAt, startAt, links)
};
struct OTAReferenceModel {
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    std::string endAt, startAt;
    std::vector<GenericLink> links;
    DESCRIBE(OTAReferenceModel, (), endAt, startAt, links)
};
struct LiveOpsModel {
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    std::vector<GameEventReferenceModel> gameEvents;
    std::vector<OTAReferenceModel> ota;
    // Kept as raw JSON, but still required: an answer without these keys doesn't meet the rules.
    engine::JsonValue announcements, shops;
    DESCRIBE(LiveOpsModel, (), gameEvents, ota, announcements, shops)
};
struct ContentEngineResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.content.v3+json";
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    LiveOpsModel liveOps;
    DESCRIBE(ContentEngineResponse, (BaseResponse), liveOps)
};

// --- events

struct RulesDataModel {
    static constexpr WireRules k_wire{.required = "*"};

    TextMap data;
    // Stays text and isn't turned into a ComparisonOperator, so an unknown comparator shows up
    // only where the rule is applied.
    std::string comparator;
    DESCRIBE(RulesDataModel, (), data, comparator)
};
struct AnalyticsContentModel {
    // experimentLabel has to be there but may be null. It is spelled as in C++ because this struct
    // has no naming strategy.
    static constexpr WireRules k_wire{.required = "*", .nullable = "experimentLabel"};

    std::string experimentId, packageId, segmentId, experimentLabel;
    DESCRIBE(AnalyticsContentModel, (), experimentId, packageId, segmentId, experimentLabel)
};
// Declares no WireRules itself; k_wire is found in the base. The iteration is in the two derived
// structs because its type differs: a number for events, text for content over the air.
struct AnalyticsContentModelEvent : AnalyticsContentModel {
    int iteration = 0;
    std::string eventName, packageInstanceUuid;
    DESCRIBE(AnalyticsContentModelEvent, (AnalyticsContentModel), iteration, eventName, packageInstanceUuid)
};
struct AnalyticsContentModelOta : AnalyticsContentModel {
    std::string iteration, otaName;
    DESCRIBE(AnalyticsContentModelOta, (AnalyticsContentModel), iteration, otaName)
};
struct EventContentResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.events.content-analytics-id.v2+json";
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    struct Components {
        static constexpr WireRules k_wire{.required = "*"};
        using Naming = HyphenatedNamingStrategy;

        std::vector<engine::JsonValue> componentViews;
        // Each name leads to a list, so an event can have several components of one kind. The
        // components are raw JSON, which leaves their shape to those who build them.
        engine::OrderedMap<std::string, std::vector<engine::JsonValue>> components;
        DESCRIBE(Components, (), componentViews, components)
    };
    // Needs no naming strategy, since names of one word are the same with hyphens or without.
    struct AssetsModel {
        static constexpr WireRules k_wire{.required = "*"};

        std::string href, type, rel;
        DESCRIBE(AssetsModel, (), href, type, rel)
    };
    struct LocaleTextModel {
        static constexpr WireRules k_wire{.required = "*"};

        std::string text, rel;
        DESCRIBE(LocaleTextModel, (), text, rel)
    };
    Components content;
    std::vector<AssetsModel> assets;
    std::vector<LocaleTextModel> localeText;
    AnalyticsContentModelEvent contentAnalyticsId;
    std::vector<GenericLink> links;
    DESCRIBE(EventContentResponse, (BaseResponse), content, assets, localeText, contentAnalyticsId, links)
};
// One goal as a response of its own. GoalsModel below repeats the fields without BaseResponse, so
// a new field of a goal has to be added to both.
struct EventGoalResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.events.goal.v1+json";
    static constexpr WireRules k_wire{.required = "*"};

    std::vector<RulesDataModel> rules;
    std::string name;
    std::vector<GenericLink> links;
    DESCRIBE(EventGoalResponse, (BaseResponse), rules, name, links)
};
struct EventGoalsResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.events.goals.full.v1+json";
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    struct GoalsModel {
        static constexpr WireRules k_wire{.required = "*"};

        std::vector<RulesDataModel> rules;
        std::string name;
        std::vector<GenericLink> links;
        DESCRIBE(GoalsModel, (), rules, name, links)
    };
    // Becomes event-goals in the JSON through the naming strategy, which the response for a single
    // goal doesn't need.
    std::vector<GoalsModel> eventGoals;
    std::vector<GenericLink> links;
    DESCRIBE(EventGoalsResponse, (BaseResponse), eventGoals, links)
};
struct EventRewardResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.events.reward.v1+json";
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    std::string name;
    std::vector<GenericLink> links;
    // Only the response for one reward has this besides type; RewardsModel in the list has type
    // alone.
    std::string rewardType;
    std::vector<RulesDataModel> rules;
    // Each map is one credit. Its values are text even where they stand for numbers, so amounts
    // have to be parsed.
    std::vector<TextMap> credit;
    std::string type;
    DESCRIBE(EventRewardResponse, (BaseResponse), name, links, rewardType, rules, credit, type)
};
struct EventRewardsResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.events.rewards.full.v1+json";
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    struct RewardsModel {
        static constexpr WireRules k_wire{.required = "*"};

        std::vector<RulesDataModel> rules;
        std::vector<TextMap> credit;
        std::string type, name;
        std::vector<GenericLink> links;
        DESCRIBE(RewardsModel, (), rules, credit, type, name, links)
    };
    std::vector<GenericLink> links;
    std::vector<RewardsModel> eventRewards;
    DESCRIBE(EventRewardsResponse, (BaseResponse), links, eventRewards)
};
struct EventTierResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.events.tier.v1+json";
    static constexpr WireRules k_wire{.required = "*"};

    // Keys and values are free text, so a tier can get new attributes without a change here;
    // whoever needs one must expect it to be missing.
    TextMap attributes;
    std::vector<GenericLink> links;
    DESCRIBE(EventTierResponse, (BaseResponse), attributes, links)
};
struct EventTiersResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.events.tier-list.v1+json";
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    // The same fields as EventTierResponse, but without BaseResponse, as entries of a list.
    struct TiersModel {
        static constexpr WireRules k_wire{.required = "*"};

        TextMap attributes;
        std::vector<GenericLink> links;
        DESCRIBE(TiersModel, (), attributes, links)
    };
    std::vector<GenericLink> links;
    std::vector<TiersModel> eventTiers;
    DESCRIBE(EventTiersResponse, (BaseResponse), links, eventTiers)
};
struct EventPlayerDataResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.events.instances.player-data.v2+json";
    // The one exception to the star: an answer without collectableItemId is valid.
    static constexpr WireRules k_wire{.required = "*", .optional = "collectableItemId"};

    // Isn't a std::optional, so a missing id can't be told from an empty one.
    std::string collectableItemId;
    std::vector<GenericLink> links;
    DESCRIBE(EventPlayerDataResponse, (BaseResponse), collectableItemId, links)
};
struct PutEventTerminatedRequest {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.event.completion.results.v1+json";

    // Has to be declared because the constructor below takes away the implicit one.
    PutEventTerminatedRequest() = default;
    // The time must be in UTC, as it is written with a Z and not converted.
    PutEventTerminatedRequest(DateTime when, bool hasCompletedEvent);

    std::string terminatedAt;  // "2031-05-17T08:30:00Z"
    bool hasCompletedEvent = false;
    DESCRIBE(PutEventTerminatedRequest, (), terminatedAt, hasCompletedEvent)
};

// --- content that comes over the air

enum class VendorType { Windows, Android, Amazon, iOS };
// Has to list the same names as the enum; a new vendor goes into both.
DESCRIBE_ENUM(VendorType, Windows, Android, Amazon, iOS)
// "android", "amazon" or "ios": the backend knows no others.
std::string VendorToPlatformString(VendorType vendor);
// Any is the default of VersionCompareCondition, which then needs no version to compare with.
enum class ComparisonOperator {
    Any,
    EqualTo,
    NotEqualTo,
    GreaterThan,
    SmallerThan,
    GreaterThanOrEqualTo,
    SmallerThanOrEqualTo
};
// Repeats the enumerators for the mapping, so a new operator has to be added here, too.
DESCRIBE_ENUM(ComparisonOperator, Any, EqualTo, NotEqualTo, GreaterThan, SmallerThan, GreaterThanOrEqualTo,
              SmallerThanOrEqualTo)
struct VersionCompareCondition {
    using Naming = HyphenatedNamingStrategy;

    ComparisonOperator comparisonOperator = ComparisonOperator::Any;
    // May be none whatever the operator is, since nothing here ties the two together. Check it
    // before comparing.
    std::optional<Version> targetVersion;
    DESCRIBE(VersionCompareCondition, (), comparisonOperator, targetVersion)
};
// Which players the content is for.
struct SegmentationContentModel {
    using Naming = HyphenatedNamingStrategy;

    VersionCompareCondition clientVersion;
    std::vector<std::string> userIds;
    // Windows and Android stay distinct here, although VendorToPlatformString gives "android" for
    // both.
    std::vector<VendorType> vendorIds;
    DESCRIBE(SegmentationContentModel, (), clientVersion, userIds, vendorIds)
};
struct JsonPayloadContentModel {
    // Names fields as the JSON does, so segmentationConditions appears with a hyphen. The payload
    // must be there but may be null; the conditions may be left out.
    static constexpr WireRules k_wire{.required = "*", .optional = "segmentation-conditions", .nullable = "payload"};
    using Naming = HyphenatedNamingStrategy;

    engine::JsonValue payload;
    std::string type;
    // None means that no conditions came, which differs from conditions with empty lists.
    std::optional<SegmentationContentModel> segmentationConditions;
    DESCRIBE(JsonPayloadContentModel, (), payload, type, segmentationConditions)
};
struct ZipPayloadContentModel {
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    std::string link, md5, name;
    // 64 bits, so a size above 2147483647 fits.
    std::int64_t size = 0;
    DESCRIBE(ZipPayloadContentModel, (), link, md5, name, size)
};
struct OTAContentResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.ota.ota.v2+json";
    // Several names are separated by spaces. All three are optional because the content comes in
    // data, while the typed fields are filled afterwards by TakeData().
    static constexpr WireRules k_wire{.required = "*", .optional = "data json-data zip-data"};
    using Naming = HyphenatedNamingStrategy;

    // What came as data is the payload of a "json" or a "zip". Throws engine::DataError when it doesn't fit.
    void TakeData();

    AnalyticsContentModelOta contentAnalyticsId;
    // TakeData() fills this for "json" and zipData for "zip". The other keeps its defaults, so
    // look at type before using either.
    JsonPayloadContentModel jsonData;
    ZipPayloadContentModel zipData;
    std::string type;
    // Raw until TakeData() has run, null afterwards. Read the typed fields then.
    engine::JsonValue data;
    DESCRIBE(OTAContentResponse, (BaseResponse), contentAnalyticsId, jsonData, zipData, type, data)
};

// --- files to download

struct DLCManifestListEntry {
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    // Read as a DateTime, so entries can be compared by age without parsing text.
    DateTime updatedAt;
    std::string gameCode, uuid, versionName;
    DESCRIBE(DLCManifestListEntry, (), updatedAt, gameCode, uuid, versionName)
};
struct GameDLCManifestListResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.versioned.manifest-list.v1+json";
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    // Only the heads of the manifests. ManifestDataModel has the same four fields and adds the
    // files.
    std::vector<DLCManifestListEntry> versionedManifests;
    DESCRIBE(GameDLCManifestListResponse, (BaseResponse), versionedManifests)
};
struct AssetDataModel {
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    // Three lists, so one file can serve several devices, languages and scales at once.
    std::vector<std::string> deviceType, language, contentScale;
    std::string fileName, gameCode, link, md5;
    std::int64_t size = 0;
    std::string uuid;
    // Is about this file alone; allFilesProcessed in ManifestDataModel is about the whole
    // manifest. Both come from the backend and neither is worked out from the other here.
    bool processed = false;
    DESCRIBE(AssetDataModel, (), deviceType, language, contentScale, fileName, gameCode, link, md5, size, uuid,
             processed)
};
struct ManifestDataModel {
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    DateTime updatedAt;
    // The files themselves, each with its link, md5 and size.
    std::vector<AssetDataModel> dlcList;
    std::string gameCode, uuid, versionName;
    bool allFilesProcessed = false;
    DESCRIBE(ManifestDataModel, (), updatedAt, dlcList, gameCode, uuid, versionName, allFilesProcessed)
};
struct GameDLCManifestResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.versioned.manifest.v1+json";
    static constexpr WireRules k_wire{.required = "*"};
    using Naming = HyphenatedNamingStrategy;

    ManifestDataModel versionedManifest;
    DESCRIBE(GameDLCManifestResponse, (BaseResponse), versionedManifest)
};

}  // namespace Velmora
