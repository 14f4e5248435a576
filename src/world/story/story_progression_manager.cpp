/*
 * Carries the player from task to chapter to episode and keeps the saved record of what he has
 * seen in step. Choosing an episode also chooses a chapter, and choosing a chapter settles its
 * seen progress before listeners hear of it. Completion climbs through the managers' state events,
 * while moving on waits for the two ceremony calls to set their seen flags. Rewards are checked by
 * ID against a saved set, so they do not depend on the seen progress once that set exists. Changes
 * here only mark the save dirty; writing it out takes a separate request.
 */
#include "world/story/story_progression_manager.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "core/persistence/settings/game_settings_data_model_provider.h"
#include "core/utils/log_utils.h"
#include "economy/inventory/item_information.h"
#include "engine/base/signal_bus.h"
#include "world/story/story_progression_data_store.h"
#include "world/story/story_signals.h"
#include "world/story/task_manager.h"
#include "world/story/task_utils.h"

namespace Velmora {

namespace {

constexpr const char* k_rewardAdPlacement = "TaskBar";

// Without remote settings the chapter manager gets default ones.
ChapterGroupGameSettingsModel ChapterSettings(const ISceneRemoteSettingsDataProvider& settings) {
    const auto chapters = settings.GetSettingsData<ChapterGroupGameSettingsModel>();
    return chapters ? *chapters : ChapterGroupGameSettingsModel();
}

// The tolerance grows with the larger value: near 0.5 it is about 0.0000005. The tiny lower bound
// is for two zeros, where a purely relative tolerance would be 0 and the strict comparison would
// call them different.
bool AreAboutEqual(float a, float b) {
    const float tolerance =
        std::max(1e-6f * std::max(std::abs(a), std::abs(b)), 8 * std::numeric_limits<float>::denorm_min());
    return std::abs(a - b) < tolerance;
}

}  // namespace

// The chapter manager is handed to the episode manager, so it has to be declared, and thereby
// built, before it.
StoryProgressionManager::StoryProgressionManager(
    ISceneRemoteSettingsDataProvider& settings, StoryProgressionDataStore& dataStore, Velmora::TaskManager& taskManager,
    const EpisodeLibrary& episodeLibrary, const ChapterLibrary& chapterLibrary,
    const ChapterTaskRewardsSettings& thumbnails, engine::SignalBus& signalBus, IWorldContent& content,
    const LockingGateService& lockingGates)
    : m_storyProgressionDataStore(dataStore),
      m_taskManager(taskManager),
      m_episodeLibrary(episodeLibrary),
      m_signalBus(signalBus),
      m_chapterManager(taskManager, episodeLibrary, chapterLibrary, thumbnails, ChapterSettings(settings), dataStore,
                       content, lockingGates),
      m_episodeManager(m_chapterManager, episodeLibrary, dataStore) {
    // The handlers are attached before the starting place is chosen, because choosing it can
    // already change chapter and episode states.
    m_chapterManager.OnChapterStateChangedEvent.Add(this, &StoryProgressionManager::OnChapterStateChanged);
    m_episodeManager.OnEpisodeStateChangedEvent.Add(this, &StoryProgressionManager::OnEpisodeStateChanged);
    m_taskManager.OnTaskStateChangedEvent.Add(this, &StoryProgressionManager::OnTaskStateChanged);
    ApplyStartingProgressLevels();
    // Pending rewards belong to the current chapter, so this can only be asked once the starting
    // place is set.
    if (AreRewardsPending()) m_signalBus.Fire(CacheAdSignal{k_rewardAdPlacement});
}

// --- where the player stands

void StoryProgressionManager::ApplyStartingProgressLevels() {
    // The order matters: an unseen ceremony comes before any open episode, and an episode already
    // in progress before an unused one. Only the unused one is checked for release here; for
    // either, ChooseChapterOf still looks for a released chapter.
    if (TryResumeUnseenEndOfChapter()) return;
    if (const auto episode = m_episodeManager.TryGetFirstInProgressEpisode()) return SetCurrentEpisode(*episode);
    const auto next = m_episodeManager.TryGetFirstUnusedEpisode();
    if (next && IsEpisodeReleased(*next)) return SetCurrentEpisode(*next);
    SetOutOfContent(true);
}

// The game may have ended between a chapter's last task and its ceremony. Its rewards wait there, and the way on as
// well.
bool StoryProgressionManager::TryResumeUnseenEndOfChapter() {
    const SeenByUserProgressModel& seen = m_storyProgressionDataStore.GetSeenProgressModel();
    const std::string chapter = seen.CurrentChapter;
    if (seen.ChapterCompleteSeenByUser || m_chapterManager.GetChapterState(chapter) != ChapterState::Complete)
        return false;
    const auto episode = m_episodeLibrary.TryGetFirstEpisodeIDWithCondition(
        [&](const std::string& id) { return m_episodeManager.IsChapterInEpisode(chapter, id); });
    if (!episode) return false;
    // The place is set directly and not through SetCurrentEpisode, which would mark the episode as
    // in progress again and pass over the completed chapter whose ceremony is due. No change
    // events or signals go out on this path.
    m_currentEpisode = *episode;
    m_currentChapter = chapter;
    m_chapterManager.AddActiveChapter(chapter);
    TakeSeenProgressOfCurrentChapter();
    return true;
}

void StoryProgressionManager::SetCurrentEpisode(const std::string& episode) {
    m_currentEpisode = episode;
    m_episodeManager.SetEpisodeState(episode, EpisodeState::InProgress);
    // Cleared before a chapter is chosen, because that step writes the seen flags to the store.
    EpisodeCompleteSeenByUser = false;
    ChooseChapterOf(episode);
    // By now the chapter has been chosen too, so listeners can read both; the chapter's own events
    // have gone out earlier.
    OnCurrentEpisodeChangedEvent(episode);
    m_signalBus.Fire(CurrentEpisodeSignal{episode});
}

void StoryProgressionManager::ChooseChapterOf(const std::string& episode) {
    const EpisodeDescription* description = m_episodeLibrary.TryGetEpisodeDescription(episode);
    if (!description) {
        LogUtils::ErrorLog("Error: " + episode + " is not present in the library.");
        return SetOutOfContent(true);
    }
    for (const std::string& chapter : description->chapterIDList) {
        // A chapter that is not released is passed over, not waited for: with A complete, B
        // unreleased and C open and released, C is chosen.
        if (!m_chapterManager.IsChapterComplete(chapter) && IsChapterReleased(chapter))
            return SetCurrentChapter(chapter);
    }
    SetOutOfContent(true);
}

void StoryProgressionManager::SetCurrentChapter(const std::string& chapter) {
    // The old name is kept for the chapter manager and the event; it is empty when no chapter was
    // set before.
    const std::string oldChapter = std::exchange(m_currentChapter, chapter);
    m_chapterManager.OnCurrentChapterChanged(oldChapter, chapter);
    // An update may have taken away its last open task.
    if (IsCurrentChapterComplete()) m_chapterManager.SetChapterState(chapter, ChapterState::Complete);
    // Done before the event and the signal, so that listeners find the seen values already fitting
    // the new chapter.
    TakeSeenProgressOfCurrentChapter();
    OnCurrentChapterChangedEvent(oldChapter, chapter);
    // StoryProgressProvider recomputes its cached place on this signal.
    m_signalBus.Fire(CurrentChapterSignal{chapter});
}

// What the player was shown of this chapter still holds when he comes back to it. Of a new one he has seen all there
// is.
void StoryProgressionManager::TakeSeenProgressOfCurrentChapter() {
    // Must come before the write at the end: it compares the saved chapter with the current one,
    // and the write replaces the saved name.
    TakeOverGivenRewards();
    const SeenByUserProgressModel& seen = m_storyProgressionDataStore.GetSeenProgressModel();
    const float progress = GetCurrentChapterProgress();
    const bool isSame = seen.CurrentChapter == m_currentChapter;
    // In the same chapter, a saved 0.25 with progress now at 0.5 stays 0.25, so the step is still
    // to be shown. A saved 0.5 with progress fallen to 0.4, as when tasks were added, is lowered
    // to 0.4.
    ChapterProgressionSeenByUser = isSame ? std::min(seen.ChapterProgressionSeenByUser, progress) : progress;
    // If the chapter is entered already complete, this leaves its ceremony still to come.
    ChapterCompleteSeenByUser = false;
    WriteOutSeenProgressionToDataStore();
}

// From a save that only knows how much the player has seen: what lies behind that, he has had.
void StoryProgressionManager::TakeOverGivenRewards() {
    SeenByUserProgressModel& seen = m_storyProgressionDataStore.GetSeenProgressModel();
    // An existing set, even an empty one, ends this at once; so the takeover happens only for a
    // save that has none.
    if (seen.GivenRewards) return;
    const bool isSame = seen.CurrentChapter == m_currentChapter;
    // With a saved 0.5 in this chapter, the rewards from 0 to 0.5 count as given. For another
    // chapter the present progress is the limit, so nothing already passed is handed out.
    const float had = isSame ? seen.ChapterProgressionSeenByUser : GetCurrentChapterProgress();
    auto& given = seen.GivenRewards.emplace();
    for (const ProgressRewardModel& reward : GetRewardsForCompletionInterval(0, had)) given.insert(reward.ID);
}

void StoryProgressionManager::SetOutOfContent(bool outOfContent) {
    m_outOfContent = outOfContent;
    // The event carries no value and also goes out for false, so a listener has to ask
    // OutOfContent().
    OnOutOfContentReachedEvent();
}

float StoryProgressionManager::GetCurrentChapterProgress() const {
    return m_chapterManager.GetTaskProgressWithinChapter(m_currentChapter);
}

float StoryProgressionManager::GetCurrentEpisodeProgress() const {
    return m_episodeManager.GetChapterProgressWithinEpisode(m_currentEpisode);
}

EpisodeInformation StoryProgressionManager::GetCurrentEpisodeInformation() const {
    const EpisodeDescription* episode = m_episodeLibrary.TryGetEpisodeDescription(m_currentEpisode);
    // An unknown or empty episode gives the default information, with zeros for all numbers.
    if (!episode) return {};
    return {static_cast<int>(episode->chapterIDList.size()),
            m_episodeLibrary.GetIndexOfChapterInEpisode(m_currentChapter, m_currentEpisode) + 1,
            m_episodeLibrary.GetIndexOfEpisode(m_currentEpisode) + 1, episode->title};
}

// --- what follows from what

void StoryProgressionManager::OnTaskStateChanged(const std::string& taskID, TaskState state) {
    if (state != TaskState::Complete) return;
    // Every completed task is reported, whether or not it finishes the chapter.
    LogTaskCompleted(taskID);
    if (!IsCurrentChapterComplete()) return;
    // Set before the event, so that listeners to the end of the chapter find it already marked
    // complete.
    m_chapterManager.SetChapterState(m_currentChapter, ChapterState::Complete);
    OnEndOfChapterReachedEvent(m_currentChapter);
}

void StoryProgressionManager::OnChapterStateChanged(const std::string&, ChapterState state) {
    // The chapter's name is not looked at: what counts is whether the current episode is now
    // complete as a whole.
    if (state == ChapterState::Complete && IsCurrentEpisodeComplete()) {
        m_episodeManager.SetEpisodeState(m_currentEpisode, EpisodeState::Complete);
    }
    m_storyProgressionDataStore.MarkSaveDataDirty();
}

void StoryProgressionManager::OnEpisodeStateChanged(const std::string&, EpisodeState) {
    m_storyProgressionDataStore.MarkSaveDataDirty();
}

// Gathers what the library knows of the task; parts it lacks leave the signal's defaults. Outcome
// and Replay are not set here and stay true and false.
void StoryProgressionManager::LogTaskCompleted(const std::string& taskID) {
    TaskCompletedSignal signal;
    signal.TaskId = taskID;
    const auto& library = m_taskManager.TaskLibrary;
    if (const auto* actions = library.TryGetActions(taskID)) {
        auto types = TaskUtils::GetTaskTypes(*actions);
        signal.TaskType = std::move(types.kinds);
        signal.Context = std::move(types.sources);
    }
    if (const auto* costs = library.TryGetCosts(taskID)) {
        // Takes the first cost in stars; other currencies are left out, and a task without a star
        // cost reports 0.
        const auto stars = std::ranges::find(*costs, ItemBankTypes::k_star, &TaskCost::CurrencyID);
        if (stars != costs->end()) signal.StarsRequired = stars->Quantity;
    }
    signal.TimedTask = library.TryGetTimedUnlock(taskID).has_value();
    m_signalBus.Fire(signal);
}

// --- what the player has been shown of it

bool StoryProgressionManager::HasUserSeenProgression() const {
    return AreAboutEqual(ChapterProgressionSeenByUser, GetCurrentChapterProgress());
}

bool StoryProgressionManager::HasUnseenTaskProgress() const {
    return m_taskManager.AnyUnseenNewTasks() || (IsCurrentEpisodeComplete() && !EpisodeCompleteSeenByUser) ||
           (IsCurrentChapterComplete() && !ChapterCompleteSeenByUser);
}

bool StoryProgressionManager::IntroShownForCurrentEpisode() const {
    // Any progress counts as shown, so an episode already under way gets no intro even if the save
    // names another one.
    return m_episodeManager.GetLastEpisodeIntroShown() == m_currentEpisode || GetCurrentEpisodeProgress() > 0;
}

void StoryProgressionManager::SetIntroShownForCurrentEpisode() {
    m_episodeManager.SetLastEpisodeIntroShown(m_currentEpisode);
    m_storyProgressionDataStore.MarkSaveDataDirty();
}

void StoryProgressionManager::UpdateProgressionSeenByUserToChapterProgression() {
    // This only records the rewards as given and hands nothing out. Whoever grants them must read
    // GetPendingRewards before this call, since the same rewards are missing from it afterwards.
    const auto pending = GetPendingRewards();
    auto& given = m_storyProgressionDataStore.GetSeenProgressModel().GivenRewards;
    if (!given) given.emplace();
    for (const ProgressRewardModel& reward : pending) given->insert(reward.ID);
    ChapterProgressionSeenByUser = GetCurrentChapterProgress();
    WriteOutSeenProgressionToDataStore();
}

// The public seen fields reach the save only through here, so a change to one of them must be
// followed by this call.
void StoryProgressionManager::WriteOutSeenProgressionToDataStore() {
    SeenByUserProgressModel& seen = m_storyProgressionDataStore.GetSeenProgressModel();
    seen.CurrentChapter = m_currentChapter;
    seen.ChapterProgressionSeenByUser = ChapterProgressionSeenByUser;
    seen.ChapterCompleteSeenByUser = ChapterCompleteSeenByUser;
    seen.EpisodeCompleteSeenByUser = EpisodeCompleteSeenByUser;
    m_storyProgressionDataStore.MarkSaveDataDirty();
}

// --- rewards on the way through the chapter

std::vector<ProgressRewardModel> StoryProgressionManager::GetRewardsForCompletionInterval(float min, float max) const {
    return m_chapterManager.GetRewardsForCompletionInterval(m_currentChapter, min, max);
}

std::vector<std::pair<float, std::string>> StoryProgressionManager::GetCurrentChapterRewards() const {
    return m_chapterManager.GetChapterRewardThumbnails(m_currentChapter);
}

std::vector<ProgressRewardModel> StoryProgressionManager::GetRewardsToCome() const {
    auto rewards = GetRewardsForCompletionInterval(0, 1);
    const auto& given = m_storyProgressionDataStore.GetSeenProgressModel().GivenRewards;
    // Compared by ID and not by place: a reward that was given at 0.5 stays out even if it now
    // lies at 0.7. Without a saved set nothing is filtered.
    if (given) std::erase_if(rewards, [&given](const auto& reward) { return given->contains(reward.ID); });
    return rewards;
}

std::vector<ProgressRewardModel> StoryProgressionManager::GetPendingRewards() const {
    auto rewards = GetRewardsToCome();
    const float progress = GetCurrentChapterProgress();
    // A reward exactly at the progress stays in: at 0.5 the one for 0.5 is already earned.
    std::erase_if(rewards, [progress](const auto& reward) { return reward.CompletionPercentage > progress; });
    return rewards;
}

void StoryProgressionManager::TryPrepareRewardAdPlacement() {
    const float progress = GetCurrentChapterProgress();
    const auto rewards = GetRewardsToCome();
    // Taking the first match as the nearest relies on the chapter manager listing rewards in
    // rising order.
    const auto next = std::ranges::find_if(
        rewards, [progress](const auto& reward) { return reward.CompletionPercentage > progress; });
    if (next == rewards.end()) return;
    const float distance = next->CompletionPercentage - progress;
    // With progress 0.4 and an increment of 0.2, a reward at 0.6 is one step away and the advert
    // is requested; one at 0.8 is not. The margin absorbs rounding in the fractions.
    if (std::abs(distance - m_chapterManager.GetTaskIncrementForActiveChapter(m_currentChapter)) <= 0.001f) {
        m_signalBus.Fire(CacheAdSignal{k_rewardAdPlacement});
    }
}

// --- what is released

bool StoryProgressionManager::IsChapterReleased(const std::string& chapter) const {
    return m_chapterManager.IsChapterUnlocked(chapter);
}

// The first chapter decides for the whole episode; an episode without chapters is never released.
bool StoryProgressionManager::IsEpisodeReleased(const std::string& episode) const {
    const auto chapter = m_episodeManager.TryGetFirstChapterInEpisode(episode);
    return chapter && IsChapterReleased(*chapter);
}

bool StoryProgressionManager::IsNextChapterReleased() const {
    // No chapter has been chosen yet, so there is none to follow it.
    if (m_currentChapter.empty()) return false;
    const auto chapter = m_episodeManager.TryGetNextChapterInEpisode(m_currentEpisode, m_currentChapter);
    return chapter && IsChapterReleased(*chapter);
}

bool StoryProgressionManager::IsNextEpisodeReleased() const {
    const auto episode = m_episodeManager.TryGetNextIncompleteEpisode();
    return episode && IsEpisodeReleased(*episode);
}

// False while the story is still running, even if the next chapter is already released.
bool StoryProgressionManager::MoreContentReleased() const {
    return m_outOfContent && (IsNextEpisodeReleased() || IsNextChapterReleased());
}

// --- moving on

void StoryProgressionManager::OnChapterCompleteSeenByUser() {
    // Must be set before moving on, because TryProgressToNextChapter refuses without it. Entering
    // the next chapter clears it again.
    ChapterCompleteSeenByUser = true;
    WriteOutSeenProgressionToDataStore();
    if (IsCurrentEpisodeComplete()) return;  // its own ceremony comes first
    if (!IsNextChapterReleased() || !TryProgressToNextChapter()) SetOutOfContent(true);
}

void StoryProgressionManager::OnEpisodeCompleteSeenByUser() {
    // An episode ends together with its last chapter, so this ceremony settles both flags.
    ChapterCompleteSeenByUser = true;
    EpisodeCompleteSeenByUser = true;
    WriteOutSeenProgressionToDataStore();
    // The release is asked first, so an unreleased episode is not entered and the story waits out
    // of content.
    if (!IsNextEpisodeReleased() || !TryProgressToNextEpisode()) SetOutOfContent(true);
}

bool StoryProgressionManager::CheckForNewContentAndProgressToNextChapterOrEpisode() {
    if (!MoreContentReleased()) return false;
    // The next episode is entered only from a complete one. If the current episode is incomplete
    // and only the next episode is released, this is false, no chapter follows either, and the
    // story stays where it is.
    const bool isInNextEpisode = IsCurrentEpisodeComplete() && IsNextEpisodeReleased();
    const bool hasMoved =
        isInNextEpisode ? TryProgressToNextEpisode() : IsNextChapterReleased() && TryProgressToNextChapter();
    if (hasMoved) SetOutOfContent(false);
    return hasMoved;
}

// Does not check whether the chapter is released; callers ask IsNextChapterReleased first. False
// also when the episode has no further chapter.
bool StoryProgressionManager::TryProgressToNextChapter() {
    if (!ChapterCompleteSeenByUser) return false;
    const auto chapter = m_episodeManager.TryGetNextChapterInEpisode(m_currentEpisode, m_currentChapter);
    if (chapter) SetCurrentChapter(*chapter);
    return chapter.has_value();
}

// As with chapters, the seen flag is the gate here and the release is left to the caller.
bool StoryProgressionManager::TryProgressToNextEpisode() {
    if (!EpisodeCompleteSeenByUser) return false;
    const auto episode = m_episodeManager.TryGetNextIncompleteEpisode();
    if (episode) SetCurrentEpisode(*episode);
    return episode.has_value();
}

void StoryProgressionManager::RequestWriteProgressSaveDataToExternal(bool immediate) {
    m_storyProgressionDataStore.RequestWriteProgressSaveDataToExternal(immediate);
}

void StoryProgressionManager::ResetState() { m_storyProgressionDataStore.ResetState(); }

}  // namespace Velmora
