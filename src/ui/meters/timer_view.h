#pragma once

#include <optional>
#include <string>

#include "core/persistence/clock/server_synced_time_service.h"
#include "engine/scene/component.h"
#include "ui/text/localised_text.h"

namespace Velmora::UI {

// Counts down to a moment of the game's clock, in its two largest units: "3d 04h", "02m 10s".
class TimerView : public engine::Component {
public:
    // Once for every Setup, up to a second before the end. A moment that has passed is over within Setup: listen first.
    engine::Event<> TimerExpiredEvent;

    // Both keys may be empty: the text shown at the end, and the one in front of the remaining time.
    void Setup(const DateTime& endTime, const std::string& timerFinishedKey = {},
               const std::string& timerPrefixKey = {});
    void UpdateEndTime(const DateTime& endTime) { m_endTime = endTime; }
    // Stops counting and shows a text instead.
    void ForceTimerText(const std::string& text);
    void ForceTimerLocalisedText(const std::string& key);
    void ForceUpdate();

protected:
    void Update() override;

private:
    void ShowRemaining(TimeSpan remaining);

    bool UseLocalTime = false;
    engine::Ref<LocalisedText> timeLeftDisplay;
    engine::Inject<ServerSyncedTimeService> m_timeService;
    DateTime m_endTime;
    bool m_isSetup = false;
    bool m_hasTimerExpired = false;
    std::string m_timerFinishedKey;
    std::string m_timerPrefixLocaKey;
    std::optional<std::int64_t> m_shownSeconds;
    DESCRIBE(TimerView, (engine::Component), UseLocalTime, timeLeftDisplay, ForceTimerText, ForceTimerLocalisedText)
};

}  // namespace Velmora::UI
