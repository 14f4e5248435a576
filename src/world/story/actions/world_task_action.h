#pragma once

#include "world/scene/world_builder_scene_parameters.h"
#include "world/story/task_action.h"

namespace Velmora {

// What the actions of tasks in the story's world have in common: the scene they are played in.
class WorldTaskAction : public ITaskAction {
public:
    void UpdateSceneParameters(const WorldBuilderSceneParameters& parameters) override { m_scene = parameters; }

protected:
    WorldBuilderSceneParameters m_scene;
};

// Base of actions whose content may have to be fetched first. Who would rather not wait for it finds his task in the
// list again, and goes on with it later.
class TaskActionGatedBase : public WorldTaskAction {
public:
    engine::Routine Invoke() final {
        const Content::GatedStay stay(m_scene.contentGate.Find(), CreateDependency());
        co_await stay.TryBegin();
        if (stay.HasBegun()) co_await PostGateAsync();
    }

protected:
    virtual std::string CreateDependency() const = 0;  // its name
    virtual engine::Routine PostGateAsync() = 0;
};

}  // namespace Velmora
