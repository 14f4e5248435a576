/*
 * Switches the game between pieces of background music by starting and fading out sets of sounds
 * through the AudioDispatcher. Play finds a set by key and keeps a copy, Vary picks another list
 * of sounds from it, and Stop and Resume act on whichever list Sounds gives at that moment. So the
 * old piece has to be stopped before the set or the variation changes.
 */
#include "core/audio/background_music_dispatcher.h"

#include <algorithm>

#include "core/utils/log_utils.h"

namespace Velmora {

void BackgroundMusicDispatcher::Play(const std::string& key) {
    if (m_isPlaying && m_currentlyPlaying->Key == key) return;
    Stop();
    const BackgroundMusicSet* found = GetBGMSetForKey(key);
    // An unknown key leaves silence, but the former set stays, so Resume would bring that one
    // back.
    if (!found) return LogUtils::ErrorLog("Could not find BackgroundMusicSet for key " + key);
    m_currentlyPlaying = *found;
    m_variation.clear();
    Resume();
}

const BackgroundMusicDispatcher::BackgroundMusicSet* BackgroundMusicDispatcher::GetBGMSetForKey(
    const std::string& key) const {
    for (const Settings* settings : m_settings) {
        const auto found = std::ranges::find(settings->BackgroundMusicMap, key, &BackgroundMusicSet::Key);
        if (found != settings->BackgroundMusicMap.end()) return &*found;
    }
    return nullptr;
}

void BackgroundMusicDispatcher::InjectMusicSettings(const Settings& settings) {
    if (std::ranges::find(m_settings, &settings) == m_settings.end()) m_settings.push_back(&settings);
}

void BackgroundMusicDispatcher::Vary(const std::string& variation) {
    if (!m_currentlyPlaying || variation == m_variation) return;
    const bool wasPlaying = m_isPlaying;
    Stop();
    m_variation = variation;
    if (wasPlaying) Resume();
}

const std::vector<std::string>& BackgroundMusicDispatcher::Sounds() const {
    // Needs a current set: Stop gets here only while playing, Resume only after its own check.
    const auto* varied = m_currentlyPlaying->Variations.Find(m_variation);
    return varied ? *varied : m_currentlyPlaying->Triggers;
}

void BackgroundMusicDispatcher::Stop() {
    if (!std::exchange(m_isPlaying, false)) return;
    for (const std::string& trigger : Sounds()) m_audioDispatcher.FadeOutSound(trigger);
}

void BackgroundMusicDispatcher::Resume() {
    if (!m_currentlyPlaying || std::exchange(m_isPlaying, true)) return;
    for (const std::string& trigger : Sounds()) m_audioDispatcher.Play(trigger);
}

}  // namespace Velmora
