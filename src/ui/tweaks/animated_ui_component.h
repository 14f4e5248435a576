#pragma once

#include "engine/animation/animator.h"
#include "engine/scene/component.h"

namespace Velmora::UI {

// A part that comes, goes and hides for a while as its animator's triggers say. Nobody hears when it has arrived.
class AnimatedUIComponent : public engine::Component {
public:
    virtual void Enter() { Trigger("Enter"); }
    virtual void Exit() { Trigger("Exit"); }
    virtual void Hide() { Trigger("Hide"); }
    virtual void Show() { Trigger("Show"); }
    // For those whose parts code moves from now on.
    void OverrideDefaultAnimations() {
        if (Animator()) Animator()->SetEnabled(false);
    }

private:
    engine::Animator* Animator() const { return m_animator ? m_animator.Get() : Get<engine::Animator>(); }
    void Trigger(const char* name) {
        if (Animator()) Animator()->SetTrigger(name);
    }

    engine::Ref<engine::Animator> m_animator;  // none: the one on the same object
    DESCRIBE(AnimatedUIComponent, (engine::Component), m_animator, Enter, Exit, Hide, Show)
};

}  // namespace Velmora::UI
