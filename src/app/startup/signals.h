#pragma once

#include <string>

#include "services/consent/gdpr_service.h"

// What the start-up and the player's coming and going tell whoever counts sessions.
namespace Velmora::Core::Analytics::Signals {

struct AppLaunchedSignal {};
struct AppClosedSignal {};
struct AppPausedSignal {};
struct AppResumedSignal {};
// The player has answered the terms.
struct GdprPopupShownSignal {
    std::string Context;
    GdprPopupListenerModel Feedback;
};

}  // namespace Velmora::Core::Analytics::Signals
