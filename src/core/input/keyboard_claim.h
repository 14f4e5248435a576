#pragma once

#include "engine/base/frame_time.h"

namespace Velmora {

// Whoever lies over the whole game, as the debug menu does, holds one of these while all keys are meant for him: the
// game under it hears of none, not even of the back key. The key that ended it isn't the game's either.
class KeyboardClaim {
public:
    KeyboardClaim() { ++s_count; }
    ~KeyboardClaim() {
        --s_count;
        s_lastFrame = engine::Time::Frame();
    }
    KeyboardClaim(const KeyboardClaim&) = delete;
    KeyboardClaim& operator=(const KeyboardClaim&) = delete;

    static bool IsHeld() { return s_count > 0 || s_lastFrame == engine::Time::Frame(); }

private:
    static inline int s_count = 0;
    static inline std::uint64_t s_lastFrame = ~std::uint64_t{0};
};

}  // namespace Velmora
