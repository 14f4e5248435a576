#pragma once

#include "engine/base/describe.h"

namespace engine {

// Whether there is a way out at all. It doesn't say that anybody answers at its end.
enum class NetworkReachability { NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork };
DESCRIBE_ENUM(NetworkReachability, NotReachable, ReachableViaCarrierDataNetwork, ReachableViaLocalAreaNetwork)

// Asks the system at most once a second.
NetworkReachability GetNetworkReachability();

}  // namespace engine
