/*
 * Answers conditions about the story from the saved records of tasks, chapters and episodes. Each
 * IsMet gets the data store from the context and is false without it, as it is when there is no
 * record of the id. Three of them search through HasRecord, which ignores letter case, and the
 * tutorials' one looks up the exact id.
 */
#include "world/story/story_prerequisites.h"

#include <algorithm>
#include <cctype>

#include "world/story/story_progression_data_store.h"

namespace Velmora {

bool AreEqualIgnoringCase(const std::string& a, const std::string& b) {
    // Texts of different length are never equal. The bytes are taken as unsigned because tolower
    // is undefined for negative values, which char may give beyond ASCII.
    return std::ranges::equal(a, b,
                              [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

namespace {

// Goes through all records, as the library's own search compares ids exactly. One record that fits
// both id and condition is enough.
template <class Records, class Condition>
bool HasRecord(const Records& records, const std::string& id, Condition condition) {
    return std::any_of(records.begin(), records.end(), [&](const auto& record) {
        return condition(record.State) && AreEqualIgnoringCase(record.Identifier, id);
    });
}

}  // namespace

bool TaskCompletePrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* story = context.Resolve<StoryProgressionDataStore>();
    // A purchased task isn't complete yet.
    return story && HasRecord(story->GetTaskProgressModel().Tasks, LevelID,
                              [](TaskState state) { return state == TaskState::Complete; });
}

bool TutorialPrerequisiteIsTaskCompleted::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* story = context.Resolve<StoryProgressionDataStore>();
    const TaskStateModel* task = story ? story->GetTaskProgressModel().Tasks.TryGet(TaskID) : nullptr;
    return task && task->State == TaskState::Complete;
}

bool ChapterReachedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* story = context.Resolve<StoryProgressionDataStore>();
    // In progress and complete both count as reached.
    return story && HasRecord(story->GetChapterProgressModel().Chapters, LevelID,
                              [](ChapterState state) { return state != ChapterState::ToDo; });
}

bool EpisodeReachedPrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* story = context.Resolve<StoryProgressionDataStore>();
    return story && HasRecord(story->GetEpisodeProgressModel().Episodes, LevelID,
                              [](EpisodeState state) { return state != EpisodeState::ToDo; });
}

}  // namespace Velmora
