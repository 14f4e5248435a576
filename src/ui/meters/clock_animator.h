#pragma once

#include "engine/scene/component.h"

namespace Velmora::UI {

// Turns the hands of a clock to the player's own time.
class ClockAnimator : public engine::Component {
protected:
    void Update() override;

private:
    engine::Ref<engine::Object> hours, minutes, seconds;  // they point up at twelve
    bool analog = false;                                  // the hands glide instead of stepping
    DESCRIBE(ClockAnimator, (engine::Component), hours, minutes, seconds, analog)
};

}  // namespace Velmora::UI
