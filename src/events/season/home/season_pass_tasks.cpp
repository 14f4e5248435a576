/*
 * Gives each season its own task manager, made when it is first asked for and kept by event ID.
 * The tasks come from the season's Tasks.json, while their progress is read from and written to
 * the season's save data through a small provider. The other questions, whether a story is due,
 * what it contains and which music it has, all go through that same manager.
 */
#include "events/season/home/season_pass_tasks.h"

#include "events/season/data/season_pass_assets.h"
#include "world/story/task_loader_utils.h"
#include "world/story/task_utils.h"

namespace Velmora {

SeasonPassTasks::SeasonPassTasks(SeasonPassEventController& seasons, IWorldContent& content,
                                 TaskManagerProvider& taskManagers, const WorldBuilderSceneParamProvider& parameters)
    : m_seasons(seasons), m_content(content), m_parameters(parameters) {
    taskManagers.RegisterTaskSource(TaskSourceType::SeasonPassEvent, *this);
}

ITaskManager* SeasonPassTasks::GetTaskManager(const std::string& eventId,
                                              const WorldBuilderSceneParameters& parameters) {
    const SeasonPassEventData* season = m_seasons.TryGetEventData(eventId);
    if (!season) return nullptr;
    const auto known = m_tasks.find(eventId);
    if (known != m_tasks.end()) return known->second.manager.get();
    // The manager gets the address of the progress that lies beside it. Entries of a std::map
    // don't move when others are added, so that address stays good.
    Tasks& tasks = m_tasks.emplace(eventId, Tasks{SeasonPassEventTaskProgressProvider(*season), nullptr}).first->second;
    tasks.manager =
        std::make_unique<LightweightTaskManager>(TaskSourceType::SeasonPassEvent, eventId, parameters, &tasks.progress);
    const std::string path = season->ConvertAssetPathToCASPath("Tasks.json");
    // A season without readable tasks keeps an empty manager, and later calls return it without
    // trying the file again.
    auto properties = m_content.Exists(path) ? m_content.LoadRecord<RawTaskProperties>(path) : std::nullopt;
    if (!properties) return tasks.manager.get();
    properties->source = path;
    tasks.manager->AddFromRawTaskProperties(*properties);
    return tasks.manager.get();
}

LightweightTaskManager* SeasonPassTasks::FindTasks(const SeasonPassEventData& season) {
    // The cast holds because GetTaskManager hands out nothing but the LightweightTaskManager
    // objects in m_tasks, or null.
    return static_cast<LightweightTaskManager*>(GetTaskManager(season.ID, m_parameters.BuildParametersForSeasonPass()));
}

bool SeasonPassTasks::IsTaskDue(const SeasonPassEventData& season, const std::string& taskId) {
    // An empty ID means that there is no story, and is answered before any manager is made.
    const auto* tasks = taskId.empty() ? nullptr : FindTasks(season);
    return tasks && tasks->HasTask(taskId) && tasks->GetTaskState(taskId) != TaskState::Complete;
}

bool SeasonPassTasks::HasAction(const SeasonPassEventData& season, const std::string& taskId, TaskActionType type) {
    const auto* tasks = FindTasks(season);
    return tasks && tasks->HasTask(taskId) && TaskUtils::DoesContainTaskAction(taskId, *tasks, type);
}

BackgroundMusicDispatcher::Settings SeasonPassTasks::LoadMusic(const SeasonPassEventData& season,
                                                               const std::string& taskId) {
    // Without a dialogue the settings stay at their defaults and the asset is not loaded.
    if (!HasAction(season, taskId, TaskActionType::PlayDialogue)) return {};
    return LoadSeasonAsset<BackgroundMusicDispatcher::Settings>(
        *m_files, season.ConvertAssetPathToCASPath("BackgroundMusicData.asset"));
}

void SeasonPassTasks::SeasonPassEventTaskProgressProvider::SetTaskState(const std::string& taskKey, TaskState state) {
    // The season is held by a Ref and checked, as the manager may outlive it. Only two states can
    // be kept: complete means that the key is in the set, incomplete that it is not. Others are
    // logged and change nothing.
    if (!season) return;
    if (state == TaskState::Complete) season->SaveData().CompletedTaskIDs.insert(taskKey);
    else if (state == TaskState::Incomplete) season->SaveData().CompletedTaskIDs.erase(taskKey);
    else
        LogUtils::ErrorLog(fmt::format("Tried to set task state to {}, but {} does not support this.",
                                       engine::EnumName(state), "SeasonPassEventTaskProgressProvider"));
}

TaskState SeasonPassTasks::SeasonPassEventTaskProgressProvider::GetTaskState(const std::string& taskKey) const {
    // With the season gone, each task counts as incomplete.
    const bool isComplete = season && season->SaveData().CompletedTaskIDs.contains(taskKey);
    return isComplete ? TaskState::Complete : TaskState::Incomplete;
}

}  // namespace Velmora
