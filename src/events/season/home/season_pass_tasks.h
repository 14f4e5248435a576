#pragma once

#include <map>
#include <memory>

#include "core/audio/background_music_dispatcher.h"
#include "events/season/season_pass_event_controller.h"
#include "world/scene/world_builder_scene_parameters.h"
#include "world/story/task_action.h"
#include "world/story/task_managers.h"

namespace Velmora {

// The small stories of a season, which are told before its gifts. They are played like those of the story, and the
// season remembers which of them the player has seen. Lives at home.
class SeasonPassTasks : public ITaskSource {
public:
    SeasonPassTasks(SeasonPassEventController& seasons, IWorldContent& content, TaskManagerProvider& taskManagers,
                    const WorldBuilderSceneParamProvider& parameters);

    // None for an event that is no season.
    ITaskManager* GetTaskManager(const std::string& eventId, const WorldBuilderSceneParameters& parameters) override;
    // It has something to tell, and the player has not seen it.
    bool IsTaskDue(const SeasonPassEventData& season, const std::string& taskId);
    bool HasAction(const SeasonPassEventData& season, const std::string& taskId, TaskActionType type);
    // What is played under the season's dialogues. Nothing for a story without one.
    BackgroundMusicDispatcher::Settings LoadMusic(const SeasonPassEventData& season, const std::string& taskId);

private:
    LightweightTaskManager* FindTasks(const SeasonPassEventData& season);

    // Which tasks are complete stands in the season's record.
    struct SeasonPassEventTaskProgressProvider : ITaskProgressProvider {
        explicit SeasonPassEventTaskProgressProvider(const SeasonPassEventData& season_) : season(&season_) {}
        void SetTaskState(const std::string& taskKey, TaskState state) override;
        TaskState GetTaskState(const std::string& taskKey) const override;
        engine::Ref<const SeasonPassEventData> season;
    };
    struct Tasks {
        SeasonPassEventTaskProgressProvider progress;
        std::unique_ptr<LightweightTaskManager> manager;
    };

    SeasonPassEventController& m_seasons;
    IWorldContent& m_content;
    const WorldBuilderSceneParamProvider& m_parameters;
    engine::Inject<Content::ContentAbstractionSystem> m_files;
    std::map<std::string, Tasks> m_tasks;  // by event
};

}  // namespace Velmora
