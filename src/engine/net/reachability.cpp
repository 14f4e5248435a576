/*
 * Judges by the system's list of network interfaces whether there is a way out and of which kind,
 * and keeps the answer for a second.
 */
#include "engine/net/reachability.h"

#include <chrono>
#include <memory>
#include <string_view>

#include <ifaddrs.h>
#include <net/if.h>
#include <sys/socket.h>

namespace engine {

namespace {

// "wwan0" and "ppp0" match, "wlan0" doesn't.
bool IsCarrier(std::string_view name) { return name.starts_with("ww") || name.starts_with("ppp"); }

NetworkReachability Ask() {
    ifaddrs* first = nullptr;
    // A system that doesn't tell may well have a network; the first request shows.
    if (getifaddrs(&first) != 0) return NetworkReachability::ReachableViaLocalAreaNetwork;
    const std::unique_ptr<ifaddrs, void (*)(ifaddrs*)> list(first, freeifaddrs);
    auto found = NetworkReachability::NotReachable;
    for (const ifaddrs* way = first; way; way = way->ifa_next) {
        const bool isUp = (way->ifa_flags & IFF_UP) && (way->ifa_flags & IFF_RUNNING);
        const bool hasAddress =
            way->ifa_addr && (way->ifa_addr->sa_family == AF_INET || way->ifa_addr->sa_family == AF_INET6);
        // The loopback interface is left out because it is up even on a device without any
        // network.
        if (!isUp || !hasAddress || (way->ifa_flags & IFF_LOOPBACK)) continue;
        // A local network wins over a carrier, so it ends the search; a carrier is only noted, as
        // a local one may follow.
        if (!IsCarrier(way->ifa_name)) return NetworkReachability::ReachableViaLocalAreaNetwork;
        found = NetworkReachability::ReachableViaCarrierDataNetwork;
    }
    return found;
}

}  // namespace

NetworkReachability GetNetworkReachability() {
    using Clock = std::chrono::steady_clock;
    // The first call asks here, and the steady clock keeps the pause right when somebody sets the
    // time.
    static NetworkReachability answer = Ask();
    static Clock::time_point asked = Clock::now();
    if (Clock::now() - asked >= std::chrono::seconds(1)) {
        answer = Ask();
        asked = Clock::now();
    }
    return answer;
}

}  // namespace engine
