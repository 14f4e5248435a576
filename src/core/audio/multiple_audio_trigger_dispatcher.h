#pragma once

#include <string>
#include <unordered_map>

#include "core/audio/audio_dispatcher.h"

namespace Velmora {

// Plays a looping sound once, however many things want it, until the last of them lets go.
class MultipleAudioTriggerDispatcher {
public:
    explicit MultipleAudioTriggerDispatcher(AudioDispatcher& audioDispatcher) : m_audioDispatcher(audioDispatcher) {}
    void Start(const std::string& eventName);
    void Stop(const std::string& eventName);

private:
    std::unordered_map<std::string, int> m_triggerCount;
    AudioDispatcher& m_audioDispatcher;
};

}  // namespace Velmora
