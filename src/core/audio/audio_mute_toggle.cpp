/*
 * Shows a stored or current setting on a toggle and carries changes back to the audio or haptic
 * service, the player's preferences and the user properties. OnStart sets the toggle first and
 * listens afterwards, so from then on changes go through OnValueChanged.
 */
#include "core/audio/audio_mute_toggle.h"

namespace Velmora {

REGISTER_COMPONENT(AudioMuteToggle);

namespace {

using enum NamedAudioGroup;

}  // namespace

void AudioMuteToggle::OnStart() {
    auto* toggle = Get<engine::Toggle>();
    if (!toggle) return;
    // Set silently, since showing the current state is no choice of the player's.
    toggle->SetOnSilently(IsOn());
    toggle->ChangeEvent().Add(this, &AudioMuteToggle::OnValueChanged);
}

bool AudioMuteToggle::IsOn() const {
    switch (m_audioType) {
        case MuteAudioType::Sfx: return !m_audioService->IsGroupMuted(Sfx);
        case MuteAudioType::Music: return !m_audioService->IsGroupMuted(Music);
        // In spite of its name the preference holds 1 when vibration is on.
        default: return m_playerPrefs && m_playerPrefs->TryGetPlayerInt("muteVibration").value_or(0) != 0;
    }
}

void AudioMuteToggle::OnValueChanged(bool isOn) {
    switch (m_audioType) {
        case MuteAudioType::Music:
            m_audioService->MuteGroup(Music, !isOn);
            Remember("muteBGM", "music_status", m_audioService->IsGroupMuted(Music));
            break;
        case MuteAudioType::Sfx:
            // These are all the groups except Music; IsOn and the stored value take Sfx as
            // standing for them.
            m_audioService->MuteGroups({Dialog, Cinematic, Sfx, CaseBrowser, Renovation}, !isOn);
            Remember("muteSFX", "sound_status", m_audioService->IsGroupMuted(Sfx));
            break;
        case MuteAudioType::Vibration:
            if (m_hapticFeedbackService) {
                m_hapticFeedbackService->SetEnabled(isOn);
                if (isOn) m_hapticFeedbackService->PlayEffect(HapticEffect::Selection, 0);
            }
            // Written directly and not through Remember, which would store 1 for off.
            if (m_playerPrefs) m_playerPrefs->SetPlayerInt("muteVibration", isOn ? 1 : 0);
            break;
    }
}

void AudioMuteToggle::Remember(const char* preference, const char* userProperty, bool isMuted) {
    if (m_playerPrefs) m_playerPrefs->SetPlayerInt(preference, isMuted ? 1 : 0);
    // The property has the opposite sense of the preference: muted music stores 1 under muteBGM
    // and sends false as music_status.
    if (m_signalBus) m_signalBus->Fire(UserPropertiesSignal{{{userProperty, !isMuted}}});
}

}  // namespace Velmora
