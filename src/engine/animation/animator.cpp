/*
 * Keeps one current state with its time and turns them into a pose. Setting a parameter only
 * stores a number and raises m_mayChange; the next Advance looks for an open transition, moves the
 * time, writes the pose and reports events, in that order. Enter is the single way into a state
 * and resets what belongs to the one before. Listeners called by Enter and Report may change the
 * state again, so m_entries counts the entries and lets the outer call notice it.
 */
#include "engine/animation/animator.h"

#include <algorithm>
#include <cmath>

#include "engine/base/frame_time.h"

namespace engine {

REGISTER_COMPONENT(Animator);

// --- what code says

void Animator::PrepareValues() {
    // Runs before the first enabling too, so that values set early are kept: once the sizes agree,
    // the starting values aren't written again.
    if (!m_controller || m_values.size() == m_controller->Parameters().size()) return;
    m_values.clear();
    for (const auto& parameter : m_controller->Parameters()) m_values.push_back(parameter.start);
}

void Animator::SetValue(const AnimatorName& name, int value) {
    if (!m_controller) return;
    PrepareValues();
    const int index = m_controller->FindParameter(name);
    if (index < 0) {
        const std::string said = name.text.empty() ? std::to_string(name.hash) : std::string(name.text);
        return m_controller->Tell(fmt::format("nothing is called {}, which {} sets", said, GetObject().Path()));
    }
    m_values[static_cast<std::size_t>(index)] = value;
    // Nothing moves yet; the transitions are tested in the next Advance, which an animator at rest
    // also does.
    m_mayChange = true;
}

int Animator::Value(const AnimatorName& name) const {
    const int index = m_controller ? m_controller->FindParameter(name) : -1;
    if (index < 0) return 0;
    const auto place = static_cast<std::size_t>(index);
    // Before the values are prepared, the controller's starting value is the answer.
    return m_values.empty() ? m_controller->Parameters()[place].start : m_values[place];
}

void Animator::ResetTrigger(AnimatorName name) {
    // Resetting an unknown name stays silent, whereas SetValue would report it.
    if (HasParameter(name)) SetValue(name, 0);
}

void Animator::Play(AnimatorName name, float normalizedTime) {
    if (!m_controller) return;
    const int state = m_controller->FindState(name);
    if (state < 0) return m_controller->Tell(fmt::format("has no state {} for {}", name.text, GetObject().Path()));
    Enter(state, 0, {});
    if (normalizedTime > 0) {
        // For a clip of 2 seconds, 1.25 means 0.5 seconds when it loops and the end at 2 seconds
        // when it doesn't.
        const float part = Loops() ? std::fmod(normalizedTime, 1.0f) : std::min(normalizedTime, 1.0f);
        // Must follow Enter, which resets both times. Setting the reported time as well skips the
        // clip events before this point.
        m_time = m_reportedTime = part * Length();
        m_hasEnded = normalizedTime >= 1;
    }
    // When it isn't working, m_goesOn makes OnEnabled keep this state instead of entering the
    // start state.
    if (IsWorking()) WritePose();
    else m_goesOn = true;
}

void Animator::ApplyNow() {
    if (IsWorking()) Advance(0);
}

// --- what it tells

const std::string& Animator::CurrentState() const {
    static const std::string k_none;
    return m_state < 0 ? k_none : State().name;
}

float Animator::StateLength() const {
    if (m_state < 0) return 0;
    // A clip of 2 seconds at state speed 2 takes 1 second. The animator's own m_speed isn't
    // counted.
    return State().speed > 0 ? Length() / State().speed : Length();
}

const std::shared_ptr<const Clip>& Animator::ClipOf(const AnimatorController::State& state) const {
    if (m_clips.empty()) return state.clip;
    // A clip set under the state's name wins over one set under the name of the state's clip.
    if (const auto* own = m_clips.Find(state.name)) return *own;
    if (const auto* own = state.clip ? m_clips.Find(state.clip->Name()) : nullptr) return *own;
    return state.clip;
}

std::shared_ptr<const Clip> Animator::FindClip(std::string_view name) const {
    if (!m_controller) return nullptr;
    for (const auto& state : m_controller->States()) {
        if (state.name == name || (state.clip && state.clip->Name() == name)) return ClipOf(state);
    }
    return nullptr;
}

bool Animator::Loops() const {
    const auto& clip = m_bindings[static_cast<std::size_t>(m_state)].GetClip();
    // A state with a successor never loops, whatever its clip says; otherwise the state's own
    // setting comes before the clip's.
    return State().nextIndex < 0 && State().loop.value_or(clip && clip->Loops());
}

float Animator::Length() const {
    const auto& clip = m_bindings[static_cast<std::size_t>(m_state)].GetClip();
    // Without a clip the length is zero, so Report takes such a state as over as soon as its time
    // is zero or more.
    return clip ? clip->Length() : 0;
}

// --- its life

void Animator::OnEnabled() {
    Animations::Add(*this);
    if (!m_controller) return;
    PrepareValues();
    if (!m_goesOn || m_state < 0) Enter(m_controller->Start(), 0, {});
    // Others may have moved the parts meanwhile, so Advance has to write the pose again even if
    // the clip had ended.
    m_isAtRest = false;
    // The object may be drawn before the next animation step.
    WritePose();
}

void Animator::OnDisabled() {
    Animations::Remove(*this);
    // Switching off only the component lets others move the parts for a while.
    m_goesOn = m_keepsStateWhileInactive || GetObject().IsActiveInTree();
}

// What is asked of it happens in the next frame.
bool Animator::IsCalm() const {
    // Animations passes over calm components in some frames, which would delay a waiting change
    // and make a blend uneven.
    if (m_state < 0 || m_mayChange || IsInTransition()) return false;
    const auto& clip = m_bindings[static_cast<std::size_t>(m_state)].GetClip();
    return clip && clip->IsCalm();
}

void Animator::Advance(float seconds) {
    if (m_state < 0) return;
    // Comes before the test for rest, since entering a state is what wakes a resting animator.
    if (m_mayChange) TakeTransition();
    if (m_isAtRest) return;
    // The frame in which a state begins shows its first moment.
    if (m_entryFrame != Time::Frame()) {
        m_blendTime += seconds * m_speed;
        // The blend follows only the animator's speed, the clip also the state's: at speeds 2 and
        // 0.5, a step of 0.1 seconds moves the blend by 0.2 and the clip by 0.1.
        m_time += static_cast<double>(seconds) * m_speed * State().speed;
    }
    WritePose();
    Report();
}

bool Animator::IsOpen(const AnimatorController::Transition& transition) const {
    if (transition.fromIndex >= 0 && transition.fromIndex != m_state) return false;
    if (transition.atEnd && !m_hasEnded) return false;
    // A trigger may restart the current state, because TakeTransition sets it back to 0.
    bool hasTrigger = false;
    for (const auto& condition : transition.conditions) {
        const auto parameter = static_cast<std::size_t>(condition.parameter);
        if (!condition.IsMet(m_values[parameter])) return false;
        hasTrigger |= m_controller->Parameters()[parameter].isTrigger;
    }
    // A flag stays up, and would begin the same state in every frame.
    return hasTrigger || transition.toIndex != m_state || transition.fromIndex >= 0;
}

void Animator::TakeTransition() {
    // Lowered first, since Enter raises it again for the transitions of the new state. At most one
    // transition is taken per call, the first open one in the controller's order.
    m_mayChange = false;
    for (const auto& transition : m_controller->Transitions()) {
        if (!IsOpen(transition)) continue;
        std::string trigger;
        for (const auto& condition : transition.conditions) {
            const auto& parameter = m_controller->Parameters()[static_cast<std::size_t>(condition.parameter)];
            if (!parameter.isTrigger) continue;
            // Only the triggers of the transition that is taken are used up; others go on waiting.
            m_values[static_cast<std::size_t>(condition.parameter)] = 0;
            trigger = parameter.name;
        }
        const auto& next = m_controller->States()[static_cast<std::size_t>(transition.toIndex)];
        return Enter(transition.toIndex, transition.blend.value_or(next.blend), trigger);
    }
}

void Animator::Enter(int index, float blend, const std::string& trigger) {
    m_bindings.resize(m_controller->States().size());
    const int left = m_state;
    const auto& state = m_controller->States()[static_cast<std::size_t>(index)];
    ClipBinding& binding = m_bindings[static_cast<std::size_t>(index)];
    // The clip is chosen on entry, so one given by SetClip during a state is played when that
    // state is entered again.
    const auto& clip = ClipOf(state);
    if (!clip) binding = {};
    else if (binding.GetClip() != clip || !binding.IsWhole(m_pose)) binding = ClipBinding(clip, GetObject(), m_pose);

    if (blend > 0) m_pose.StartBlend();
    m_state = index;
    m_trigger = trigger;
    m_time = 0;
    // Below zero, so that the first span given to FireClipEvents includes the moment 0.
    m_reportedTime = -1;
    m_blendTime = 0;
    m_blendLength = blend;
    m_entryFrame = Time::Frame();
    m_hasEnded = m_isAtRest = false;
    m_mayChange = true;

    // The fields above are complete before listeners are called, since these may enter another
    // state from within the event.
    const int entry = ++m_entries;
    if (left >= 0) {
        const auto& old = m_controller->States()[static_cast<std::size_t>(left)];
        StateLeftEvent(old.hash, old.pathHash);
    }
    // A listener may have sent it on already.
    if (entry == m_entries) StateEnteredEvent(state.hash, state.pathHash);
}

void Animator::WritePose() {
    const ClipBinding& binding = m_bindings[static_cast<std::size_t>(m_state)];
    if (binding.GetClip()) binding.Apply(m_time, Loops(), m_pose);
    // With 0.1 of 0.4 seconds gone the weight is 0.25. Outside a transition it is 1, which also
    // avoids dividing by a blend length of zero.
    m_pose.Write(IsInTransition() ? m_blendTime / m_blendLength : 1);
}

// Fires the events on the way, and tells when the state is over. All of these may send the animator elsewhere.
void Animator::Report() {
    const int entry = m_entries;
    const bool loops = Loops();
    // This copy keeps the clip alive if a listener enters a state and its binding is replaced.
    const std::shared_ptr<const Clip> clip = m_bindings[static_cast<std::size_t>(m_state)].GetClip();
    const double length = Length(), from = std::exchange(m_reportedTime, m_time);
    if (clip) FireClipEvents(clip, GetObject(), from, m_time, loops);
    if (entry != m_entries || m_time < length) return;

    // Told once per entry, also for a loop. Raising m_mayChange lets transitions that wait for the
    // end be tested in the next Advance.
    if (!std::exchange(m_hasEnded, true)) {
        m_mayChange = true;
        // Copied because a listener that enters another state overwrites m_trigger while the event
        // still refers to the text.
        const std::string trigger = m_trigger;
        ClipEndedEvent(State().name, clip.get(), trigger);
        if (entry != m_entries) return;
    }
    if (State().nextIndex >= 0) {
        const auto& next = m_controller->States()[static_cast<std::size_t>(State().nextIndex)];
        // Taken before Enter sets the time to 0: at 1.03 seconds of a clip of 1 second, the next
        // state starts at 0.03, so chained clips lose no time.
        const double beyond = m_time - length;
        Enter(State().nextIndex, next.blend, {});
        m_time = beyond;
        WritePose();
    } else if (!loops && !IsInTransition()) {
        // Waits for the blend to finish, which needs further poses even though the clip stands
        // still.
        m_isAtRest = true;
    }
}

}  // namespace engine
