/*
 * Plays the sounds that clips ask for and keeps their names in two sets, so that they can be faded
 * when a clip or the whole sequence ends. CinematicAudio hands the clips' calls to the controller
 * among its parents, and that controller follows the events of the CinematicPlayer beside it.
 * Begin remembers the music and mutes the game's groups; OnFinish undoes both, also when the
 * component is destroyed in the middle of a sequence.
 */
#include "story/cinematics/cinematic_audio_controller.h"

#include "core/utils/log_utils.h"
#include "story/cinematics/cinematic_player.h"

namespace Velmora::CinematicEngine {

REGISTER_COMPONENT(CinematicAudioController);
REGISTER_COMPONENT(CinematicAudio);

namespace {

const std::vector<NamedAudioGroup> k_muteAudioGroups{NamedAudioGroup::Sfx, NamedAudioGroup::Dialog,
                                                     NamedAudioGroup::CaseBrowser, NamedAudioGroup::Renovation};

}  // namespace

void CinematicAudioController::OnCreated() {
    auto* player = Get<CinematicPlayer>();
    if (!player) return LogUtils::WarningLog("Cant find CinematicPlayer");
    // A change of clip fades only m_registeredSoundsNames. Cross-clip sounds go on until the
    // sequence starts anew or finishes.
    player->OnClipStarted.Add(this, &CinematicAudioController::StopAllSounds);
    player->OnClipFinished.Add(this, &CinematicAudioController::StopAllSounds);
    player->OnSequenceStarted.Add(this, &CinematicAudioController::Begin);
    player->OnSequenceFinished.Add(this, &CinematicAudioController::OnFinish);
}

void CinematicAudioController::PlaySound(const std::string& name) {
    m_audioDispatcher->Play(name);
    m_registeredSoundsNames.insert(name);
}

void CinematicAudioController::PlayCrossClipSound(const std::string& name) {
    m_audioDispatcher->Play(name);
    m_registeredCrossClipSounds.insert(name);
}

// A name leaves both sets, whichever it was played from, so that a later sweep does not fade it
// again.
void CinematicAudioController::Forget(const std::string& name) {
    m_registeredSoundsNames.erase(name);
    m_registeredCrossClipSounds.erase(name);
}

void CinematicAudioController::StopSound(const std::string& name) {
    Forget(name);
    m_audioDispatcher->StopSound(name);
}

void CinematicAudioController::FadeOutSound(const std::string& name) {
    Forget(name);
    m_audioDispatcher->FadeOutSound(name);
}

void CinematicAudioController::PlayBackgroundMusic(const std::string& key) { m_bgmDispatcher->Play(key); }

// The exchange empties the set before the first fade, so each name is swept once.
void CinematicAudioController::StopAll(std::set<std::string>& sounds) {
    // Faded, since most have ended by themselves and a hard stop is heard.
    for (const std::string& name : std::exchange(sounds, {})) m_audioDispatcher->FadeOutSound(name);
}

void CinematicAudioController::StopAllRegisteredAudio() {
    StopAll(m_registeredSoundsNames);
    StopAll(m_registeredCrossClipSounds);
    m_bgmDispatcher->Stop();
}

void CinematicAudioController::Begin() {
    // Read before the muting below, and not again on a restart: that would find the cinematic's
    // own muting, and OnFinish would then leave the groups muted.
    if (!std::exchange(m_hasStarted, true)) m_sfxStartedMuted = m_audioDispatcher->IsGroupMuted(NamedAudioGroup::Sfx);
    // Taken before StopAllRegisteredAudio stops the music. A restart in the middle keeps the first
    // key, since by then the cinematic's own music may be on.
    if (!std::exchange(m_isPlaying, true)) m_musicBefore = m_bgmDispatcher->CurrentKey();
    if (!m_sfxStartedMuted) SetMuting(true);
    StopAllRegisteredAudio();
}

void CinematicAudioController::OnFinish() {
    // Both the player's event and OnDestroyed lead here; the flag lets only the first after a
    // Begin unmute and bring the music back.
    if (!std::exchange(m_isPlaying, false)) return;
    if (!m_sfxStartedMuted) SetMuting(false);
    StopAllRegisteredAudio();
    // The place that the cinematic interrupted goes on with its music.
    if (!m_musicBefore.empty()) m_bgmDispatcher->Play(m_musicBefore);
}

// The Cinematic group goes the opposite way: true silences the listed groups and opens it, false
// opens them and silences it.
void CinematicAudioController::SetMuting(bool value) {
    m_audioDispatcher->MuteGroups(k_muteAudioGroups, value);
    m_audioDispatcher->MuteGroup(NamedAudioGroup::Cinematic, !value);
}

// --- what clips call

CinematicAudioController* CinematicAudio::Controller() const {
    return GetObject().GetInParents<CinematicAudioController>();
}
void CinematicAudio::PlaySound(const std::string& name) {
    if (auto* controller = Controller()) controller->PlaySound(name);
}
void CinematicAudio::PlayCrossClipSound(const std::string& name) {
    if (auto* controller = Controller()) controller->PlayCrossClipSound(name);
}
void CinematicAudio::StopSound(const std::string& name) {
    if (auto* controller = Controller()) controller->StopSound(name);
}
void CinematicAudio::FadeOutSound(const std::string& name) {
    if (auto* controller = Controller()) controller->FadeOutSound(name);
}
void CinematicAudio::FadeInSound(const std::string& name) {
    if (auto* controller = Controller()) controller->FadeInSound(name);
}
void CinematicAudio::PlayBackgroundMusic(const std::string& key) {
    if (auto* controller = Controller()) controller->PlayBackgroundMusic(key);
}
void CinematicAudio::FireAudioEvent(const std::string&) {
    LogUtils::ErrorLog("Using of legacy sound event, please change that to the PlaySound");
}

}  // namespace Velmora::CinematicEngine
