#pragma once

#include <string>

#include "core/services/haptic_feedback.h"
#include "engine/base/container.h"
#include "engine/scene/component.h"

namespace Velmora {

// Lets clips and buttons be felt: {"time": 0.1, "call": "FireHapticEvent", "argument": "gift_opens"}
class HapticMonoEventReceiver : public engine::Component {
public:
    void FireHapticEvent(const std::string& name) {
        if (m_haptics) m_haptics->PlayHapticEvent(name);
    }

private:
    engine::Inject<IHapticFeedbackService> m_haptics;
    DESCRIBE(HapticMonoEventReceiver, (engine::Component), FireHapticEvent)
};

// Is felt as soon as its object appears.
class HapticMonoTrigger : public engine::Component {
protected:
    void OnStart() override {
        if (m_haptics) m_haptics->PlayHapticEvent(EventName);
    }

private:
    std::string EventName;
    engine::Inject<IHapticFeedbackService> m_haptics;
    DESCRIBE(HapticMonoTrigger, (engine::Component), EventName)
};

}  // namespace Velmora
