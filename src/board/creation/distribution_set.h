#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "board/creation/raw_grid_data.h"
#include "board/model/grid_entity_data.h"
#include "core/utils/random_number_provider.h"
#include "core/utils/weighted_random_item_provider.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Grid {

// One choice of a distribution set: the tokens it stands for, how often it is drawn, and how many of them there may be.
struct GridEntityDistributionItemModel {
    std::vector<GridEntityData> entities;
    std::int32_t probability = 0;  // a hundred times the level's value
    // 0 or less: no limit.
    std::int32_t maximumTokensOnBoard = 0;
    std::int32_t maximumTokensForDistribution = 0;
    std::int32_t maximumPerResolution = 0;

    explicit GridEntityDistributionItemModel(const GridLoader::RawGridEntityDistributionItemModel& rawItem);
};

struct GridEntityDistributionSetModel {
    using Items = std::vector<std::shared_ptr<const GridEntityDistributionItemModel>>;

    SharedText ID;
    Items items;

    explicit GridEntityDistributionSetModel(const GridLoader::RawGridEntityDistributionSetModel& rawSet);
};

// Helps players who are stuck: may change the weights with which tokens are drawn.
class IDifficultyBreaker {
public:
    using Provider = WeightedRandomItemProvider<std::shared_ptr<const GridEntityDistributionItemModel>>;

    virtual ~IDifficultyBreaker() = default;
    // True when the provider was filled with the items and holds; false leaves the weights as they are.
    // Called on the thread that resolves the board.
    virtual bool TryApplyDifficultyBreakers(const GridEntityDistributionSetModel::Items& items, Provider& provider) = 0;
};

// Draws new tokens by weight, within the limits of its items.
class GridEntityDistributionSetController {
public:
    using Item = std::shared_ptr<const GridEntityDistributionItemModel>;

    GridEntityDistributionSetController(GridEntityDistributionSetModel model, IDifficultyBreaker* difficultyBreaker);
    // The same set; its counts start at zero.
    GridEntityDistributionSetController(const GridEntityDistributionSetController& other)
        : GridEntityDistributionSetController(other.m_model, other.m_difficultyBreaker) {}

    const GridEntityDistributionSetModel& GetModel() const { return m_model; }
    const GridEntityDistributionSetModel::Items& ItemModels() const { return m_model.items; }

    void Reset();
    // Counts anew what one resolution may produce.
    void StartNewResolution();
    // What was drawn so far stands on the board now.
    void StartNewStage();
    // None, without a draw, when no item may be drawn.
    Item GetRandomItem(const GridEntityModel& entityModel, RandomNumberProvider& randomNumberProvider);
    // The same without regard to limits, for boards that can't do without a token.
    Item GetRandomItemIgnoringLimits(RandomNumberProvider& randomNumberProvider) const;
    void IncrementSpawnCountForResolutionStage(const Item& item);

    bool IsValidForSpawn(const GridEntityModel& entityModel, const Item& item) const;
    static bool AreTokenTypesIdentical(const GridEntity& entity, const GridEntityPropertyModel& propertyModel,
                                       const GridEntityData& entityData);

private:
    struct Counts {
        std::int32_t total = 0;
        std::int32_t inResolution = 0;
        std::int32_t onTheWay = 0;
    };
    Counts& CountsOf(const Item& item);
    const Counts& CountsOf(const Item& item) const;

    GridEntityDistributionSetModel m_model;
    IDifficultyBreaker* m_difficultyBreaker;
    std::vector<Counts> m_spawnCounts;  // in the order of the items
};

// The distribution sets of a board by name; its spawner sets share them.
using GridEntityDistributionSetControllers =
    engine::OrderedMap<SharedText, std::shared_ptr<GridEntityDistributionSetController>>;

}  // namespace Velmora::Grid
