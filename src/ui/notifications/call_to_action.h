#pragma once

#include <string>
#include <vector>

#include "core/animation/animated_game_component.h"
#include "core/animation/animation_components.h"

namespace Velmora::UI {

// Draws the player's eye to something: starts and stops its attracting animations, such as the "Shine" of a button.
class CallToActionComponent : public engine::Component {
public:
    engine::Event<> StartedEvent;
    engine::Event<> StoppedEvent;

    // Starting what runs, or stopping what does not, changes nothing.
    void StartCallToAction(const std::string& key) { SetPlaying(key, true); }
    void StopCallToAction(const std::string& key) { SetPlaying(key, false); }

protected:
    void OnStart() override;

private:
    struct Element {
        std::string Key;
        std::string StartTrigger;
        std::string StopTrigger;
        bool isPlaying = false;
        DESCRIBE(Element, (), Key, StartTrigger, StopTrigger, isPlaying)
    };
    void SetPlaying(const std::string& key, bool isPlaying);

    std::vector<Element> m_elements;
    engine::Ref<AnimatedGameComponent> m_animatedComponent;
    DESCRIBE(CallToActionComponent, (engine::Component), m_elements, m_animatedComponent, StartCallToAction,
             StopCallToAction)
};

// Base of components that do something of their own while the player's eye is drawn to a thing.
class CallToActionListener : public engine::Component {
protected:
    void OnCreated() override;
    virtual void OnCallToActionStarted() {}
    virtual void OnCallToActionStopped() {}

private:
    engine::Ref<CallToActionComponent> m_callToActionComponent;
    DESCRIBE(CallToActionListener, (engine::Component), m_callToActionComponent)
};

// Lets a button attract the player while the animator on this object is in a certain state.
class CallToActionAnimatorStateListener : public AnimatorStateListener {
public:
    void OnEnteredState(int fullPathHash) override;
    void OnExitState(int fullPathHash) override;

private:
    bool IsMeant(int fullPathHash) const { return engine::Animator::Hash(CallToActionActiveStateName) == fullPathHash; }

    std::string CallToActionActiveStateName;       // with its layer: "Base Layer.Waiting"
    std::string attractNormalTrigger;              // the state of the button's animator that attracts
    std::string dismissAttract;                    // the trigger that leads out of it
    engine::Ref<engine::Animator> animController;  // the button's
    DESCRIBE(CallToActionAnimatorStateListener, (AnimatorStateListener), CallToActionActiveStateName,
             attractNormalTrigger, dismissAttract, animController)
};

}  // namespace Velmora::UI
