/*
 * Answers questions about tasks by combining the library of task data, the live progress in the
 * story store and a snapshot of the progress the player last saw. Queries filter the library's
 * ids, so their results keep its order. State changes go through SetTaskState, while paying is a
 * separate step that touches the inventory and leaves the state alone.
 * UpdatePlayerSeenCachedTaskList renews the snapshot; until then a newly finished task counts as
 * an unseen completion.
 */
#include "world/story/task_manager.h"

#include <algorithm>

#include "core/persistence/savemodels/cached_progress_model_provider.h"
#include "core/utils/log_utils.h"
#include "economy/player/currency_spent_signal.h"
#include "economy/player/player.h"
#include "engine/base/signal_bus.h"
#include "world/scene/world_builder_scene_parameters.h"
#include "world/story/story_progression_data_store.h"
#include "world/story/task_list_view_model.h"
#include "world/story/task_loader_utils.h"

namespace Velmora {

namespace {

// Several costs may ask for the same item; what counts is what they ask for together.
std::vector<ItemInformation> PriceOf(const TaskLibrary::Costs& costs) {
    // Costs of 2 and 3 of the same item become one entry of 5, at the place where the item first
    // appeared.
    std::vector<ItemInformation> price;
    for (const auto& [currency, quantity] : costs) {
        const auto same = std::ranges::find(price, currency, &ItemInformation::ItemID);
        if (same == price.end()) price.push_back({currency, quantity});
        else same->Quantity += quantity;
    }
    return price;
}

// None without an entry.
std::optional<TaskState> StateIn(const TaskProgressModel* progress, const std::string& taskID) {
    // A missing progress model is treated like a missing entry, so the cache queries can pass
    // their pointer on unchecked.
    const TaskStateModel* task = progress ? progress->Tasks.TryGet(taskID) : nullptr;
    return task ? std::optional(task->State) : std::nullopt;
}

}  // namespace

TaskManager::TaskManager(PlayerProvider& playerProvider, StoryProgressionDataStore& storyProgressionDataStore,
                         const WorldBuilderSceneParamProvider& parameterProvider, engine::SignalBus& signalBus)
    : m_playerProvider(playerProvider),
      m_storyProgressionDataStore(storyProgressionDataStore),
      m_sceneParameters(
          std::make_unique<WorldBuilderSceneParameters>(parameterProvider.BuildParametersWithTaskManager(this))),
      m_signalBus(signalBus) {}

// Defined here, where WorldBuilderSceneParameters is a complete type, as a unique_ptr needs to
// delete it.
TaskManager::~TaskManager() = default;

// --- states

void TaskManager::SetTaskState(const std::string& taskID, TaskState state) {
    // The state is written before the event goes out, so a listener that asks for it gets the new
    // one. The event is also raised when the state is the same as before.
    auto& tasks = m_storyProgressionDataStore.GetTaskProgressModel().Tasks;
    if (TaskStateModel* task = tasks.TryGet(taskID)) task->State = state;
    else tasks.Add(TaskStateModel(taskID, state));
    OnTaskStateChangedEvent(taskID, state);
    m_storyProgressionDataStore.MarkSaveDataDirty();
}

const TaskProgressModel& TaskManager::GetTaskProgressModel() const {
    return m_storyProgressionDataStore.GetTaskProgressModel();
}

TaskState TaskManager::GetTaskState(const std::string& taskID) const {
    // A task that was never touched has no entry and counts as Incomplete. The cache queries below
    // differ: there a missing entry matches no state.
    return StateIn(&GetTaskProgressModel(), taskID).value_or(TaskState::Incomplete);
}

template <class Condition>
std::vector<std::string> TaskManager::TasksWhere(Condition condition) const {
    std::vector<std::string> taskIDs;
    // Starts from the library, so progress saved for tasks that aren't loaded doesn't show up in
    // the results.
    std::ranges::copy_if(TaskLibrary.Identifiers(), std::back_inserter(taskIDs), condition);
    return taskIDs;
}

std::vector<std::string> TaskManager::GetPurchasedTasksIDs() const {
    return TasksWhere([this](const std::string& taskID) { return IsTaskPurchased(taskID); });
}

int TaskManager::GetNumCompletedTasks() const {
    return TaskLibrary.CountBy([this](const std::string& taskID) { return IsTaskStateComplete(taskID); });
}

float TaskManager::GetProgressThroughCurrentTasks() const {
    // An empty library counts as finished, which also avoids dividing by zero. Three completed
    // tasks out of four give 0.75.
    return Count() == 0 ? 1 : static_cast<float>(GetNumCompletedTasks()) / static_cast<float>(Count());
}

// --- what the player is shown

bool TaskManager::ShouldDisplayTaskFromProgressModel(const std::string& taskID,
                                                     const TaskProgressModel& progress) const {
    if (IsTaskStateComplete(taskID)) return false;
    const auto* prerequisites = TaskLibrary.TryGetPrerequisites(taskID);
    // Every prerequisite must hold in the given progress; no list and an empty list both let the
    // task through.
    return !prerequisites || std::ranges::all_of(*prerequisites, [&progress](const auto& prerequisite) {
        return prerequisite->IsMet(progress);
    });
}

bool TaskManager::ShouldDisplayTaskFromCache(const std::string& taskID) const {
    const auto* seen = GetCachedTaskProgressModel();
    // Without a snapshot nothing counts as displayed.
    return seen && ShouldDisplayTaskFromProgressModel(taskID, *seen);
}

std::vector<std::string> TaskManager::GetActiveAndPurchasedTaskIDs() const {
    return TasksWhere([this](const std::string& taskID) { return ShouldDisplayTask(taskID); });
}

std::vector<std::string> TaskManager::GetPurchasedAndAffordableTasks() const {
    return TasksWhere([this](const std::string& taskID) {
        // The price is looked at only for Incomplete tasks; one in a later state is listed
        // whatever the player can afford now.
        return ShouldDisplayTask(taskID) && (GetTaskState(taskID) != TaskState::Incomplete || CanAffordTask(taskID));
    });
}

// --- prices

bool TaskManager::CanAffordTask(const std::string& taskID) const {
    const auto* costs = TaskLibrary.TryGetCosts(taskID);
    // No cost list means the task can't be bought, while an empty one is affordable for everyone.
    return costs && PlayerCanAffordCosts(*costs);
}

bool TaskManager::PlayerCanAffordCosts(const TaskLibrary::Costs& costs) const {
    const PlayerInventory& inventory = m_playerProvider.Player().Inventory();
    // The summed price is compared, not the single costs: with 4 of an item, costs of 2 and 3 are
    // refused although each alone would pass. An item the inventory doesn't know fails the check,
    // even at quantity 0.
    return std::ranges::all_of(PriceOf(costs), [&inventory](const ItemInformation& item) {
        const auto quantity = inventory.TryGetItemQuantity(item.ItemID);
        if (!quantity) LogUtils::WarningLog("Unable to find " + item.ItemID + " in player inventory");
        return quantity && *quantity >= item.Quantity;
    });
}

bool TaskManager::TryPayCostsForTask(const std::string& taskID) {
    const auto* costs = TaskLibrary.TryGetCosts(taskID);
    // Only takes the price. The caller still has to set the task's state and report the purchase
    // with LogTaskPurchase.
    return costs && TryPlayerSpendCosts(*costs);
}

bool TaskManager::TryPlayerSpendCosts(const TaskLibrary::Costs& costs) {
    if (!PlayerCanAffordCosts(costs)) return false;
    // The counters wait for the stars that fly from them.
    return m_playerProvider.Player().Inventory().TryExchange(PriceOf(costs), {}, false);
}

void TaskManager::LogTaskPurchase(const std::string& taskID) {
    const auto* costs = TaskLibrary.TryGetCosts(taskID);
    if (!costs) return;
    // Sends one signal per cost entry, without merging repeated items. Nothing here checks that
    // the price was paid, so call it only after a successful payment.
    for (const auto& [currency, quantity] : *costs) {
        m_signalBus.Fire(CurrencySpentSignal{currency, quantity, taskID});
    }
}

// --- what the player has seen

const TaskProgressModel* TaskManager::GetCachedTaskProgressModel() const {
    // Looks without registering anything, so null is a normal result for a player who has no
    // snapshot yet.
    const auto* seen =
        m_storyProgressionDataStore.DataModelProvider.TryGetForCurrentPlayer<CachedProgressModelProvider>();
    return seen ? seen->TryGet<TaskProgressModel>() : nullptr;
}

CachedTaskManagerView& TaskManager::GetCachedTaskManagerView() const {
    // Unlike the progress snapshot, the view is registered on first access, so there is always one
    // to refer to. The reference is writable despite the const method, and whoever changes it must
    // see to it that the save data is marked dirty.
    return m_storyProgressionDataStore.DataModelProvider.GetOrRegisterForCurrentPlayer<CachedTaskManagerView>();
}

bool TaskManager::IsTaskPresentInCache(const std::string& taskID) const {
    return StateIn(GetCachedTaskProgressModel(), taskID).has_value();
}

bool TaskManager::IsTaskStateCompleteInCache(const std::string& taskID) const {
    return StateIn(GetCachedTaskProgressModel(), taskID) == TaskState::Complete;
}

bool TaskManager::IsTaskStateIncompleteInCache(const std::string& taskID) const {
    // An empty optional never equals a state, so a task missing from the snapshot gives false
    // here, not true.
    return StateIn(GetCachedTaskProgressModel(), taskID) == TaskState::Incomplete;
}

bool TaskManager::IsUnseenCompletedTask(const std::string& taskID) const {
    // Without a snapshot, every completed task is unseen.
    return IsTaskStateComplete(taskID) && !IsTaskStateCompleteInCache(taskID);
}

std::vector<std::string> TaskManager::GetUnseenCompletedTaskIDs() const {
    return TasksWhere([this](const std::string& taskID) { return IsUnseenCompletedTask(taskID); });
}

void TaskManager::UpdatePlayerSeenCachedTaskList() {
    m_storyProgressionDataStore.DataModelProvider.GetOrRegisterForCurrentPlayer<CachedProgressModelProvider>()
        .CacheProgressModel(GetTaskProgressModel());
    // Also covers changes the caller has just made to the cached view, which TaskListViewModel
    // relies on.
    m_storyProgressionDataStore.MarkSaveDataDirty();
}

bool TaskManager::AnyUnseenNewTasks() const { return TaskListViewModel::AnyNewUnseenTasks(*this); }

// --- the order in which tasks come into the list

int TaskManager::CompareTaskPriority(const std::string& a, const std::string& b) const {
    // A negative result puts a first. The subtraction is b minus a so that higher priorities lead:
    // High (2) against Low (0) gives -2. Equal priorities fall back to the library order, where an
    // unknown id has index -1 and so precedes known ones.
    const int priority = static_cast<int>(TaskLibrary.GetPriority(b)) - static_cast<int>(TaskLibrary.GetPriority(a));
    return priority != 0 ? priority : TaskLibrary.IndexOf(a) - TaskLibrary.IndexOf(b);
}

void TaskManager::OrderTaskIDListByPriority(std::vector<std::string>& taskIDs) const {
    // Stability matters only for ids that compare as equal, such as two unknown ones of the same
    // priority.
    std::ranges::stable_sort(taskIDs, [this](const auto& a, const auto& b) { return CompareTaskPriority(a, b) < 0; });
}

void TaskManager::CreateAndAddTasksFromRawTaskProperties(const RawTaskProperties& properties) {
    TaskLoaderUtils::CreateAndAddTasksFromRawTaskProperties(properties, *m_sceneParameters, TaskLibrary);
}

void TaskManager::RemoveTasksFromLibrary(const std::vector<std::string>& taskIDs) {
    // Only the library entries go; the saved progress isn't touched, so a task that is loaded
    // again later finds its old state.
    for (const std::string& taskID : taskIDs) TaskLibrary.Remove(taskID);
}

}  // namespace Velmora
