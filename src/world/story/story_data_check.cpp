/*
 * Collects the names that the story's files bring, then looks up those that tasks, conditions,
 * tutorials and settings mention. Run keeps to this order, spread over frames, because a file may
 * mention what a later one brings. A name is looked up by a function given to Know or else in
 * m_names, and what isn't found becomes a line of text in m_problems. A trial run through the
 * chapters' tasks adds those that stay closed, and Report logs the lines at the end.
 */
#include "world/story/story_data_check.h"

#include <algorithm>

#include "core/persistence/settings/remote_settings_service.h"
#include "engine/base/log.h"
#include "engine/base/resources.h"
#include "engine/scene/drawable.h"
#include "progression/prerequisite_provider.h"
#include "story/tutorials/tutorial_library.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_content.h"
#include "world/model/world_data_check.h"
#include "world/model/world_model_loader.h"
#include "world/story/episode_libraries.h"
#include "world/story/story_prerequisites.h"

namespace Velmora {

StoryDataCheck::StoryDataCheck(const WorldBuilderLibraryProvider& libraries, const WorldModelLoader& world,
                               IWorldContent& content, const EpisodeAndChapterSettings& story,
                               const RemoteSettingsService& settings, const IPrerequisiteProvider& prerequisites)
    : m_libraries(libraries),
      m_world(world),
      m_content(content),
      m_story(story),
      m_settings(settings),
      m_prerequisites(prerequisites) {
    // Without a loaded world there is nothing to compare with, so any entity counts as there.
    Know(NamedThing::Entity, [this](const std::string& id) {
        const WorldModel* places = m_world.PristineWorld();
        return !places || places->TryGetEntity(id);
    });
    Know(NamedThing::Resource,
         [this](const std::string& id) { return m_libraries.ResourceDataLibrary.resourceData.TryGet(id) != nullptr; });
    Know(NamedThing::NodeGroup,
         [this](const std::string& id) { return m_libraries.NodeGroupLibrary.entries.TryGet(id) != nullptr; });
    Know(NamedThing::Cinematic,
         [this](const std::string& name) { return m_content.Exists("CINEMATICS/" + name + ".prefab"); });
}

// --- the course of it

void StoryDataCheck::Begin() {
    // An earlier run may still be waiting between two files. Two at once would clear and fill the
    // same lists while the other goes over them.
    engine::RoutineRunner::StopAll(this);
    engine::RoutineRunner::Start(Run(), this);
}

// The first pass only reads. The checks begin when the names of all chapters are in, or else a
// task that waits for one in a later chapter would be told as missing.
engine::Routine StoryDataCheck::Run() {
    co_await engine::NextFrame();
    Forget();
    // Has to come before the other checks, since it replaces the list of problems instead of
    // adding to it.
    CheckWorld();
    ReadTutorials("TUTORIALS/universal.json");
    for (const EpisodeDescription& episode : m_story.episodeDescriptions) {
        for (const std::string& chapter : episode.chapterIDList) {
            co_await engine::NextFrame();
            ReadChapter(episode.identifier, chapter);
        }
    }
    for (const Chapter& chapter : m_chapters) {
        co_await engine::NextFrame();
        CheckTasks(chapter.tasks);
    }
    for (const Tutorials& tutorials : m_tutorials) {
        co_await engine::NextFrame();
        CheckConditions(tutorials.source, tutorials.data);
    }
    co_await engine::NextFrame();
    CheckCourse();
    CheckChapterSettings();
    CheckConditions(WorldBuilderLibraryProvider::k_choicePrerequisuteLibraryVirtualFileName,
                    engine::ToJson(m_libraries.ChoiceRawPrerequisiteLibrary));
    const GameSettingsDataModelProvider settings = m_settings.GetSettingsDataModelProviderCopy();
    for (const auto& [name, model] : settings.DataModels())
        CheckConditions(model->GetTargetTypeAndVersion(), model->WriteJson());
    // Listeners call Expect from here, so this comes after the names are gathered and before the
    // report that logs what they find.
    CheckingEvent(*this);
    Report();
}

// Clears what one run gathers. The functions in m_exists and the texts in m_reported stay, the
// latter so that a second run doesn't log the same again.
void StoryDataCheck::Forget() {
    m_names.clear();
    m_chapters.clear();
    m_hasAllChapters = true;
    m_tutorials.clear();
    m_problems.clear();
    const auto dialogues = engine::Resources::List("DialogueFiles");
    m_names[NamedThing::Dialogue] = {dialogues.begin(), dialogues.end()};
}

void StoryDataCheck::Report() {
    for (const std::string& problem : m_problems) {
        // insert tells by its second value whether the text is new. A known problem still stands
        // in Problems(), only the log leaves it out.
        if (m_reported.insert(problem).second) engine::Log::Error("{}", problem);
    }
}

// --- what there is

void StoryDataCheck::ReadChapter(const std::string& episode, const std::string& chapter) {
    m_names[NamedThing::Episode].insert(episode);
    // Joined as in the chapter's saved record: episode "E01" and chapter "E01C02" give
    // "E01-E01C02". The name is known even if the chapter's task file hasn't arrived.
    m_names[NamedThing::Chapter].insert(episode + "-" + chapter);
    ReadTutorials(Tutorial::TutorialLibraryLoader::GetFileNameForChapter(episode, chapter) + ".json");
    const std::string file = chapter + ".json";
    // Added before the file is looked for, so that a chapter still to come keeps its place in the
    // order. Its empty source tells the later checks to stop or to pass over it.
    m_chapters.push_back({chapter, {}});
    if (!m_content.Exists(fmt::format("{}/{}", TaskLoaderUtils::k_taskFilesVirtualPath, file))) {
        // From here on IsThere accepts every task name, since the unknown ones may belong to this
        // chapter.
        m_hasAllChapters = false;
        return;
    }
    m_chapters.back().tasks = TaskLoaderUtils::LoadTaskFile(file, m_content);
    const auto& tasks = m_chapters.back().tasks.instances;
    m_names[NamedThing::Task].insert(tasks.begin(), tasks.end());
}

void StoryDataCheck::ReadTutorials(const std::string& source) {
    const auto text = m_content.LoadAllText(source);
    if (!text) return;
    try {
        // Kept before it is mapped to a library: if the mapping throws, the conditions in the data
        // can still be checked. If the parsing itself throws, nothing is added.
        m_tutorials.push_back({source, engine::ParseJson(*text, source)});
        const auto library = engine::FromJson<Tutorial::RawTutorialLibrary>(m_tutorials.back().data);
        for (const auto& tutorial : library.tutorials) m_names[NamedThing::Tutorial].insert(tutorial.tutorialID);
    } catch (const engine::DataError&) {}  // who plays them says so
}

// --- names

bool StoryDataCheck::IsThere(const MentionedName& mentioned) const {
    if (mentioned.thing == NamedThing::Task && !m_hasAllChapters) return true;
    // A function given to Know decides alone. Names gathered for the same kind are then not asked.
    if (const auto exists = m_exists.find(mentioned.thing); exists != m_exists.end())
        return exists->second(mentioned.name);
    const auto names = m_names.find(mentioned.thing);
    if (names == m_names.end() || names->second.contains(mentioned.name)) return true;
    // The set compares exactly, so "e01" finds "E01" only here, and only if the mention allows it.
    // It goes through all names, but just for those that the quick search didn't find.
    return mentioned.ignoresCase && std::ranges::any_of(names->second, [&mentioned](const std::string& name) {
               return AreEqualIgnoringCase(name, mentioned.name);
           });
}

void StoryDataCheck::Expect(const std::string& place, const MentionedNames& names) {
    for (const MentionedName& mentioned : names) {
        // An empty name mentions nothing and is no problem.
        if (mentioned.name.empty() || IsThere(mentioned)) continue;
        m_problems.push_back(
            fmt::format("{}: there is no {} \"{}\"", place, engine::EnumName(mentioned.thing), mentioned.name));
    }
}

void StoryDataCheck::CheckWorld() {
    if (!m_world.PristineWorld() || !m_world.FirstDay()) return;
    WorldDataCheck check(m_libraries, *m_world.PristineWorld(), m_content);
    check.CheckWorld(*m_world.FirstDay());
    check.CheckSortingLayers(engine::SortingLayers::Names());
    check.CheckChoices();
    // Assigned, not appended: whatever was in the list before is gone.
    m_problems = check.Problems();
}

void StoryDataCheck::CheckTasks(const RawTaskProperties& tasks) {
    // Looks in this file's own "instances" and not among all known tasks, because a record for
    // another chapter's task has no place here.
    const auto expectTask = [&](const char* member, const std::string& taskID) {
        if (std::ranges::find(tasks.instances, taskID) == tasks.instances.end())
            m_problems.push_back(fmt::format("{}: {}: \"instances\" has no task \"{}\"", tasks.source, member, taskID));
    };
    // Goes through one member that holds lists of records by task. The task must be in the file,
    // and each record that can be read has its mentions looked up, under a place such as
    // "actions.T1[0]".
    const auto checkRecords = [&](const char* member, const auto& recordsOfTasks, auto read) {
        for (const auto& [taskID, records] : recordsOfTasks) {
            expectTask(member, taskID);
            for (std::size_t i = 0; i < records.size(); ++i) {
                engine::JsonReader reader;  // what doesn't fit is told when the chapter begins
                if (const auto made = read(records[i], reader))
                    Expect(fmt::format("{}: {}.{}[{}]", tasks.source, member, taskID, i), made->Mentions());
            }
        }
    };
    checkRecords("actions", tasks.actions, TaskLoaderUtils::ReadTaskAction);
    checkRecords("prerequisites", tasks.prerequisites, TaskLoaderUtils::ReadTaskPrerequisite);
    for (const auto& [taskID, costs] : tasks.unlockCosts) expectTask("unlockCosts", taskID);
    // The other direction: each task needs an entry too. LostStars gives nothing back as long as a
    // task that was paid for has no known price.
    for (const std::string& taskID : tasks.instances) {
        if (!tasks.unlockCosts.contains(taskID))
            m_problems.push_back(fmt::format("{}: unlockCosts: the task \"{}\" has no price", tasks.source, taskID));
    }
}

// Conditions stand in many files, each in its own place. They and the steps of tutorials are known by their type.
void StoryDataCheck::CheckConditions(const std::string& source, const engine::JsonValue& data,
                                     const std::string& place) {
    // Walks through the whole document and builds the place on the way: the first element of
    // "steps" in the second element of "tutorials" becomes "tutorials[1].steps[0]".
    if (data.is_array()) {
        for (std::size_t i = 0; i < data.size(); ++i) CheckConditions(source, data[i], fmt::format("{}[{}]", place, i));
    }
    if (!data.is_object()) return;
    // Only an object with both members can be a condition or a step. If its type names neither, it
    // is searched further down like any other object.
    if (const auto type = data.find("type"), own = data.find("data"); type != data.end() && own != data.end()) {
        engine::JsonReader reader;
        if (!type->is_string() || !own->is_object()) return;
        if (ParsePrerequisiteType(type->get<std::string>())) {
            const auto condition = m_prerequisites.TryGetPrerequisite(*type);
            if (!condition) return;
            condition->Populate(*own, reader);
            // Ends the descent here: what lies inside the condition's data is looked up only as
            // far as its Mentions() tell it.
            return Expect(source + ": " + place, condition->Mentions());
        }
        if (const auto action = Tutorial::ParseTutorialActionType(*type)) {
            const auto step = Tutorial::TutorialActions::Make(*action);
            if (!step) return;
            step->Populate(*own, reader);
            return Expect(source + ": " + place, step->Mentions());
        }
    }
    for (const auto& [member, value] : data.items()) {
        // Plain values can't hold a condition. At the top the place is still empty, and the
        // member's name then stands without a dot.
        if (value.is_structured()) CheckConditions(source, value, place.empty() ? member : place + "." + member);
    }
}

// --- what goes with the tasks

// Plays the story in thought. A task whose conditions nothing can meet would never be shown.
void StoryDataCheck::CheckCourse() {
    // Starts as a new player does and is carried from chapter to chapter, so tasks may wait for
    // those of earlier chapters.
    TaskProgressModel progress;
    for (const auto& [id, tasks] : m_chapters) {
        if (tasks.source.empty()) return;  // what comes behind it may wait for its tasks
        // A task without prerequisites can begin at once. A record that can't be read counts as
        // met, so that it doesn't make the task look unreachable.
        const auto canBegin = [&progress, &tasks = tasks](const std::string& taskID) {
            const auto* records = tasks.prerequisites.Find(taskID);
            return !records || std::ranges::all_of(*records, [&progress](const auto& record) {
                engine::JsonReader reader;
                const auto prerequisite = TaskLoaderUtils::ReadTaskPrerequisite(record, reader);
                return !prerequisite || prerequisite->IsMet(progress);
            });
        };
        std::vector<std::string> open = tasks.instances;
        // Completes the first task that can begin, takes it out and searches again from the start,
        // since it may have opened one further up. If A waits for C and C for B, the list A, B, C
        // goes in the order B, C, A. Each round removes one task, so the loop ends.
        for (auto next = open.end(); (next = std::ranges::find_if(open, canBegin)) != open.end(); open.erase(next)) {
            // The same id can be listed twice; it is recorded once.
            if (!progress.Tasks.TryGet(*next)) progress.Tasks.Add(TaskStateModel(*next, TaskState::Complete));
        }
        // What is left waits for something that never comes, such as two tasks that wait for each
        // other. They stay out of the progress, so later tasks that need them are told as well.
        for (const std::string& taskID : open) {
            m_problems.push_back(
                fmt::format("{}: prerequisites.{}: no player can ever reach this task", tasks.source, taskID));
        }
    }
}

void StoryDataCheck::CheckChapterSettings() {
    const auto settings = m_settings.GetDataModelCopy<ChapterGroupGameSettingsModel>();
    if (!settings) return;
    for (const auto& [id, tasks] : m_chapters) {
        const ChapterGameSettingsModel* chapter = settings->Chapters.Find(id);
        // Without the chapter's task list every task named in its settings would seem wrong.
        if (!chapter || tasks.source.empty()) continue;
        const std::string place = fmt::format("{}: Chapters.{}", settings->k_typeAndVersion, id);
        for (const auto& [taskID, picture] : chapter->TaskToBackgroundMap) {
            if (std::ranges::find(tasks.instances, taskID) == tasks.instances.end())
                m_problems.push_back(fmt::format("{}: the chapter has no task \"{}\"", place, taskID));
            if (!m_content.Exists("MATCH/BG/" + picture))
                m_problems.push_back(fmt::format("{}: there is no file \"MATCH/BG/{}\"", place, picture));
        }
        std::set<std::string> ids;
        for (const ProgressRewardModel& reward : chapter->ProgressRewards) {
            // The save keeps the rewards that were given as a set of ids, where two with the same
            // id couldn't be told apart. Rewards without an id are passed over.
            if (!reward.ID.empty() && !ids.insert(reward.ID).second)
                m_problems.push_back(fmt::format("{}: two rewards are called \"{}\"", place, reward.ID));
        }
    }
}

}  // namespace Velmora
