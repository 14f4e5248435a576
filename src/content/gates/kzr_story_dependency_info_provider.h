#pragma once

#include <string>
#include <vector>

#include "content/content_abstraction_system.h"
#include "content/packs/request_utils.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Content {

// Tells who appears where in the story. "BuildInfo/ContentPriorityList" speaks of them as {DIALOGUE_CHARACTERS_E02} for
// an episode, {DIALOGUE_CHARACTERS_E02_E02C01} for a chapter, and {DIALOGUE_CHARACTERS_COMMON} for those who are
// everywhere.
class KZRStoryDependencyInfoProvider {
public:
    explicit KZRStoryDependencyInfoProvider(ContentAbstractionSystem& content) : m_content(content) {}

    // The characters' names as their packs have them.
    void AddTokens(RequestUtils::TokenValues& tokens) const;

private:
    struct StoryDependencyInfo {
        static constexpr const char* k_path = "DATA/StoryDependencyInfo.json";
        struct ChapterDependencyInfo {
            std::vector<std::string> CharacterIDs;
            DESCRIBE(ChapterDependencyInfo, (), CharacterIDs)
        };
        struct EpisodeDependencyInfo {
            std::vector<std::string> CharacterIDs;
            engine::OrderedMap<std::string, ChapterDependencyInfo> Chapters;
            DESCRIBE(EpisodeDependencyInfo, (), CharacterIDs, Chapters)
        };
        std::vector<std::string> CommonCharacterIDs;
        engine::OrderedMap<std::string, EpisodeDependencyInfo> Episodes;
        DESCRIBE(StoryDependencyInfo, (), CommonCharacterIDs, Episodes)
    };

    ContentAbstractionSystem& m_content;
};

}  // namespace Velmora::Content
