#pragma once

#include <string>

#include "engine/scene/template.h"

namespace Velmora::HiddenObject {

// How hidden-object levels play, in "Settings/HiddenObject".
struct HiddenObjectGameSettings {
    static constexpr const char* k_path = "Settings/HiddenObject";

    float delayBeforeWinningCeremony = 0.6f;     // seconds
    int activeObjectivesCount = 6;               // names in the list
    float tapDistanceFromItemThreshold = 0.08f;  // inches: how far beside a thing a finger still finds it
    float tapDisplacementThreshold = 0.12f;      // inches that a tapping finger may slip
    float objectVisibilityRatio = 0.4f;          // the part of a thing that must be seen for its name to be bright
    float objectOutOfSightLabelAlpha = 0.45f;
    float zoom = 2.5f;                                            // how much larger things are at the closest
    float hintCoolDownTime = 20, hintButtonDischargeTime = 1.5f;  // seconds
    engine::TemplateLink hintTravelFXTemplate;
    engine::TemplateLink hintSpawnFXTemplate;
    engine::TemplateLink hintFXTemplate;
    float hintFXMaxTransitionTime = 1.6f;   // seconds for a flight across the whole screen
    float hintFXMaxPathCurveSetting = 500;  // how far such a flight swings out

    // What `--scene HiddenObjectScene` opens.
    struct TryOut {
        std::string level;
        int masteryLevel = -1;  // -1: the first play, as in the story
        DESCRIBE(TryOut, (), level, masteryLevel)
    };
    TryOut tryOut;

    DESCRIBE(HiddenObjectGameSettings, (), delayBeforeWinningCeremony, activeObjectivesCount,
             tapDistanceFromItemThreshold, tapDisplacementThreshold, objectVisibilityRatio, objectOutOfSightLabelAlpha,
             zoom, hintCoolDownTime, hintButtonDischargeTime, hintTravelFXTemplate, hintSpawnFXTemplate, hintFXTemplate,
             hintFXMaxTransitionTime, hintFXMaxPathCurveSetting, tryOut)
};

}  // namespace Velmora::HiddenObject
