#pragma once

#include <optional>
#include <string>

#include "board/creation/level_data.h"
#include "engine/base/event.h"
#include "match3/levels/level_library.h"
#include "match3/levels/level_request.h"

namespace Velmora::MatchThree {

// Which match-three level is played now or next, and what for. Whoever starts a level names it here, by its place in
// the list, its id or its file; the match and everything around it read it.
class LevelConfigurationDataProvider {
public:
    static constexpr int k_defaultLevelIndex = 1;

    LevelConfigurationDataProvider(LevelLibrary& levelLibrary, Content::ContentAbstractionSystem& cas)
        : m_levelLibrary(levelLibrary), m_cas(cas) {}

    // The new index, also when there is no such level.
    engine::Event<int> LevelIndexChangedEvent;

    // A level that can't be found is logged; the data of the last one stays.
    void SetRequest(LevelRequest request);
    void SetLevelIndex(int levelIndex) { SetRequest({.level = levelIndex}); }
    void SetLevelID(const std::string& levelID);
    void SetLevelFileName(const std::string& fileName);

    const LevelRequest& Request() const { return m_request; }
    int LevelIndex() const { return m_request.level; }
    // Empty when the level was not found.
    const std::string& LevelID() const { return m_levelID; }
    const std::string& LevelFileName() const { return m_levelFileName; }
    // None before the first level.
    const LevelDataDefs::RawLevelData* Data() const { return m_data ? &*m_data : nullptr; }

    // Any level's file, without making it the current one. Throws when it is missing or broken.
    LevelDataDefs::RawLevelData GetRawLevelData(const std::string& fileName) const;

private:
    void Load(const LevelLibrary::LevelDescription& level);

    LevelLibrary& m_levelLibrary;
    Content::ContentAbstractionSystem& m_cas;
    std::optional<LevelDataDefs::RawLevelData> m_data;
    LevelRequest m_request{.level = -1};
    std::string m_levelFileName;
    std::string m_levelID;
};

}  // namespace Velmora::MatchThree
