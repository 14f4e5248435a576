/*
 * Small helpers for effects that leave their owner, turn with their movement or start at a random
 * point, and a wait with a time limit. The two detaching components take an object or a copy out
 * of its parent and set its end at once, so nobody has to clean up after them.
 */
#include "ui/effects/free_effects.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/animation/animator.h"
#include "engine/base/random.h"

namespace Velmora::UI {

REGISTER_COMPONENT(DetachAndDestroyAfterTime);
REGISTER_COMPONENT(DetachAndPlayVFX);
REGISTER_COMPONENT(RotateToFaceDirectionOfMovement);
REGISTER_COMPONENT(SetRandomOffsetOnStart);

engine::Object& DetachAndDestroyAfterTime::DetachAndLive() {
    // Without ShouldClone the object itself goes, and this component with it, so that works once.
    // With it the original stays for further calls.
    engine::Object& effect = ShouldClone ? GetObject().Clone(GetObject().Parent()) : GetObject();
    effect.SetParent(nullptr, true);
    if (ShouldEnableChildren) {
        for (engine::Object* child : effect.Children()) child->SetActive(true);
    }
    effect.DestroyAfter(LiveOnTime);
    return effect;
}

void DetachAndPlayVFX::DetachVFX(const std::string& key) {
    const auto entry = std::find_if(VFXDefinitions.begin(), VFXDefinitions.end(),
                                    [&key](const VFXEntry& candidate) { return candidate.Key == key; });
    if (entry == VFXDefinitions.end() || !entry->Object) return;
    // The part in the list is only a pattern: it stays where it is, and the same key can be played
    // again.
    engine::Object& effect = entry->Object->Clone(entry->Object->Parent());
    effect.SetParent(nullptr, true);
    effect.SetActive(true);
    effect.DestroyAfter(entry->LiveOnTime);
}

void RotateToFaceDirectionOfMovement::LateUpdate() {
    const engine::Vec2 position = GetObject().WorldPosition().XY();
    if (position == m_lastPosition) return;
    const engine::Vec2 back = m_lastPosition - position;
    m_lastPosition = position;
    // A step to the right gives back = (-1, 0) and atan2(1, 0), thus 90 degrees, which turns the
    // upper side to the left.
    const float wanted = std::atan2(-back.x, back.y) * 180 / std::numbers::pi_v<float>;
    // Takes out what the parents add: with a local 10, a world 40 and a wanted 90 the local
    // rotation becomes 60.
    GetObject().SetRotation(GetObject().Rotation() + wanted - GetObject().WorldRotation());
}

void SetRandomOffsetOnStart::OnStart() {
    if (auto* animator = Get<engine::Animator>()) animator->Play(animator->CurrentState(), engine::Random::Value());
}

engine::Wait WaitForSecondsOrCondition(double seconds, std::function<bool()> condition) {
    // The time runs from this call, not from the first check. The condition must not be empty, and
    // what it refers to has to live until the wait ends.
    return engine::Until([until = engine::Time::Now() + seconds, condition = std::move(condition)] {
        return condition() || engine::Time::Now() >= until;
    });
}

}  // namespace Velmora::UI
