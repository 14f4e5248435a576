#pragma once

#include "services/haptics/haptic_events.h"

namespace Velmora {

// What shakes in the player's hands.
class IHapticsPluginAdapter {
public:
    virtual ~IHapticsPluginAdapter() = default;
    virtual bool VibrationSupported() const = 0;
    virtual void Play(const HapticEvents::Pulse& pulse) = 0;
};

// Game controllers: a desktop has nothing else that could.
class ControllerHapticsAdapter : public IHapticsPluginAdapter {
public:
    bool VibrationSupported() const override;
    void Play(const HapticEvents::Pulse& pulse) override;
};

}  // namespace Velmora
