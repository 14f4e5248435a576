#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "board/model/grid_entity_data.h"
#include "board/rules/grid_entity_library.h"
#include "engine/base/ordered_map.h"

// Special tokens come from large matches and from combining two others. Both are tables that designers fill.
namespace Velmora::MatchThree {

struct SpecialTokenCombinationEntry {
    Grid::SharedText FirstEntityType;
    Grid::SharedText SecondEntityType;
    Grid::GridEntityData CombinedEntity;
};

// What two special tokens become when the player swaps one onto the other, whichever comes first.
class SpecialTokenCombinationData {
public:
    SpecialTokenCombinationData() = default;
    // From a text resource such as "SpecialTokenCombinations"; without it nothing combines. Throws when it is broken.
    SpecialTokenCombinationData(const Grid::TextResourceLoader& resources, std::string_view name);

    void SetCombinationDefinitions(std::vector<SpecialTokenCombinationEntry> entries);
    // None when the two don't combine.
    const SpecialTokenCombinationEntry* TryGetCombination(Grid::SharedText first, Grid::SharedText second) const;

private:
    using Key = std::pair<std::string, std::string>;
    static Key CreateSortedKey(Grid::SharedText lhs, Grid::SharedText rhs);

    std::map<Key, SpecialTokenCombinationEntry> m_combinationData;
};

// Which special tokens a match earns.
class ISpawnBehavior {
public:
    virtual ~ISpawnBehavior() = default;
    virtual const std::vector<Grid::SharedText>& GetEntitySpawnIDs(const Grid::GridResolver& resolver) const = 0;
};

// Always the same ones.
class SpawnBehaviorSimple final : public ISpawnBehavior {
public:
    explicit SpawnBehaviorSimple(std::vector<Grid::SharedText> entities) : entityList(std::move(entities)) {}
    const std::vector<Grid::SharedText>& GetEntitySpawnIDs(const Grid::GridResolver&) const override {
        return entityList;
    }

    std::vector<Grid::SharedText> entityList;
};

// Others for a sideways swap than for one up or down; at random when nobody swapped.
class SpawnBehaviorSwapDirection final : public ISpawnBehavior {
public:
    const std::vector<Grid::SharedText>& GetEntitySpawnIDs(const Grid::GridResolver& resolver) const override;

    std::vector<Grid::SharedText> onHorizontal;
    std::vector<Grid::SharedText> onVertical;

    DESCRIBE(SpawnBehaviorSwapDirection, (), onHorizontal, onVertical)
};

enum class SpawnBehaviorType : std::int32_t { SwapDirection };
DESCRIBE_ENUM(SpawnBehaviorType, SwapDirection)
enum class SpawnPlacementType : std::int32_t { FindMidPoint, Random };
DESCRIBE_ENUM(SpawnPlacementType, FindMidPoint, Random)

// The special tokens that matches earn, by the name of their pattern.
class SpecialTokenSpawnData {
public:
    SpecialTokenSpawnData() = default;
    // Reads the text resource "SpecialTokenSpawnData". Throws when it is missing, broken or names a pattern twice.
    explicit SpecialTokenSpawnData(const Grid::TextResourceLoader& resources);

    const engine::OrderedMap<std::string, std::shared_ptr<ISpawnBehavior>>& SpawnBehaviorData() const {
        return m_spawnBehaviorData;
    }
    const engine::OrderedMap<std::string, SpawnPlacementType>& SpawnPlacementData() const {
        return m_spawnPlacementData;
    }

private:
    engine::OrderedMap<std::string, std::shared_ptr<ISpawnBehavior>> m_spawnBehaviorData;
    engine::OrderedMap<std::string, SpawnPlacementType> m_spawnPlacementData;
};

}  // namespace Velmora::MatchThree
