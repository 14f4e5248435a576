#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "board/model/grid_entity_data.h"
#include "board/model/grid_index.h"
#include "board/objectives/game_objectives.h"
#include "board/rules/grid_entity_library.h"
#include "engine/base/json_mapping.h"

namespace Velmora::Grid {

using RawObjective = RawDataWithType<GameObjectiveDefs::ObjectiveType>;

// Which of a board's distribution sets its spawners draw from.
struct SpawnerConfigurationModel {
    SharedText id;
    std::int32_t probability = 0;

    DESCRIBE(SpawnerConfigurationModel, (), id, probability)
};
struct SpawnerConfigurationSetModel {
    SharedText id;
    SharedText defaultDistributionSet;
    std::vector<SpawnerConfigurationModel> distributionSets;

    DESCRIBE(SpawnerConfigurationSetModel, (), id, defaultDistributionSet, distributionSets)
};

// The grid block of a level file, as it stands there, and its conversion to entity descriptions and back.
namespace GridLoader {

struct RawEntityPropertyData {
    SharedText name;
    PropertyValue value;
    bool operator==(const RawEntityPropertyData&) const = default;

    DESCRIBE(RawEntityPropertyData, (), name, value)
};

struct RawGridEntityData {
    std::vector<GridIndex> gridIndices;
    SharedText id;
    std::vector<RawEntityPropertyData> properties;

    void Translate(CoordinateOffset offset);

    DESCRIBE(RawGridEntityData, (), gridIndices, id, properties)
};

struct RawGridEntityDistributionItemModel {
    std::string Key;
    std::optional<RawGridEntityData> entity;
    std::vector<RawGridEntityData> entities;
    std::int32_t probability = 0;
    // 0 or less: no limit.
    std::int32_t maximumTokensOnBoard = 0;
    std::int32_t maximumTokensForDistribution = 0;
    std::int32_t maximumPerResolution = 0;

    // Readers see the single entity as the last of the others.
    void AfterRead();

    DESCRIBE(RawGridEntityDistributionItemModel, (), Key, entity, entities, probability, maximumTokensOnBoard,
             maximumTokensForDistribution, maximumPerResolution)
};

struct RawGridEntityDistributionSetModel {
    SharedText id;
    std::vector<RawGridEntityDistributionItemModel> items;

    DESCRIBE(RawGridEntityDistributionSetModel, (), id, items)
};

struct RawGridData {
    std::int32_t width = 0;
    std::int32_t height = 0;
    std::vector<RawGridEntityData> tiles;
    std::vector<RawGridEntityData> tokens;
    std::vector<RawGridEntityDistributionSetModel> distributionSets;
    std::vector<SpawnerConfigurationSetModel> spawnerConfigurationSets;
    std::vector<RawObjective> transitionObjectives;
    SharedText defaultDistributionSet;
    std::string gridBackground;

    // Moves the cells in use to (0, 0) and makes the board just as large. Throws, and changes nothing, when an entity
    // covers no cell or the board would grow beyond any screen.
    void Crop();
    void Translate(CoordinateOffset offset);

    static constexpr std::int32_t k_maximumSize = 64;

    DESCRIBE(RawGridData, (), width, height, tiles, tokens, distributionSets, spawnerConfigurationSets,
             transitionObjectives, defaultDistributionSet, gridBackground)
};

GridEntityData CreateEntityDataFromRawData(const RawGridEntityData& rawEntity);
std::vector<GridEntityPropertyData> CreateEntityPropertyDataFromRawData(
    const std::vector<RawEntityPropertyData>& rawProperties);
// Without cells.
RawGridEntityData CreateRawEntityDataFromGridEntityData(const GridEntityData& entityData);
std::vector<RawEntityPropertyData> CreateRawEntityPropertyDataFromEntityPropertyData(
    const std::vector<GridEntityPropertyData>& properties);

}  // namespace GridLoader

namespace GridUtils {

// The same tests on entities as level files have them.
bool HaveCommonProperties(const GridLoader::RawGridEntityData& lhs, const GridLoader::RawGridEntityData& rhs);
bool EntityPropertiesOverlap(const GridLoader::RawGridEntityData& a, const GridLoader::RawGridEntityData& b);

}  // namespace GridUtils

}  // namespace Velmora::Grid

template <>
struct engine::JsonConverter<Velmora::Grid::PropertyValue> {
    static void Read(Velmora::Grid::PropertyValue& value, const JsonValue& json, JsonReader& reader);
    static void Write(const Velmora::Grid::PropertyValue& value, JsonValue& json, JsonWriter& writer);
};
