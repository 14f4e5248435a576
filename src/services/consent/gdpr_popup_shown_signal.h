#pragma once

#include <string>

#include "services/consent/gdpr_service.h"

namespace Velmora::Core::Analytics::Signals {

// The player has answered the terms.
struct GdprPopupShownSignal {
    std::string Context;
    GdprPopupListenerModel Feedback;
};

}  // namespace Velmora::Core::Analytics::Signals
