/*
 * Holds the current level's request, names and parsed data, which the three setters replace
 * together. By index or id the level is looked up in the library first; by file name it is read
 * directly.
 */
#include "match3/levels/level_configuration_data_provider.h"

#include <fmt/format.h>

#include "core/utils/log_utils.h"

namespace Velmora::MatchThree {

void LevelConfigurationDataProvider::SetRequest(LevelRequest request) {
    m_request = std::move(request);
    const int levelIndex = m_request.level;
    // Cleared before the lookup, so an unknown index doesn't leave the names of the previous level
    // behind.
    m_levelFileName.clear();
    m_levelID.clear();
    if (const auto* level = m_levelLibrary.GetLevelDescription(levelIndex)) Load(*level);
    else LogUtils::ErrorLog(fmt::format("Could not load level configuration data for level with index {}", levelIndex));
    // Raised last, so listeners already read the new level. The setters by id and file name don't
    // raise it.
    LevelIndexChangedEvent.Raise(levelIndex);
}

void LevelConfigurationDataProvider::SetLevelID(const std::string& levelID) {
    // Keeps the index, but resets the rest of the request to its defaults.
    m_request = {.level = m_request.level};
    m_levelFileName.clear();
    if (const auto* level = m_levelLibrary.GetLevelDescription(levelID)) Load(*level);
    else LogUtils::ErrorLog("Could not load level configuration data for level with ID " + levelID);
    m_levelID = levelID;
}

void LevelConfigurationDataProvider::SetLevelFileName(const std::string& fileName) {
    m_data = GetRawLevelData(fileName);
    m_request = {.level = k_defaultLevelIndex};
    m_levelFileName = fileName;
    m_levelID.clear();
}

void LevelConfigurationDataProvider::Load(const LevelLibrary::LevelDescription& level) {
    // Read first: if this throws, the previous data is still in place.
    m_data = GetRawLevelData(level.filename);
    m_levelFileName = level.filename;
    m_levelID = level.id;
}

LevelDataDefs::RawLevelData LevelConfigurationDataProvider::GetRawLevelData(const std::string& fileName) const {
    const std::string path = LevelDataDefs::GetMatchLevelPath(fileName);
    const auto text = m_cas.LoadAllText(path);
    if (!text) throw engine::DataError(path + ": there is no such file, expected a level");
    return LevelDataDefs::ParseLevelData(*text, path);
}

}  // namespace Velmora::MatchThree
