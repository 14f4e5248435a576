/*
 * Describes the messages for moderation: the banned words, a report on a resource and the answer
 * to it. The answers build on BaseResponse and, where they have content, declare through k_wire
 * that their fields are required. SimpleResponse adds no fields and serves calls elsewhere too.
 */
#pragma once

#include <string>
#include <vector>

#include "backend/transport/responses.h"
#include "backend/transport/wire_record.h"

namespace Velmora {

struct BannedWordsResponse : BaseResponse {
    static constexpr std::string_view k_contentType =
        "application/vnd.velmora.moderation.profanity-filter-settings.v1+json";
    static constexpr WireRules k_wire{.required = "*"};

    engine::OrderedMap<std::string, std::vector<std::string>> data;  // by language
    std::vector<GenericLink> links;
    DESCRIBE(BannedWordsResponse, (BaseResponse), data, links)
};

// Tells the moderators of something that another player wrote.
struct ResourceReportRequest {
    static constexpr std::string_view k_contentType = "application/vnd.api+json";

    std::string resource_id, resource_type;
    // Both are raw JSON because the shape depends on what is being reported.
    engine::JsonValue resource_data, resource_data_filtered;
    DESCRIBE(ResourceReportRequest, (), resource_id, resource_type, resource_data, resource_data_filtered)
};
struct ResourceReportResponse : BaseResponse {
    static constexpr std::string_view k_contentType = "application/vnd.velmora.moderation.report.v1+json";
    static constexpr WireRules k_wire{.required = "*"};

    // Naming and k_wire are declared by each nested record for itself: this one uses hyphenated
    // names, while ReportDataModel around it declares no Naming.
    struct AttributeDataModel {
        static constexpr WireRules k_wire{.required = "*"};
        using Naming = HyphenatedNamingStrategy;

        std::string resourceId;
        DESCRIBE(AttributeDataModel, (), resourceId)
    };
    struct ReportDataModel {
        static constexpr WireRules k_wire{.required = "*"};

        std::string id, type;
        AttributeDataModel attributes;
        std::vector<GenericLink> links;
        DESCRIBE(ReportDataModel, (), id, type, attributes, links)
    };
    ReportDataModel data;
    DESCRIBE(ResourceReportResponse, (BaseResponse), data)
};

// Where only the status matters.
struct SimpleResponse : BaseResponse {
    // GMClanService::PerformSimple uses this for calls such as leaving a clan.
    DESCRIBE(SimpleResponse, (BaseResponse))
};

}  // namespace Velmora
