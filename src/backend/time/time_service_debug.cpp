/*
 * Gives testers controls for the trusted clock and shows its state. OnStart makes a row for each
 * unit, whose two callbacks add or subtract that amount. They write straight into the service's
 * TimeOffsetHandler, and Update reads the clock and the offsets back into the texts, so a change
 * shows without any further call.
 */
#include "backend/time/time_service_debug.h"

#include "engine/scene/template.h"

namespace Velmora {

REGISTER_COMPONENT(TimeOffsetUnitPanel);
REGISTER_COMPONENT(TimeServiceDebug);

namespace {

struct Unit {
    const char* name;
    int amount;
};
constexpr Unit k_offsets[]{{"Minute", 60}, {"Hour", 3600}, {"Day", 86400}, {"Week", 604800}};
// These add to the speed rather than set it: the factor counts extra seconds per second, so x1
// from 0 makes the clock run twice as fast and x10 eleven times.
constexpr Unit k_factors[]{{"x1", 1}, {"x2", 2}, {"x10", 10}};

}  // namespace

void TimeOffsetUnitPanel::Init(const std::string& name, std::function<void()> onAdd, std::function<void()> onSubtract) {
    m_label->SetText(name);
    m_addOffset = std::move(onAdd);
    m_subtractOffset = std::move(onSubtract);
}

void TimeServiceDebug::OnStart() {
    // The callbacks may keep a reference to unit, because it leads into a constant array that
    // lasts as long as the program.
    for (const Unit& unit : k_offsets)
        AddRow(*m_timeOffsetParent, unit.name, [this, &unit](int sign) { AddOffset(sign * unit.amount); });
    for (const Unit& unit : k_factors)
        AddRow(*m_timeMultiplierParent, unit.name,
               [this, &unit](int sign) { UpdateMultiplierFactor(sign * unit.amount); });

    const std::vector<std::string> modes{TimeOffsetHandler::k_saveModeNone, TimeOffsetHandler::k_saveModeDatastore};
    m_saveModeDropdown->SetOptions(modes);
    m_saveModeDropdown->SelectSilently(m_timeService->Offsets().GetSaveMode() == modes[0] ? 0 : 1);
    // The list is copied into the callback, as the local one ends with OnStart. An index outside
    // it throws from at().
    m_saveModeDropdown->ChangeEvent().Add(this, [this, modes](int index) {
        m_timeService->Offsets().SetSaveMode(modes.at(static_cast<std::size_t>(index)));
    });
}

void TimeServiceDebug::AddRow(engine::Object& parent, const std::string& name, std::function<void(int sign)> change) {
    auto* row = engine::Instantiate<TimeOffsetUnitPanel>(m_timeOffsetTemplate, &parent);
    if (row)
        row->Init(
            name, [change] { change(1); }, [change] { change(-1); });
}

void TimeServiceDebug::Update() {
    const TimeOffsetHandler& offsets = m_timeService->Offsets();
    m_remoteUtcTimeText->SetText("Trusted: " + m_timeService->UtcNow().ToText());
    m_systemUtcTimeText->SetText("Device: " + DateTime::UtcNow().ToText());
    m_systemNowTimeText->SetText("Device, local: " + DateTime::Now().ToText());
    m_timeAtLastSyncText->SetText("Time At Last Sync: " + m_timeService->TimeAtLastSync().ToText());
    m_uptimeAtLastSyncText->SetText(fmt::format("Uptime At Last Sync: {0}", m_timeService->UptimeAtLastSync()));
    m_timeTypeText->SetText(fmt::format("Time Type: {0}", engine::EnumName(m_timeService->TimeType())));
    m_currentUptimeText->SetText(fmt::format("Current Uptime: {0}", m_timeService->CurrentUptime()));
    // Zero would be formatted as an empty text.
    m_currentOffset->SetText(
        offsets.UptimeDebugOffset == 0 ? "No Offset" : FormatOffsetAsHumanReadableString(offsets.UptimeDebugOffset));
    m_timeMultiplierFactorLabel->SetText(fmt::format("Multiplier Factor: {0}", offsets.TimeMultiplierFactor));
    m_timeMultiplierFactorOffset->SetText("Offset: " + FormatOffsetAsHumanReadableString(offsets.TimeMultiplierOffset));
}

void TimeServiceDebug::AddOffset(std::int64_t seconds) { m_timeService->Offsets().UptimeDebugOffset += seconds; }
void TimeServiceDebug::ClearOffset() { m_timeService->Offsets().UptimeDebugOffset = 0; }
// Presses add up, and the sum may fall below 0: at -1 the clock stands still, at -2 it runs
// backwards.
void TimeServiceDebug::UpdateMultiplierFactor(int amount) { m_timeService->Offsets().TimeMultiplierFactor += amount; }
void TimeServiceDebug::ClearMultiplier() {
    m_timeService->Offsets().TimeMultiplierFactor = 0;
    m_timeService->Offsets().TimeMultiplierOffset = 0;
}

// Division and remainder keep the sign, so each part of a negative offset carries its own minus:
// 93784 gives "1D 2H 3M 4S " and -90 gives "-1M -30S ". Parts that are 0 are left out.
std::string TimeServiceDebug::FormatOffsetAsHumanReadableString(std::int64_t seconds) {
    std::string text;
    const auto add = [&text](std::int64_t count, const char* unit) {
        if (count != 0) text += fmt::format("{}{} ", count, unit);
    };
    add(seconds / 86400, "D");
    add(seconds / 3600 % 24, "H");
    add(seconds / 60 % 60, "M");
    add(seconds % 60, "S");
    return text;
}

}  // namespace Velmora
