/*
 * Resolves a source type and key to the manager that holds those tasks, and keeps the tasks of
 * managers that stand outside the story. A lookup takes a remembered manager or asks the
 * registered source for one, then hands it the scene parameters before giving it out. The
 * lightweight manager passes those on to its actions, while task states go through to the progress
 * provider it was given.
 */
#include "world/story/task_managers.h"

#include "core/utils/log_utils.h"
#include "world/scene/world_builder_scene_parameters.h"
#include "world/story/task_loader_utils.h"
#include "world/story/task_manager.h"

namespace Velmora {

// The parameters are copied, so the caller's may change or go. The progress provider is only
// borrowed and must outlive this manager; it may be null.
LightweightTaskManager::LightweightTaskManager(TaskSourceType sourceType, std::string taskManagerKey,
                                               const WorldBuilderSceneParameters& parameters,
                                               ITaskProgressProvider* taskProgressProvider)
    : m_sourceType(sourceType),
      m_taskManagerKey(std::move(taskManagerKey)),
      m_sceneParameters(std::make_unique<WorldBuilderSceneParameters>(parameters)),
      m_taskProgressProvider(taskProgressProvider) {}

// Defined here because the header only declares WorldBuilderSceneParameters, and unique_ptr needs
// the complete type to delete it.
LightweightTaskManager::~LightweightTaskManager() = default;

const TaskLibrary::Actions* LightweightTaskManager::GetTaskActions(const std::string& taskKey) const {
    const auto* actions = m_taskLibrary.TryGetActions(taskKey);
    if (!actions) LogUtils::ErrorLog("Failed to provide actions for task key " + taskKey);
    return actions;
}

// Without a progress provider the state is dropped: after setting Complete, GetTaskState still
// answers Incomplete.
void LightweightTaskManager::SetTaskState(const std::string& taskKey, TaskState state) {
    if (m_taskProgressProvider) m_taskProgressProvider->SetTaskState(taskKey, state);
}

TaskState LightweightTaskManager::GetTaskState(const std::string& taskKey) const {
    return m_taskProgressProvider ? m_taskProgressProvider->GetTaskState(taskKey) : TaskState::Incomplete;
}

// The stored copy serves tasks that are added later from raw properties; the loop brings the
// actions already in the library up to date. Both are needed, or old and new tasks would work with
// different parameters.
void LightweightTaskManager::SetWorldBuilderSceneParameters(const WorldBuilderSceneParameters& parameters) {
    *m_sceneParameters = parameters;
    for (const std::string& taskKey : m_taskLibrary.Identifiers()) {
        const auto* actions = m_taskLibrary.TryGetActions(taskKey);
        if (!actions) continue;
        for (const auto& action : *actions) action->UpdateSceneParameters(parameters);
    }
}

void LightweightTaskManager::AddFromRawTaskProperties(const RawTaskProperties& properties) {
    TaskLoaderUtils::CreateAndAddTasksFromRawTaskProperties(properties, *m_sceneParameters, m_taskLibrary);
}

// These actions don't get the stored parameters here, but at the next
// SetWorldBuilderSceneParameters, which comes with each lookup through the provider.
void LightweightTaskManager::AddOrUpdateTask(const std::string& taskKey, TaskLibrary::Actions actions) {
    m_taskLibrary.AddTask(taskKey, true);
    m_taskLibrary.AddActions(taskKey, std::move(actions));
}

ITaskManager* MainTaskSource::GetTaskManager(const std::string& key, const WorldBuilderSceneParameters&) {
    return key.empty() ? &m_taskManager : nullptr;
}

TaskManagerProvider::TaskManagerProvider(MainTaskSource& mainTaskSource,
                                         const WorldBuilderSceneParamProvider& parameterProvider)
    : m_sceneParameters(std::make_unique<WorldBuilderSceneParameters>(parameterProvider.BuildParametersGeneric())) {
    RegisterTaskSource(TaskSourceType::Main, mainTaskSource);
}

TaskManagerProvider::~TaskManagerProvider() = default;

// Null when no source is registered for the type, which is logged, or when the source doesn't know
// the key, which is not.
ITaskManager* TaskManagerProvider::GetTaskManager(TaskSourceType sourceType, const std::string& key) {
    const auto found = m_taskManagers.find({sourceType, key});
    ITaskManager* manager = found == m_taskManagers.end() ? nullptr : found->second;
    if (!manager) {
        const auto source = m_taskSources.find(sourceType);
        if (source == m_taskSources.end()) {
            LogUtils::ErrorLog(fmt::format("No registered source for TaskSourceType {}", engine::EnumName(sourceType)));
            return nullptr;
        }
        manager = source->second->GetTaskManager(key, *m_sceneParameters);
        // A miss isn't remembered, so a source that learns of the key later is asked again.
        if (!manager) return nullptr;
        // Only the pointer is kept, so the manager must stay alive as long as lookups can reach
        // it.
        m_taskManagers[{sourceType, key}] = manager;
    }
    // Done for remembered managers too, so actions added since the last lookup also get the
    // parameters.
    manager->SetWorldBuilderSceneParameters(*m_sceneParameters);
    return manager;
}

}  // namespace Velmora
