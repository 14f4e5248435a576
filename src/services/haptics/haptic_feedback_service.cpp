/*
 * Thins out the requests for pulses before they reach the plugin. PlayHapticEvent finds a sequence
 * by its name and PlaySequence plays it at once or as a routine; either way each pulse goes
 * through PlayEffect, which only notes it in m_currentPlayback. LateUpdate then hands the noted
 * one to the plugin, if there is capacity.
 */
#include "services/haptics/haptic_feedback_service.h"

#include "core/persistence/player_prefs_utils.h"
#include "core/utils/bind_record.h"
#include "core/utils/log_utils.h"
#include "core/utils/startup_work.h"
#include "engine/base/frame_time.h"
#include "engine/scene/scene.h"

namespace Velmora {

namespace {

// In spite of its name the preference holds 1 when vibration is on.
void TakeSavedChoice(engine::Container& container) {
    container.Get<HapticFeedbackService>().SetEnabled(
        container.Get<PlayerPrefsUtils>().TryGetPlayerBool("muteVibration").value_or(false));
}

void BindHaptics(engine::Container& container) {
    BindRecord<HapticEvents>(container, HapticEvents::k_path);
    container.Single<ControllerHapticsAdapter>().As<IHapticsPluginAdapter>();
    container.Single<HapticFeedbackService>().As<IHapticFeedbackService>().AtStart();
    container.Get<StartupWork>().CallAt("SetSavedPreferences", [&container] { TakeSavedChoice(container); });
}
REGISTER_INSTALLER(Project, BindHaptics);

}  // namespace

HapticFeedbackService::HapticFeedbackService(IHapticsPluginAdapter& plugin, const HapticEvents& events)
    : m_plugin(plugin), m_events(events) {}

void HapticFeedbackService::PlayEffect(HapticEffect effect, int priority) {
    // With equal priority the first one stays: while a 2 waits, another 2 is dropped and a 3 takes
    // its place.
    if (!m_isEnabled || (m_currentPlayback && m_currentPlayback->Priority >= priority)) return;
    m_currentPlayback = Playback{effect, priority};
}

void HapticFeedbackService::PlayHapticEvent(const std::string& name, float duration) {
    if (name.empty()) return;
    if (const HapticSequence* sequence = m_events.Events.Find(name)) PlaySequence(name, *sequence, duration);
    else LogUtils::ErrorLog("Can't find haptic event: \"" + name + "\"");
}

void HapticFeedbackService::PlaySequence(const std::string& name, const HapticSequence& sequence, float duration) {
    if (!m_isEnabled || sequence.Frames.empty()) return;
    // Tested before Loop, so a looping sequence of one frame without delay is felt once. The
    // duration plays no part here.
    if (sequence.IsOneShot()) return PlayEffect(sequence.Frames.front().Effect, sequence.Frames.front().Priority);
    if (!sequence.Loop) {
        engine::RoutineRunner::Start(Run(sequence, duration), this);
        return;
    }
    const engine::RoutineHandle* running = m_loopEvents.Find(name);
    // A loop that is running under this name goes on unchanged and doesn't take the new duration.
    if (running && running->IsRunning()) return;
    m_loopEvents[name] = engine::RoutineRunner::Start(Run(sequence, duration), this);
}

// Takes the sequence by value, because the routine outlives the call and a reference could dangle.
engine::Routine HapticFeedbackService::Run(HapticSequence sequence, float duration) {
    const double start = engine::Time::Now();
    do {
        for (const HapticFrame& frame : sequence.Frames) {
            co_await engine::Seconds(frame.DelayMs / 1000.0);
            // Tested after each wait; a negative duration means no limit. A loop with one frame of
            // 400 ms and a duration of 1 plays at about 0.4 and 0.8 s and ends at 1.2 s.
            if (duration >= 0 && engine::Time::Now() - start >= duration) co_return;
            PlayEffect(frame.Effect, frame.Priority);
        }
    } while (sequence.Loop);
}

void HapticFeedbackService::StopLoopedHapticEvent(const std::string& name) {
    // The handle stays in the map; PlaySequence overwrites it at the next start.
    if (engine::RoutineHandle* running = m_loopEvents.Find(name)) running->Stop();
}

void HapticFeedbackService::StopAllLoopedEvents() {
    for (auto& [name, running] : m_loopEvents) running.Stop();
}

bool HapticFeedbackService::HaveCapacity() {
    std::erase_if(m_ends, [](double end) { return end <= engine::Time::UnscaledNow(); });
    return static_cast<int>(m_ends.size()) < m_events.MaxEffectAmount;
}

void HapticFeedbackService::LateUpdate() {
    // Without capacity the noted pulse isn't lost: it waits for a later frame, unless a more
    // important one replaces it.
    if (!m_currentPlayback || !HaveCapacity()) return;
    const auto* pulse = m_events.Effects.Find(std::string(engine::EnumName(m_currentPlayback->Effect)));
    m_currentPlayback.reset();
    // An effect without a pulse in the settings is dropped and takes up no capacity.
    if (!pulse) return;
    m_ends.push_back(engine::Time::UnscaledNow() + pulse->seconds);
    m_plugin.Play(*pulse);
}

}  // namespace Velmora
