#pragma once

#include <map>
#include <memory>
#include <string>

#include "core/scenes/task_context.h"
#include "world/story/task_library.h"

namespace Velmora {

struct RawTaskProperties;
struct WorldBuilderSceneParameters;
class TaskManager;
class WorldBuilderSceneParamProvider;

// What is needed to play a task, whoever it belongs to.
class ITaskManager {
public:
    virtual ~ITaskManager() = default;
    virtual TaskSourceType SourceType() const = 0;
    virtual std::string TaskManagerKey() const = 0;
    // None for an unknown task.
    virtual const TaskLibrary::Actions* GetTaskActions(const std::string& taskID) const = 0;
    virtual void SetTaskState(const std::string& taskID, TaskState state) = 0;
    virtual void SetWorldBuilderSceneParameters(const WorldBuilderSceneParameters& parameters) = 0;
};

// Somebody who has tasks: the story, or the events of one kind.
class ITaskSource {
public:
    virtual ~ITaskSource() = default;
    // None when it knows nothing of this key.
    virtual ITaskManager* GetTaskManager(const std::string& key, const WorldBuilderSceneParameters& parameters) = 0;
};

// Where an event keeps the states of its tasks.
class ITaskProgressProvider {
public:
    virtual ~ITaskProgressProvider() = default;
    virtual void SetTaskState(const std::string& taskKey, TaskState state) = 0;
    virtual TaskState GetTaskState(const std::string& taskKey) const = 0;
};

// The tasks of one event: without prices and without a place in the task list.
class LightweightTaskManager : public ITaskManager {
public:
    LightweightTaskManager(TaskSourceType sourceType, std::string taskManagerKey,
                           const WorldBuilderSceneParameters& parameters,
                           ITaskProgressProvider* taskProgressProvider = nullptr);
    ~LightweightTaskManager() override;

    TaskSourceType SourceType() const override { return m_sourceType; }
    std::string TaskManagerKey() const override { return m_taskManagerKey; }
    const TaskLibrary::Actions* GetTaskActions(const std::string& taskKey) const override;
    void SetTaskState(const std::string& taskKey, TaskState state) override;
    // All actions work in this scene from now on.
    void SetWorldBuilderSceneParameters(const WorldBuilderSceneParameters& parameters) override;

    TaskState GetTaskState(const std::string& taskKey) const;
    bool HasTask(const std::string& taskKey) const { return m_taskLibrary.DoesTaskExist(taskKey); }
    void AddFromRawTaskProperties(const RawTaskProperties& properties);
    void AddOrUpdateTask(const std::string& taskKey, TaskLibrary::Actions actions);

private:
    TaskSourceType m_sourceType;
    std::string m_taskManagerKey;
    TaskLibrary m_taskLibrary;
    std::unique_ptr<WorldBuilderSceneParameters> m_sceneParameters;
    ITaskProgressProvider* m_taskProgressProvider;
};

// The story's tasks have no key.
class MainTaskSource : public ITaskSource {
public:
    explicit MainTaskSource(TaskManager& taskManager) : m_taskManager(taskManager) {}
    ITaskManager* GetTaskManager(const std::string& key, const WorldBuilderSceneParameters& parameters) override;

private:
    TaskManager& m_taskManager;
};

// Finds who is responsible for a task, so that all tasks are played in the same way.
class TaskManagerProvider {
public:
    TaskManagerProvider(MainTaskSource& mainTaskSource, const WorldBuilderSceneParamProvider& parameterProvider);
    ~TaskManagerProvider();

    // Events with tasks of their own enter themselves here.
    void RegisterTaskSource(TaskSourceType sourceType, ITaskSource& source) { m_taskSources[sourceType] = &source; }
    ITaskManager* GetTaskManager(TaskSourceType sourceType, const std::string& key);

private:
    std::unique_ptr<WorldBuilderSceneParameters> m_sceneParameters;
    std::map<TaskSourceType, ITaskSource*> m_taskSources;
    std::map<std::pair<TaskSourceType, std::string>, ITaskManager*> m_taskManagers;
};

}  // namespace Velmora
