#include "core/audio/background_music_dispatcher.h"

#include <algorithm>

#include "core/utils/log_utils.h"

namespace Velmora {

void BackgroundMusicDispatcher::Play(const std::string& key) {
    if (m_isPlaying && m_currentlyPlaying->Key == key) return;
    Stop();
    const auto& sets = m_settings.BackgroundMusicMap;
    const auto found =
        std::find_if(sets.begin(), sets.end(), [&key](const BackgroundMusicSet& set) { return set.Key == key; });
    if (found == sets.end()) return LogUtils::ErrorLog("Could not find BackgroundMusicSet for key " + key);
    m_currentlyPlaying = &*found;
    Resume();
}

void BackgroundMusicDispatcher::Stop() {
    if (!std::exchange(m_isPlaying, false)) return;
    for (const std::string& trigger : m_currentlyPlaying->Triggers) m_audioDispatcher.FadeOutSound(trigger);
}

void BackgroundMusicDispatcher::Resume() {
    if (!m_currentlyPlaying || std::exchange(m_isPlaying, true)) return;
    for (const std::string& trigger : m_currentlyPlaying->Triggers) m_audioDispatcher.Play(trigger);
}

}  // namespace Velmora
