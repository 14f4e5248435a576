#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/json_mapping.h"
#include "engine/base/routine.h"
#include "progression/mentioned_names.h"
#include "world/story/chapter_settings.h"
#include "world/story/task_loader_utils.h"

namespace Velmora {

class IPrerequisiteProvider;
class IWorldContent;
class RemoteSettingsService;
class WorldBuilderLibraryProvider;
class WorldModelLoader;
struct EpisodeAndChapterSettings;

// Finds names in the story's data that lead nowhere, and tasks that no player can ever reach: either stops the story
// without a word. Each file is read by itself, and only together they show what is missing. The game goes on without
// it.
class StoryDataCheck : public engine::Tracked {
public:
    using Exists = std::function<bool(const std::string& name)>;

    StoryDataCheck(const WorldBuilderLibraryProvider& libraries, const WorldModelLoader& world, IWorldContent& content,
                   const EpisodeAndChapterSettings& story, const RemoteSettingsService& settings,
                   const IPrerequisiteProvider& prerequisites);

    // Who has more kinds of things says which there are; names of other kinds are passed over.
    void Know(NamedThing thing, Exists exists) { m_exists[thing] = std::move(exists); }

    // Whoever has data of his own that mentions names tells them now.
    engine::Event<StoryDataCheck&> CheckingEvent;
    void Expect(const std::string& place, const MentionedNames& names);

    // From now on in the next frames, one file in each; the log tells what is wrong. Again when content has arrived:
    // what was told already is not repeated.
    void Begin();
    engine::Routine Run();

    // Each names the file, the place in it, and what is missing.
    const std::vector<std::string>& Problems() const { return m_problems; }

private:
    struct Chapter {
        std::string id;
        RawTaskProperties tasks;
    };
    struct Tutorials {
        std::string source;
        engine::JsonValue data;
    };

    void Forget();
    void ReadChapter(const std::string& episode, const std::string& chapter);
    void ReadTutorials(const std::string& source);
    void CheckWorld();
    void CheckTasks(const RawTaskProperties& tasks);
    void CheckCourse();
    void CheckChapterSettings();
    void CheckConditions(const std::string& source, const engine::JsonValue& data, const std::string& place = {});
    bool IsThere(const MentionedName& mentioned) const;
    void Report();

    const WorldBuilderLibraryProvider& m_libraries;
    const WorldModelLoader& m_world;
    IWorldContent& m_content;
    const EpisodeAndChapterSettings& m_story;
    const RemoteSettingsService& m_settings;
    const IPrerequisiteProvider& m_prerequisites;
    std::map<NamedThing, Exists> m_exists;

    std::map<NamedThing, std::set<std::string>> m_names;  // what the files themselves bring
    std::vector<Chapter> m_chapters;  // in the story's order; without a source those that are still to come
    bool m_hasAllChapters = true;
    std::vector<Tutorials> m_tutorials;
    std::vector<std::string> m_problems;
    std::set<std::string> m_reported;
};

}  // namespace Velmora
