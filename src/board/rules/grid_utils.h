#pragma once

#include <optional>
#include <utility>

#include "board/creation/raw_grid_data.h"
#include "board/model/grid_entity_model.h"
#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"

// Filling a board from level data, and the small questions that rules ask about its cells.
namespace Velmora::Grid::GridUtils {

// Tiles first, then tokens, as the file lists them. Throws for data that no board can hold, naming the cell.
void PopulateGridEntities(const GridLoader::RawGridData& gridData, GridEntityModel& entityModel,
                          GridEntityFactory& entityFactory);
void PopulateTiles(const GridLoader::RawGridData& gridData, GridEntityModel& entityModel,
                   GridEntityFactory& entityFactory);
void PopulateTokens(const GridLoader::RawGridData& gridData, GridEntityModel& entityModel,
                    GridEntityFactory& entityFactory);
void PopulateEntity(const GridLoader::RawGridEntityData& entityDatum, GridEntityModel& entityModel,
                    GridEntityFactory& entityFactory);
void PopulateGridEntityProperties(NumericID id, const std::vector<GridLoader::RawEntityPropertyData>& properties,
                                  GridEntityPropertyModel& propertyModel);
boost::intrusive_ptr<GridEntity> CreateGapEntity(GridEntityFactory& entityFactory, GridIndex index);
// Cells without floor get a gap.
void PopulateEmptyCellsWithGap(GridEntityModel& entityModel, GridEntityFactory& entityFactory,
                               const IGridRuleContainer& ruleContainer, const IGridLayout& layout);

// Each gives the first that fits, in the cell's order, or none.
const GridEntity* FindEntityWithTemplateID(GridIndex index, SharedText templateID, const GridEntityModel& entityModel);
const GridEntity* FindEntityAtIndexWithRule(GridIndex index, GridEntityRuleID ruleID,
                                            const GridEntityModel& entityModel, const GridResolver& resolver);
GridEntityList FindAllEntitiesWithTemplateID(SharedText templateID, const GridEntityModel& entityModel);
// The first entity of the cell that has the property, and its value.
template <class T>
std::optional<std::pair<const GridEntity*, T>> TryGetFirstEntityAtIndexWithProperty(
    GridIndex index, GridEntityPropertyType property, const GridEntityModel& entityModel) {
    for (const GridEntity* entity : entityModel.EntitiesAt(index)) {
        if (const auto value = entityModel.TryGetProperty<T>(property, entity->ID())) return std::pair(entity, *value);
    }
    return std::nullopt;
}

// Whether something that carries the rule stands across both cells.
bool CheckRuleAppliesBetweenGridIndices(GridEntityRuleID ruleID, GridIndex source, GridIndex destination,
                                        const GridResolver& resolver);
bool IsBoardTile(const GridEntityModel& entityModel, const IGridRuleContainer& ruleContainer, GridIndex index);
bool IsBoardGap(const GridEntityModel& entityModel, const IGridRuleContainer& ruleContainer, GridIndex index);
// False also without a source.
bool IsSwapValid(const GridEntity* source, GridIndex destination, const GridResolver& resolver);

// What a container holds: the things in its cell that can be contained.
const GridEntity* TryGetContainedEntity(const GridResolver& resolver, const GridEntityModel& entityModel,
                                        const GridEntity& container);
GridEntityList TryGetContainedEntities(const GridResolver& resolver, const GridEntityModel& entityModel,
                                       const GridEntity& container);

// The smallest rectangle of cells around all of them; empty without cells.
struct GridBounds {
    std::int32_t left = 0;
    std::int32_t bottom = 0;
    std::int32_t width = 0;
    std::int32_t height = 0;
};
GridBounds GetBoundsOfEntities(const GridEntityList& entities);
GridBounds GetBoundsOfGridIndices(std::span<const GridIndex> indices);

// How deep the picture of an entity lies in front of the player; none when nothing of it is shown. The board view
// answers.
using PictureDepth = std::function<std::optional<float>(const GridEntity&)>;
// The entity of the cell whose picture lies in front, gaps left out.
const GridEntity* FindTopMostEntity(GridIndex index, const GridEntityModel& entityModel,
                                    const IGridRuleContainer& ruleContainer, const PictureDepth& pictureDepth);

}  // namespace Velmora::Grid::GridUtils
