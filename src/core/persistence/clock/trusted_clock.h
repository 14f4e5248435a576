#pragma once

#include "core/utils/date_time.h"

namespace Velmora {

// World time that doesn't follow the device's clock.
class ITrustedClock {
public:
    virtual ~ITrustedClock() = default;
    // Callable from any thread.
    virtual DateTime UtcNow() const = 0;
};

}  // namespace Velmora
