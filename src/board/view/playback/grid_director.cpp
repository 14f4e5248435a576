/*
 * Keeps the clock of a board's playback and takes actions from the queue through running to
 * finished. For a new playback InitializePlayback has to come before QueuePlaybackActions; without
 * it, new actions are merged into the present one. Playbacks that are not over move to
 * m_leftoverActions, where Update plays them on beside the present one.
 */
#include "board/view/playback/grid_director.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "core/utils/log_utils.h"

namespace Velmora::Grid {

namespace {

// Whether the action goes on. One that fails is dropped, and the others play on.
template <class Step>
bool Play(Step step) {
    try {
        return step();
    } catch (const std::exception& exception) {
        LogUtils::ExceptionLog(exception, "an action on the board");
        return false;
    }
}

}  // namespace

void GridDirector::InitializePlayback() {
    if (!m_playback.IsOver()) m_leftoverActions.push_back(std::exchange(m_playback, {}));
    // Makes up for the clock going back to 0. A playback left at 1.5 gets the offset 1.5 and goes
    // on from there; if the clock starts anew at 2, its offset becomes 3.5.
    for (Playback& leftover : m_leftoverActions) leftover.timeOffset += m_currentPlaybackTime;
    m_currentPlaybackTime = 0;
}

void GridDirector::QueuePlaybackActions(ViewActionList actions) {
    const auto isEarlier = [](const auto& a, const auto& b) { return a->StartTime() < b->StartTime(); };
    // The merge below needs both lists sorted. Actions of the same moment keep the order in which
    // they were given.
    std::stable_sort(actions.begin(), actions.end(), isEarlier);
    ViewActionList merged;
    merged.reserve(m_playback.queued.size() + actions.size());
    // The new ones come first among equals.
    std::merge(actions.begin(), actions.end(), m_playback.queued.begin(), m_playback.queued.end(),
               std::back_inserter(merged), isEarlier);
    m_playback.queued = std::move(merged);
}

void GridDirector::FinishActions(const std::function<bool(const IGridViewAction&)>& matches) {
    std::erase_if(m_playback.running, [&matches](const auto& action) {
        if (!matches(*action)) return false;
        // An action that throws while it finishes is still removed, as the result of Play is not
        // used here.
        Play([&action] {
            action->Finish();
            return false;
        });
        return true;
    });
}

void GridDirector::Playback::Update(float time) {
    std::erase_if(running, [time](const auto& action) {
        return !Play([&action, elapsed = time - action->StartTime()] {
            // The last update lands exactly on the end: with a duration of 0.3 and 0.35 elapsed,
            // the action gets 0.3 and then finishes.
            action->Update(std::min(elapsed, action->Duration()));
            if (elapsed < action->Duration()) return true;
            action->Finish();
            return false;
        });
    });
    auto next = queued.begin();
    // Starting comes after the running actions were updated, so a new action is not updated twice
    // in one frame. It finishes in a later update at the earliest, even if its duration is 0.
    for (; next != queued.end() && (*next)->StartTime() <= time; ++next) {
        const bool isRunning = Play([&action = **next, time] {
            action.Start();
            // Catches up on the time since the planned start: an action due at 1.0 that starts at
            // 1.02 begins with 0.02.
            action.Update(time - action.StartTime());
            return true;
        });
        if (isRunning) running.push_back(std::move(*next));
    }
    // Removed together after the loop, because erasing inside it would invalidate the iterator.
    queued.erase(queued.begin(), next);
}

void GridDirector::Update(float deltaTime) {
    m_currentPlaybackTime += deltaTime * PlaybackSpeedMultiplier;
    for (Playback& leftover : m_leftoverActions) leftover.Update(leftover.timeOffset + m_currentPlaybackTime);
    std::erase_if(m_leftoverActions, [](const Playback& leftover) { return leftover.IsOver(); });
    m_playback.Update(m_currentPlaybackTime);
}

}  // namespace Velmora::Grid
