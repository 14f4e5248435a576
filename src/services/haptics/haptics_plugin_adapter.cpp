/*
 * Passes pulses to the rumble of a controller, but only with a screen; Play tests that itself, as
 * HapticFeedbackService doesn't ask VibrationSupported first.
 */
#include "services/haptics/haptics_plugin_adapter.h"

#include "engine/platform/desktop.h"
#include "engine/platform/rumble.h"

namespace Velmora {

bool ControllerHapticsAdapter::VibrationSupported() const {
    return engine::Desktop::HasScreen() && engine::Rumble::IsPossible();
}

void ControllerHapticsAdapter::Play(const HapticEvents::Pulse& pulse) {
    if (engine::Desktop::HasScreen()) engine::Rumble::Shake(pulse.heavy, pulse.light, pulse.seconds);
}

}  // namespace Velmora
