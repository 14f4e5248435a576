#include "backend/models/content_models.h"

namespace Velmora {

std::string VendorToPlatformString(VendorType vendor) {
    if (vendor == VendorType::iOS) return "ios";
    return vendor == VendorType::Amazon ? "amazon" : "android";
}

PutEventTerminatedRequest::PutEventTerminatedRequest(DateTime when, bool hasCompletedEvent)
    : terminatedAt(fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z", when.Year(), when.Month(), when.Day(),
                               when.Hour(), when.Minute(), when.Second())),
      hasCompletedEvent(hasCompletedEvent) {}

OTAContentResponse::OTAContentResponse(AnalyticsContentModelOta analytics, const engine::JsonValue& value,
                                       std::string type)
    : contentAnalyticsId(std::move(analytics)), type(std::move(type)) {
    if (this->type == "json") jsonData = Json::Deserialize<JsonPayloadContentModel>(value);
    if (this->type == "zip") zipData = Json::Deserialize<ZipPayloadContentModel>(value);
}

}  // namespace Velmora
