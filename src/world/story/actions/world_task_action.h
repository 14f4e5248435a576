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

}  // namespace Velmora
