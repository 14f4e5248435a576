/*
 * Adds testers' time to the clock: leaps that others write straight into UptimeDebugOffset, and a
 * speed that HandleUpdate turns into whole seconds bit by bit. With saving on, the constructor
 * brings back what the store holds, and losing the focus writes it there.
 */
#include "backend/time/time_offset_handler.h"

#include <cmath>

#include "engine/input/input.h"

namespace Velmora {

TimeOffsetHandler::TimeOffsetHandler(TimeDataStore& timeDataStore, DataStoreManager& dataStoreManager)
    : m_timeDataStore(timeDataStore), m_dataStoreManager(dataStoreManager) {
    engine::Input::FocusEvent().Add(this, &TimeOffsetHandler::OnApplicationFocusChanged);
    Load();
}

TimeOffsetHandler::~TimeOffsetHandler() { engine::Input::FocusEvent().RemoveAll(this); }

void TimeOffsetHandler::Load() {
    if (!m_timeDataStore.SaveOffsets) return;
    UptimeDebugOffset = m_timeDataStore.OffsetAtAppQuit;
    TimeMultiplierOffset = m_timeDataStore.MultiplierOffsetAtAppQuit;
    TimeMultiplierFactor = m_timeDataStore.MultiplierFactorAtAppQuit;
}

void TimeOffsetHandler::OnApplicationFocusChanged(bool hasFocus) {
    if (hasFocus) return;
    const bool saves = m_timeDataStore.SaveOffsets;
    // With saving off, zeros replace what an earlier run left, so switching it on later can't
    // bring back old values.
    m_timeDataStore.OffsetAtAppQuit = saves ? UptimeDebugOffset.load() : 0;
    m_timeDataStore.MultiplierOffsetAtAppQuit = saves ? TimeMultiplierOffset.load() : 0;
    m_timeDataStore.MultiplierFactorAtAppQuit = saves ? TimeMultiplierFactor : 0;
    m_dataStoreManager.Commit<TimeDataStore>();
}

void TimeOffsetHandler::HandleUpdate(float seconds) {
    if (TimeMultiplierFactor == 0) {
        m_timeMultiplierPartialSecondStorage = 0;
        return;
    }
    m_timeMultiplierPartialSecondStorage += static_cast<float>(TimeMultiplierFactor) * seconds;
    if (std::abs(m_timeMultiplierPartialSecondStorage) <= 1) return;
    // At a factor of 10, a step of 0.25 seconds gives 2.5: 2 go into the offset and 0.5 waits for
    // the next step.
    const float whole = std::floor(m_timeMultiplierPartialSecondStorage);
    TimeMultiplierOffset += static_cast<std::int64_t>(whole);
    m_timeMultiplierPartialSecondStorage -= whole;
}

}  // namespace Velmora
