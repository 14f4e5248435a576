#pragma once

#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/animation/animations.h"
#include "engine/animation/animator_controller.h"
#include "engine/animation/pose.h"
#include "engine/base/event.h"

namespace engine {

// Plays the clips of an object and all below it, as its controller says and as code asks by triggers, flags and
// numbers. A trigger stays set until it leads to a state or is reset, also while the object is switched off. Clips call
// methods of the components on the animator's own object.
class Animator : public Component, public IAnimated {
public:
    static constexpr float k_atEnd = std::numeric_limits<float>::max();
    static constexpr int Hash(std::string_view name) { return AnimatorName::HashOf(name); }

    // Names may be given as texts or as their hashes.
    void SetTrigger(AnimatorName name) { SetValue(name, 1); }
    void ResetTrigger(AnimatorName name);
    // Whether it is set and has not led anywhere yet.
    bool IsTriggerSet(AnimatorName name) const { return Value(name) != 0; }
    void SetBool(AnimatorName name, bool value) { SetValue(name, value); }
    bool GetBool(AnimatorName name) const { return Value(name) != 0; }
    void SetInteger(AnimatorName name, int value) { SetValue(name, value); }
    int GetInteger(AnimatorName name) const { return Value(name); }
    bool HasParameter(AnimatorName name) const { return m_controller && m_controller->FindParameter(name) >= 0; }

    // Enters a state at once. The time counts in lengths of its clip; k_atEnd shows how it ends, and calls nothing.
    void Play(AnimatorName state, float normalizedTime = 0);
    // Takes waiting triggers and writes the pose now instead of later in the frame.
    void ApplyNow();

    const std::string& CurrentState() const;
    bool IsInState(AnimatorName name) const { return m_state >= 0 && m_controller->FindState(name) == m_state; }
    // While one state takes over from another.
    bool IsInTransition() const { return m_blendTime < m_blendLength; }
    // In seconds at the state's speed.
    float StateLength() const;

    void SetSpeed(float speed) { m_speed = speed; }
    // Otherwise an object that is switched on again begins with the controller's first state.
    void SetKeepsStateWhileInactive(bool keeps) { m_keepsStateWhileInactive = keeps; }

    const std::shared_ptr<const AnimatorController>& Controller() const { return m_controller; }
    // Another clip for this object alone, in the place of the one that a state or clip of that name has.
    void SetClip(const std::string& name, std::shared_ptr<const Clip> clip) { m_clips[name] = std::move(clip); }
    // The clip that is played for a state or clip of that name; null when there is none.
    std::shared_ptr<const Clip> FindClip(std::string_view name) const;

    // With the hashes of the state's name and of "Base Layer." and its name.
    Event<int, int> StateEnteredEvent;
    Event<int, int> StateLeftEvent;
    // A state came to its end, or a repeating one to the end of its first round: its name, its clip if it has one, and
    // the trigger that led to it, else an empty text. Who waits for a clip's own report goes on here when it lacks one.
    Event<const std::string&, const Clip*, const std::string&> ClipEndedEvent;

    void Advance(float seconds) override;
    bool IsCalm() const override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    const AnimatorController::State& State() const { return m_controller->States()[static_cast<std::size_t>(m_state)]; }
    const std::shared_ptr<const Clip>& ClipOf(const AnimatorController::State& state) const;
    bool Loops() const;
    float Length() const;  // of the clip

    void SetValue(const AnimatorName& name, int value);
    int Value(const AnimatorName& name) const;
    void PrepareValues();
    void TakeTransition();
    bool IsOpen(const AnimatorController::Transition& transition) const;
    void Enter(int state, float blend, const std::string& trigger);
    void WritePose();
    void Report();

    std::shared_ptr<const AnimatorController> m_controller;
    OrderedMap<std::string, std::shared_ptr<const Clip>> m_clips;
    float m_speed = 1;
    bool m_keepsStateWhileInactive = false;

    std::vector<int> m_values;            // as the controller's parameters
    std::vector<ClipBinding> m_bindings;  // as its states
    Pose m_pose;
    int m_state = -1;
    std::string m_trigger;
    double m_time = 0;
    double m_reportedTime = 0;  // up to which the clip's events were fired
    float m_blendTime = 0, m_blendLength = 0;
    std::uint64_t m_entryFrame = 0;
    int m_entries = 0;
    bool m_hasEnded = false;
    bool m_isAtRest = false;  // nothing moves until something happens
    bool m_mayChange = true;  // some transition may have opened
    bool m_goesOn = false;    // at the next enabling

    DESCRIBE(Animator, (Component), m_controller, m_clips, m_speed, m_keepsStateWhileInactive, SetTrigger, ResetTrigger)
};

}  // namespace engine
