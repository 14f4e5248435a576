/*
 * Reads the list of match-three levels on first need and keeps it in memory for later lookups.
 * Both lookups by place and by id go through Levels(), which loads and parses the text once and
 * then returns the same vector.
 */
#include "match3/levels/level_library.h"

#include <algorithm>

#include "board/creation/level_data.h"

namespace Velmora::MatchThree {

const std::vector<LevelLibrary::LevelDescription>& LevelLibrary::Levels() {
    // The flag is set only after parsing has succeeded, so a load that throws leaves it unset and
    // the next call tries again.
    if (m_isLoaded) return m_levels;
    const std::string path = LevelDataDefs::GetMatchLevelPath(k_virtualResourcePath);
    const auto text = m_cas.LoadAllText(path);
    if (!text) throw engine::DataError(path + ": there is no such file, expected the list of levels");
    m_levels = engine::FromJson<std::vector<LevelDescription>>(engine::ParseJson(*text, path), path);
    m_isLoaded = true;
    return m_levels;
}

// Players count from 1 and the vector from 0, so level 1 is element 0. With 50 levels, 0 and 51
// both give null. An index below 1 is turned down before the list is even read.
const LevelLibrary::LevelDescription* LevelLibrary::GetLevelDescription(int levelIndex) {
    return levelIndex < 1 || levelIndex > GetLevelCount() ? nullptr
                                                          : &Levels()[static_cast<std::size_t>(levelIndex - 1)];
}

// Searches from the front, so the first entry wins if an id occurs twice. The pointer leads into
// m_levels, which doesn't change once it is loaded.
const LevelLibrary::LevelDescription* LevelLibrary::GetLevelDescription(std::string_view levelID) {
    const auto& levels = Levels();
    const auto found = std::find_if(levels.begin(), levels.end(),
                                    [levelID](const LevelDescription& level) { return level.id == levelID; });
    return found == levels.end() ? nullptr : &*found;
}

}  // namespace Velmora::MatchThree
