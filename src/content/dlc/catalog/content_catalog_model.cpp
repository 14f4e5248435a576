/*
 * Copies the backend's analytics fields into the catalogue's own models and derives from them the
 * ids and labels for reports. An entry builds its id from its ContentAnalyticsId, and the
 * catalogue collects the results over its events and then its OTA entries. Nothing is cached, so
 * each call reflects the catalogue as it is.
 */
#include "content/dlc/catalog/content_catalog_model.h"

#include <fmt/format.h>

#include <algorithm>

namespace Velmora {

AnalyticsModel::AnalyticsModel(const AnalyticsContentModel& answer)
    : experimentId(answer.experimentId),
      package_id(answer.packageId),
      segmentId(answer.segmentId),
      experimentLabel(answer.experimentLabel) {}

AnalyticsModelEvent::AnalyticsModelEvent(const AnalyticsContentModelEvent& answer)
    : AnalyticsModel(answer),
      iteration(answer.iteration),
      eventName(answer.eventName),
      packageInstanceUuid(answer.packageInstanceUuid) {}

AnalyticsModelOta::AnalyticsModelOta(const AnalyticsContentModelOta& answer)
    : AnalyticsModel(answer), iteration(answer.iteration), otaName(answer.otaName) {}

static std::string BaseId(const AnalyticsModel& model) {
    return model.package_id + ">" + model.segmentId + ">" + model.experimentId;
}

// Package "p", segment "s", experiment "e", iteration 2 and event "race" give "p>s>e>2>race". The
// label and packageInstanceUuid are not part of it.
std::string EventModel::GetAnalyticsId() const {
    return fmt::format("{}>{}>{}", BaseId(ContentAnalyticsId), ContentAnalyticsId.iteration,
                       ContentAnalyticsId.eventName);
}

std::string OTAModel::GetAnalyticsId() const {
    return fmt::format("{}>{}>{}", BaseId(ContentAnalyticsId), ContentAnalyticsId.iteration,
                       ContentAnalyticsId.otaName);
}

std::vector<std::string> ContentCatalogModel::GetExperimentLabels() const {
    std::vector<std::string> labels;
    // Drops empty labels and keeps the order of first appearance: A, B from events and B, C from
    // OTA entries give A, B, C.
    const auto add = [&labels](const std::string& label) {
        if (!label.empty() && std::ranges::find(labels, label) == labels.end()) labels.push_back(label);
    };
    for (const auto& [id, event] : EventCatalog.Catalog) add(event.GetExperimentLabel());
    for (const auto& [id, entry] : OtaCatalog.Catalog) add(entry.GetExperimentLabel());
    return labels;
}

// Unlike the labels, equal ids are kept, one for each entry.
std::vector<std::string> ContentCatalogModel::GetAnalyticsIds() const {
    std::vector<std::string> ids;
    for (const auto& [id, event] : EventCatalog.Catalog) ids.push_back(event.GetAnalyticsId());
    for (const auto& [id, entry] : OtaCatalog.Catalog) ids.push_back(entry.GetAnalyticsId());
    return ids;
}

}  // namespace Velmora
