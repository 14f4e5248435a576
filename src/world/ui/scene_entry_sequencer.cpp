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

void SceneEntryPlan::DropWhatGivesWay() {
    using enum SequenceTaskType;
    // The Cup comes by itself at the next homecoming.
    if (std::ranges::any_of(m_steps, [](const Step& step) { return step.type == SeasonPass && !step.canWait; }))
        Drop({LeagueOfMasteryPopup});
    // One gift at a time is a treat.
    if (Has(MatchThreeRewardPopup)) Drop({DailyReward});
    if (Has(OpenCrossPromo)) Drop({OpenTaskList, OpenHOGReplay});
    if (Has(OpenTaskList) || Has(OpenHOGReplay) || Has(LeagueOfMasteryPopup)) {
        Drop({DailyReward, SpecialOfferPopups, VaultPopups, VaultTransientIconCeremony, SeasonPassTransientIconCeremony,
              TaskNotifications});
    }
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

void SceneEntrySequencer::CancelTask(SequenceTaskType type) {
    auto* task = m_orderedSequencedTasks.Find(type);
    if (!task || !*task) return;
    (*task)->Complete();
    *task = nullptr;
}

engine::Routine SceneEntrySequencer::Run() {
    std::vector<SequenceTaskType> order;
    for (const auto& [type, task] : m_orderedSequencedTasks) order.push_back(type);
    for (const SequenceTaskType type : order) {
        const auto* found = m_orderedSequencedTasks.Find(type);
        const SceneEntryTask::Pointer task = found ? *found : nullptr;
        if (!task) continue;
        if (task->m_waitsForEndOfFrame) co_await engine::EndOfFrame();
        try {
            task->m_body(task);
        } catch (const std::exception& exception) {
            // The others still have their turn.
            LogUtils::ExceptionLog(exception, "a step of coming home");
            task->Complete();
        }
        const auto untilComplete = engine::Until([task] { return task->IsComplete(); });
        co_await untilComplete;
        if (auto* slot = m_orderedSequencedTasks.Find(type); slot && *slot == task) *slot = nullptr;
    }
}

}  // namespace Velmora
