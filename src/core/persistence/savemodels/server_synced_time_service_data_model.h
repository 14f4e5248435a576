#pragma once

#include <string>

#include "core/persistence/json/value_converters.h"
#include "core/persistence/serialization/data_model.h"
#include "core/utils/date_time.h"

namespace Velmora {

// The device's distance from world time when the game's clock first needed it.
struct ServerSyncedTimeServiceDataModel : DataModel<ServerSyncedTimeServiceDataModel> {
    static constexpr const char* k_typeName = "Velmora.Core.Ads.ServerSyncedTimeServiceDataModel";

    Nullable<TimeSpan> LocalOffset;

    DESCRIBE(ServerSyncedTimeServiceDataModel, (), LocalOffset)
};

}  // namespace Velmora
