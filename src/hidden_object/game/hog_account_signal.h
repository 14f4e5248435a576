#pragma once

#include <string>

#include "analytics/performance_monitor.h"

namespace Velmora::HiddenObject {

// The record of one play, for whoever counts them.
struct HogAccountSignal {
    std::string m_sceneId;
    std::string m_mode, m_sceneEntry;
    bool m_replay = false;
    int m_energyCost = 0;
    int m_objectsAvailable = 0;  // things in the picture
    int m_numObjects = 0;        // things to find
    int m_hintsUsed = 0;
    bool m_clueFound = false;
    int m_baseScore = 0, m_accuracyBonus = 0, m_hintBonus = 0, m_timeBonus = 0, m_overallScore = 0;
    int m_timeTaken = 0;   // whole seconds, when it was won
    float m_loadTime = 0;  // seconds
    FPSSessionData m_fpsSessionData;
    bool m_won = false;
};

}  // namespace Velmora::HiddenObject
