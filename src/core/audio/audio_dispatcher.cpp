/*
 * Warns about stops that had no effect, and silences all groups in a way that can be undone.
 */
#include "core/audio/audio_dispatcher.h"

#include "core/utils/log_utils.h"

namespace Velmora {

void AudioDispatcher::StopSound(const std::string& eventName) {
    if (!m_audioService.StopSound(eventName)) LogUtils::WarningLog(eventName + " is not playing, so can't be stopped.");
}

void AudioDispatcher::MuteGameAudio() {
    for (const NamedAudioGroup group : k_allAudioGroups) {
        // A second call must not save the silence of the first.
        m_savedAudioState.emplace(group, m_audioService.IsGroupMuted(group));
        // Comes after the state is read, or every group would be saved as muted.
        m_audioService.MuteGroup(group, true);
    }
}

void AudioDispatcher::UnmuteGameAudio() {
    // A group that was muted beforehand stays muted. Without an earlier MuteGameAudio the map is
    // empty and nothing changes.
    for (const auto& [group, wasMuted] : m_savedAudioState) m_audioService.MuteGroup(group, wasMuted);
    m_savedAudioState.clear();
}

}  // namespace Velmora
