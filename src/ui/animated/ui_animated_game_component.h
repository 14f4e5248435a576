#pragma once

#include "core/animation/animated_game_component.h"
#include "engine/scene/drawable.h"

namespace Velmora::UI {

// Base of every part of a screen that comes into view and leaves it by itself. While it is away or on its way out, it
// takes no touches, and tutorials can't find it.
// Its animator needs the states "Present" and "Exit", and the triggers "Present" and "Dismiss"; see Animations/FromTop.
class UIAnimatedGameComponent : public AnimatedGameComponent {
public:
    // With the new state, whenever the part becomes ready for the player or ceases to be.
    engine::Event<bool> ActiveStateChangedEvent;

    bool IsVisible() const { return m_isVisible; }
    bool IsActive() const { return m_isActive; }
    bool IsVisibleAndActive() const { return m_isVisible && m_isActive; }

    // With their animations. The callback comes at the end, or at once when there is nothing to do; whatever is asked
    // of the part meanwhile takes its place, and it never comes. A forced part comes in again though it is there.
    void Present(AnimationCallback callback = {}, bool force = false);
    void Dismiss(AnimationCallback callback = {});
    // At once.
    void Show();
    void Hide();

    void EnableInteraction() { SetActive(true); }
    void DisableInteraction() { SetActive(false); }
    virtual void EnableVisuals() { SetVisible(true); }
    virtual void DisableVisuals() { SetVisible(false); }

private:
    void Play(const char* trigger, bool fromTheStart, AnimationCallback onEnd);
    void SetVisible(bool isVisible);
    void SetActive(bool isActive);
    void ShowState(const char* state);
    bool IsPending(const char* trigger);
    // The part's own, so that clips may fade another one.
    engine::CanvasGroup& Group();

    bool m_isVisible = true;
    bool m_isActive = true;
    const char* m_running = nullptr;  // the trigger whose animation has not ended
    engine::Ref<engine::CanvasGroup> m_group;
    DESCRIBE(UIAnimatedGameComponent, (AnimatedGameComponent), m_isVisible, m_isActive, m_group, Show, Hide)
};

}  // namespace Velmora::UI
