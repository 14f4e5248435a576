#pragma once

#include <memory>
#include <vector>

#include "board/creation/distribution_set.h"
#include "board/creation/raw_grid_data.h"
#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"

namespace Velmora::Grid {

// Makes a playable board out of a level's grid: fills it, draws the random tokens, prepares gravity and conveyors, and
// shuffles until there is a move to make and no match yet. Keeps the board that it made last.
class GridController {
public:
    // What the boards of a scene are made of and with.
    struct Services {
        GridRuleServices rules;
        TextResourceLoader resources;
        GridEntityFactory& gridEntityFactory;
        GridLayoutProvider& layoutProvider;
        std::shared_ptr<RandomNumberProvider> rng;
        IDifficultyBreaker* difficultyBreaker = nullptr;
        GridResolver::Settings resolverSettings;
    };

    explicit GridController(Services services) : m_services(std::move(services)) {}

    // Throws, naming what is wrong and where, when no board can be made of the data.
    std::shared_ptr<GridResolver> CreateGrid(IGameStateController& gameStateController,
                                             const GridLoader::RawGridData& rawGridData);
    const std::shared_ptr<GridResolver>& GetGridResolver() const { return m_gridResolver; }
    // Lets go of the board. Wait for its worker first.
    void Dispose() { m_gridResolver.reset(); }

private:
    static constexpr int k_maxTokenReselections = 5;

    void ResolveRandomTokens(GridEntityModel& entityModel, GridEntityDistributionSetController& distributionSet);
    void ReselectMatchCategories(GridEntityModel& entityModel, GridEntityDistributionSetController& distributionSet);
    const GridEntityData& DrawRandomToken(const GridEntityModel& entityModel,
                                          GridEntityDistributionSetController& distributionSet);
    bool RequiresRandomTokenReshuffle();
    bool AreAnyMatchesAvailableInCurrentStage();
    bool ShuffleRandomTokens();

    Services m_services;
    std::shared_ptr<GridResolver> m_gridResolver;
    std::vector<NumericID> m_randomTokenIDs;
};

}  // namespace Velmora::Grid
