/*
 * Starts sounds by event name for clips, buttons and other code. The looper, the trigger and
 * AnimAudioEvent go through PlayAudioEvent, which ignores empty names and a missing dispatcher;
 * the holder calls the service directly and so makes both checks itself.
 */
#include "core/audio/audio_components.h"

#include "core/utils/log_utils.h"

namespace Velmora {

REGISTER_COMPONENT(AudioEventLooper);
REGISTER_COMPONENT(AudioEventTrigger);
REGISTER_COMPONENT(AnimAudioEvent);
REGISTER_COMPONENT(AudioEventAndDispatcherHolder);

void AudioEventLooper::Update() {
    if (!m_looperEnabled) return;
    m_timer += engine::Time::Delta();
    if (m_timer < EventPeriod) return;
    // The overshoot is dropped: with a period of 1 and frames of 0.4 s, the sound starts every 1.2
    // s.
    m_timer = 0;
    AudioExtensions::PlayAudioEvent({AudioEventID}, m_audioDispatcher.Find());
}

void AudioEventTrigger::Play() {
    if (m_audioEvent.name.empty()) {
        LogUtils::WarningLog("Unable to post audio event as there is no audio event specified");
    }
    AudioExtensions::PlayAudioEvent(m_audioEvent, m_audioDispatcher.Find());
}

void AudioEventTrigger::PlayAudioByEventID(const std::string& eventName) {
    AudioExtensions::PlayAudioEvent({eventName}, m_audioDispatcher.Find());
}

void AnimAudioEvent::Play() { AudioExtensions::PlayAudioEvent({m_trigger}, m_audioDispatcher.Find()); }

void AudioEventAndDispatcherHolder::PlayEvent(const std::string& eventName) {
    if (!eventName.empty() && m_audioService) m_audioService->PlaySound(eventName);
}

}  // namespace Velmora
