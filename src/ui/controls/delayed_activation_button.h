#pragma once

#include "engine/animation/animator.h"
#include "engine/ui/button.h"

namespace Velmora::UI {

// Lets a button do its work only when its press has been seen: the animator beside it plays "Press", and its clip calls
// AnimationComplete. See Animations/PressedButton.
class DelayedActivationButton : public engine::Component {
public:
    engine::Event<> OnPressedEvent;
    engine::Event<> OnClickEvent;

    bool HasAnimationCompleted() const { return m_hasAnimationCompleted; }
    void AnimationComplete();

protected:
    void OnCreated() override;
    void OnEnabled() override { Rest(); }

private:
    void OnPressed();
    void OnClicked();
    void Activate();
    void Rest();

    engine::Ref<engine::Button> AttachedButton;
    engine::WiredCalls m_onClick;
    bool m_hasAnimationCompleted = false;
    bool m_isClickWaiting = false;
    DESCRIBE(DelayedActivationButton, (engine::Component), AttachedButton, m_onClick, AnimationComplete)
};

}  // namespace Velmora::UI
