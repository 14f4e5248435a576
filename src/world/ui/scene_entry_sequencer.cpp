/*
 * Thins out the steps planned for a visit and then runs them one by one. DropWhatGivesWay works on
 * the plan and on the saved HomecomingModel; the steps left are put by SequenceTask into the slots
 * that SetTaskOrder has laid out, and Run goes through these. A step holds up those behind it
 * until somebody calls Complete on its task, and the tasks of one sequencer share one Shared
 * object.
 */
#include "world/ui/scene_entry_sequencer.h"

#include <algorithm>

#include "core/utils/log_utils.h"

namespace Velmora {

bool SceneEntryPlan::Has(SequenceTaskType type) const {
    return std::ranges::any_of(m_steps, [type](const Step& step) { return step.type == type; });
}

void SceneEntryPlan::Drop(std::initializer_list<SequenceTaskType> types) {
    std::erase_if(m_steps, [&](const Step& step) { return std::ranges::find(types, step.type) != types.end(); });
}

void SceneEntryPlan::DropWhatGivesWay(HomecomingModel& model) {
    using enum SequenceTaskType;
    // The Cup comes by itself at the next homecoming.
    if (std::ranges::any_of(m_steps, [](const Step& step) { return step.type == SeasonPass && !step.canWait; }))
        Drop({LeagueOfMasteryPopup});
    KeepOneThing(model);
    // A cross promotion still here beside a list is one that can't wait, because KeepOneThing has
    // removed the other kind; so this must come after it.
    if (Has(OpenCrossPromo)) Drop({OpenTaskList, OpenHOGReplay});
    // Who asked to see something isn't kept waiting by what moves beside the world.
    if (Has(OpenTaskList) || Has(OpenHOGReplay) || Has(LeagueOfMasteryPopup))
        Drop({VaultTransientIconCeremony, SeasonPassTransientIconCeremony, TaskNotifications});
}

void SceneEntryPlan::KeepOneThing(HomecomingModel& model) {
    using enum SequenceTaskType;
    // With a popup that can't wait at each visit, InVain goes 0, 1, 2, and the third visit lets
    // the oldest admissible type through and sets it back to 0. Visits without a step that can
    // wait leave the count alone.
    constexpr int k_mostInVain = 2;
    auto& waiting = model.Waiting;
    // Types keep their place in the queue even when this visit doesn't plan them; the search below
    // passes over them. New ones join at the end, without duplicates.
    for (const Step& step : m_steps) {
        if (step.canWait && std::ranges::find(waiting, step.type) == waiting.end()) waiting.push_back(step.type);
    }
    const bool hasGift = Has(MatchThreeRewardPopup);
    const bool isTaken = std::ranges::any_of(
        m_steps, [](const Step& step) { return step.isPopup && !step.canWait && step.type != MatchThreeRewardPopup; });
    const auto next = std::ranges::find_if(waiting, [&](SequenceTaskType type) {
        if (!Has(type)) return false;
        if (!isTaken) return !(hasGift && type == DailyReward);  // one gift at a time is a treat
        // Neither what would fall into a task that he begins, nor what would come in the place of his list.
        return model.InVain >= k_mostInVain && type != DailyReward && type != OpenCrossPromo;
    });
    const bool isAnyShown = next != waiting.end();
    if (isAnyShown) model.InVain = 0;
    else if (std::ranges::any_of(m_steps, &Step::canWait)) ++model.InVain;
    // The queue entry is erased last, since next points into waiting and would no longer name the
    // chosen type.
    std::erase_if(m_steps, [&](const Step& step) { return step.canWait && (!isAnyShown || step.type != *next); });
    if (isAnyShown) waiting.erase(next);
}

bool SceneEntryPlan::WaitsForTransition() const {
    const bool isPopupExpected = std::ranges::any_of(m_steps, &Step::isPopup);
    return std::ranges::any_of(m_steps, [&](const Step& step) {
        // A popup before them gives the curtains time to open.
        if (step.type == SequenceTaskType::TaskNotifications && isPopupExpected) return false;
        return step.waitsForTransition;
    });
}

void SceneEntrySequencer::SetTaskOrder(const std::vector<SequenceTaskType>& order) {
    m_orderedSequencedTasks.clear();
    for (const SequenceTaskType type : order) m_orderedSequencedTasks[type] = nullptr;
}

SceneEntryTask::Pointer SceneEntrySequencer::SequenceTask(SequenceTaskType type, SceneEntryTask::Body body,
                                                          bool waitsForEndOfFrame) {
    auto task = std::make_shared<SceneEntryTask>();
    task->m_body = std::move(body);
    task->m_waitsForEndOfFrame = waitsForEndOfFrame;
    task->m_shared = m_sharedTaskData;
    m_orderedSequencedTasks[type] = task;
    return task;
}

bool SceneEntrySequencer::IsTaskSequenced(SequenceTaskType type) const {
    const auto* task = m_orderedSequencedTasks.Find(type);
    return task && *task;
}

engine::Routine SceneEntrySequencer::Run() {
    // Works on a copy of the types and looks each slot up again, because slots may change while a
    // step is awaited; one filled before its turn is still run.
    std::vector<SequenceTaskType> order;
    for (const auto& [type, task] : m_orderedSequencedTasks) order.push_back(type);
    for (const SequenceTaskType type : order) {
        const auto* found = m_orderedSequencedTasks.Find(type);
        const SceneEntryTask::Pointer task = found ? *found : nullptr;
        if (!task) continue;
        if (task->m_waitsForEndOfFrame) co_await engine::EndOfFrame();
        // Covers only the body's direct call, not a routine that it starts. Without Complete the
        // wait below would never end.
        try {
            task->m_body(task);
        } catch (const std::exception& exception) {
            // The others still have their turn.
            LogUtils::ExceptionLog(exception, "a step of coming home");
            task->Complete();
        }
        const auto untilComplete = engine::Until([task] { return task->IsComplete(); });
        co_await untilComplete;
        // Empties the slot for IsBusy, unless SequenceTask has put a new task there meanwhile.
        if (auto* slot = m_orderedSequencedTasks.Find(type); slot && *slot == task) *slot = nullptr;
    }
}

}  // namespace Velmora
