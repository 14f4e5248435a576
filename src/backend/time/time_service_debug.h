#pragma once

#include <functional>
#include <string>

#include "backend/time/time_service.h"
#include "engine/ui/drop_down.h"
#include "engine/ui/label.h"

namespace Velmora {

// A row with a name and two buttons: one adds, one subtracts.
class TimeOffsetUnitPanel : public engine::Component {
public:
    void Init(const std::string& name, std::function<void()> onAdd, std::function<void()> onSubtract);
    void Add() { m_addOffset(); }
    void Subtract() { m_subtractOffset(); }

private:
    engine::Ref<engine::Label> m_label;
    std::function<void()> m_addOffset, m_subtractOffset;
    DESCRIBE(TimeOffsetUnitPanel, (engine::Component), m_label, Add, Subtract)
};

// Shows the trusted clock to testers, and lets them move it: by leaps, or by a speed. A page of the debug menu.
class TimeServiceDebug : public engine::Component {
public:
    void AddOffset(std::int64_t seconds);
    void ClearOffset();
    void UpdateMultiplierFactor(int amount);
    void ClearMultiplier();

    // "1D 23H " with the parts that aren't zero.
    static std::string FormatOffsetAsHumanReadableString(std::int64_t seconds);

protected:
    void OnStart() override;
    void Update() override;

private:
    void AddRow(engine::Object& parent, const std::string& name, std::function<void(int sign)> change);

    engine::Ref<engine::Label> m_remoteUtcTimeText, m_systemUtcTimeText, m_systemNowTimeText;
    engine::Ref<engine::Label> m_timeAtLastSyncText, m_uptimeAtLastSyncText, m_timeTypeText, m_currentUptimeText;
    engine::Ref<engine::Label> m_currentOffset, m_timeMultiplierFactorLabel, m_timeMultiplierFactorOffset;
    engine::Ref<engine::Object> m_timeOffsetParent, m_timeMultiplierParent;
    engine::Ref<engine::DropDown> m_saveModeDropdown;
    std::string m_timeOffsetTemplate;
    engine::Inject<TimeService> m_timeService;
    DESCRIBE(TimeServiceDebug, (engine::Component), m_remoteUtcTimeText, m_systemUtcTimeText, m_systemNowTimeText,
             m_timeAtLastSyncText, m_uptimeAtLastSyncText, m_timeTypeText, m_currentUptimeText, m_currentOffset,
             m_timeMultiplierFactorLabel, m_timeMultiplierFactorOffset, m_timeOffsetParent, m_timeMultiplierParent,
             m_saveModeDropdown, m_timeOffsetTemplate, ClearOffset, ClearMultiplier)
};

}  // namespace Velmora
