#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "world/story/task_action.h"
#include "world/story/task_library.h"

namespace Velmora {

class ITaskManager;

struct TaskUtils {
    // What a task is made of, for those who count: its kinds of steps, and where they take the player.
    struct TaskTypes {
        std::vector<std::string> kinds;
        std::set<std::string> sources;
    };
    static TaskTypes GetTaskTypes(const TaskLibrary::Actions& actions);
    static bool DoesContainTaskAction(const std::string& taskID, const ITaskManager& taskManager, TaskActionType type);
    static bool DoesContainCinematicAction(const std::string& taskID, const ITaskManager& taskManager) {
        return DoesContainTaskAction(taskID, taskManager, TaskActionType::ShowCinematic);
    }
};

// Calls back once as many things have finished as were expected, and again for each one beyond.
//
//     auto tracker = std::make_shared<CumulativeCallbackTracker>(views.size(), onComplete);
//     for (auto* view : views) view->PlaySwapInAnimation([tracker] { tracker->OnCallbackComplete(); });
class CumulativeCallbackTracker {
public:
    CumulativeCallbackTracker(int numberOfExpectedCallbacks, std::function<void()> onTotalCallbacksReceived)
        : m_numberOfExpectedCallbacks(numberOfExpectedCallbacks),
          m_onTotalCallbacksReceived(std::move(onTotalCallbacksReceived)) {}

    void OnCallbackComplete() {
        if (--m_numberOfExpectedCallbacks <= 0 && m_onTotalCallbacksReceived) m_onTotalCallbacksReceived();
    }

private:
    int m_numberOfExpectedCallbacks;
    std::function<void()> m_onTotalCallbacksReceived;
};

}  // namespace Velmora
