/*
 * Counts the users of each event, so that the first Start plays the sound and only the last Stop
 * ends it; a Stop without a Start does nothing.
 */
#include "core/audio/multiple_audio_trigger_dispatcher.h"

namespace Velmora {

void MultipleAudioTriggerDispatcher::Start(const std::string& eventName) {
    if (m_triggerCount[eventName]++ == 0) m_audioDispatcher.Play(eventName);
}

void MultipleAudioTriggerDispatcher::Stop(const std::string& eventName) {
    int& count = m_triggerCount[eventName];
    if (count > 0 && --count == 0) m_audioDispatcher.StopSound(eventName);
}

}  // namespace Velmora
