#pragma once

#include <functional>
#include <string>

#include "engine/animation/animator.h"
#include "engine/scene/component.h"

namespace Velmora {

class WorldEntityAdditionalViewSettings;

// The clip whose length counts, the trigger that starts it, and how a group of things plays it.
struct NamedWorldEntityAnimation {
    const char* clip;
    const char* trigger;
    bool hidesOthersFirst = false;
    bool isReversed = false;
};

// A thing in the story's world as it is seen: it knows what it shows, plays the animations with which looks come and
// go, and reports their ends. Out of view it sleeps.
class WorldEntityView : public engine::Component {
public:
    using Callback = std::function<void()>;

    static constexpr NamedWorldEntityAnimation k_deploy{"WorldEntityDeployAnimation", "Deploy"};
    static constexpr NamedWorldEntityAnimation k_swapIn{"WorldEntitySwapInAnimation", "SwapIn", true};
    static constexpr NamedWorldEntityAnimation k_swapOut{"WorldEntitySwapOutAnimation", "SwapOut", false, true};
    static constexpr NamedWorldEntityAnimation k_destroy{"WorldEntityDestroyAnimation", "Destroy"};
    static constexpr NamedWorldEntityAnimation k_idle{"WorldEntityIdleAnimation", "Idle"};

    std::string ResourceID;

    void PlayDeployAnimation(Callback onComplete = {}) { Play(k_deploy, std::move(onComplete)); }
    void PlaySwapInAnimation(Callback onComplete = {}) { Play(k_swapIn, std::move(onComplete)); }
    void PlaySwapOutAnimation(Callback onComplete = {}) { Play(k_swapOut, std::move(onComplete)); }
    void PlayDestroyAnimation(Callback onComplete = {}) { Play(k_destroy, std::move(onComplete)); }
    void PlayIdleAnimation(Callback onComplete = {}) { Play(k_idle, std::move(onComplete)); }
    void PlayDelayedSwapInAnimation(float delay, Callback onStart, Callback onComplete = {});
    void PlayDelayedSwapOutAnimation(float delay, Callback onStart, Callback onComplete = {});

    // One of the above by its clip's name, or whatever else the thing's animator knows.
    void PlayNamedAnimation(const std::string& name);

    // What is switched off can't be animated: its callback comes at once.
    void PlayAnimationClip(const std::string& animationName, const std::string& trigger, Callback onComplete = {},
                           bool nestedHideNonAnimating = false, bool nestedReverseOrder = false);
    void PlayAnimationClipWithDelay(const std::string& animationName, const std::string& trigger, Callback onStart,
                                    Callback onComplete = {}, bool nestedHideNonAnimating = false,
                                    bool nestedReverseOrder = false, float delay = -1);
    // 0 when there is no such clip.
    float GetAnimationDuration(const std::string& animationName) const;
    const std::string& ActiveAnimation() const { return m_activeAnimation; }

    // None for most.
    const WorldEntityAdditionalViewSettings* AdditionalViewSettings() const;

    // Asleep it is switched off and costs nothing. It stays awake while it plays something, and animations wake it.
    void SetAsleep(bool isAsleep);
    bool IsAsleep() const { return m_isAsleep; }
    // Moves about further than its picture at rest tells, and never sleeps.
    bool Roams() const { return m_roams; }

private:
    void Play(const NamedWorldEntityAnimation& animation, Callback onComplete) {
        PlayAnimationClip(animation.clip, animation.trigger, std::move(onComplete), animation.hidesOthersFirst,
                          animation.isReversed);
    }
    void StayAwakeFor(double seconds);
    engine::Animator* GetAnimator() const { return m_animator ? m_animator.Get() : Get<engine::Animator>(); }

    engine::Ref<engine::Animator> m_animator;  // the object's own unless another is named
    bool m_roams = false;

    std::string m_activeAnimation;
    double m_playsUntil = 0;
    bool m_isAsleep = false;

    DESCRIBE(WorldEntityView, (engine::Component), m_animator, m_roams)
};

}  // namespace Velmora
