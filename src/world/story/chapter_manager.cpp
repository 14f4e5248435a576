/*
 * Joins the libraries, the settings and the save to answer for a chapter, and loads or drops its
 * tasks. Progress is counted from the tasks only while a chapter is in progress and active;
 * otherwise the saved state decides. OnCurrentChapterChanged ties this together: it closes a
 * finished chapter, marks the new one and brings in the tasks that its progress is then counted
 * from.
 */
#include "world/story/chapter_manager.h"

#include <algorithm>

#include "core/utils/log_utils.h"
#include "progression/locking_gate_service.h"
#include "world/model/world_content.h"
#include "world/story/story_progression_data_store.h"
#include "world/story/task_loader_utils.h"
#include "world/story/task_manager.h"

namespace Velmora {

// --- states

std::string ChapterManager::GetModelKey(const std::string& chapter) const {
    // The first episode in story order that lists the chapter gives the prefix; a chapter in no
    // episode keeps its bare id. Moving a chapter to another episode changes the key, and its old
    // record is no longer found.
    const auto episode = m_episodeLibrary.TryGetFirstEpisodeIDWithCondition(
        [&](const std::string& id) { return m_episodeLibrary.GetIndexOfChapterInEpisode(chapter, id) >= 0; });
    return episode ? *episode + "-" + chapter : chapter;
}

ChapterState ChapterManager::GetChapterState(const std::string& chapter) const {
    const ChapterStateModel* record = m_dataStore.GetChapterProgressModel().Chapters.TryGet(GetModelKey(chapter));
    return record ? record->State : ChapterState::ToDo;
}

void ChapterManager::SetChapterState(const std::string& chapter, ChapterState state) {
    auto& chapters = m_dataStore.GetChapterProgressModel().Chapters;
    const std::string key = GetModelKey(chapter);
    ChapterStateModel* record = chapters.TryGet(key);
    if (!record) record = &chapters.Add(ChapterStateModel(key));
    record->State = state;
    // Raised after the record is written, so listeners that ask for the state get the new one. It
    // comes even when the state is the same as before.
    OnChapterStateChangedEvent(chapter, state);
}

float ChapterManager::GetTaskProgressWithinChapter(const std::string& chapter) const {
    if (!m_chapterLibrary.DoesChapterExist(chapter)) return 0;
    const ChapterState state = GetChapterState(chapter);
    // A complete chapter's tasks may already be gone from the task manager, so its saved state
    // stands for them.
    if (state != ChapterState::InProgress) return state == ChapterState::Complete ? 1 : 0;
    const auto* tasks = m_activeChapters.Find(chapter);
    if (!tasks || tasks->empty()) return 0;
    const auto complete = std::ranges::count_if(
        *tasks, [this](const std::string& taskID) { return m_taskManager.IsTaskStateComplete(taskID); });
    // Both sides become floats first: 3 of 4 tasks give 0.75, where whole numbers would give 0.
    return static_cast<float>(complete) / static_cast<float>(tasks->size());
}

float ChapterManager::GetTaskIncrementForActiveChapter(const std::string& chapter) const {
    const auto* tasks = m_activeChapters.Find(chapter);
    return tasks && !tasks->empty() ? 1 / static_cast<float>(tasks->size()) : 0;
}

bool ChapterManager::IsChapterUnlocked(const std::string& chapter) const {
    const auto* settings = SettingsOf(chapter);
    try {
        // An entry that names no gate has the unlocked default from ChapterGameSettingsModel; only
        // a chapter without an entry asks for the locked one. If the check throws, the chapter
        // counts as locked.
        return !m_lockingGates.IsLocked(settings ? settings->ChapterLockingGateID : "Lock_Default_Locked");
    } catch (const std::exception& error) {
        LogUtils::ExceptionLog(error, "chapter " + chapter);
        return false;
    }
}

// --- rewards on the way

std::vector<ItemInformation> ProgressRewardModel::StandardRewards() const {
    std::vector<ItemInformation> items;
    for (const auto& [itemID, quantity] : Rewards) items.push_back({itemID, quantity});
    return items;
}

std::vector<ProgressRewardModel> ChapterManager::GetProgressRewardsForChapter(const std::string& chapter) const {
    const auto* settings = SettingsOf(chapter);
    auto rewards = settings ? settings->ProgressRewards : std::vector<ProgressRewardModel>{};
    // Works on a copy, so the prefix is never added twice. In chapter E01C02 the second reward
    // becomes "E01C02/2" without an ID of its own, and "E01C02/gift" if its ID is "gift".
    for (std::size_t i = 0; i < rewards.size(); ++i)
        rewards[i].ID = chapter + "/" + (rewards[i].ID.empty() ? std::to_string(i + 1) : rewards[i].ID);
    return rewards;
}

std::vector<ProgressRewardModel> ChapterManager::GetRewardsForCompletionInterval(const std::string& chapter, float min,
                                                                                 float max) const {
    auto rewards = GetProgressRewardsForChapter(chapter);
    // Leaving out min lets intervals follow each other without giving a reward twice: one at 0.5
    // belongs to 0.25 to 0.5, not to 0.5 to 0.75. A reward at 0 is outside an interval that starts
    // at 0.
    std::erase_if(rewards, [min, max](const ProgressRewardModel& reward) {
        return reward.CompletionPercentage <= min || reward.CompletionPercentage > max;
    });
    return rewards;
}

std::vector<std::pair<float, std::string>> ChapterManager::GetChapterRewardThumbnails(
    const std::string& chapter) const {
    std::vector<std::pair<float, std::string>> thumbnails;
    for (const ProgressRewardModel& reward : GetProgressRewardsForChapter(chapter)) {
        // A reward without a marker keeps its entry, so this list matches
        // GetProgressRewardsForChapter position by position.
        const std::string* marker = m_thumbnails.ProgressRewardThumbnails.Find(reward.Thumbnail);
        thumbnails.emplace_back(reward.CompletionPercentage, marker ? *marker : "");
    }
    return thumbnails;
}

// --- tasks

std::vector<std::string> ChapterManager::GetTaskListFromChapter(const std::string& chapter) const {
    const auto* description = m_chapterLibrary.TryGetChapterDescription(chapter);
    if (!description) {
        LogUtils::ErrorLog("Error: " + chapter + " task file does not exist.");
        return {};
    }
    return TaskLoaderUtils::LoadTaskFile(description->taskListFileName(), m_content).instances;
}

void ChapterManager::AddActiveChapter(const std::string& chapter) {
    if (m_activeChapters.contains(chapter)) {
        LogUtils::WarningLog("Warning: " + chapter + " is already active.");
        return;
    }
    const auto* description = m_chapterLibrary.TryGetChapterDescription(chapter);
    if (!description) {
        LogUtils::ErrorLog("Error: " + chapter + " task file does not exist.");
        return;
    }
    const RawTaskProperties tasks = TaskLoaderUtils::LoadTaskFile(description->taskListFileName(), m_content);
    m_taskManager.CreateAndAddTasksFromRawTaskProperties(tasks);
    m_activeChapters[chapter] = tasks.instances;
    // Comes last, so that listeners find the tasks created and the chapter active.
    OnChapterActivatedEvent(chapter);
}

void ChapterManager::RemoveActiveChapter(const std::string& chapter) {
    const auto* tasks = m_activeChapters.Find(chapter);
    if (!tasks) {
        LogUtils::WarningLog("Warning: Trying to remove " + chapter +
                             " from the active list, but it's not on the active list.");
        return;
    }
    // The list lies inside m_activeChapters, so it has to be used before the entry is erased.
    m_taskManager.RemoveTasksFromLibrary(*tasks);
    m_activeChapters.erase(chapter);
}

void ChapterManager::OnCurrentChapterChanged(const std::string& oldChapter, const std::string& newChapter) {
    if (oldChapter != newChapter && IsChapterComplete(oldChapter)) {
        // The state is set before the tasks go: a chapter still in progress but no longer active
        // would read as 0. A chapter left unfinished keeps both its state and its tasks.
        SetChapterState(oldChapter, ChapterState::Complete);
        if (m_activeChapters.contains(oldChapter)) RemoveActiveChapter(oldChapter);
    }
    SetChapterState(newChapter, ChapterState::InProgress);
    if (!m_activeChapters.contains(newChapter)) AddActiveChapter(newChapter);
}

}  // namespace Velmora
