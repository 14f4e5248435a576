/*
 * Turns a level's raw tiles and tokens into entities of a board model, fills cells without floor
 * with gaps, and answers questions about what stands in a cell. Data goes from the lists through
 * PopulateEntity to the properties, and an error gathers the property's name and its place in the
 * list on the way out. Lookups by rule ask a rule container, so with GridRuleContainer its index
 * must have been made for the entities in question. Where nothing fits, lookups return null or an
 * empty list.
 */
#include "board/rules/grid_utils.h"

#include <algorithm>
#include <limits>

#include <fmt/format.h>

namespace Velmora::Grid::GridUtils {

namespace {

using enum GridEntityRuleID;

// An error in the data of one entity names the list, its place and what it is.
void PopulateEntities(const std::vector<GridLoader::RawGridEntityData>& entities, const char* list,
                      GridEntityModel& entityModel, GridEntityFactory& entityFactory) {
    // Stops at the first bad entity and takes nothing back: the entities before it stay in the
    // model.
    for (std::size_t i = 0; i < entities.size(); ++i) {
        try {
            PopulateEntity(entities[i], entityModel, entityFactory);
        } catch (const std::exception& exception) {
            // An entity of several cells is named by its first. The list may be empty, and then
            // front() must not be called.
            const std::string cell =
                entities[i].gridIndices.empty() ? "no cell" : entities[i].gridIndices.front().ToString();
            // The place counts from 0. A bad property in the third token reads like: tokens[2]
            // "Box" at no cell: property Health: and then the cause.
            throw engine::DataError(
                fmt::format("{}[{}] \"{}\" at {}: {}", list, i, entities[i].id, cell, exception.what()));
        }
    }
}

}  // namespace

void PopulateGridEntities(const GridLoader::RawGridData& gridData, GridEntityModel& entityModel,
                          GridEntityFactory& entityFactory) {
    // With the tiles first, an error among them is thrown before any token is made.
    PopulateTiles(gridData, entityModel, entityFactory);
    PopulateTokens(gridData, entityModel, entityFactory);
}

void PopulateTiles(const GridLoader::RawGridData& gridData, GridEntityModel& entityModel,
                   GridEntityFactory& entityFactory) {
    PopulateEntities(gridData.tiles, "tiles", entityModel, entityFactory);
}

void PopulateTokens(const GridLoader::RawGridData& gridData, GridEntityModel& entityModel,
                    GridEntityFactory& entityFactory) {
    PopulateEntities(gridData.tokens, "tokens", entityModel, entityFactory);
}

void PopulateEntity(const GridLoader::RawGridEntityData& entityDatum, GridEntityModel& entityModel,
                    GridEntityFactory& entityFactory) {
    // Properties are stored by numeric id in the model's property model, so the entity has to
    // exist first. It is already in the model when a property fails, and stays there.
    auto entity = entityFactory.CreateGridEntity(entityDatum.id, entityDatum.gridIndices);
    entityModel.AddEntity(entity);
    PopulateGridEntityProperties(entity->ID(), entityDatum.properties, entityModel.PropertyModel());
}

// Ends at the first property that can't be set; those before it keep their values.
void PopulateGridEntityProperties(NumericID id, const std::vector<GridLoader::RawEntityPropertyData>& properties,
                                  GridEntityPropertyModel& propertyModel) {
    for (const GridLoader::RawEntityPropertyData& property : properties) {
        try {
            propertyModel.RawSet(property.name, id, property.value);
        } catch (const std::exception& exception) {
            throw engine::DataError(fmt::format("property {}: {}", property.name, exception.what()));
        }
    }
}

// The caller has to add the entity to a model. The factory gets a pointer to the parameter and a
// count of 1, and that cell lives no longer than this call.
boost::intrusive_ptr<GridEntity> CreateGapEntity(GridEntityFactory& entityFactory, GridIndex index) {
    return entityFactory.CreateGridEntity("Gap", {&index, 1});
}

// Needs the floor to be known: with GridRuleContainer, InitializeBoardTileRules or a full index
// must come first, or every cell gets a gap. Gaps already there are not looked for, so a second
// call adds them again. The new gaps are not in that container's index until it is next made.
void PopulateEmptyCellsWithGap(GridEntityModel& entityModel, GridEntityFactory& entityFactory,
                               const IGridRuleContainer& ruleContainer, const IGridLayout& layout) {
    // Gathered before any gap is added. A tile counts for its origin; a layout of 9 cells with
    // tiles at 7 of them gets 2 gaps.
    std::vector<GridIndex> floor;
    for (const GridEntity* tile : ruleContainer.GetEntitiesWithRule(GridEntityRuleID::IsBoardTile, entityModel))
        floor.push_back(tile->Origin());
    for (const GridIndex index : layout.GridIndices()) {
        if (std::find(floor.begin(), floor.end(), index) == floor.end())
            entityModel.AddEntity(CreateGapEntity(entityFactory, index));
    }
}

// If several fit, the first in the cell's order wins.
const GridEntity* FindEntityWithTemplateID(GridIndex index, SharedText templateID, const GridEntityModel& entityModel) {
    for (const GridEntity* entity : entityModel.EntitiesAt(index)) {
        if (entity->GridEntityTemplateID() == templateID) return entity;
    }
    return nullptr;
}

// The rules come from the resolver's container, at the current step, while the entities come from
// the model given.
const GridEntity* FindEntityAtIndexWithRule(GridIndex index, GridEntityRuleID ruleID,
                                            const GridEntityModel& entityModel, const GridResolver& resolver) {
    return resolver.RuleContainer().GetGridEntityAtIndexWithRule(entityModel, index, ruleID);
}

GridEntityList FindAllEntitiesWithTemplateID(SharedText templateID, const GridEntityModel& entityModel) {
    GridEntityList found;
    for (const GridEntity* entity : entityModel.GridEntities()) {
        if (entity->GridEntityTemplateID() == templateID) found.push_back(entity);
    }
    return found;
}

// One and the same entity must lie on both cells and carry the rule. An entity over (2,3) and
// (3,3) joins these two; two entities with the rule, one on each cell, don't.
bool CheckRuleAppliesBetweenGridIndices(GridEntityRuleID ruleID, GridIndex source, GridIndex destination,
                                        const GridResolver& resolver) {
    for (const GridEntity* entity : resolver.CurrentModel().EntitiesAt(source)) {
        if (entity->Covers(destination) && resolver.RuleContainer().GridEntityHasRule(*entity, ruleID)) return true;
    }
    return false;
}

bool IsBoardTile(const GridEntityModel& entityModel, const IGridRuleContainer& ruleContainer, GridIndex index) {
    return ruleContainer.GetGridEntityAtIndexWithRule(entityModel, index, GridEntityRuleID::IsBoardTile) != nullptr;
}

// Not the opposite of IsBoardTile: each looks for a rule of its own, and a cell without entities
// is neither.
bool IsBoardGap(const GridEntityModel& entityModel, const IGridRuleContainer& ruleContainer, GridIndex index) {
    return ruleContainer.GetGridEntityAtIndexWithRule(entityModel, index, GridEntityRuleID::IsBoardGap) != nullptr;
}

// Tests one direction only: nothing at the destination may block moves, and nothing that spans
// both cells may block the way between them. BlocksMove in the source's own cell is not looked at,
// nor is the distance. A null source makes the swap invalid, and must be tested first because its
// origin is read below.
bool IsSwapValid(const GridEntity* source, GridIndex destination, const GridResolver& resolver) {
    return source &&
           !resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), destination, BlocksMove) &&
           !CheckRuleAppliesBetweenGridIndices(BlocksMoveBetweenGridIndices, source->Origin(), destination, resolver);
}

// The first in the cell's order when there are several.
const GridEntity* TryGetContainedEntity(const GridResolver& resolver, const GridEntityModel& entityModel,
                                        const GridEntity& container) {
    const GridEntityList contained = TryGetContainedEntities(resolver, entityModel, container);
    return contained.empty() ? nullptr : contained.front();
}

// Searches the container's origin cell alone, also when the container covers more cells.
GridEntityList TryGetContainedEntities(const GridResolver& resolver, const GridEntityModel& entityModel,
                                       const GridEntity& container) {
    const GridRuleContainer& rules = resolver.RuleContainer();
    GridEntityList contained;
    for (const GridEntity* entity : entityModel.EntitiesAt(container.Origin())) {
        // A container may itself be containable, so it has to be left out of its own contents.
        // Floor never counts as content, whatever other rules it has.
        if (*entity == container || rules.GridEntityHasRule(*entity, GridEntityRuleID::IsBoardTile)) continue;
        if (rules.GridEntityHasRule(*entity, Containable)) contained.push_back(entity);
    }
    return contained;
}

// Takes every cell of each entity, not just the origins, so large entities lie wholly inside the
// bounds.
GridBounds GetBoundsOfEntities(const GridEntityList& entities) {
    std::vector<GridIndex> cells;
    for (const GridEntity* entity : entities)
        cells.insert(cells.end(), entity->GridIndices().begin(), entity->GridIndices().end());
    return GetBoundsOfGridIndices(cells);
}

GridBounds GetBoundsOfGridIndices(std::span<const GridIndex> indices) {
    // Without cells there is no corner to start from; the result is a default GridBounds.
    if (indices.empty()) return {};
    GridIndex low = indices.front();
    GridIndex high = low;
    for (const GridIndex index : indices) {
        // Each axis is taken by itself, so a corner may be a cell that isn't in the list.
        low = {std::min(low.x, index.x), std::min(low.y, index.y)};
        high = {std::max(high.x, index.x), std::max(high.y, index.y)};
    }
    // Both corners belong to the area, hence the + 1. Cells (2,5) and (4,3) give low (2,3) and
    // high (4,5), so the bounds start at (2,3) and are 3 by 3.
    return {low.x, low.y, high.x - low.x + 1, high.y - low.y + 1};
}

// The least depth is on top. Gaps are passed over even if they have a picture.
const GridEntity* FindTopMostEntity(GridIndex index, const GridEntityModel& entityModel,
                                    const IGridRuleContainer& ruleContainer, const PictureDepth& pictureDepth) {
    const GridEntity* topMost = nullptr;
    float leastDepth = std::numeric_limits<float>::infinity();
    for (const GridEntity* entity : entityModel.EntitiesAt(index)) {
        if (ruleContainer.GridEntityHasRule(*entity, GridEntityRuleID::IsBoardGap)) continue;
        const auto depth = pictureDepth(*entity);
        // An entity without a depth can't be on top. Equal depths keep the earlier entity: of
        // depths 3, 1 and 1 the second wins. The test of topMost lets the first candidate through
        // even if its depth is infinite.
        if (!depth || (topMost && *depth >= leastDepth)) continue;
        topMost = entity;
        leastDepth = *depth;
    }
    return topMost;
}

}  // namespace Velmora::Grid::GridUtils
