#pragma once

#include <atomic>
#include <cstdint>
#include <limits>
#include <string>
#include <string_view>

#include "core/persistence/datastores/data_store_manager.h"

namespace Velmora {

// Where the trusted clock's time comes from.
enum class TimeType { None, Local, Remote };
DESCRIBE_ENUM(TimeType, None, Local, Remote)

// What the trusted clock counts from, and what testers have done to it.
class TimeDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.Core.TimeService.TimeDataStore";
    static constexpr std::int64_t k_never = std::numeric_limits<std::int64_t>::min();

    Velmora::TimeType TimeType = Velmora::TimeType::None;
    DateTime TimeAtLastSync;
    std::int64_t UptimeAtLastSync = k_never;
    std::int64_t UptimeAtSessionEnd = k_never;
    std::int64_t OffsetAtAppQuit = 0;
    std::int64_t MultiplierOffsetAtAppQuit = 0;
    std::int32_t MultiplierFactorAtAppQuit = 0;
    bool SaveOffsets = false;
    std::string BootId;  // of the device's start in which the uptimes were taken
    DESCRIBE(TimeDataStore, (), TimeType, TimeAtLastSync, UptimeAtLastSync, UptimeAtSessionEnd, OffsetAtAppQuit,
             MultiplierOffsetAtAppQuit, MultiplierFactorAtAppQuit, SaveOffsets, BootId)
};

// What a tester adds to the trusted clock: whole leaps, and a speed. Kept over restarts only when asked to.
class TimeOffsetHandler {
public:
    static constexpr const char* k_saveModeNone = "None";
    static constexpr const char* k_saveModeDatastore = "Datastore";

    TimeOffsetHandler(TimeDataStore& timeDataStore, DataStoreManager& dataStoreManager);
    ~TimeOffsetHandler();

    void SetSaveMode(std::string_view mode) { m_timeDataStore.SaveOffsets = mode == k_saveModeDatastore; }
    std::string GetSaveMode() const { return m_timeDataStore.SaveOffsets ? k_saveModeDatastore : k_saveModeNone; }
    void HandleUpdate(float seconds);
    // All that is added to the clock, in seconds. Callable from any thread.
    std::int64_t Offset() const { return UptimeDebugOffset + TimeMultiplierOffset; }

    std::atomic<std::int64_t> UptimeDebugOffset = 0;     // seconds
    std::atomic<std::int64_t> TimeMultiplierOffset = 0;  // seconds that the speed has added
    std::int32_t TimeMultiplierFactor = 0;               // so many seconds more in each second

private:
    void Load();
    void OnApplicationFocusChanged(bool hasFocus);

    TimeDataStore& m_timeDataStore;
    DataStoreManager& m_dataStoreManager;
    float m_timeMultiplierPartialSecondStorage = 0;
};

}  // namespace Velmora
