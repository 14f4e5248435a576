#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/wait.h"
#include "engine/scene/component.h"

namespace Velmora::UI {

// Lets an effect outlive the thing it belongs to: it, or a copy, leaves its parent and is gone some time later.
class DetachAndDestroyAfterTime : public engine::Component {
public:
    engine::Object& DetachAndLive();

private:
    bool ShouldClone = false;
    bool ShouldEnableChildren = false;
    float LiveOnTime = 1;
    DESCRIBE(DetachAndDestroyAfterTime, (engine::Component), ShouldClone, ShouldEnableChildren, LiveOnTime,
             DetachAndLive)
};

// Plays effects by their names, each as a copy that needs nobody any more.
class DetachAndPlayVFX : public engine::Component {
public:
    // Nothing happens when there is none of that name.
    void DetachVFX(const std::string& key);

private:
    struct VFXEntry {
        std::string Key;
        engine::Ref<engine::Object> Object;  // a part that is switched off
        float LiveOnTime = 1;
        DESCRIBE(VFXEntry, (), Key, Object, LiveOnTime)
    };
    std::vector<VFXEntry> VFXDefinitions;
    DESCRIBE(DetachAndPlayVFX, (engine::Component), VFXDefinitions, DetachVFX)
};

// Turns something along the way it takes: its upper side looks back.
class RotateToFaceDirectionOfMovement : public engine::Component {
protected:
    void OnStart() override { m_lastPosition = GetObject().WorldPosition().XY(); }
    void LateUpdate() override;

private:
    engine::Vec2 m_lastPosition;
    DESCRIBE(RotateToFaceDirectionOfMovement, (engine::Component))
};

// Begins a repeating animation somewhere in its middle, so that a row of the same things does not move in step.
class SetRandomOffsetOnStart : public engine::Component {
protected:
    void OnStart() override;
    DESCRIBE(SetRandomOffsetOnStart, (engine::Component))
};

// `co_await` it in a routine: ends as soon as the condition holds, and at the latest after these seconds of game time.
engine::Wait WaitForSecondsOrCondition(double seconds, std::function<bool()> condition);

}  // namespace Velmora::UI
