/*
 * Turns event names into voices of the engine's mixer and works out how loud each group of sounds
 * is. Start looks up an event, plays it and notes the voice in m_playing, which StopEvent and
 * IsPlayingClip search later by name. Group volumes come from two sources, the last fade of each
 * group and the list of active presets, and a change to either one goes through ApplyVolumes.
 * Muting is kept apart from volume and goes straight to the mixer.
 */
#include "core/audio/middleware_audio_service.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "engine/base/resources.h"

namespace Velmora {

namespace {

constexpr float k_soloFadeSeconds = 0.5f;

std::string_view NameOf(NamedAudioGroup group) { return engine::EnumName(group); }

}  // namespace

// The settings are copied, so a table given by the caller needn't outlive this call.
MiddlewareAudioService::MiddlewareAudioService(const AudioEventSettings* settings)
    : m_settings(settings ? *settings : *engine::Resources::Record<AudioEventSettings>("Settings/AudioEvents")) {}

// --- events

AudioEventSettings::AudioEvent MiddlewareAudioService::FindEvent(const std::string& eventName) const {
    const auto* listed = m_settings.events.Find(eventName);
    AudioEventSettings::AudioEvent event = listed ? *listed : AudioEventSettings::AudioEvent();
    if (event.sound.empty()) event.sound = eventName;
    return event;
}

engine::Audio::Voice MiddlewareAudioService::Start(const std::string& eventName, float volume) {
    // Voices that ended by themselves are dropped here, so the list doesn't grow with every sound
    // played.
    std::erase_if(m_playing, [](const PlayingEvent& event) { return !engine::Audio::IsPlaying(event.voice); });
    const auto event = FindEvent(eventName);
    const auto voice = engine::Audio::Play(event.sound, NameOf(event.group), event.loops, event.volume * volume);
    if (voice) m_playing.push_back({eventName, event.sound, voice});
    return voice;
}

void MiddlewareAudioService::PlaySound(const std::string& soundID) {
    if (!soundID.empty()) Start(soundID, 1);
}

void MiddlewareAudioService::FadeInSound(const std::string& soundID) {
    // Starts silent, since 0 times the event's volume is 0, then rises to the volume the event is
    // listed with.
    const auto voice = Start(soundID, 0);
    if (voice) engine::Audio::SetVolume(voice, FindEvent(soundID).volume, m_settings.fadeSeconds);
}

bool MiddlewareAudioService::StopEvent(const std::string& eventName, float fadeSeconds) {
    bool wasPlaying = false;
    for (const PlayingEvent& event : m_playing) {
        if (event.eventName != eventName || !engine::Audio::IsPlaying(event.voice)) continue;
        engine::Audio::Stop(event.voice, fadeSeconds);
        wasPlaying = true;
    }
    // Forgotten at once, even while the fade still sounds: a second stop during it returns false,
    // and IsPlayingClip no longer counts these voices.
    std::erase_if(m_playing, [&eventName](const PlayingEvent& event) { return event.eventName == eventName; });
    return wasPlaying;
}

std::optional<std::string> MiddlewareAudioService::TryGetClipNameForEventName(const std::string& eventName) const {
    const auto event = FindEvent(eventName);
    return engine::Audio::Exists(event.sound) ? std::optional(event.sound) : std::nullopt;
}

bool MiddlewareAudioService::IsPlayingClip(const std::string& clipName) const {
    return std::any_of(m_playing.begin(), m_playing.end(), [&clipName](const PlayingEvent& event) {
        return event.sound == clipName && engine::Audio::IsPlaying(event.voice);
    });
}

// --- groups

void MiddlewareAudioService::MuteGroup(NamedAudioGroup group, bool value) {
    engine::Audio::SetGroupMuted(NameOf(group), value);
}

void MiddlewareAudioService::MuteGroups(const std::vector<NamedAudioGroup>& groups, bool value) {
    for (const NamedAudioGroup group : groups) MuteGroup(group, value);
}

bool MiddlewareAudioService::IsGroupMuted(NamedAudioGroup group) const {
    return engine::Audio::IsGroupMuted(NameOf(group));
}
bool MiddlewareAudioService::IsPlayingAudio(NamedAudioGroup group) const {
    return engine::Audio::IsGroupPlaying(NameOf(group));
}

void MiddlewareAudioService::SetTime(NamedAudioGroup group, float seconds) {
    engine::Audio::SetGroupTime(NameOf(group), seconds);
}

void MiddlewareAudioService::FadeGroup(NamedAudioGroup group, float volume, float seconds) {
    // The enum's value is the index, so the six entries of m_fades have to cover every group.
    m_fades[static_cast<std::size_t>(group)] = volume;
    ApplyVolumes(seconds);
}

void MiddlewareAudioService::AddPreset(const std::string& preset) {
    if (!m_settings.presets.contains(preset)) {
        LogUtils::WarningLog(fmt::format("there is no mixing preset \"{}\"", preset));
    }
    // An unknown name is kept too; ApplyVolumes passes over it. The same preset added twice counts
    // twice, and RemovePreset takes away one of them.
    m_presets.push_back(preset);
    ApplyVolumes(m_settings.fadeSeconds);
}

void MiddlewareAudioService::RemovePreset(const std::string& preset) {
    const auto found = std::find(m_presets.begin(), m_presets.end(), preset);
    if (found != m_presets.end()) m_presets.erase(found);
    ApplyVolumes(m_settings.fadeSeconds);
}

void MiddlewareAudioService::ApplyVolumes(float seconds) {
    for (const NamedAudioGroup group : k_allAudioGroups) {
        // The fade and all presets multiply: a group at 1 under presets of 0.5 and 0.4 ends at
        // 0.2, and one faded to 0 stays silent whatever the presets say.
        float volume = m_fades[static_cast<std::size_t>(group)];
        for (const std::string& name : m_presets) {
            const auto* preset = m_settings.presets.Find(name);
            const float* changed = preset ? preset->Find(group) : nullptr;
            if (changed) volume *= *changed;
        }
        engine::Audio::SetGroupVolume(NameOf(group), volume, seconds);
    }
}

void MiddlewareAudioService::SetSoloGroup(NamedAudioGroup group, bool soloActive) {
    std::vector<NamedAudioGroup> others = k_allAudioGroups;
    std::erase(others, group);
    std::erase(others, NamedAudioGroup::Music);
    if (soloActive) {
        // A second solo finds the groups muted by the first.
        if (!m_defaultSfxMuteState) m_defaultSfxMuteState = IsGroupMuted(NamedAudioGroup::Sfx);
        // Comes after the state is read, or the solo's own muting could be taken for the player's.
        MuteGroups(others, true);
        FadeOutMusic(k_soloFadeSeconds);
    } else if (m_defaultSfxMuteState) {
        MuteGroups(others, *m_defaultSfxMuteState);
        // Emptied so that the next solo reads the state afresh, and a second end of this one does
        // nothing.
        m_defaultSfxMuteState.reset();
        FadeInMusic(k_soloFadeSeconds);
    }
}

}  // namespace Velmora
