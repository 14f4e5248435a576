/*
 * Puts two separate controls of time on debug pages: the offset held by the debug clock and the
 * scale at which the engine runs. Neither page keeps a value of its own. Texts and items read the
 * clock or the engine through callbacks, and the buttons write straight back to the same place.
 */
#include "debug/framework/debug_clock.h"
#include "debug/framework/debug_menu_items.h"
#include "engine/base/frame_time.h"

namespace Velmora {

namespace {

using namespace std::chrono;

// Moves the clock by which events, gifts and gates live.
class TimeOffsetPage : public DebugPage {
public:
    explicit TimeOffsetPage(DebugClock& clock) : m_clock(clock) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText([this] { return "Current Time is " + m_clock.Now().ToText(); });
        items.AddText([this] { return "Current Offset is " + FormatTimeSpan(m_clock.Offset()); });
        items.AddButton("Reset", [this] { m_clock.SetOffset(TimeSpan::zero()); });
        // Days are taken from the whole offset, while hours and minutes are only the rest: 50
        // hours and 30 minutes show as 2, 2 and 30. A negative offset gives negative parts, as the
        // casts and % cut towards zero.
        AddUnit(items, "Day", {1, 2, 3, 7, 30}, days(1),
                [](TimeSpan offset) { return duration_cast<days>(offset).count(); });
        AddUnit(items, "Hour", {1, 2, 5, 10}, hours(1),
                [](TimeSpan offset) { return duration_cast<hours>(offset).count() % 24; });
        AddUnit(items, "Minute", {1, 2, 5, 10}, minutes(1),
                [](TimeSpan offset) { return duration_cast<minutes>(offset).count() % 60; });
    }

private:
    template <class Part>
    void AddUnit(DebugMenuItems& items, const std::string& label, std::vector<int> steps, TimeSpan unit, Part part) {
        items.BeginRow();
        // A step is added to the whole offset, so units carry over: one hour on top of 23 shows as
        // 1 day and 0 hours.
        items.AddMultiStepItem(
            label, std::move(steps), [this, part] { return part(m_clock.Offset()); },
            [this, unit](int step) { m_clock.SetOffset(m_clock.Offset() + step * unit); });
    }

    DebugClock& m_clock;
};
REGISTER_DEBUG_PAGE(TimeOffsetPage);

// How fast the game runs.
class TimeScalePage : public DebugPage {
public:
    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText([] { return fmt::format("TimeScale: {:.0f}%", engine::Time::Scale() * 100); });
        items.AddSlider("Speed", 0, 4, &engine::Time::Scale, &engine::Time::SetScale);
        items.AddButton("Reset", [] { engine::Time::SetScale(1); });
    }
};
REGISTER_DEBUG_PAGE(TimeScalePage);

}  // namespace

}  // namespace Velmora
