#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/container.h"
#include "engine/base/ordered_map.h"
#include "engine/base/routine.h"
#include "services/haptics/haptics_plugin_adapter.h"

namespace Velmora {

// Plays what can be felt. A board may ask for many pulses at once: one leaves in each frame, the most important, and
// only while there is capacity for it.
class HapticFeedbackService : public IHapticFeedbackService, public engine::ILateUpdatable, public engine::Tracked {
public:
    HapticFeedbackService(IHapticsPluginAdapter& plugin, const HapticEvents& events);

    bool IsSupported() const override { return m_plugin.VibrationSupported(); }
    // The player's own switch; off until he turns it on.
    void SetEnabled(bool isEnabled) override { m_isEnabled = isEnabled; }
    bool IsEnabled() const { return m_isEnabled; }

    void PlayEffect(HapticEffect effect, int priority) override;
    void PlaySequence(const std::string& name, const HapticSequence& sequence, float duration);
    void PlayHapticEvent(const std::string& name, float duration) override;
    void StopLoopedHapticEvent(const std::string& name) override;
    void StopAllLoopedEvents() override;

    bool HaveCapacity();
    void LateUpdate() override;

private:
    struct Playback {
        HapticEffect Effect;
        int Priority;
    };
    engine::Routine Run(HapticSequence sequence, float duration);

    IHapticsPluginAdapter& m_plugin;
    const HapticEvents& m_events;
    bool m_isEnabled = false;
    std::optional<Playback> m_currentPlayback;  // waits for the end of the frame
    std::vector<double> m_ends;                 // of the pulses that are felt now
    engine::OrderedMap<std::string, engine::RoutineHandle> m_loopEvents;
};

}  // namespace Velmora
