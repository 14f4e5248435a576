#include "world/story/story_progress_models.h"

#include "core/persistence/serialization/data_updater.h"
#include "core/persistence/serialization/saved_models.h"

namespace Velmora {

REGISTER_SAVED_MODEL(ChapterProgressModel);
REGISTER_SAVED_MODEL(EpisodeProgressModel);
REGISTER_SAVED_MODEL(SeenByUserProgressModel, SavedAs::Trace);
REGISTER_SAVED_MODEL(CachedTaskManagerView, SavedAs::Trace);

namespace {

// The saved form of the tasks' states, the only one that can be carried from version to version.
struct TaskProgressSaveModel {
    int Version = 1;
    std::vector<TaskStateModel> Tasks;

    DESCRIBE(TaskProgressSaveModel, (), Version, Tasks)
};

engine::JsonValue SaveTasks(const IDataModel& model) {
    const auto& tasks = static_cast<const TaskProgressModel&>(model).Tasks;
    return engine::ToJson(TaskProgressSaveModel{1, {tasks.begin(), tasks.end()}});
}

void LoadTasks(IDataModel& model, const engine::JsonValue& saved, engine::JsonReader& reader) {
    // When the saved form changes, its updaters go in here.
    const DataUpdater<TaskProgressSaveModel> updater;
    TaskProgressSaveModel saveModel;
    reader.Read(saveModel, saved);
    auto& tasks = static_cast<TaskProgressModel&>(model).Tasks;
    for (TaskStateModel& task : updater.Update(std::move(saveModel)).Tasks) tasks.Add(std::move(task));
}

[[maybe_unused]] const bool k_savedTasks =
    SavedModels::Register(engine::TypeName<TaskProgressModel>(),
                          {[] { return std::make_shared<TaskProgressModel>(); }, SaveTasks, LoadTasks});

}  // namespace

}  // namespace Velmora
