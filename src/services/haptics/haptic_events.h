#pragma once

#include <string>
#include <vector>

#include "core/services/haptic_feedback.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// One pulse of an event, and how long it waits for its turn.
struct HapticFrame {
    int DelayMs = 0;
    HapticEffect Effect = HapticEffect::Selection;
    int Priority = 0;
    DESCRIBE(HapticFrame, (), DelayMs, Effect, Priority)
};

struct HapticSequence {
    bool Loop = false;  // until somebody stops it
    std::vector<HapticFrame> Frames;
    bool IsOneShot() const { return Frames.size() == 1 && Frames.front().DelayMs == 0; }
    DESCRIBE(HapticSequence, (), Loop, Frames)
};

// What can be felt in the game.
struct HapticEvents {
    static constexpr const char* k_path = "Settings/HapticEvents";

    // How an effect feels: `heavy` is a slow throb and `light` a quick buzz, from 0 to 1.
    struct Pulse {
        float heavy = 0, light = 0;
        float seconds = 0.1f;
        DESCRIBE(Pulse, (), heavy, light, seconds)
    };

    int MaxEffectAmount = 1;  // at the same time
    engine::OrderedMap<std::string, Pulse> Effects;
    engine::OrderedMap<std::string, HapticSequence> Events;
    DESCRIBE(HapticEvents, (), MaxEffectAmount, Effects, Events)
};

}  // namespace Velmora
