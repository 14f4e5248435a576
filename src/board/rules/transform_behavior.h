#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "board/creation/raw_grid_data.h"

namespace Velmora::MatchThree {

// Where a transform takes from what its target becomes.
enum class TransformBehaviorType : std::int32_t {
    Fixed,
    AdjacentMatch,
    AdjacentToDamage,
    SelectRandom,
    UpdateTargetFromSelf
};
DESCRIBE_ENUM(TransformBehaviorType, Fixed, AdjacentMatch, AdjacentToDamage, SelectRandom, UpdateTargetFromSelf)

// One of the things that a random transform may choose. Its predicate is "Caged", "NotCaged" or nothing.
struct TransformRandomOption {
    std::vector<Grid::GridIndex> gridIndices;
    Grid::SharedText id;
    std::vector<Grid::GridLoader::RawEntityPropertyData> properties;
    std::string predicate;

    DESCRIBE(TransformRandomOption, (), gridIndices, id, properties, predicate)
};

struct TransformRandomData {
    std::vector<TransformRandomOption> options;

    DESCRIBE(TransformRandomData, (), options)
};

}  // namespace Velmora::MatchThree

namespace Velmora::Grid {
using MatchThree::TransformBehaviorType;
using MatchThree::TransformRandomOption;
}  // namespace Velmora::Grid
