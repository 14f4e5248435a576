#pragma once

#include <string>

#include "engine/base/describe.h"

namespace Velmora {

enum class HapticEffect { Selection, ImpactLight, ImpactMedium, ImpactHard };
DESCRIBE_ENUM(HapticEffect, Selection, ImpactLight, ImpactMedium, ImpactHard)

// Lets the player feel what happens, where he holds something that can shake. Nobody binds it in tests and tools.
class IHapticFeedbackService {
public:
    virtual ~IHapticFeedbackService() = default;
    virtual bool IsSupported() const { return true; }
    virtual void SetEnabled(bool isEnabled) = 0;
    // One pulse. Of several in the same frame only the most important is felt.
    virtual void PlayEffect(HapticEffect effect, int priority) = 0;
    // What stands under this name in Settings/HapticEvents, for so many seconds at most; below 0 as long as it takes.
    virtual void PlayHapticEvent(const std::string& name, float duration) = 0;
    void PlayHapticEvent(const std::string& name) { PlayHapticEvent(name, -1); }
    virtual void StopLoopedHapticEvent(const std::string& name) = 0;
    virtual void StopAllLoopedEvents() = 0;
};

}  // namespace Velmora
