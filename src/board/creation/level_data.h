#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "board/creation/raw_grid_data.h"
#include "engine/base/ordered_map.h"

// A level file: what ends the level, what is asked of the player, and the game with its boards.
namespace Velmora::LevelDataDefs {

inline constexpr const char* k_matchLevelsVirtualBasePath = "MATCH/LEVELS";
// Where a level document or the list of levels lies in the content.
std::string GetMatchLevelPath(std::string_view fileName);

enum class GameplayType : std::int32_t { HiddenObject, MatchThree };
DESCRIBE_ENUM(GameplayType, HiddenObject, MatchThree)

struct RawModeData {
    std::string type;  // the name of a loss condition
    std::int32_t moves = 0;
    std::string difficultyRating;
    bool excludeFromLevelDifficultyBreaker = false;

    DESCRIBE(RawModeData, (), type, moves, difficultyRating, excludeFromLevelDifficultyBreaker)
};

struct RawLevelData {
    RawModeData mode;
    std::vector<Grid::RawObjective> objectives;
    Grid::RawDataWithType<GameplayType> gameplay;
    engine::OrderedMap<std::string, std::string> tags;

    DESCRIBE(RawLevelData, (), mode, objectives, gameplay, tags)
};

// Throws, naming the source and the place, when the text is no level.
RawLevelData ParseLevelData(std::string_view json, std::string_view source);

}  // namespace Velmora::LevelDataDefs

namespace Velmora::MatchThree::MatchGameDataDefs {

// The boards of a match-three level in the order of play, cropped. Throws when there is none.
std::vector<Grid::GridLoader::RawGridData> LoadGameplayData(const LevelDataDefs::RawLevelData& level,
                                                            std::string_view source);

}  // namespace Velmora::MatchThree::MatchGameDataDefs
