#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/utils/raw_data_with_type.h"
#include "engine/base/ordered_map.h"
#include "world/story/task_action.h"
#include "world/story/task_library.h"

namespace Velmora {

class IWorldContent;

// A chapter's task file, "TASK/DATA/" + chapter + ".json". Only what "instances" lists becomes a task, in that order;
// all other members say something about a task by its id.
struct RawTaskProperties {
    struct RawTaskCost {
        std::string type;  // an item of the inventory
        int quantity = 0;
        DESCRIBE(RawTaskCost, (), type, quantity)
    };
    // Types are kept as text, so that an unknown one costs only its own entry.
    using Records = std::vector<RawDataWithType<std::string>>;

    std::string source;  // the file's path, for messages
    std::vector<std::string> instances;
    engine::OrderedMap<std::string, Records> actions;
    engine::OrderedMap<std::string, std::vector<std::string>> multiPartTasks;
    engine::OrderedMap<std::string, Records> prerequisites;
    engine::OrderedMap<std::string, std::string> timedUnlocks;  // durations, "1.00:00:00" is a day
    engine::OrderedMap<std::string, std::vector<RawTaskCost>> unlockCosts;
    engine::OrderedMap<std::string, TaskPriorityContainer> taskPriorities;

    DESCRIBE(RawTaskProperties, (), instances, actions, multiPartTasks, prerequisites, timedUnlocks, unlockCosts,
             taskPriorities)
};

// Turns task files into tasks. Whatever is wrong in one is named in the log with its place, and the rest stands.
class TaskLoaderUtils {
public:
    static constexpr const char* k_taskFilesVirtualPath = "TASK/DATA";

    // Empty, with a warning, when there is no such file; with an error when it is no JSON.
    static RawTaskProperties LoadTaskFile(const std::string& fileName, IWorldContent& content);
    static void CreateAndAddTasksFromRawTaskProperties(const RawTaskProperties& properties,
                                                       const WorldBuilderSceneParameters& parameters,
                                                       TaskLibrary& library);
    // None for a type without a class. source and place stand in front of what is wrong with the data.
    static std::shared_ptr<ITaskAction> CreateTaskAction(const RawDataWithType<std::string>& record,
                                                         const WorldBuilderSceneParameters& parameters,
                                                         const std::string& source);
    static std::shared_ptr<ITaskPrerequisite> CreateTaskPrerequisite(const RawDataWithType<std::string>& record,
                                                                     const std::string& source);
    // The same for those who only want to know what stands there. The reader notes what doesn't fit.
    static std::shared_ptr<ITaskAction> ReadTaskAction(const RawDataWithType<std::string>& record,
                                                       engine::JsonReader& reader);
    static std::shared_ptr<ITaskPrerequisite> ReadTaskPrerequisite(const RawDataWithType<std::string>& record,
                                                                   engine::JsonReader& reader);

    using MakeAction = std::function<std::shared_ptr<ITaskAction>()>;
    static bool RegisterAction(TaskActionType type, MakeAction make);
};

#define REGISTER_TASK_ACTION(Class)                                                                       \
    [[maybe_unused]] static const bool k_taskAction_##Class = ::Velmora::TaskLoaderUtils::RegisterAction( \
        Class::k_type, []() -> std::shared_ptr<::Velmora::ITaskAction> { return std::make_shared<Class>(); })

}  // namespace Velmora
