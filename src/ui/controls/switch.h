#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/control.h"
#include "engine/ui/wired_calls.h"

namespace Velmora::UI {

// An on/off switch whose looks are all in its animator: its flag "state" says which way it stands.
class Switch : public engine::Control {
public:
    bool State() const { return state; }
    // Tells nobody.
    void SetState(bool isOn);
    void OnClick(engine::Vec2 point) override;

protected:
    void OnCreated() override;

private:
    static constexpr const char* k_animState = "state";
    engine::Ref<engine::Animator> animator;
    bool state = false;
    engine::WiredCalls OnSwitch;  // with the new state
    DESCRIBE(Switch, (engine::Control), animator, state, OnSwitch, SetState)
};

}  // namespace Velmora::UI
