/*
 * Runs named steps in the order that their prerequisites dictate, driven by the update controller.
 * A step moves from the waiting list through the processing list to the completed one, and its
 * name then enters the set that IsReady checks. Update starts steps before it marks ended ones, so
 * the followers of a step that ends in one update start in the next at the earliest. Triggers take
 * the same path, but their task belongs to a source that TryComplete ends by name.
 */
#include "app/startup/task_sequencer.h"

#include <algorithm>
#include <stdexcept>

#include "core/utils/log_utils.h"

namespace Velmora::Core::Initialisation {

using engine::Task;
using engine::TaskSource;

namespace {

// Work that fails before its first wait must still end its step.
Task<> RunStep(SequencedTask::Function function) { co_await function(); }

}  // namespace

TaskSequencer::TaskSequencer(UpdateController& updateController) : m_updateController(&updateController) {
    updateController.RegisterCallback({this, &TaskSequencer::Update});
}

void TaskSequencer::Dispose() {
    if (m_updateController) m_updateController->RemoveCallback({this, &TaskSequencer::Update});
    // Cleared so that the destructor's call after an explicit Dispose does nothing.
    m_updateController = nullptr;
}

void TaskSequencer::Add(std::string name, SequencedTask::Function function, std::vector<std::string> prerequisites) {
    Add(SequencedTask{std::move(name), std::move(function), true, std::move(prerequisites), std::nullopt});
}

void TaskSequencer::AddOnWorker(std::string name, std::function<void()> function,
                                std::vector<std::string> prerequisites) {
    const auto run = [function = std::move(function)] { return engine::OnWorker(function); };
    Add(SequencedTask{std::move(name), run, false, std::move(prerequisites), std::nullopt});
}

void TaskSequencer::Add(SequencedTask task) { m_waitingTasks.push_back(std::move(task)); }

void TaskSequencer::AddWaitForTriggerEvent(std::string name, std::vector<std::string> prerequisites) {
    const TaskSource<> source;
    // The map and the step hold copies of one source, which is how TryComplete ends the step's
    // task. A name that is refused throws before any step is added.
    if (!m_completionSources.emplace(name, source).second) {
        throw std::invalid_argument("The trigger " + name + " is waiting already");
    }
    Add(SequencedTask{std::move(name), {}, true, std::move(prerequisites), source, source.GetTask()});
}

bool TaskSequencer::TryComplete(const std::string& name) {
    const auto found = m_completionSources.find(name);
    if (found == m_completionSources.end()) return false;
    // Copied and erased before it completes, since completing may run code that waits for it, and
    // that code could add or complete triggers itself.
    const TaskSource<> source = found->second;
    m_completionSources.erase(found);
    source.Complete();
    return true;
}

void TaskSequencer::AddProgressHandler(const engine::Tracked* owner, ProgressHandler handler) {
    m_progressChanged.Add(owner, handler);
    handler(CompletedTasks(), TotalTasks());
}

void TaskSequencer::OnProgressChanged() {
    // A handler that throws must not break off the loops below, which call this halfway through
    // their lists.
    try {
        m_progressChanged.Raise(CompletedTasks(), TotalTasks());
    } catch (const std::exception& exception) { LogUtils::ErrorLog(exception.what()); }
}

void TaskSequencer::Update() {
    StartReadyTasks();
    MarkEndedTasks();
}

bool TaskSequencer::IsReady(const SequencedTask& task) const {
    // A step without prerequisites is ready at once; one that names a step which never ends keeps
    // waiting.
    return std::all_of(task.Prerequisites.begin(), task.Prerequisites.end(),
                       [this](const std::string& name) { return m_completedTaskNames.contains(name); });
}

void TaskSequencer::StartReadyTasks() {
    // Steps that a starting step adds wait for the next frame.
    for (std::size_t i = 0, examined = 0, count = m_waitingTasks.size(); examined < count && i < m_waitingTasks.size();
         ++examined) {
        // Erasing moves the next step to index i, so i grows only past steps that stay. With A and
        // C ready and B not, i is 0, 0, 1 at the three looks, and B is left.
        if (!IsReady(m_waitingTasks[i])) {
            ++i;
            continue;
        }
        // Leaves the list before its work starts, since that work may add steps and so move the
        // list's elements.
        SequencedTask task = std::move(m_waitingTasks[i]);
        m_waitingTasks.erase(m_waitingTasks.begin() + static_cast<std::ptrdiff_t>(i));
        // A trigger brings its task along. If it was completed before its turn, MarkEndedTasks
        // ends it in this same update.
        if (!task.CompletionSource) task.Task = RunStep(task.TaskFunction);
        m_processingTasks.push_back(std::move(task));
        OnProgressChanged();
    }
}

void TaskSequencer::MarkEndedTasks() {
    for (std::size_t i = 0; i < m_processingTasks.size();) {
        if (!m_processingTasks[i].Task.IsDone()) {
            ++i;
            continue;
        }
        SequencedTask task = std::move(m_processingTasks[i]);
        m_processingTasks.erase(m_processingTasks.begin() + static_cast<std::ptrdiff_t>(i));
        try {
            // Asked only to bring out an exception of the work. Once that is logged, the step goes
            // on to the completed list like the others.
            task.Task.Result();
        } catch (const std::exception& exception) {
            LogUtils::ErrorLog(task.Name + " failed");
            LogUtils::ExceptionLog(exception, task.Name);
        }
        m_completedTaskNames.insert(task.Name);
        m_completedTasks.push_back(std::move(task));
        OnProgressChanged();
    }
}

// The progress handlers and the tie to the update controller stay, so steps added afterwards run
// as before.
void TaskSequencer::Reset() {
    m_waitingTasks.clear();
    m_processingTasks.clear();
    m_completedTasks.clear();
    m_completedTaskNames.clear();
    m_completionSources.clear();
}

}  // namespace Velmora::Core::Initialisation
