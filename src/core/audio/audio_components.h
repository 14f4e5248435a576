#pragma once

#include <string>

#include "core/audio/audio_dispatcher.h"
#include "engine/base/container.h"
#include "engine/scene/component.h"

namespace Velmora {

// A sound named in the data of a view or component.
struct MiddlewareAudioEvent {
    std::string name;
    DESCRIBE(MiddlewareAudioEvent, (), name)
};

class AudioExtensions {
public:
    // Unnamed events play nothing.
    static void PlayAudioEvent(const MiddlewareAudioEvent& audioEvent, AudioDispatcher* audioDispatcher) {
        if (audioDispatcher && !audioEvent.name.empty()) audioDispatcher->Play(audioEvent.name);
    }
};

// Plays a sound again and again with a pause between the beginnings.
class AudioEventLooper : public engine::Component {
public:
    float EventPeriod = 1;  // seconds
    std::string AudioEventID;

    void Play() { m_looperEnabled = true; }
    void Stop() { m_looperEnabled = false; }

protected:
    void Update() override;

private:
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    float m_timer = 0;
    bool m_looperEnabled = false;
    DESCRIBE(AudioEventLooper, (engine::Component), EventPeriod, AudioEventID, Play, Stop)
};

// Plays the sound that its data names, or another by name, when a clip, a button or code says so.
class AudioEventTrigger : public engine::Component {
public:
    void Play();
    void PlayAudioByEventID(const std::string& eventName);

private:
    MiddlewareAudioEvent m_audioEvent;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(AudioEventTrigger, (engine::Component), m_audioEvent, Play, PlayAudioByEventID)
};

// Plays a sound through the audio service itself, for objects that no dispatcher reaches.
class AudioEventAndDispatcherHolder : public engine::Component {
public:
    void Play() { PlayEvent(m_audioEvent); }
    void PlayEvent(const std::string& eventName);

private:
    std::string m_audioEvent;
    engine::Inject<IAudioService> m_audioService;
    DESCRIBE(AudioEventAndDispatcherHolder, (engine::Component), m_audioEvent, Play, PlayEvent)
};

// Plays one sound from a clip.
class AnimAudioEvent : public engine::Component {
public:
    void Play();

private:
    std::string m_trigger;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    DESCRIBE(AnimAudioEvent, (engine::Component), m_trigger, Play)
};

}  // namespace Velmora
