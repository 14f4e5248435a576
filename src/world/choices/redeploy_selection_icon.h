#pragma once

#include <functional>
#include <string>

#include "engine/animation/animator.h"

namespace Velmora {

// The icon over a place that the player can change in edit mode.
class RedeploySelectionIcon : public engine::Component {
public:
    using Callback = std::function<void()>;

    void PlaySpawnAnimation(Callback onComplete = {}) {
        Play("RedeployIconAnimation", "Deploy", std::move(onComplete));
    }
    void PlayDeSpawnAnimation(Callback onComplete = {}) {
        Play("DestroyIconAnimation", "Destroy", std::move(onComplete));
    }
    void PlaySelectedAnimation(Callback onComplete = {}) {
        Play("SelectIconAnimation", "Select", std::move(onComplete));
    }
    void PlayDeselectedAnimation(Callback onComplete = {}) {
        Play("DeselectIconAnimation", "Deselect", std::move(onComplete));
    }
    void PlayTappedAnimation(Callback onComplete = {}) { Play("TapIconAnimation", "Tap", std::move(onComplete)); }

private:
    void Play(const std::string& clipName, const std::string& trigger, Callback onComplete);

    engine::Ref<engine::Animator> m_animator;  // the object's own unless another is named
    DESCRIBE(RedeploySelectionIcon, (engine::Component), m_animator)
};

}  // namespace Velmora
