#pragma once

#include "core/input/input_service.h"
#include "engine/base/frame_time.h"
#include "engine/base/routine.h"

namespace Velmora {

// Notices a tap from its making on: the player has seen enough of a show, and the rest of it hurries.
class Impatience : public engine::Tracked {
public:
    explicit Impatience(InputService& input) {
        input.OnTouchBeganEvent.Add(this, [this](const auto&...) { m_hasTapped = true; });
    }
    bool HasTapped() const { return m_hasTapped; }
    // No longer than he likes.
    engine::Routine Wait(float seconds) const {
        for (float time = 0; time < seconds && !m_hasTapped; time += engine::Time::Delta())
            co_await engine::NextFrame();
    }

private:
    bool m_hasTapped = false;
};

}  // namespace Velmora
