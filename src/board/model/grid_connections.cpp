/*
 * Finds neighbouring cells whose entities share a match category and cuts the board into groups of
 * such cells. GridConnections compares neighbours and stores the result for both cells of a pair.
 * GridConnectionsGrouped builds a new GridConnections for each question, collects cells by
 * flooding along the connections or by category, and passes either result to BuildConnectionData,
 * which cuts out one ConnectionMap per group. One of the two Generate methods must have run before
 * Connections or MappedGridEntities is called, as both read from that stored GridConnections.
 */
#include "board/model/grid_connections.h"

#include <algorithm>
#include <limits>
#include <unordered_map>

namespace Velmora::Grid {

namespace {

// Each pair of neighbours is looked at once: of two opposite directions only the first counts.
std::vector<Direction> DirectionsToTest(const IGridLayout& layout) {
    std::vector<Direction> directions;
    for (const Direction direction : layout.AdjacencyDirections()) {
        const Direction inverse = GridLayoutUtils::InverseDirection(layout, direction);
        // With the order Right, Up, Left, Down this keeps Right and Up: when Left and Down come,
        // their opposites are already in the list.
        if (std::find(directions.begin(), directions.end(), inverse) == directions.end())
            directions.push_back(direction);
    }
    return directions;
}

}  // namespace

GridConnections::GridConnections(const GridEntityList& entities, const IGridLayout& layout,
                                 const GridEntityPropertyModel& propertyModel)
    : m_layout(layout),
      m_matchCategories(propertyModel.GetTracker<SharedText>(GridEntityPropertyType::MatchCategory)),
      m_mappedGridEntities(layout, entities),
      m_connections(layout.Width(), layout.Height()) {
    const std::vector<Direction> directions = DirectionsToTest(layout);
    for (const GridEntity* entity : entities) {
        for (const GridIndex index : entity->GridIndices()) PopulateConnectionsForGridIndex(index, *entity, directions);
    }
}

void GridConnections::PopulateConnectionsForGridIndex(GridIndex index, const GridEntity& entity,
                                                      const std::vector<Direction>& directions) {
    for (const Direction direction : directions) {
        GridIndex neighbour;
        if (!m_layout.TryGetAdjacentGridIndexInDirection(index, direction, neighbour)) continue;
        if (!CompareEntities(&entity, m_mappedGridEntities.At(neighbour))) continue;
        SetConnectionForGridIndex(index, direction);
        // The pair isn't looked at again from the neighbour's side, so its half of the connection
        // must be set here.
        SetConnectionForGridIndex(neighbour, GridLayoutUtils::InverseDirection(m_layout, direction));
    }
}

void GridConnections::SetConnectionForGridIndex(GridIndex index, Direction direction) {
    CellConnections& cell = m_connections[index];
    // Set together with the first direction, so a present cell has at least one connection here.
    cell.isPresent = true;
    cell.connections.Set(direction);
}

bool GridConnections::CompareEntities(const GridEntity* lhs, const GridEntity* rhs) const {
    // A missing entity on either side, or a missing tracker, means no connection.
    return lhs && rhs && m_matchCategories && m_matchCategories->AreValuesEqual(lhs->ID(), rhs->ID());
}

void GridConnectionsGrouped::GenerateGridConnections(const GridEntityList& entities,
                                                     const GridEntityPropertyModel& propertyModel) {
    m_gridConnectionData.emplace(entities, m_layout, propertyModel);
    std::vector<Group> groups;
    CellTable<char> visited(m_layout.Width(), m_layout.Height());
    for (const GridIndex index : m_layout.GridIndices()) {
        // Skips cells without an equal neighbour and those that an earlier flood has already put
        // into a group.
        if (!Connections()[index].isPresent || visited[index]) continue;
        // The flood doesn't follow Left from its first cell. This relies on GridIndices giving a
        // left neighbour before the cell itself: a connected one would then have flooded into this
        // cell already, and it would be visited.
        PopulateGroupedConnections(index, Direction::Left, groups.emplace_back(), visited);
    }
    BuildConnectionData(propertyModel, groups);
}

void GridConnectionsGrouped::PopulateGroupedConnections(GridIndex entry, Direction from, Group& group,
                                                        CellTable<char>& visited) const {
    // A cell can be reached in several ways, as in a block of two by two. The mark, set before
    // going on, keeps it from being added twice and ends the recursion.
    if (visited[entry]) return;
    visited[entry] = true;
    group.push_back(entry);
    for (const Direction direction : m_layout.AdjacencyDirections()) {
        if (direction == from || !Connections()[entry].connections.Get(direction)) continue;
        // Connections are set only towards neighbours that the layout has found, so the target
        // needs no bounds check.
        PopulateGroupedConnections(entry + m_layout.GetCoordinateOffsetFromDirection(direction),
                                   GridLayoutUtils::InverseDirection(m_layout, direction), group, visited);
    }
}

void GridConnectionsGrouped::GenerateDistributedGridConnections(const GridEntityList& entities,
                                                                const GridEntityPropertyModel& propertyModel) {
    m_gridConnectionData.emplace(entities, m_layout, propertyModel);
    std::vector<Group> groups;
    std::vector<SharedText> categories;
    for (const GridEntity* entity : entities) {
        const auto category = propertyModel.TryGet<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID());
        if (!category) continue;
        const auto known = std::find(categories.begin(), categories.end(), *category);
        // Taken before push_back, which may invalidate the iterator. For a new category it equals
        // the old size, which is the index of the group added below; both lists must grow together
        // for this to hold.
        const auto position = static_cast<std::size_t>(known - categories.begin());
        if (known == categories.end()) {
            categories.push_back(*category);
            groups.emplace_back();
        }
        const auto cells = entity->GridIndices();
        groups[position].insert(groups[position].end(), cells.begin(), cells.end());
    }
    BuildConnectionData(propertyModel, groups);
}

void GridConnectionsGrouped::BuildConnectionData(const GridEntityPropertyModel& propertyModel,
                                                 const std::vector<Group>& groups) {
    // Maps from the previous question are dropped here, so references to them must not be kept
    // across a Generate call.
    m_mappedConnections.clear();
    for (const Group& group : groups) {
        GridIndex low{std::numeric_limits<std::int32_t>::max(), std::numeric_limits<std::int32_t>::max()};
        GridIndex high;
        for (const GridIndex index : group) {
            low = {std::min(low.x, index.x), std::min(low.y, index.y)};
            high = {std::max(high.x, index.x), std::max(high.y, index.y)};
        }
        ConnectionMap& map = m_mappedConnections.emplace_back();
        map.origin = low;
        // Both edges count. Cells (2, 3), (3, 3) and (3, 4) give the origin (2, 3), a width and
        // height of 2 and a count of 3; the table's entry (0, 1) stays absent.
        map.width = high.x - low.x + 1;
        map.height = high.y - low.y + 1;
        map.count = static_cast<std::int32_t>(group.size());
        map.connections = CellTable<CellConnections>(map.width, map.height);
        const GridEntity* first = nullptr;
        for (const GridIndex index : group) {
            // Marked present whatever its connections, since a group made by category may hold
            // cells that connect to nothing.
            map.connections(index.x - low.x, index.y - low.y) = {Connections()[index].connections, true};
            if (!first) first = MappedGridEntities().At(index);
        }
        // A group shares one category, so its first mapped entity is enough to name it.
        if (first) map.category = propertyModel.Get<SharedText>(GridEntityPropertyType::MatchCategory, first->ID());
    }
}

}  // namespace Velmora::Grid
