#pragma once

#include "engine/base/json_mapping.h"

namespace Velmora {

// How long the camera rests on a place, in seconds, before something that was won for it appears or is previewed.
struct PendingChoiceViewSettings {
    float ApplyCeremonyPostCameraSettlingTime = 0.5f;
    float PreviewCeremonyPostCameraSettlingTime = 0.25f;
    DESCRIBE(PendingChoiceViewSettings, (), ApplyCeremonyPostCameraSettlingTime, PreviewCeremonyPostCameraSettlingTime)
};

}  // namespace Velmora
