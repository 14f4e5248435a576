#pragma once

#include <deque>
#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/animation/animator.h"
#include "engine/scene/component.h"

namespace Velmora {

// Lets code and animations take turns: code fires a trigger and leaves a callback under the trigger's name; the clip
// reports that name at the right moment (`"call": "ExecuteAnimationCallback", "argument": "Exit"`), and the oldest
// callback under it runs. A clip that reports nothing counts as reporting at its end, so nobody waits for ever.
class AnimatedGameComponent : public engine::Component {
public:
    using AnimationCallback = std::function<void()>;

    engine::Animator* GetAnimator();
    void OverrideAnimator(engine::Animator& animator);

    void TriggerAnimation(const std::string& triggerName) { TriggerAnimation(triggerName, {}); }
    void TriggerAnimation(const std::string& triggerName, AnimationCallback callback);
    void QueueAnimationCallback(const std::string& key, AnimationCallback callback);
    // What clips call.
    void ExecuteAnimationCallback(const std::string& key);
    // Ends when the animation has reported the trigger's name.
    engine::Routine TriggerAndWaitForAnimation(std::string triggerName);

    // Shows how the state looks at its end.
    void SetAnimationState(const std::string& stateName);
    void ResetTrigger(const std::string& triggerName);
    void ResetTriggerList(const std::vector<int>& triggerHashes);
    bool GetTriggerStatus(const std::string& parameterName);
    // The callbacks dropped never run.
    void ClearCallbacks() { m_animationCallbacks.clear(); }
    void SetKeepStateOnDisabled(bool keeps);

protected:
    void OnCreated() override { CacheComponents(); }
    void CacheComponents();

private:
    void OnClipEnded(const std::string& state, const engine::Clip* clip, const std::string& trigger);

    engine::Ref<engine::Animator> m_animator;
    std::unordered_map<std::string, std::deque<AnimationCallback>> m_animationCallbacks;

    DESCRIBE(AnimatedGameComponent, (engine::Component), m_animator, (void(const std::string&))TriggerAnimation,
             ExecuteAnimationCallback)
};

}  // namespace Velmora
