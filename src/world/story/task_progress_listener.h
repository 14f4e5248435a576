#pragma once

#include <set>
#include <string>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

// Tells which tasks are complete also where the story's own services don't live, such as in live events.
class TaskProgressListener {
public:
    explicit TaskProgressListener(const GameDataModelProvider& gameDataModelProvider)
        : m_gameDataModelProvider(gameDataModelProvider) {}

    std::set<std::string> GetCompletedTasks() const {
        std::set<std::string> completed;
        if (const auto* progress = m_gameDataModelProvider.TryGetForCurrentPlayer<TaskProgressModel>()) {
            for (const TaskStateModel& task : progress->Tasks) {
                if (task.State == TaskState::Complete) completed.insert(task.Identifier);
            }
        }
        return completed;
    }

private:
    const GameDataModelProvider& m_gameDataModelProvider;
};

}  // namespace Velmora
