#pragma once

#include "content/content_gate.h"
#include "engine/base/container.h"

namespace Velmora {

class ChoicePicker;
class ITaskManager;
class IWorldBuilderScene;
class IWorldBuilderUI;
class WorldBuilderController;
class WorldBuilderTaskController;
class WorldChanges;

// What a task's actions work with: the services of the home scene they are played in. Each is looked up when it is
// first needed, since the world and its tasks are made while the others still come about.
struct WorldBuilderSceneParameters {
    engine::Inject<WorldBuilderController> controller;
    engine::Inject<WorldChanges> changes;
    engine::Inject<ChoicePicker> choices;
    engine::Inject<IWorldBuilderUI> ui;
    engine::Inject<IWorldBuilderScene> sceneController;
    engine::Inject<WorldBuilderTaskController> taskController;
    engine::Inject<Content::IContentGate> contentGate;  // may be absent
    ITaskManager* taskManager = nullptr;                // whose task is played
};

// Hands out the parameters of its scene.
class WorldBuilderSceneParamProvider {
public:
    WorldBuilderSceneParameters BuildParametersGeneric() const { return m_parameters; }
    WorldBuilderSceneParameters BuildParametersForSeasonPass() const { return m_parameters; }
    WorldBuilderSceneParameters BuildParametersWithTaskManager(ITaskManager* taskManager) const {
        WorldBuilderSceneParameters parameters = m_parameters;
        parameters.taskManager = taskManager;
        return parameters;
    }

private:
    WorldBuilderSceneParameters m_parameters;
};

}  // namespace Velmora
