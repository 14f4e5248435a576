#pragma once

#include <string>

#include "engine/scene/component.h"

namespace Velmora {

enum class AudioEventTiming { Never, OnChoiceSpawned, OnEventTriggered, OnEntityRemoved };
DESCRIBE_ENUM(AudioEventTiming, Never, OnChoiceSpawned, OnEventTriggered, OnEntityRemoved)

// Gives a thing in the world a sound of its own, and says when it is heard.
class WorldEntityAudioConfig : public engine::Component {
public:
    std::string audioEventID;
    AudioEventTiming when = AudioEventTiming::OnChoiceSpawned;

    DESCRIBE(WorldEntityAudioConfig, (engine::Component), audioEventID, when)
};

}  // namespace Velmora
