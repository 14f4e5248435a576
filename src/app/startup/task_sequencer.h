#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "core/services/update_controller.h"
#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/base/task.h"

namespace Velmora::Core::Initialisation {

// A step of the start-up: a name, the names of the steps that must be over first, and its work.
struct SequencedTask {
    using Function = std::function<engine::Task<>()>;

    std::string Name;
    Function TaskFunction;  // none for a trigger
    bool UseMainThread = true;
    std::vector<std::string> Prerequisites;
    std::optional<engine::TaskSource<>> CompletionSource;  // only for a trigger
    engine::Task<> Task = {};                              // the running work
};

// Starts every step as soon as all that it needs are over, and tells how far the start-up has come. Steps without work
// of their own, triggers, end when somebody completes them by name: consent was given, the save was chosen. A failed
// step counts as over; only its own work is missing then. Main thread only.
class TaskSequencer : public engine::IDisposable {
public:
    using ProgressHandler = std::function<void(int completed, int total)>;

    explicit TaskSequencer(UpdateController& updateController);
    ~TaskSequencer() override { Dispose(); }
    void Dispose() override;

    // On the main thread, or on a worker: that work may touch nothing of the game's objects.
    void Add(std::string name, SequencedTask::Function function, std::vector<std::string> prerequisites = {});
    void AddOnWorker(std::string name, std::function<void()> function, std::vector<std::string> prerequisites = {});
    void Add(SequencedTask task);
    // Throws when a trigger of this name is waiting already.
    void AddWaitForTriggerEvent(std::string name, std::vector<std::string> prerequisites = {});
    // False when no trigger of this name is waiting. Also before the trigger's own turn has come.
    bool TryComplete(const std::string& name);

    // The new handler hears at once how far things are.
    void AddProgressHandler(const engine::Tracked* owner, ProgressHandler handler);
    void RemoveProgressHandlers(const engine::Tracked* owner) { m_progressChanged.RemoveAll(owner); }

    int TotalTasks() const {
        return static_cast<int>(m_waitingTasks.size() + m_processingTasks.size() + m_completedTasks.size());
    }
    int CompletedTasks() const { return static_cast<int>(m_completedTasks.size()); }
    const std::vector<SequencedTask>& GetWaitingTasks() const { return m_waitingTasks; }
    const std::vector<SequencedTask>& GetProcessingTasks() const { return m_processingTasks; }
    const std::vector<SequencedTask>& GetCompletedTasks() const { return m_completedTasks; }

    void Update();
    // Forgets all steps; work that runs goes on unwatched.
    void Reset();

private:
    bool IsReady(const SequencedTask& task) const;
    void StartReadyTasks();
    void MarkEndedTasks();
    void OnProgressChanged();

    engine::Ref<UpdateController> m_updateController;
    std::vector<SequencedTask> m_waitingTasks;
    std::vector<SequencedTask> m_processingTasks;
    std::vector<SequencedTask> m_completedTasks;
    std::set<std::string> m_completedTaskNames;
    std::map<std::string, engine::TaskSource<>> m_completionSources;
    engine::Event<int, int> m_progressChanged;
};

}  // namespace Velmora::Core::Initialisation
