/*
 * Reads JSON resources from a folder, remembering each, and builds from them the rules that the
 * boards of a game share. The constructor hands these, the entity factory and the random numbers
 * to the grid controller. BeginAnew resets what belongs to one game and keeps the rules.
 */
#include "board/play/board_services.h"

#include <map>
#include <optional>
#include <string>

namespace Velmora::Grid {

TextResourceLoader ResourcesIn(const engine::Path& folder) {
    // Held by shared pointer, so that copies of the returned function use the same memory. An
    // empty result is remembered like any other.
    const auto known = std::make_shared<std::map<std::string, std::optional<std::string>, std::less<>>>();
    return [folder, known](std::string_view name) {
        const auto found = known->find(name);
        if (found != known->end()) return found->second;
        return known->emplace(name, engine::Files::Read(folder / (std::string(name) + ".json"))).first->second;
    };
}

// Members are initialised in the order of their declaration, so whatever the loaders and the
// controller are given must be declared before them.
BoardServices::BoardServices(const TextResourceLoader& resources, std::shared_ptr<RandomNumberProvider> randomNumbers,
                             IDifficultyBreaker* difficultyBreaker, GridResolver::Settings resolverSettings)
    : random(std::move(randomNumbers)),
      patternLoader(layoutProvider, patterns, resources, "GridPatterns"),
      patternMovesLoader(layoutProvider, patternMoves, resources, "LookAheadGridPatterns"),
      areaPatterns(resources),
      combinations(resources, "SpecialTokenCombinations"),
      spawns(resources),
      gridController(
          {.rules = {areaPatterns, library, patterns, patternMoves, combinations, spawns, boostActions, boost},
           .resources = resources,
           .gridEntityFactory = gridEntityFactory,
           .layoutProvider = layoutProvider,
           .rng = random,
           .difficultyBreaker = difficultyBreaker,
           .resolverSettings = resolverSettings}) {}

void BoardServices::BeginAnew(std::int64_t seed) {
    // The generator is then overwritten in place, since the controller was given the same shared
    // pointer.
    gridController.Dispose();
    *random = RandomNumberProvider(seed);
    boost = {};
    gridEntityFactory = {};
}

}  // namespace Velmora::Grid
