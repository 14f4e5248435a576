/*
 * Keeps the flag and the animator in step through SetState; a click also plays a sound and then
 * runs OnSwitch.
 */
#include "ui/controls/switch.h"

namespace Velmora::UI {

REGISTER_COMPONENT(Switch);

void Switch::OnCreated() {
    Control::OnCreated();
    if (!animator) animator = Get<engine::Animator>();
    // Hands the stored flag to the animator, which doesn't know it yet.
    SetState(state);
}

void Switch::SetState(bool isOn) {
    state = isOn;
    if (animator) animator->SetBool(k_animState, isOn);
}

void Switch::OnClick(engine::Vec2) {
    if (!IsAnswering()) return;
    PlaySound();
    SetState(!state);
    OnSwitch.Run(GetObject(), state);
}

}  // namespace Velmora::UI
