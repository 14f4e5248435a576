/*
 * Reads a chapter's task file into RawTaskProperties and builds library entries from it. Actions
 * and prerequisites arrive as a type text with raw JSON: the text becomes an enum value, which
 * picks a maker from a registry for actions or a case of a switch for prerequisites, and the JSON
 * then fills the new object. The Create functions wrap the Read functions and log what went wrong,
 * while the Read functions leave reporting to the owner of the reader. An action type must be
 * registered before a file that uses it is converted.
 */
#include "world/story/task_loader_utils.h"

#include <map>

#include "core/utils/log_utils.h"
#include "world/model/world_content.h"

namespace Velmora {

namespace {

std::map<TaskActionType, TaskLoaderUtils::MakeAction>& Actions() {
    // A local static is built on first use, so RegisterAction can run from static initialisers in
    // other source files, whatever their order.
    static std::map<TaskActionType, TaskLoaderUtils::MakeAction> actions;
    return actions;
}

std::shared_ptr<ITaskPrerequisite> MakePrerequisite(TaskPredicateType type, const engine::JsonValue& data,
                                                    engine::JsonReader& reader) {
    switch (type) {
        case TaskPredicateType::CompletedTask: {
            auto prerequisite = std::make_shared<TaskPrerequisiteCompletedTask>();
            // Null data is accepted and leaves the members at their defaults.
            if (!data.is_null()) reader.Read(*prerequisite, data);
            return prerequisite;
        }
    }
    // Reached only by a value that matches no enumerator.
    return nullptr;
}

// By name or number.
template <class Type>
std::optional<Type> ReadType(const std::string& text) {
    // A reader of its own keeps a failed type text out of the caller's problems; the Create
    // functions report the missing type themselves.
    engine::JsonReader reader;
    Type type{};
    reader.Read(type, engine::JsonValue(text));
    return reader.HasProblems() ? std::nullopt : std::optional(type);
}

std::string PlaceOf(const RawTaskProperties& properties, const char* member, const std::string& taskID, int index) {
    // The second action of a task t1 in x.json gives "TASK/DATA/x.json: actions.t1[1]".
    return fmt::format("{}: {}.{}[{}]", properties.source, member, taskID, index);
}

}  // namespace

RawTaskProperties TaskLoaderUtils::LoadTaskFile(const std::string& fileName, IWorldContent& content) {
    const std::string path = fmt::format("{}/{}", k_taskFilesVirtualPath, fileName);
    auto properties = content.LoadRecord<RawTaskProperties>(path);
    if (!properties) {
        LogUtils::WarningLog("Could not load task file " + fileName);
        return {};
    }
    // The path isn't among the described members, so it has to be set here for PlaceOf to name the
    // file.
    properties->source = path;
    return std::move(*properties);
}

void TaskLoaderUtils::CreateAndAddTasksFromRawTaskProperties(const RawTaskProperties& properties,
                                                             const WorldBuilderSceneParameters& parameters,
                                                             TaskLibrary& library) {
    for (const std::string& taskID : properties.instances) {
        // Listing the id first fixes its place in the library, which later decides between tasks
        // of equal priority.
        library.AddIdentifier(taskID);
        if (const auto* records = properties.actions.Find(taskID)) {
            TaskLibrary::Actions actions;
            for (int i = 0; const auto& record : *records) {
                // The index also advances for a refused record, so the number in a message stays
                // the record's position in the file.
                if (auto action = CreateTaskAction(record, parameters, PlaceOf(properties, "actions", taskID, i++)))
                    actions.push_back(std::move(action));
            }
            // Added even if every record was refused: the task then has an empty list rather than
            // none.
            library.AddActions(taskID, std::move(actions));
        }
        if (const auto* records = properties.prerequisites.Find(taskID)) {
            TaskLibrary::Prerequisites prerequisites;
            for (int i = 0; const auto& record : *records) {
                if (auto made = CreateTaskPrerequisite(record, PlaceOf(properties, "prerequisites", taskID, i++)))
                    prerequisites.push_back(std::move(made));
            }
            library.AddPrerequisites(taskID, std::move(prerequisites));
        }
        if (const auto* text = properties.timedUnlocks.Find(taskID)) {
            if (const auto duration = ParseTimeSpan(*text)) library.AddTimedUnlock(taskID, *duration);
        }
        if (const auto* rawCosts = properties.unlockCosts.Find(taskID)) {
            TaskLibrary::Costs costs;
            // An empty list in the file is stored as an empty list and makes the task free,
            // whereas a task without an entry gets no list and can't be bought. Repeated items
            // stay separate here and are summed when the price is worked out.
            for (const auto& [type, quantity] : *rawCosts) costs.push_back({type, quantity});
            library.AddCosts(taskID, std::move(costs));
        }
        if (const auto* priority = properties.taskPriorities.Find(taskID)) {
            library.AddPriority(taskID, priority->TaskPriority);
        }
    }
}

std::shared_ptr<ITaskAction> TaskLoaderUtils::CreateTaskAction(const RawDataWithType<std::string>& record,
                                                               const WorldBuilderSceneParameters& parameters,
                                                               const std::string& source) {
    engine::JsonReader reader(source);
    auto action = ReadTaskAction(record, reader);
    reader.LogProblems();
    // Scene parameters are supplied only on this path, not by ReadTaskAction. An action whose data
    // had problems is still returned, as those are just logged.
    if (action) action->UpdateSceneParameters(parameters);
    else LogUtils::ErrorLog(fmt::format("{}: there is no action of the type \"{}\"", source, record.type));
    return action;
}

std::shared_ptr<ITaskPrerequisite> TaskLoaderUtils::CreateTaskPrerequisite(const RawDataWithType<std::string>& record,
                                                                           const std::string& source) {
    engine::JsonReader reader(source);
    auto prerequisite = ReadTaskPrerequisite(record, reader);
    reader.LogProblems();
    if (!prerequisite) {
        LogUtils::ErrorLog(fmt::format("{}: there is no prerequisite of the type \"{}\"", source, record.type));
    }
    return prerequisite;
}

std::shared_ptr<ITaskAction> TaskLoaderUtils::ReadTaskAction(const RawDataWithType<std::string>& record,
                                                             engine::JsonReader& reader) {
    const auto type = ReadType<TaskActionType>(record.type);
    const auto make = type ? Actions().find(*type) : Actions().end();
    // Covers both a text that is no TaskActionType and a type for which no maker was registered.
    if (make == Actions().end()) return nullptr;
    auto action = make->second();
    if (!record.data.is_null()) action->Populate(record.data, reader.RefuseUnknownMembers());
    return action;
}

std::shared_ptr<ITaskPrerequisite> TaskLoaderUtils::ReadTaskPrerequisite(const RawDataWithType<std::string>& record,
                                                                         engine::JsonReader& reader) {
    const auto type = ReadType<TaskPredicateType>(record.type);
    return type ? MakePrerequisite(*type, record.data, reader.RefuseUnknownMembers()) : nullptr;
}

bool TaskLoaderUtils::RegisterAction(TaskActionType type, MakeAction make) {
    // emplace keeps the first maker of a type; a second one is dropped and the result is false.
    return Actions().emplace(type, std::move(make)).second;
}

}  // namespace Velmora
