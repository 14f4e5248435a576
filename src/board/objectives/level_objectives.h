#pragma once

#include <cstdint>
#include <vector>

#include "board/creation/raw_grid_data.h"
#include "board/objectives/game_objectives.h"

namespace Velmora {

// The goals that level files ask for.
struct RawEntriesObjectiveData {
    std::int32_t goal = 0;
    std::vector<Grid::GridLoader::RawGridEntityData> entries;

    DESCRIBE(RawEntriesObjectiveData, (), goal, entries)
};
struct RawEntityObjectiveData {
    std::int32_t goal = 0;
    std::optional<Grid::GridLoader::RawGridEntityData> entity;

    DESCRIBE(RawEntityObjectiveData, (), goal, entity)
};

namespace LevelDataUtils {

// Numbers the objectives in their order. Those that this game can't play are logged and left out. Throws when the
// data does not fit its type.
GameObjectiveModel BuildObjectiveModel(const std::vector<Grid::RawObjective>& rawObjectives);

}  // namespace LevelDataUtils

}  // namespace Velmora
