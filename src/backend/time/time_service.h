#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>
#include <string>

#include "backend/time/time_offset_handler.h"
#include "core/persistence/clock/trusted_clock.h"
#include "engine/base/container.h"
#include "engine/base/task.h"

namespace Velmora {

class ConnectivityService;

// How long the device has been on, and since which start. Callable from any thread.
class IDeviceUptimeProvider {
public:
    virtual ~IDeviceUptimeProvider() = default;
    virtual std::int64_t GetUptimeInSeconds() const = 0;
    // Another text after each restart of the device.
    virtual std::string GetBootId() const = 0;
};
class DeviceUptimeProvider : public IDeviceUptimeProvider {
public:
    std::int64_t GetUptimeInSeconds() const override;
    std::string GetBootId() const override;
};

// The trusted clock: world time as the backend told it once, carried on by the device's uptime, so that setting the
// device's clock changes nothing. It outlasts restarts of the game. Until a backend has answered, and after a restart
// of the device, it starts from the device's clock and asks again whenever there is a chance.
//
// UtcNow is callable from any thread, the rest on the main thread.
class TimeService : public ITrustedClock, public engine::IUpdatable, public engine::Tracked {
public:
    TimeService(ConnectivityService& connectivityService, std::string gameCode,
                std::shared_ptr<const IDeviceUptimeProvider> deviceUptime = std::make_shared<DeviceUptimeProvider>());
    ~TimeService() override;

    // Asks the backend once, and from then on when the player or the connection comes back.
    engine::Task<> CompleteInitialisation();
    // For whoever knows that the backend answers.
    void AskUnlessKnown();

    DateTime UtcNow() const override;
    DateTime TimeAtLastSync() const { return m_timeDataStore.TimeAtLastSync; }
    std::int64_t UptimeAtLastSync() const { return m_timeDataStore.UptimeAtLastSync; }
    Velmora::TimeType TimeType() const { return m_timeDataStore.TimeType; }
    // In seconds, with what testers have added.
    std::int64_t CurrentUptime() const;

    TimeOffsetHandler& Offsets() { return m_timeOffsetHandler; }
    void SaveToDatastore();
    void Update() override;

    // Fractions are cut off; times before 1970 count as 1970.
    static std::uint64_t ToEpochSeconds(const DateTime& time);
    static std::uint64_t ToEpochMilliseconds(const DateTime& time);
    static DateTime EpochSecondsToDateTime(std::uint64_t seconds);
    static DateTime EpochMillisecondsToDateTime(std::uint64_t milliseconds);

private:
    // What the clock counts from; a copy of what lies in the store, for other threads.
    struct Reference {
        DateTime time;
        std::int64_t uptime = 0;
    };

    void SetSyncTime(const DateTime& time, Velmora::TimeType type);
    bool WasDeviceRestarted() const;
    engine::Task<> CheckNetworkTimeAsync();
    engine::Task<std::optional<DateTime>> GetRemoteTimeAsync();
    void OnApplicationFocusChanged(bool hasFocus);
    void OnConnectionStatusChanged(bool isConnected);

    const std::string m_gameManagerGameCode;
    const std::shared_ptr<const IDeviceUptimeProvider> m_deviceUptimeProvider;
    ConnectivityService& m_connectivityService;
    DataStoreManager m_dataStoreManager;
    TimeDataStore& m_timeDataStore;
    TimeOffsetHandler m_timeOffsetHandler;
    engine::Task<std::optional<DateTime>> m_remoteSync;  // one at a time
    double m_nextQuestion = 0;                           // real time

    mutable std::mutex m_mutex;
    mutable Reference m_reference;
};

}  // namespace Velmora
