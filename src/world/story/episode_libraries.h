/*
 * Holds the story's layout as the settings describe it and offers it for lookup by id, position or
 * condition. EpisodeAndChapterSettings is the raw form; each library takes its share of it in the
 * constructor and has no method to change it later. Episodes point to chapters by id only, so a
 * listed chapter has to be looked up in ChapterLibrary, where it may be missing.
 */
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "core/utils/library.h"
#include "engine/base/json_mapping.h"

namespace Velmora {

struct EpisodeDescription {
    std::string identifier;
    std::string title;  // key of a text
    std::vector<std::string> chapterIDList;
    std::vector<std::string> caseIDList;

    // Negative, zero or positive as this id sorts before, with or after the given one. The order
    // is by characters, not by number: "E10" comes before "E2".
    int CompareTo(const std::string& id) const { return identifier.compare(id); }
    DESCRIBE(EpisodeDescription, (), identifier, title, chapterIDList, caseIDList)
};

struct ChapterDescription {
    std::string identifier;
    std::vector<std::string> caseIDList;

    // Its tasks stand in a file of its own name.
    std::string taskListFileName() const { return identifier + ".json"; }
    int CompareTo(const std::string& id) const { return identifier.compare(id); }
    DESCRIBE(ChapterDescription, (), identifier, caseIDList)
};

// The story from its first episode to its last ("Settings/EpisodeAndChapterSettings").
struct EpisodeAndChapterSettings {
    std::vector<EpisodeDescription> episodeDescriptions;  // in the story's order
    std::vector<ChapterDescription> chapterDescriptions;
    std::vector<std::string> comingSoonCaseIDs;

    DESCRIBE(EpisodeAndChapterSettings, (), episodeDescriptions, chapterDescriptions, comingSoonCaseIDs)
};

// All episodes in the story's order.
class EpisodeLibrary {
public:
    explicit EpisodeLibrary(const EpisodeAndChapterSettings& settings);

    // Refers to the library's own list, so it must not be kept longer than the library.
    const std::vector<std::string>& Identifiers() const { return m_orderedIdentifiers; }
    // Signed, so that an index of -1 can be compared with it without turning into a huge number.
    int Count() const { return static_cast<int>(m_orderedIdentifiers.size()); }
    bool DoesEpisodeExist(const std::string& episode) const { return m_episodeDescriptions.ContainsKey(episode); }
    // None for an unknown episode.
    const EpisodeDescription* TryGetEpisodeDescription(const std::string& episode) const {
        return m_episodeDescriptions.TryGet(episode);
    }
    std::optional<std::string> TryGetFirstEpisodeIDWithCondition(
        const std::function<bool(const std::string&)>& condition) const;
    std::optional<std::string> TryGetEpisodeByIndex(int index) const;
    // Positions count from 0; -1 when there is no such thing.
    int GetIndexOfEpisode(const std::string& episode) const;
    int GetIndexOfChapterInEpisode(const std::string& chapter, const std::string& episode) const;

private:
    // Holds the same ids as m_episodeDescriptions, in the order of the settings; the constructor
    // fills both in one loop, and positions are counted in this one.
    std::vector<std::string> m_orderedIdentifiers;
    Library<EpisodeDescription> m_episodeDescriptions;
};

// Chapters by id alone. Their order within the story is found in the chapterIDList of their
// episode.
class ChapterLibrary {
public:
    explicit ChapterLibrary(const EpisodeAndChapterSettings& settings);

    int Count() const { return m_chapterDescriptions.Count(); }
    bool DoesChapterExist(const std::string& chapter) const { return m_chapterDescriptions.ContainsKey(chapter); }
    // Null for an unknown chapter, so callers have to check before they ask for its task file.
    const ChapterDescription* TryGetChapterDescription(const std::string& chapter) const {
        return m_chapterDescriptions.TryGet(chapter);
    }

private:
    Library<ChapterDescription> m_chapterDescriptions;
};

}  // namespace Velmora
