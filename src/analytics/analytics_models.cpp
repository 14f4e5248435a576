/*
 * Registers the three analytics models, all saved as Trace, and gives SessionData a JSON form of
 * its own.
 */
#include "analytics/analytics_models.h"

#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(AnalyticsDataModel, SavedAs::Trace);
REGISTER_SAVED_MODEL(SessionDataModel, SavedAs::Trace);
REGISTER_SAVED_MODEL(AdsDataModel, SavedAs::Trace);

}  // namespace Velmora

namespace engine {

void JsonConverter<Velmora::SessionData>::Read(Velmora::SessionData& value, const JsonValue& json, JsonReader& reader) {
    reader.ReadFields(&value, TypeOf<Velmora::SessionData>(), json);
}

void JsonConverter<Velmora::SessionData>::Write(const Velmora::SessionData& value, JsonValue& json,
                                                JsonWriter& writer) {
    writer.WriteFields(&value, TypeOf<Velmora::SessionData>(), json);
    // Both are methods and not described fields, so they're added by hand after WriteFields. The
    // second is measured against the clock at the moment of writing.
    json["SessionTime"] = value.SessionTime();
    json["TransientSessionTime"] = value.TransientSessionTime();
}

}  // namespace engine
