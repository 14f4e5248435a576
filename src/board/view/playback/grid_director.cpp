#include "board/view/playback/grid_director.h"

#include <algorithm>
#include <iterator>

namespace Velmora::Grid {

void GridDirector::InitializePlayback() {
    for (Playback& leftover : m_leftoverActions) leftover.timeOffset += m_currentPlaybackTime;
    m_currentStageIndex = 0;
    m_currentPlaybackTime = 0;
}

void GridDirector::QueuePlaybackActions(ViewActionList actions) {
    std::stable_sort(actions.begin(), actions.end(),
                     [](const auto& a, const auto& b) { return a->StartTime() < b->StartTime(); });
    ViewActionList merged;
    merged.reserve(m_queuedActions.size() + actions.size());
    // The new ones come first among equals.
    std::merge(actions.begin(), actions.end(), m_queuedActions.begin(), m_queuedActions.end(),
               std::back_inserter(merged),
               [](const auto& a, const auto& b) { return a->StartTime() < b->StartTime(); });
    m_queuedActions = std::move(merged);
}

ViewActionList GridDirector::RemoveFutureStageActionsFromQueue() {
    const auto future =
        std::stable_partition(m_queuedActions.begin(), m_queuedActions.end(),
                              [this](const auto& action) { return action->StageIndex() <= m_currentStageIndex; });
    ViewActionList cancelled(std::make_move_iterator(future), std::make_move_iterator(m_queuedActions.end()));
    m_queuedActions.erase(future, m_queuedActions.end());
    for (const auto& action : cancelled) action->Cancel();

    Playback leftover{std::move(m_queuedActions), std::move(m_runningActions), m_currentPlaybackTime};
    m_queuedActions.clear();
    m_runningActions.clear();
    InitializePlayback();
    if (!leftover.queued.empty() || !leftover.running.empty()) m_leftoverActions.push_back(std::move(leftover));
    return cancelled;
}

bool GridDirector::HasFutureStages() const {
    return std::any_of(m_queuedActions.begin(), m_queuedActions.end(),
                       [this](const auto& action) { return action->StageIndex() > m_currentStageIndex; });
}

void GridDirector::FinishActions(const std::function<bool(const IGridViewAction&)>& matches) {
    std::erase_if(m_runningActions, [&matches](const auto& action) {
        if (!matches(*action)) return false;
        action->Finish();
        return true;
    });
}

void GridDirector::ProcessViewActions(ViewActionList& running, float time) {
    std::erase_if(running, [time](const auto& action) {
        const float elapsed = time - action->StartTime();
        if (elapsed < action->Duration()) {
            action->Update(elapsed);
            return false;
        }
        action->Update(action->Duration());
        action->Finish();
        return true;
    });
}

int GridDirector::RunQueuedActionsUntilTime(ViewActionList& queued, ViewActionList& running, float time) {
    int stageIndex = 0;
    auto next = queued.begin();
    for (; next != queued.end() && (*next)->StartTime() <= time; ++next) {
        (*next)->Start();
        (*next)->Update(time - (*next)->StartTime());
        stageIndex = std::max(stageIndex, (*next)->StageIndex());
        running.push_back(std::move(*next));
    }
    queued.erase(queued.begin(), next);
    return stageIndex;
}

void GridDirector::Update(float deltaTime) {
    m_currentPlaybackTime += deltaTime * PlaybackSpeedMultiplier;
    for (Playback& leftover : m_leftoverActions) {
        ProcessViewActions(leftover.running, leftover.timeOffset + m_currentPlaybackTime);
        RunQueuedActionsUntilTime(leftover.queued, leftover.running, leftover.timeOffset + m_currentPlaybackTime);
    }
    std::erase_if(m_leftoverActions,
                  [](const Playback& leftover) { return leftover.queued.empty() && leftover.running.empty(); });
    ProcessViewActions(m_runningActions, m_currentPlaybackTime);
    const int started = RunQueuedActionsUntilTime(m_queuedActions, m_runningActions, m_currentPlaybackTime);
    m_currentStageIndex = std::max(m_currentStageIndex, started);
}

}  // namespace Velmora::Grid
