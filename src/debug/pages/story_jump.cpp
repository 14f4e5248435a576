/*
 * Turns the saved story into a tree of episodes, chapters and tasks, and writes a changed tree
 * back. Only the ticks of the tasks count on the way back; those of chapters and episodes are
 * worked out from them. Apply waits for the world's content, then ApplyNow builds the world, saves
 * the progress and updates the replays, in that order. The order matters because IsComplete
 * answers from the current task state: building compares the ticks with the old state, and the
 * replays need the new one.
 */
#include "debug/pages/story_jump.h"

#include <algorithm>

#include "ui/text/localisation_utils.h"
#include "world/model/world_progress_models.h"
#include "world/story/task_action.h"
#include "world/story/task_list_view_model.h"
#include "world/story/task_loader_utils.h"
#include "world/tutorials/ftue_utils.h"

namespace Velmora {

// An item without children counts as complete whatever its own tick says. So a chapter with tasks
// depends on its own tick alone, and an episode on its own tick and those of its chapters that
// have tasks.
bool ProgressItem::AllProgressItemsComplete() const {
    return children.empty() || (toggled && std::ranges::all_of(children, &ProgressItem::AllProgressItemsComplete));
}

// Goes down only; the items above keep their ticks.
void ProgressItem::Tick(bool isTicked) {
    toggled = isTicked;
    for (ProgressItem& child : children) child.Tick(isTicked);
}

std::vector<ProgressItem> StoryJump::GetProgressItemList() const {
    std::vector<ProgressItem> story;
    const auto title = [](const std::string& key) { return LocalisationUtils::GetLocalisedTextFromKey(key); };
    for (const std::string& episodeID : m_episodes.Identifiers()) {
        const EpisodeDescription& description = *m_episodes.TryGetEpisodeDescription(episodeID);
        ProgressItem episode{episodeID, title(description.title),
                             m_story.EpisodeManager().GetEpisodeState(episodeID) == EpisodeState::Complete};
        for (const std::string& chapterID : description.chapterIDList) {
            // Chapters get no title here, so whoever shows them has to fall back on the ID.
            ProgressItem chapter{
                chapterID, {}, m_story.ChapterManager().GetChapterState(chapterID) == ChapterState::Complete};
            for (const std::string& taskID : m_story.ChapterManager().GetTaskListFromChapter(chapterID))
                chapter.children.push_back({taskID, title(taskID), IsComplete(taskID)});
            episode.children.push_back(std::move(chapter));
        }
        story.push_back(std::move(episode));
    }
    return story;
}

engine::Routine StoryJump::Apply(std::vector<ProgressItem> story) {
    // The stay is a local of the routine, so it lasts until ApplyNow is through. Its content is
    // named from the ticks before the story is moved away.
    const Content::GatedStay world(m_gate, ContentFor(story));
    co_await world.Begin();
    ApplyNow(std::move(story));
}

// The last task that is done says where the player stands then.
std::string StoryJump::ContentFor(const std::vector<ProgressItem>& story) {
    std::string content = "WorldBuilderNewChapter";
    for (const ProgressItem& episode : story) {
        for (const ProgressItem& chapter : episode.children) {
            // One ticked task is enough, and later chapters overwrite earlier ones. With C1 done,
            // C2 begun and C3 untouched the result is "WorldBuilderNewChapter_C2"; with no ticks
            // at all the plain name remains.
            if (std::ranges::any_of(chapter.children, &ProgressItem::toggled))
                content = "WorldBuilderNewChapter_" + chapter.name;
        }
    }
    return content;
}

void StoryJump::ApplyNow(std::vector<ProgressItem> story) {
    // Who stands anywhere in the story has seen its opening.
    for (const char* tutorial :
         {FTUEUtils::k_introTutorial, FTUEUtils::k_firstDialogueTutorial, FTUEUtils::k_homeTutorial})
        m_tutorials.ForceNonCurrentTutorialToComplete(tutorial);
    m_launch.ResetParameters();
    // GoesBack is asked before anything is saved, since afterwards the old state could no longer
    // be compared with the ticks.
    BuildWorld(story, GoesBack(story));
    SaveState(story);
    SavePictures();
    TaskListViewModel::DebugResetTaskListView(m_story.TaskManager());
    // The write is requested last, when all the models have their new values.
    m_store.RequestWriteProgressSaveDataToExternal(true);
}

// One task that was done and is no longer ticked is enough. With T1 to T3 done, ticking only T1
// and T2 goes back, while ticking T1 to T4 goes forwards. A gap in the middle goes back as well.
bool StoryJump::GoesBack(const std::vector<ProgressItem>& story) const {
    const auto isUndone = [this](const ProgressItem& task) { return !task.toggled && IsComplete(task.name); };
    return std::ranges::any_of(story, [&](const ProgressItem& episode) {
        return std::ranges::any_of(episode.children, [&](const ProgressItem& chapter) {
            return std::ranges::any_of(chapter.children, isUndone);
        });
    });
}

// Forwards only what is new is built, and the player's own choices stay. Backwards nobody knows what stood there
// before, so that everything is built again.
void StoryJump::BuildWorld(const std::vector<ProgressItem>& story, bool fromFirstDay) {
    // The old choices are dropped before the replay, or those of tasks that are now undone would
    // stay in the world.
    if (fromFirstDay)
        m_store.DataModelProvider.GetOrRegisterForCurrentPlayer<WorldBuilderProgressModel>().CurrentSelected.clear();
    const auto parameters = m_parameters.BuildParametersWithTaskManager(&m_story.TaskManager());
    for (const ProgressItem& episode : story) {
        for (const ProgressItem& chapter : episode.children) {
            TaskLibrary tasks;
            TaskLoaderUtils::CreateAndAddTasksFromRawTaskProperties(
                TaskLoaderUtils::LoadTaskFile(chapter.name + ".json", m_content), parameters, tasks);
            for (const ProgressItem& task : chapter.children) {
                // With T1 and T2 done and T1 to T4 ticked, only T3 and T4 are built; from the
                // first day it would be all four.
                const bool isToBeBuilt = task.toggled && (fromFirstDay || !IsComplete(task.name));
                const TaskLibrary::Actions* actions = isToBeBuilt ? tasks.TryGetActions(task.name) : nullptr;
                // A task may have no actions in its chapter's file; then there is nothing to build
                // for it.
                if (!actions) continue;
                // Actions run in story order, so a later task works on what the earlier ones have
                // left.
                for (const auto& action : *actions) action->ApplyAtOnce();
            }
        }
    }
    m_world.SaveWorldDeltasDataStore();
}

// Past the managers: what they would tell others of has not happened now.
void StoryJump::SaveState(std::vector<ProgressItem>& story) {
    auto& episodes = m_store.GetEpisodeProgressModel().Episodes;
    for (ProgressItem& episode : story) {
        // Chapters go first, because the episode's tick is taken from the ticks that SaveChapter
        // sets.
        for (ProgressItem& chapter : episode.children) SaveChapter(chapter);
        // The check for emptiness is needed, as all_of is true for an empty list and would
        // complete an episode without chapters.
        episode.toggled = !episode.children.empty() && std::ranges::all_of(episode.children, &ProgressItem::toggled);
        // Looks at the tasks and not at the chapters: a chapter that is half done is not ticked,
        // yet its episode is in progress.
        const bool hasBegun = std::ranges::any_of(episode.children, [](const ProgressItem& chapter) {
            return std::ranges::any_of(chapter.children, &ProgressItem::toggled);
        });
        EpisodeStateModel* record = episodes.TryGet(episode.name);
        if (!record) record = &episodes.Add(EpisodeStateModel(episode.name));
        record->State = episode.toggled ? EpisodeState::Complete
                        : hasBegun      ? EpisodeState::InProgress
                                        : EpisodeState::ToDo;
    }
    // No feast is due: the player has not done it himself.
    SeenByUserProgressModel& seen = m_store.GetSeenProgressModel();
    seen.CurrentChapter.clear();
    seen.ChapterProgressionSeenByUser = 0;
    seen.ChapterCompleteSeenByUser = seen.EpisodeCompleteSeenByUser = true;
    // Told anew by the progress: what lies behind him he has had, and all else can be won again.
    seen.GivenRewards.reset();
}

void StoryJump::SaveChapter(ProgressItem& chapter) {
    auto& tasks = m_store.GetTaskProgressModel().Tasks;
    // Unticked tasks are written too, so that an old Complete does not survive a jump backwards.
    for (const ProgressItem& task : chapter.children) {
        TaskStateModel* record = tasks.TryGet(task.name);
        if (!record) record = &tasks.Add(TaskStateModel(task.name));
        record->State = task.toggled ? TaskState::Complete : TaskState::Incomplete;
    }
    // With two of three tasks ticked the chapter is in progress, with none it is to do. A chapter
    // without tasks is never complete.
    chapter.toggled = !chapter.children.empty() && std::ranges::all_of(chapter.children, &ProgressItem::toggled);
    const bool hasBegun = std::ranges::any_of(chapter.children, &ProgressItem::toggled);
    auto& chapters = m_store.GetChapterProgressModel().Chapters;
    // Chapter records are kept under a key from the manager, unlike tasks and episodes, which use
    // their plain IDs.
    const std::string key = m_story.ChapterManager().GetModelKey(chapter.name);
    ChapterStateModel* record = chapters.TryGet(key);
    if (!record) record = &chapters.Add(ChapterStateModel(key));
    record->State = chapter.toggled ? ChapterState::Complete : hasBegun ? ChapterState::InProgress : ChapterState::ToDo;
}

void StoryJump::SavePictures() const {
    for (const std::string& level : m_pictures.GetLevels()) {
        const std::vector<std::string> tasks = m_pictures.GetLevelDescription(level)->taskIds;
        // A picture that no task refers to is left as it is, as the story says nothing about it.
        if (tasks.empty()) continue;
        // One finished task unlocks the replay, even if the picture belongs to several.
        if (std::ranges::any_of(tasks, [this](const std::string& taskID) { return IsComplete(taskID); }))
            m_replays.UnlockHogReplay(level);
        else m_replays.ResetHogReplayState(level);
    }
}

}  // namespace Velmora
