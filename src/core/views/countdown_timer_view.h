#pragma once

#include <functional>
#include <string>

#include "core/utils/date_time.h"
#include "engine/base/event.h"
#include "engine/ui/label.h"

namespace Velmora {

// Counts down to a moment in a text. Its owner updates it every frame.
class CountdownTimerView {
public:
    // Says a remaining time in the player's language.
    using Format = std::function<std::string(TimeSpan)>;

    engine::Event<> OnTimerCompleteEvent;

    explicit CountdownTimerView(engine::Label& targetText) : m_targetText(&targetText) {}
    void StartTimer(const DateTime& targetTimeUtc, Format format);
    void Update();

private:
    engine::Ref<engine::Label> m_targetText;
    DateTime m_targetTime;
    bool m_running = false;
    Format m_format;
};

}  // namespace Velmora
