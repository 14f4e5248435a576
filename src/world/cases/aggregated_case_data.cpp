/*
 * Works out how far the player is in a case from his tasks and hidden object scenes, and stores it
 * in his save record. RefreshPending writes the current result to Pending, and SetUserDataShown
 * copies chosen parts of it to Shown once they have been presented. The state moves forward from
 * Locked through Unlocked and Complete to Claimed; unlocking and claiming with a reward need their
 * own calls.
 */
#include "world/cases/aggregated_case_data.h"

#include <algorithm>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "hidden_object/replay/hog_manager.h"
#include "world/story/story_progress_models.h"

namespace Velmora {

namespace {

// The same entries, in whatever order the files listed them.
template <class Map>
bool HaveSameEntries(const Map& a, const Map& b) {
    // Keys are unique, so with equal sizes it is enough to look up the entries of one map in the
    // other.
    return a.size() == b.size() && std::ranges::all_of(a, [&b](const auto& entry) {
               const auto* other = b.Find(entry.first);
               return other && *other == entry.second;
           });
}

}  // namespace

CaseUserDataModel& AggregatedCaseData::UserData() const {
    auto& cases = m_dataModels.GetOrRegisterForCurrentPlayer<CaseProgressModel>().Cases;
    if (CaseUserDataModel* known = cases.TryGet(Data.ID)) return *known;
    // Even a mere look through Shown or Pending adds an empty record for a case that the save
    // doesn't know.
    return cases.Add(CaseUserDataModel{Data.ID, {}, {}});
}

// The maps hold the task behind each clue's content, so a known clue with newer content counts
// too.
bool AggregatedCaseData::HasNewClues() const { return !HaveSameEntries(Shown().ClueTask, Pending().ClueTask); }

void AggregatedCaseData::EnsureUnlocked() {
    CaseState& state = UserData().Pending.State;
    // Only a locked case changes, so a later call can't throw a finished one back.
    if (state == CaseState::Locked) state = CaseState::Unlocked;
}

void AggregatedCaseData::EnsureClaimed() {
    CaseState& state = UserData().Pending.State;
    // Makes repeated calls harmless: only the one that really claims asks for a save.
    if (state != CaseState::Complete) return;
    state = CaseState::Claimed;
    m_dataModels.RequestWriteProgressSaveDataToExternal("Cases");
}

void AggregatedCaseData::RefreshPending() {
    CaseUserDataModel::Frame& pending = UserData().Pending;
    pending.NarrativeProgress = GetNormalizedTaskProgress(Data.NarrativeTaskIDs);
    pending.RestorationProgress = GetNormalizedTaskProgress(Data.RestorationTaskIDs);
    pending.RestorationEditEnabled = !Data.RestorationEditButtonEnabledAfterTaskID.empty() &&
                                     IsTaskComplete(Data.RestorationEditButtonEnabledAfterTaskID);
    pending.HiddenObjectMasteryProgress = GetNormalizedHiddenObjectMasteryProgress();
    // Both maps are emptied before they are filled, so scenes and clues no longer in the data
    // don't linger.
    pending.HiddenObjectSceneState.clear();
    for (const std::string& scene : Data.HiddenObjectMasterySceneIDs)
        pending.HiddenObjectSceneState[scene] = m_hogManager.GetHogReplayState(scene);

    pending.ClueTask.clear();
    for (const CaseClueDataModel& clue : Data.Clues) {
        // Searched from the back, so the last listed content whose task is complete wins: with the
        // first and third of three done, it is the third. A clue with none done gets no entry.
        const auto newest = std::find_if(clue.ContentForTaskID.rbegin(), clue.ContentForTaskID.rend(),
                                         [this](const auto& content) { return IsTaskComplete(content.TaskID); });
        if (newest != clue.ContentForTaskID.rend()) pending.ClueTask[clue.ID] = newest->TaskID;
    }

    // Comparing floats with 1 is exact here: n divided by n is 1, and mastery stays at 0.999 or
    // less until all scenes are mastered.
    const bool isWhole =
        pending.NarrativeProgress == 1 && pending.RestorationProgress == 1 && pending.HiddenObjectMasteryProgress == 1;
    // A locked case stays locked even when everything is done; it completes at the first refresh
    // after EnsureUnlocked. Without a reward it goes from Unlocked to Claimed within one call.
    if (pending.State == CaseState::Unlocked && isWhole) pending.State = CaseState::Complete;
    // With a reward it waits for the player to take it.
    if (pending.State == CaseState::Complete && !RewardData) pending.State = CaseState::Claimed;
}

void AggregatedCaseData::SetUserDataShown(FrameFlags parts) {
    CaseUserDataModel& user = UserData();
    // Combined flags work as well: AllNormalizedProgress is 14, which is 2 + 4 + 8, and so copies
    // all three progress values.
    const auto has = [parts](FrameFlags part) { return (static_cast<int>(parts) & static_cast<int>(part)) != 0; };
    if (has(FrameFlags::State)) user.Shown.State = user.Pending.State;
    if (has(FrameFlags::NarrativeProgress)) user.Shown.NarrativeProgress = user.Pending.NarrativeProgress;
    // The edit button's flag has no part of its own and travels with the restoration progress.
    if (has(FrameFlags::RestorationProgress)) {
        user.Shown.RestorationProgress = user.Pending.RestorationProgress;
        user.Shown.RestorationEditEnabled = user.Pending.RestorationEditEnabled;
    }
    if (has(FrameFlags::HiddenObjectMasteryProgress))
        user.Shown.HiddenObjectMasteryProgress = user.Pending.HiddenObjectMasteryProgress;
    if (has(FrameFlags::HiddenObjectSceneStates))
        user.Shown.HiddenObjectSceneState = user.Pending.HiddenObjectSceneState;
    if (has(FrameFlags::ClueTasks)) user.Shown.ClueTask = user.Pending.ClueTask;
}

bool AggregatedCaseData::IsTaskComplete(const std::string& taskID) const {
    const auto& tasks = m_dataModels.GetOrRegisterForCurrentPlayer<TaskProgressModel>().Tasks;
    const TaskStateModel* task = tasks.TryGet(taskID);
    return task && task->State == TaskState::Complete;
}

float AggregatedCaseData::GetNormalizedTaskProgress(const std::vector<std::string>& taskIDs) const {
    // A case without such tasks has nothing left to do here, so this part can't keep it from
    // completing. It also avoids a division by zero.
    if (taskIDs.empty()) return 1;
    const auto done = std::ranges::count_if(taskIDs, [this](const std::string& id) { return IsTaskComplete(id); });
    return static_cast<float>(done) / static_cast<float>(taskIDs.size());
}

// Scenes that are half-way count by half, but only mastered ones make it whole.
float AggregatedCaseData::GetNormalizedHiddenObjectMasteryProgress() const {
    const std::vector<std::string>& scenes = Data.HiddenObjectMasterySceneIDs;
    const auto isMastered = [this](const std::string& id) {
        return m_hogManager.GetHogReplayState(id) == ReplayState::Mastered;
    };
    // This is true for an empty list as well, so the division below never has zero scenes.
    if (std::ranges::all_of(scenes, isMastered)) return 1;
    float sum = 0;
    for (const std::string& scene : scenes) sum += m_hogManager.GetHogReplayNormalizedProgress(scene);
    // Progress of 1 and 0.5 gives 0.75. The cap matters when the sum is full although some scene
    // isn't mastered yet.
    return std::min(sum / static_cast<float>(scenes.size()), 0.999f);
}

}  // namespace Velmora
