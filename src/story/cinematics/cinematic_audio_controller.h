#pragma once

#include <set>
#include <string>
#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "core/audio/background_music_dispatcher.h"
#include "engine/scene/component.h"

namespace Velmora::CinematicEngine {

// The sounds of a cinematic. The game's own are silent while it plays, and every sound of a clip ends with the clip
// unless it is meant to last.
class CinematicAudioController : public engine::Component {
public:
    void PlaySound(const std::string& name);
    void PlayCrossClipSound(const std::string& name);
    void StopSound(const std::string& name);
    void FadeOutSound(const std::string& name);
    void FadeInSound(const std::string& name) { m_audioDispatcher->FadeInSound(name); }
    void PlayBackgroundMusic(const std::string& key);

protected:
    void OnCreated() override;
    void OnDestroyed() override { OnFinish(); }

private:
    void StopAll(std::set<std::string>& sounds);
    void StopAllSounds() { StopAll(m_registeredSoundsNames); }
    void StopAllRegisteredAudio();
    void Begin();
    void OnFinish();
    void SetMuting(bool value);
    void Forget(const std::string& name);

    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<BackgroundMusicDispatcher> m_bgmDispatcher;
    std::set<std::string> m_registeredSoundsNames;
    std::set<std::string> m_registeredCrossClipSounds;
    std::string m_musicBefore;
    bool m_sfxStartedMuted = false;
    bool m_hasStarted = false;
    bool m_isPlaying = false;
    DESCRIBE(CinematicAudioController, (engine::Component))
};

// What the clips of a cinematic call to be heard.
class CinematicAudio : public engine::Component {
public:
    void PlaySound(const std::string& name);
    void PlayCrossClipSound(const std::string& name);
    void StopSound(const std::string& name);
    void FadeOutSound(const std::string& name);
    void FadeInSound(const std::string& name);
    void PlayBackgroundMusic(const std::string& key);
    // What older clips call. It plays nothing and says what to call instead.
    void FireAudioEvent(const std::string& id);

private:
    CinematicAudioController* Controller() const;
    DESCRIBE(CinematicAudio, (engine::Component), PlaySound, PlayCrossClipSound, StopSound, FadeOutSound, FadeInSound,
             PlayBackgroundMusic, FireAudioEvent)
};

}  // namespace Velmora::CinematicEngine
