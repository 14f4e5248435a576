#pragma once

#include <string>

#include "backend/transport/service_base.h"

namespace Velmora {

// Tells the backend how this device is reached with notifications.
class GMPlayerDevicesService : public ServiceBase {
public:
    using ServiceBase::ServiceBase;

    // Remembers the token in any case: the next login takes it along.
    engine::Task<> PutDevicesAsync(std::string remoteNotificationToken);

    // The device's distance from world time, such as "+01:00".
    static std::string LocalUtcOffset();
};

}  // namespace Velmora
