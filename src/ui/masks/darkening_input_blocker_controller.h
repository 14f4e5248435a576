#pragma once

#include "engine/animation/animator.h"

namespace Velmora::UI {

// Darkens what lies behind and keeps touches from it, while a screen opens or closes. Its clips call the two triggers.
class DarkeningInputBlockerController : public engine::Component {
public:
    engine::Event<> ShowDarkeningCompleteEvent;
    engine::Event<> HideDarkeningCompleteEvent;

    void SetDarkening(bool isActive);
    void TriggerShowDarkeningCompleteEvent() { ShowDarkeningCompleteEvent.Raise(); }
    void TriggerHideDarkeningCompleteEvent() { HideDarkeningCompleteEvent.Raise(); }

private:
    engine::Ref<engine::Animator> m_animator;  // with the flag "Active"
    DESCRIBE(DarkeningInputBlockerController, (engine::Component), m_animator, SetDarkening,
             TriggerShowDarkeningCompleteEvent, TriggerHideDarkeningCompleteEvent)
};

}  // namespace Velmora::UI
