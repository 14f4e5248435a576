#pragma once

#include <string>

#include "engine/base/event.h"

namespace Velmora {

// Knows whether it is day or night in the world, also while the player is elsewhere.
class WorldBuilderAmbienceController {
public:
    engine::Event<const std::string&> OnAmbienceChanged;

    const std::string& ActiveAmbience() const { return m_activeAmbience; }
    void SetAmbience(const std::string& ambience) {
        if (ambience == m_activeAmbience) return;
        m_activeAmbience = ambience;
        OnAmbienceChanged(m_activeAmbience);
    }

private:
    std::string m_activeAmbience;  // empty until the world was seen
};

}  // namespace Velmora
