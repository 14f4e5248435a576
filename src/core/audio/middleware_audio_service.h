#pragma once

#include <array>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/audio/audio_service.h"
#include "engine/audio/audio.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// What the sound designers say about events, in "Settings/AudioEvents". An event that isn't listed plays the sound of
// its own name once, as an effect.
struct AudioEventSettings {
    struct AudioEvent {
        std::string sound;  // empty: as the event
        NamedAudioGroup group = NamedAudioGroup::Sfx;
        bool loops = false;
        float volume = 1;
        DESCRIBE(AudioEvent, (), sound, group, loops, volume)
    };
    engine::OrderedMap<std::string, AudioEvent> events;
    // For each preset the volumes of the groups that it changes.
    engine::OrderedMap<std::string, engine::OrderedMap<NamedAudioGroup, float>> presets;
    float fadeSeconds = 0.5f;
    DESCRIBE(AudioEventSettings, (), events, presets, fadeSeconds)
};

// Plays named events through the engine's mixer.
class MiddlewareAudioService : public IAudioService {
public:
    // With the game's own settings unless others are given.
    explicit MiddlewareAudioService(const AudioEventSettings* settings = nullptr);

    void MuteGroup(NamedAudioGroup group, bool value) override;
    void MuteGroups(const std::vector<NamedAudioGroup>& groups, bool value) override;
    bool IsGroupMuted(NamedAudioGroup group) const override;
    void FadeOutMusic(float seconds) override { FadeGroup(NamedAudioGroup::Music, 0, seconds); }
    void FadeInMusic(float seconds) override { FadeGroup(NamedAudioGroup::Music, 1, seconds); }
    void FadeOutSFX(float seconds) override { FadeGroup(NamedAudioGroup::Sfx, 0, seconds); }
    void FadeInSFX(float seconds) override { FadeGroup(NamedAudioGroup::Sfx, 1, seconds); }
    void FadeOutSound(const std::string& soundID) override { StopEvent(soundID, m_settings.fadeSeconds); }
    void FadeInSound(const std::string& soundID) override;
    void PlaySound(const std::string& soundID) override;
    bool StopSound(const std::string& soundID) override { return StopEvent(soundID, 0); }
    void AddPreset(const std::string& preset) override;
    void RemovePreset(const std::string& preset) override;
    bool IsPlayingAudio(NamedAudioGroup group) const override;
    void SetTime(NamedAudioGroup group, float seconds) override;
    void SetSoloGroup(NamedAudioGroup group, bool soloActive) override;

    // The sound behind an event; none when there is no such sound.
    std::optional<std::string> TryGetClipNameForEventName(const std::string& eventName) const;
    bool IsPlayingClip(const std::string& clipName) const;

private:
    struct PlayingEvent {
        std::string eventName;
        std::string sound;
        engine::Audio::Voice voice;
    };
    AudioEventSettings::AudioEvent FindEvent(const std::string& eventName) const;
    engine::Audio::Voice Start(const std::string& eventName, float volume);
    bool StopEvent(const std::string& eventName, float fadeSeconds);
    void FadeGroup(NamedAudioGroup group, float volume, float seconds);
    void ApplyVolumes(float seconds);

    AudioEventSettings m_settings;
    std::vector<PlayingEvent> m_playing;
    std::vector<std::string> m_presets;
    std::array<float, 6> m_fades{1, 1, 1, 1, 1, 1};  // by group
    // What the player had muted when a solo began.
    std::optional<bool> m_defaultSfxMuteState;
};

}  // namespace Velmora
