/*
 * Keeps three views of a board in step: a registry that owns the entities by id, a grid of cells
 * that list plain pointers to them, and properties stored by id. Changes of place update the
 * entity's own cells and the grid's lists together. The grid grows on demand when GetOrCreateCell
 * is given an index outside its rectangle; this moves the cells to new memory, so references to
 * cells or their lists must not be kept across such changes. Copying a model puts all entities
 * into one block and builds the lists again.
 */
#include "board/model/grid_entity_model.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

namespace Velmora::Grid {

namespace {

// Entities are compared by id. At most one entry goes per call, which MoveEntity relies on, and
// the others keep their order.
void RemoveFrom(CellEntities& entities, const GridEntity& entity) {
    const auto found =
        std::find_if(entities.begin(), entities.end(), [&](const GridEntity* e) { return *e == entity; });
    if (found != entities.end()) entities.erase(found);
}

// Boards are some ten cells wide; data beyond this is broken.
constexpr std::int64_t k_maximumCells = 1 << 20;

}  // namespace

// The entities of each cell are lined up anew, in the order of the registry.
GridEntityModel::GridEntityModel(const GridEntityModel& other)
    : m_cells(other.m_cells.size()),
      m_corner(other.m_corner),
      m_width(other.m_width),
      m_height(other.m_height),
      m_propertyModel(other.m_propertyModel) {
    // The local pointer keeps the block alive until the registry holds the copies. The capacity is
    // exact, as each entity is added once.
    const auto block = GridEntityBlock::Reserve(other.m_gridEntities.size());
    m_gridEntities.Reserve(other.m_gridEntities.size());
    for (const GridEntity* entity : other.GridEntities()) {
        GridEntity* copy = block->AddCopy(*entity);
        // The lists can't be copied from the other model, since they point to that model's
        // entities. The rectangle already has the same size, so nothing grows here.
        AddToCells(*copy);
        m_gridEntities.Set(copy->ID(), copy);
    }
}

const CellEntities* GridEntityModel::GetEntityListForGridIndex(GridIndex index) const {
    const Cell* cell = FindCell(index);
    // A cell may lie inside the rectangle only because the grid grew around it; without the flag
    // it counts as absent.
    return cell && cell->exists ? &cell->entities : nullptr;
}

const CellEntities& GridEntityModel::EntitiesAt(GridIndex index) const {
    static const CellEntities k_none;
    const Cell* cell = FindCell(index);
    // The flag needs no check, as a cell that was never used has an empty list anyway.
    return cell ? cell->entities : k_none;
}

void GridEntityModel::AddEntity(boost::intrusive_ptr<GridEntity> entity) {
    if (entity->GridIndices().empty()) {
        throw std::invalid_argument(fmt::format("entity {} covers no cell", entity->ToString()));
    }
    if (m_gridEntities.Contains(entity->ID())) {
        throw std::invalid_argument(fmt::format("entity {} is on the board already", entity->ToString()));
    }
    AddToCells(*entity);
    // Read before the move below: the order in which arguments are evaluated is not fixed, so the
    // pointer might be empty by then.
    const NumericID id = entity->ID();
    m_gridEntities.Set(id, std::move(entity));
}

void GridEntityModel::AddToCells(const GridEntity& entity) {
    for (const GridIndex index : entity.GridIndices()) GetOrCreateCell(index).entities.push_back(&entity);
}

void GridEntityModel::RemoveEntities(std::span<const NumericID> ids) {
    for (const NumericID id : ids) RemoveEntity(id);
}

void GridEntityModel::RemoveEntity(NumericID id) {
    const GridEntity* entity = Get(id);
    if (!entity) return;
    // The cells come first, while the entity is sure to exist: the registry may hold the last
    // reference to it.
    for (const GridIndex index : entity->GridIndices()) {
        Cell& cell = GetOrCreateCell(index);
        RemoveFrom(cell.entities, *entity);
        cell.exists = !cell.entities.empty();
    }
    m_gridEntities.Remove(id);
    m_propertyModel.UnsetAll(id);
}

void GridEntityModel::MoveEntity(NumericID id, CoordinateOffset offset) {
    GridEntity* entity = Find(id);
    if (!entity) return;
    for (GridIndex& index : entity->m_gridIndices) {
        // A cell may hold the entity twice for a moment. Moving (3, 4), (3, 5) by (0, 1) first
        // adds it to (3, 5) again, then removes the older entry there and adds (3, 6), which
        // leaves one entry in each. The entity ends up last in the lists of its new cells.
        RemoveFrom(GetOrCreateCell(index).entities, *entity);
        index += offset;
        GetOrCreateCell(index).entities.push_back(entity);
    }
}

void GridEntityModel::SpreadEntity(NumericID id, GridIndex index) {
    GridEntity* entity = Find(id);
    // A cell that is covered already must not be added twice, or the entity would be listed there
    // twice.
    if (!entity || entity->Covers(index)) return;
    entity->AddGridIndex(index);
    GetOrCreateCell(index).entities.push_back(entity);
}

void GridEntityModel::UnspreadEntity(NumericID id, GridIndex index) {
    GridEntity* entity = Find(id);
    if (!entity || !entity->Covers(index)) return;
    entity->RemoveGridIndex(index);
    RemoveFrom(GetOrCreateCell(index).entities, *entity);
}

void GridEntityModel::ChangeTemplate(NumericID id, SharedText templateID) {
    if (GridEntity* entity = Find(id)) entity->m_templateID = templateID;
}

void GridEntityModel::TransformEntity(NumericID id, const GridEntityData& transformData) {
    GridEntity* entity = Find(id);
    if (!entity) return;
    entity->Transform(transformData);
    // Clearing has to come first, or it would wipe the new properties too. Old ones that the data
    // doesn't name are gone afterwards.
    m_propertyModel.UnsetAll(id);
    UpdateProperties(id, transformData);
}

void GridEntityModel::UpdateProperties(NumericID id, const GridEntityData& changed) {
    // Keeps properties from being stored for an id that has no entity.
    if (!Find(id)) return;
    for (const GridEntityPropertyData& property : changed.Properties()) {
        m_propertyModel.RawSet(property.type, id, property.stringValue);
    }
}

GridIndex GridEntityModel::IndexOfCell(std::size_t position) const {
    const auto cell = static_cast<std::int32_t>(position);
    // The reverse of the position in FindCell. With a height of 8 and the corner at (-1, 0),
    // position 19 is column 2, row 3, and so cell (1, 3).
    return m_corner + CoordinateOffset{cell / m_height, cell % m_height};
}

const GridEntityModel::Cell* GridEntityModel::FindCell(GridIndex index) const {
    const CoordinateOffset place = index - m_corner;
    // An empty grid has width and height 0, so every index counts as outside and the first cell
    // makes it grow.
    if (place.x < 0 || place.y < 0 || place.x >= m_width || place.y >= m_height) return nullptr;
    return &m_cells[static_cast<std::size_t>(place.x) * static_cast<std::size_t>(m_height) +
                    static_cast<std::size_t>(place.y)];
}

GridEntityModel::Cell& GridEntityModel::GetOrCreateCell(GridIndex index) {
    if (!FindCell(index)) GrowToHold(index);
    Cell& cell = const_cast<Cell&>(*FindCell(index));
    cell.exists = true;
    return cell;
}

void GridEntityModel::GrowToHold(GridIndex index) {
    GridIndex low = index;
    GridIndex high = index;
    // An empty grid has no corner that means anything, so the rectangle starts as the new cell
    // alone.
    if (!m_cells.empty()) {
        low = {std::min(index.x, m_corner.x), std::min(index.y, m_corner.y)};
        high = {std::max(index.x, m_corner.x + m_width - 1), std::max(index.y, m_corner.y + m_height - 1)};
    }
    // Inclusive bounds, hence the 1; 64 bits keep the difference of two far-apart coordinates from
    // wrapping. A 10 by 8 grid at (0, 0) that must hold (-2, 3) spans -2 to 9 and 0 to 7, so it
    // becomes 12 by 8.
    const std::int64_t width = std::int64_t{high.x} - low.x + 1;
    const std::int64_t height = std::int64_t{high.y} - low.y + 1;
    // Checked before anything is allocated or changed, so the grid is still intact after the
    // throw.
    if (width * height > k_maximumCells) {
        throw std::out_of_range(fmt::format("cell {} lies too far from the rest of the board", index.ToString()));
    }

    std::vector<Cell> cells(static_cast<std::size_t>(width * height));
    for (std::size_t i = 0; i < m_cells.size(); ++i) {
        // IndexOfCell still uses the old corner and height, so the members may change only after
        // this loop. In the example above, the cell at (0, 0) goes from position 0 to 2 * 8 + 0 =
        // 16.
        const CoordinateOffset place = IndexOfCell(i) - low;
        cells[static_cast<std::size_t>(place.x * height + place.y)] = std::move(m_cells[i]);
    }
    m_cells = std::move(cells);
    m_corner = low;
    m_width = static_cast<std::int32_t>(width);
    m_height = static_cast<std::int32_t>(height);
}

std::size_t MappedGridEntities::Position(GridIndex index) const {
    // Unlike the model's grid, this one starts at (0, 0) and has a fixed size, so the constructor
    // throws as well if a given entity covers a cell outside it.
    if (index.x < 0 || index.y < 0 || index.x >= m_width || index.y >= m_height) {
        throw std::out_of_range(fmt::format("cell {} lies off the board", index.ToString()));
    }
    return static_cast<std::size_t>(index.x) * static_cast<std::size_t>(m_height) + static_cast<std::size_t>(index.y);
}

}  // namespace Velmora::Grid
