/*
 * Fills the libraries once from the settings and then only reads them. Episode ids are kept a
 * second time in a plain list, because searches and positions must follow the story's order, while
 * descriptions are looked up by id.
 */
#include "world/story/episode_libraries.h"

#include <algorithm>

#include "core/utils/list_utils.h"

namespace Velmora {

EpisodeLibrary::EpisodeLibrary(const EpisodeAndChapterSettings& settings) {
    for (const EpisodeDescription& episode : settings.episodeDescriptions) {
        m_orderedIdentifiers.push_back(episode.identifier);
        m_episodeDescriptions.Add(episode);
    }
}

std::optional<std::string> EpisodeLibrary::TryGetFirstEpisodeIDWithCondition(
    const std::function<bool(const std::string&)>& condition) const {
    // The condition is asked in story order and no further than the first match, so an earlier
    // episode wins over later ones.
    const auto found = std::ranges::find_if(m_orderedIdentifiers, condition);
    return found == m_orderedIdentifiers.end() ? std::nullopt : std::optional(*found);
}

std::optional<std::string> EpisodeLibrary::TryGetEpisodeByIndex(int index) const {
    if (index < 0 || index >= Count()) return std::nullopt;
    return m_orderedIdentifiers[static_cast<std::size_t>(index)];
}

int EpisodeLibrary::GetIndexOfEpisode(const std::string& episode) const {
    return ListUtils::FindFirstIndex(m_orderedIdentifiers, episode);
}

int EpisodeLibrary::GetIndexOfChapterInEpisode(const std::string& chapter, const std::string& episode) const {
    const EpisodeDescription* description = TryGetEpisodeDescription(episode);
    // An unknown episode and a chapter that isn't in a known one both give -1; callers who need to
    // tell them apart must ask DoesEpisodeExist.
    return description ? ListUtils::FindFirstIndex(description->chapterIDList, chapter) : -1;
}

ChapterLibrary::ChapterLibrary(const EpisodeAndChapterSettings& settings) {
    for (const ChapterDescription& chapter : settings.chapterDescriptions) m_chapterDescriptions.Add(chapter);
}

}  // namespace Velmora
