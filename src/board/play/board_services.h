#pragma once

#include <memory>

#include "board/creation/grid_controller.h"
#include "board/solvers/pattern_data.h"
#include "engine/base/files.h"

namespace Velmora::Grid {

// The text resources in a folder, each read once.
TextResourceLoader ResourcesIn(const engine::Path& folder);

// What the boards of a game are made of and with, read from the game's resources. Throws when one of them is broken.
struct BoardServices {
    BoardServices(const TextResourceLoader& resources, std::shared_ptr<RandomNumberProvider> randomNumbers,
                  IDifficultyBreaker* difficultyBreaker = nullptr, GridResolver::Settings resolverSettings = {});
    BoardServices(const BoardServices&) = delete;
    BoardServices& operator=(const BoardServices&) = delete;

    // Ready for another game with the same rules, as if they were new. The game before must be gone.
    void BeginAnew(std::int64_t seed);

    std::shared_ptr<RandomNumberProvider> random;
    GridLayoutProvider layoutProvider;
    GridPatternData patterns;
    GridPatternMovesData patternMoves;
    GridPatternLoader patternLoader;
    GridPatternMovesLoader patternMovesLoader;
    AreaPatternData areaPatterns;
    MatchThree::SpecialTokenCombinationData combinations;
    MatchThree::SpecialTokenSpawnData spawns;
    MatchThree::InGameBoostActions boostActions;
    MatchThree::InGameBoostData boost;
    GridEntityLibrary library;
    GridEntityFactory gridEntityFactory;
    GridController gridController;
};

}  // namespace Velmora::Grid
