#pragma once

#include <cstdint>
#include <vector>

#include "board/model/direction.h"
#include "board/model/grid_entity_model.h"
#include "board/model/grid_layout.h"

namespace Velmora::Grid {

// A table with an entry for each cell of a rectangle.
template <class T>
class CellTable {
public:
    CellTable() = default;
    CellTable(std::int32_t width, std::int32_t height)
        : m_height(height), m_entries(static_cast<std::size_t>(width) * static_cast<std::size_t>(height)) {}
    T& operator()(std::int32_t x, std::int32_t y) { return m_entries[Position(x, y)]; }
    const T& operator()(std::int32_t x, std::int32_t y) const { return m_entries[Position(x, y)]; }
    T& operator[](GridIndex index) { return (*this)(index.x, index.y); }
    const T& operator[](GridIndex index) const { return (*this)(index.x, index.y); }

private:
    std::size_t Position(std::int32_t x, std::int32_t y) const {
        return static_cast<std::size_t>(x) * static_cast<std::size_t>(m_height) + static_cast<std::size_t>(y);
    }
    std::int32_t m_height = 0;
    std::vector<T> m_entries;
};

// How a cell connects; a cell that isn't part of what is asked about is absent.
struct CellConnections {
    ConnectionData connections;
    bool isPresent = false;
};

// Which neighbouring cells hold entities of the same colour: for each cell the directions in which it connects.
class GridConnections {
public:
    // The entities must lie on the board; where several share a cell, the last one counts.
    GridConnections(const GridEntityList& entities, const IGridLayout& layout,
                    const GridEntityPropertyModel& propertyModel);

    // Cells without any connection are absent.
    const CellTable<CellConnections>& Connections() const { return m_connections; }
    const Grid::MappedGridEntities& MappedGridEntities() const { return m_mappedGridEntities; }

private:
    void PopulateConnectionsForGridIndex(GridIndex index, const GridEntity& entity,
                                         const std::vector<Direction>& directions);
    void SetConnectionForGridIndex(GridIndex index, Direction direction);
    // Two entities without a colour are of the same colour.
    bool CompareEntities(const GridEntity* lhs, const GridEntity* rhs) const;

    const IGridLayout& m_layout;
    const PropertyTracker<SharedText>* m_matchCategories;
    Grid::MappedGridEntities m_mappedGridEntities;
    CellTable<CellConnections> m_connections;
};

// One group of cells of a colour, cut out of the board for laying patterns on it.
struct ConnectionMap {
    GridIndex origin;  // the lower left corner of the group's rectangle
    SharedText category;
    CellTable<CellConnections> connections;  // by offset from the origin; cells outside the group are absent
    std::int32_t count = 0;
    std::int32_t width = 0;
    std::int32_t height = 0;
};

// Cuts the board into groups of the same colour. Made anew for every question.
class GridConnectionsGrouped {
public:
    explicit GridConnectionsGrouped(const IGridLayout& layout) : m_layout(layout) {}

    // Groups cells that are joined through neighbours; cells without such neighbours are left out.
    void GenerateGridConnections(const GridEntityList& entities, const GridEntityPropertyModel& propertyModel);
    // Groups all cells of a colour, joined or not.
    void GenerateDistributedGridConnections(const GridEntityList& entities,
                                            const GridEntityPropertyModel& propertyModel);

    const IGridLayout& Layout() const { return m_layout; }
    const std::vector<ConnectionMap>& MappedConnections() const { return m_mappedConnections; }
    const CellTable<CellConnections>& Connections() const { return m_gridConnectionData->Connections(); }
    const Grid::MappedGridEntities& MappedGridEntities() const { return m_gridConnectionData->MappedGridEntities(); }

private:
    using Group = std::vector<GridIndex>;
    void PopulateGroupedConnections(GridIndex entry, Direction from, Group& group, CellTable<char>& visited) const;
    void BuildConnectionData(const GridEntityPropertyModel& propertyModel, const std::vector<Group>& groups);

    const IGridLayout& m_layout;
    std::vector<ConnectionMap> m_mappedConnections;
    std::optional<GridConnections> m_gridConnectionData;
};

}  // namespace Velmora::Grid
