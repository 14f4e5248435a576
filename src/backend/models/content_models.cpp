/*
 * Converts between the game's values and what the backend expects or sends: platform names, the
 * time an event ended, and the payload of content over the air.
 */
#include "backend/models/content_models.h"

namespace Velmora {

std::string VendorToPlatformString(VendorType vendor) {
    if (vendor == VendorType::iOS) return "ios";
    // Windows has no name of its own and becomes "android", too.
    return vendor == VendorType::Amazon ? "amazon" : "android";
}

// Pads each part with zeros, so 8:05 becomes "T08:05:00Z". The Z is added without any conversion,
// so the time must be in UTC already.
PutEventTerminatedRequest::PutEventTerminatedRequest(DateTime when, bool hasCompletedEvent)
    : terminatedAt(fmt::format("{:04}-{:02}-{:02}T{:02}:{:02}:{:02}Z", when.Year(), when.Month(), when.Day(),
                               when.Hour(), when.Minute(), when.Second())),
      hasCompletedEvent(hasCompletedEvent) {}

void OTAContentResponse::TakeData() {
    // Makes a second call harmless, since the first one leaves data null.
    if (data.is_null()) return;
    if (type == "json") jsonData = Json::Deserialize<JsonPayloadContentModel>(data, "the settings over the air");
    if (type == "zip") zipData = Json::Deserialize<ZipPayloadContentModel>(data, "the file over the air");
    // Reached only if nothing was thrown; a payload that doesn't fit stays in data. One of another
    // type is dropped unread.
    data = nullptr;
}

}  // namespace Velmora
