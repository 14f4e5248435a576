#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/utils/date_time.h"
#include "engine/base/ordered_map.h"
#include "progression/mentioned_names.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

class ITaskAction;

enum class TaskPriority { Low, Medium, High };
DESCRIBE_ENUM(TaskPriority, Low, Medium, High)

struct TaskPriorityContainer {
    Velmora::TaskPriority TaskPriority = Velmora::TaskPriority::Low;

    DESCRIBE(TaskPriorityContainer, (), TaskPriority)
};

struct TaskCost {
    std::string CurrencyID;  // an item of the inventory
    int Quantity = 0;

    bool operator==(const TaskCost&) const = default;
};

enum class TaskPredicateType { CompletedTask };
DESCRIBE_ENUM(TaskPredicateType, CompletedTask)

// What must hold before a task is shown.
class ITaskPrerequisite {
public:
    virtual ~ITaskPrerequisite() = default;
    virtual bool IsMet(const TaskProgressModel& progress) const = 0;
    virtual TaskPredicateType PredicateType() const = 0;
    // What its data refers to by name.
    virtual MentionedNames Mentions() const { return {}; }
};

// Another task is complete.
struct TaskPrerequisiteCompletedTask : ITaskPrerequisite {
    std::string taskID;

    bool IsMet(const TaskProgressModel& progress) const override;
    TaskPredicateType PredicateType() const override { return TaskPredicateType::CompletedTask; }
    MentionedNames Mentions() const override { return {{NamedThing::Task, taskID}}; }
    DESCRIBE(TaskPrerequisiteCompletedTask, (), taskID)
};

// A task in a state, for data that depends on it.
struct TaskSettings {
    std::string taskID;
    TaskState taskState = TaskState::Complete;

    DESCRIBE(TaskSettings, (), taskID, taskState)
};

// The tasks of the chapters that are being played, or those of an event, in the order in which they were added.
// What a task's file doesn't say about it is missing here, too: a task without any cost list can't be bought.
class TaskLibrary {
public:
    using Actions = std::vector<std::shared_ptr<ITaskAction>>;
    using Costs = std::vector<TaskCost>;
    using Prerequisites = std::vector<std::shared_ptr<const ITaskPrerequisite>>;

    const std::vector<std::string>& Identifiers() const { return m_identifiers; }
    int Count() const { return static_cast<int>(m_identifiers.size()); }
    int CountBy(const std::function<bool(const std::string&)>& predicate) const;
    bool DoesTaskExist(const std::string& taskID) const { return m_tasks.contains(taskID); }
    // -1 when there is no such task.
    int IndexOf(const std::string& taskID) const;

    // Adds a task about which nothing is known yet, unless it is there.
    void AddIdentifier(const std::string& taskID);
    // A free task without actions. False, with an error in the log, when it is there and may not be replaced.
    bool AddTask(const std::string& taskID, bool allowReplace);
    void Remove(const std::string& taskID);

    // These replace what the task had.
    void AddActions(const std::string& taskID, Actions actions) { Get(taskID).actions = std::move(actions); }
    void AddCosts(const std::string& taskID, Costs costs) { Get(taskID).costs = std::move(costs); }
    void AddPrerequisites(const std::string& taskID, Prerequisites prerequisites) {
        Get(taskID).prerequisites = std::move(prerequisites);
    }
    void AddTimedUnlock(const std::string& taskID, TimeSpan duration) { Get(taskID).timedUnlock = duration; }
    void AddPriority(const std::string& taskID, TaskPriority priority) { Get(taskID).priority = priority; }

    // None when the task has none.
    const Actions* TryGetActions(const std::string& taskID) const;
    const Costs* TryGetCosts(const std::string& taskID) const;
    const Prerequisites* TryGetPrerequisites(const std::string& taskID) const;
    std::optional<TimeSpan> TryGetTimedUnlock(const std::string& taskID) const;
    // Low for those that have none.
    TaskPriority GetPriority(const std::string& taskID) const;

private:
    struct Task {
        std::optional<Actions> actions;
        std::optional<Costs> costs;
        std::optional<Prerequisites> prerequisites;
        std::optional<TimeSpan> timedUnlock;
        std::optional<TaskPriority> priority;
    };
    Task& Get(const std::string& taskID);

    std::vector<std::string> m_identifiers;
    engine::OrderedMap<std::string, Task> m_tasks;
};

}  // namespace Velmora
