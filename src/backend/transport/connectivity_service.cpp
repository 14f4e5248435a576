/*
 * Decides whether the game counts as connected, from a tester's override, the device's network and
 * the outcome of the last request. ProcessResponse takes in each outcome and keeps round-trip
 * times; HasConnectivity weighs it all whenever asked; Update compares the answer with the
 * previous one and raises the event on a change. A data store carries the override and whether
 * anybody was reached into the next session.
 */
#include "backend/transport/connectivity_service.h"

#include <algorithm>
#include <numeric>

#include "core/log/debug_manager.h"
#include "engine/base/frame_time.h"
#include "engine/net/web_request.h"

namespace Velmora {

namespace {

IDebug& Debug() {
    static const std::shared_ptr<IDebug> log =
        DebugManager::GetDebug("Velmora.Core.ConnectivityService.ConnectivityService");
    return *log;
}

// Removes the oldest values until there is room for one more. Even a capacity of zero keeps the
// newest value.
template <class T>
void AddValue(std::vector<T>& values, T value, std::size_t capacity) {
    while (!values.empty() && values.size() >= capacity) values.erase(values.begin());
    values.push_back(value);
}

}  // namespace

// Both lists are filled and trimmed together, so the same index means the same request in each.
void QoS::AddReading(std::int64_t milliseconds, int retryCount, std::int64_t timeoutLimit) {
    AddValue(m_retryCounts, retryCount, m_rollingSampleCount);
    AddValue(m_timerMillisecondsValues, milliseconds, m_rollingSampleCount);
    m_timeoutLimit = timeoutLimit;
}

std::optional<std::int64_t> QoS::AverageMilliseconds() const {
    if (m_timerMillisecondsValues.empty()) return std::nullopt;
    std::int64_t sum = 0;
    // A reading counts up to the latest time limit only: 200 and 9000 with a limit of 5000 average
    // (200 + 5000) / 2 = 2600.
    for (const std::int64_t value : m_timerMillisecondsValues) sum += std::min(value, m_timeoutLimit);
    return sum / static_cast<std::int64_t>(m_timerMillisecondsValues.size());
}

ConnectivityService::ConnectivityService(Reachability reachability) : m_reachability(std::move(reachability)) {
    // The stored override is taken over first and then cleared in the store, so this session keeps
    // it and the next starts without it.
    ConnectivityOverrideState = m_dataStoreManager.RegisterDeviceStorage<ConnectivityServiceDataStore>().OverrideState;
    // For one session only.
    if (ConnectivityOverrideState != ConnectivityOverrideStates::NoOverride) ResetOverrideNextSession();
}

engine::NetworkReachability ConnectivityService::WayOut() {
    // A backend on this very device needs no network.
    if (!engine::Web::GetDetour().connectTo.empty()) return engine::NetworkReachability::ReachableViaLocalAreaNetwork;
    return engine::GetNetworkReachability();
}

bool ConnectivityService::HasConnectivity() const {
    // An override wins over both the network and the last request.
    if (ConnectivityOverrideState != ConnectivityOverrideStates::NoOverride)
        return ConnectivityOverrideState == ConnectivityOverrideStates::OverrideToConnected;
    if (NetworkType() == engine::NetworkReachability::NotReachable) return false;
    return m_currEndpointResult || engine::Time::RealNow() > m_shelflifeExpiry;
}

void ConnectivityService::ProcessResponse(const HttpRequestBuilder& request, const HttpResponse* response,
                                          int retryCount) {
    m_currEndpointResult = IsResponseSuccess(response);
    if (m_currEndpointResult) {
        const auto timeoutLimit = std::int64_t{request.TemplateTimeoutSeconds()} * 1000;
        // Success implies that there is a response, so the pointer can be used here.
        m_connectivityQoS.AddReading(response->RoundTripTimeMilliseconds, retryCount, timeoutLimit);
        Debug().Verbose("[ConnectivityService - ProcessResponse] connected");
    } else {
        // Every failure starts the time anew: 5000 milliseconds put the end 5 seconds from now.
        m_shelflifeExpiry = engine::Time::RealNow() + m_errorShelfLifeInMilliseconds / 1000.0;
        Debug().Verbose("[ConnectivityService - ProcessResponse] not connected");
    }
    NoteWhetherAnybodyIsThere();
}

void ConnectivityService::NoteWhetherAnybodyIsThere() {
    bool& reachesNobody = m_dataStoreManager.Get<ConnectivityServiceDataStore>().ReachesNobody;
    // Written only on a change, not with each request. After the first success the flag stays
    // false for this session, since readings never run out.
    if (reachesNobody == !HasReachedAnybody()) return;
    reachesNobody = !HasReachedAnybody();
    m_dataStoreManager.Commit<ConnectivityServiceDataStore>();
}

void ConnectivityService::Update() {
    const bool isReachable = HasConnectivity();
    // The exchange stores the new status while comparing. The old one starts as true, so a game
    // that starts offline raises the event on its first update.
    if (isReachable == std::exchange(m_currentlyReachable, isReachable)) return;
    Debug().VerboseFormat(
        "[ConnectivityService - HandleUpdate] Connection status changed to {0}! Invoking registered callbacks...",
        isReachable ? "True" : "False");
    OnConnectionStatusChanged(isReachable);
}

// Changes only what is stored; the override in force now stays.
void ConnectivityService::SetOverrideNextSession(ConnectivityOverrideStates state) {
    m_dataStoreManager.Get<ConnectivityServiceDataStore>().OverrideState = state;
    m_dataStoreManager.Commit<ConnectivityServiceDataStore>();
}

}  // namespace Velmora
