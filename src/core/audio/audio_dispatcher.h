/*
 * Forwards sound requests to the audio service and adds one piece of state of its own: the mute
 * settings saved while the whole game is silenced. MuteGameAudio fills that map and
 * UnmuteGameAudio plays it back and empties it, so the two belong together as a pair.
 */
#pragma once

#include <string>
#include <vector>

#include "core/audio/audio_service.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// What the game's code plays its sounds with. Main thread only.
class AudioDispatcher {
public:
    explicit AudioDispatcher(IAudioService& audioService) : m_audioService(audioService) {}

    void Play(const std::string& eventName) { m_audioService.PlaySound(eventName); }
    void StopSound(const std::string& eventName);
    void AddPreset(const std::string& preset) { m_audioService.AddPreset(preset); }
    void RemovePreset(const std::string& preset) { m_audioService.RemovePreset(preset); }
    void FadeOutMusic(float seconds) { m_audioService.FadeOutMusic(seconds); }
    void FadeInMusic(float seconds) { m_audioService.FadeInMusic(seconds); }
    void FadeOutSFX(float seconds) { m_audioService.FadeOutSFX(seconds); }
    void FadeInSFX(float seconds) { m_audioService.FadeInSFX(seconds); }
    void FadeOutSound(const std::string& eventName) { m_audioService.FadeOutSound(eventName); }
    void FadeInSound(const std::string& eventName) { m_audioService.FadeInSound(eventName); }
    // While the game is silenced this acts on the service at once, but UnmuteGameAudio later puts
    // back the value saved before the silence.
    void MuteGroup(NamedAudioGroup group, bool value) { m_audioService.MuteGroup(group, value); }
    void MuteGroups(const std::vector<NamedAudioGroup>& groups, bool value) {
        m_audioService.MuteGroups(groups, value);
    }
    bool IsGroupMuted(NamedAudioGroup group) const { return m_audioService.IsGroupMuted(group); }
    void SetTime(NamedAudioGroup group, float seconds) { m_audioService.SetTime(group, seconds); }
    bool IsPlayingAudio(NamedAudioGroup group) const { return m_audioService.IsPlayingAudio(group); }
    void SetSoloGroup(NamedAudioGroup group, bool soloActive) { m_audioService.SetSoloGroup(group, soloActive); }

    // Silence for an advert, and back to what the player had chosen.
    void MuteGameAudio();
    void UnmuteGameAudio();

private:
    // Held by reference and not owned, so the service must outlive the dispatcher.
    IAudioService& m_audioService;
    // Whether each group was muted before the silence; empty while no silence is in force.
    engine::OrderedMap<NamedAudioGroup, bool> m_savedAudioState;
};

}  // namespace Velmora
