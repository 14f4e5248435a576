#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/scene/component.h"

namespace Velmora {

// Something that can be played, such as a shake.
class IAnimTriggeringSource {
public:
    virtual ~IAnimTriggeringSource() = default;
    virtual void Play() = 0;
};

// Plays several of them at one call, so that a clip has to know only this component.
class AnimTriggeringComponent : public engine::Component {
public:
    void Setup(std::vector<engine::Ref<IAnimTriggeringSource>> sources) {
        m_animTriggeringSources = std::move(sources);
    }
    void Trigger();

private:
    std::vector<engine::Ref<IAnimTriggeringSource>> m_animTriggeringSources;
    DESCRIBE(AnimTriggeringComponent, (engine::Component), Trigger)
};

// Hands a clip's event on to a method of another object.
class AnimListenerMessageSender : public engine::Component {
public:
    void OnListenerAnimationEvent();

private:
    engine::Ref<engine::Object> m_reciever;
    std::string m_methodName;
    DESCRIBE(AnimListenerMessageSender, (engine::Component), m_reciever, m_methodName, OnListenerAnimationEvent)
};

// Base of components that must know which state their object's animator is in. States are told by the hash of their
// full path, Animator::Hash("Base Layer.Idle").
class AnimatorStateListener : public engine::Component {
public:
    virtual void OnEnteredState(int /*stateHash*/) {}
    virtual void OnExitState(int /*stateHash*/) {}

protected:
    void OnCreated() override;
    DESCRIBE(AnimatorStateListener, (engine::Component))
};

// What a thing plays when it is activated. In a hurry the beginning is left out.
class ActivationClipComponent : public engine::Component {
public:
    std::shared_ptr<const engine::Clip> activationClip;
    bool ShouldAbbreviate = false;

    float AbbreviatedOffset() const { return ShouldAbbreviate ? ClipLength() * m_abbreviationCutoff : 0; }
    float ClipDuration() const { return ClipLength() - AbbreviatedOffset(); }
    float GetClipTimeFromElapsed(float elapsed) const { return AbbreviatedOffset() + elapsed; }

private:
    float ClipLength() const { return activationClip ? activationClip->Length() : 0; }

    float m_abbreviationCutoff = 0;  // the part of the clip that is left out
    DESCRIBE(ActivationClipComponent, (engine::Component), activationClip, m_abbreviationCutoff, ShouldAbbreviate)
};

}  // namespace Velmora
