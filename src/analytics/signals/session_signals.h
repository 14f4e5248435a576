#pragma once

#include <string>

#include "analytics/analytics_models.h"

// What the player's visits tell whoever counts them. His coming and going stand in core/lifecycle/app_signals.h.

namespace Velmora {

// A visit is over. That is noticed at the next one.
struct SessionCompletedSignal {
    SessionData Session;
};
// Whenever the game looks at how often he came.
struct RetentionSignal {
    int ActiveDays = 0;
    int ContinuousDays = 0;
};
// He looks like somebody who buys something one day. The trigger names the rules that say so.
struct PredictedSpenderSignal {
    std::string Trigger;
};

}  // namespace Velmora
