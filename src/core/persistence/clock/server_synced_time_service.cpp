#include "core/persistence/clock/server_synced_time_service.h"

#include "core/persistence/savemodels/server_synced_time_service_data_model.h"

namespace Velmora {

TimeSpan ServerSyncedTimeService::LocalTimeOffset() const {
    auto& offset = m_dataModelProvider.GetOrRegisterForCurrentPlayer<ServerSyncedTimeServiceDataModel>().LocalOffset;
    const DateTime now = UtcNow();
    if (!offset) offset = now.ToLocal() - now;
    return *offset;
}

}  // namespace Velmora
