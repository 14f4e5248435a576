#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "backend/transport/route_dispatcher.h"
#include "core/persistence/datastores/data_store_manager.h"
#include "engine/base/container.h"
#include "engine/net/reachability.h"

namespace Velmora {

// What a tester pretends.
enum class ConnectivityOverrideStates { NoOverride, OverrideToConnected, OverrideToUnconnected };
DESCRIBE_ENUM(ConnectivityOverrideStates, NoOverride, OverrideToConnected, OverrideToUnconnected)

class ConnectivityServiceDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.Core.ConnectivityService.ConnectivityServiceDataStore";
    static constexpr bool k_isUnencrypted = true;

    ConnectivityOverrideStates OverrideState = ConnectivityOverrideStates::NoOverride;
    bool ReachesNobody = false;
    DESCRIBE(ConnectivityServiceDataStore, (), OverrideState, ReachesNobody)
};

// How long the last requests took.
class QoS {
public:
    explicit QoS(std::size_t rollingSampleCount = 10) : m_rollingSampleCount(rollingSampleCount) {}

    void AddReading(std::int64_t milliseconds, int retryCount, std::int64_t timeoutLimit);
    // None before the first reading.
    std::optional<std::int64_t> AverageMilliseconds() const;
    const std::vector<std::int64_t>& TimerMillisecondsValues() const { return m_timerMillisecondsValues; }
    const std::vector<int>& RetryCounts() const { return m_retryCounts; }

private:
    std::size_t m_rollingSampleCount;
    std::vector<std::int64_t> m_timerMillisecondsValues;  // oldest first
    std::vector<int> m_retryCounts;
    std::int64_t m_timeoutLimit = 0;
};

// Whether there is a connection now: there is a way out, and the last request to the backend found somebody at its end.
// A failed request counts for a few seconds only; then the next one may try. A game without a backend may well have a
// connection; Routes::HasBackend tells whether there is one to speak with.
class ConnectivityService : public IRouteObserver, public engine::IUpdatable {
public:
    using Reachability = std::function<engine::NetworkReachability()>;
    explicit ConnectivityService(Reachability reachability = &WayOut);

    // Told once a frame at most.
    engine::Event<bool> OnConnectionStatusChanged;

    bool ConnectionStatus() const { return HasConnectivity(); }
    bool HasConnectivity() const;
    engine::NetworkReachability NetworkType() const { return m_reachability(); }
    bool LastResponseResult() const { return m_currEndpointResult; }
    const QoS& ConnectivityQoS() const { return m_connectivityQoS; }

    void ProcessResponse(const HttpRequestBuilder& request, const HttpResponse* response, int retryCount) override;
    bool HasReachedAnybody() const override { return !m_connectivityQoS.TimerMillisecondsValues().empty(); }
    // As long as no request tells otherwise: also that the last game asked in vain.
    bool ReachesNobody() const { return m_dataStoreManager.Get<ConnectivityServiceDataStore>().ReachesNobody; }
    static bool IsResponseSuccess(const HttpResponse* response) { return response && response->NetworkSuccess; }
    void Update() override;

    int ErrorShelfLifeInMilliseconds() const { return m_errorShelfLifeInMilliseconds; }
    void SetErrorShelfLifeInMilliseconds(int value) { m_errorShelfLifeInMilliseconds = std::max(1, value); }
    ConnectivityOverrideStates ConnectivityOverrideState = ConnectivityOverrideStates::NoOverride;
    void SetOverrideNextSession(ConnectivityOverrideStates state);
    void ResetOverrideNextSession() { SetOverrideNextSession(ConnectivityOverrideStates::NoOverride); }

private:
    static engine::NetworkReachability WayOut();
    void NoteWhetherAnybodyIsThere();

    Reachability m_reachability;
    QoS m_connectivityQoS;
    double m_shelflifeExpiry = 0;  // real time
    int m_errorShelfLifeInMilliseconds = 5000;
    bool m_currEndpointResult = true;
    bool m_currentlyReachable = true;
    mutable DataStoreManager m_dataStoreManager;
};

}  // namespace Velmora
