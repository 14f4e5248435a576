#pragma once

#include <cstddef>
#include <iterator>
#include <span>
#include <vector>

#include <boost/container/small_vector.hpp>

#include "board/model/grid_entity.h"
#include "board/model/grid_entity_data.h"
#include "board/model/grid_entity_properties.h"
#include "board/model/grid_layout.h"
#include "board/model/slot_map.h"

namespace Velmora::Grid {

// The entities that cover a cell. Rules take the first one that fits, so the order counts.
using CellEntities = boost::container::small_vector<const GridEntity*, 4>;

// All entities of one board: by id, by cell, and with their properties. Every step of a board copies the model and
// changes the copy. Used by one thread at a time.
class GridEntityModel {
    using Registry = SlotMap<NumericID, boost::intrusive_ptr<GridEntity>>;

public:
    // Walks the entities in the order that the whole board follows.
    class EntityRange {
    public:
        class Iterator {
        public:
            using iterator_category = std::forward_iterator_tag;
            using value_type = const GridEntity*;
            using difference_type = std::ptrdiff_t;
            using pointer = void;
            using reference = const GridEntity*;

            Iterator() = default;
            explicit Iterator(Registry::const_iterator where) : m_where(where) {}
            const GridEntity* operator*() const { return (*m_where).second.get(); }
            Iterator& operator++() {
                ++m_where;
                return *this;
            }
            Iterator operator++(int) { return Iterator(m_where++); }
            bool operator==(const Iterator&) const = default;

        private:
            Registry::const_iterator m_where;
        };

        explicit EntityRange(const Registry& registry) : m_registry(&registry) {}
        Iterator begin() const { return Iterator(m_registry->begin()); }
        Iterator end() const { return Iterator(m_registry->end()); }
        std::size_t size() const { return m_registry->size(); }
        bool empty() const { return m_registry->empty(); }

    private:
        const Registry* m_registry;
    };

    GridEntityModel() = default;
    GridEntityModel(const GridEntityModel& other);
    GridEntityModel& operator=(const GridEntityModel&) = delete;

    EntityRange GridEntities() const { return EntityRange(m_gridEntities); }
    GridEntityPropertyModel& PropertyModel() { return m_propertyModel; }
    const GridEntityPropertyModel& PropertyModel() const { return m_propertyModel; }

    // The entity, or none.
    const GridEntity* Get(NumericID id) const {
        const auto* entity = m_gridEntities.Find(id);
        return entity ? entity->get() : nullptr;
    }
    bool Contains(NumericID id) const { return m_gridEntities.Contains(id); }

    // None when no entity has been there since the model was made or copied.
    const CellEntities* GetEntityListForGridIndex(GridIndex index) const;
    // The same to walk over: without entities it is empty.
    const CellEntities& EntitiesAt(GridIndex index) const;
    // How many cells have a list, and all those cells; for counting over the whole board.
    template <class Visitor>
    void ForEachCell(Visitor visit) const {
        for (std::size_t i = 0; i < m_cells.size(); ++i) {
            if (m_cells[i].exists) visit(IndexOfCell(i), m_cells[i].entities);
        }
    }

    // The entity must cover at least one cell, and its id must be new. Throws otherwise.
    void AddEntity(boost::intrusive_ptr<GridEntity> entity);
    void RemoveEntities(std::span<const NumericID> ids);
    // These pass over ids that are not in the model.
    void RemoveEntity(NumericID id);
    void MoveEntity(NumericID id, CoordinateOffset offset);
    void SpreadEntity(NumericID id, GridIndex index);
    void UnspreadEntity(NumericID id, GridIndex index);
    // Keeps the properties.
    void ChangeTemplate(NumericID id, SharedText templateID);
    // Takes over template and properties; the cells stay.
    void TransformEntity(NumericID id, const GridEntityData& transformData);
    // Sets the properties that are named, and keeps all others.
    void UpdateProperties(NumericID id, const GridEntityData& changed);

    template <class T>
    void SetProperty(GridEntityPropertyType type, NumericID id, T value) {
        m_propertyModel.Set<T>(type, id, value);
    }
    template <class T>
    std::optional<T> TryGetProperty(GridEntityPropertyType type, NumericID id) const {
        return m_propertyModel.TryGet<T>(type, id);
    }
    template <class T>
    T GetProperty(GridEntityPropertyType type, NumericID id) const {
        return m_propertyModel.Get<T>(type, id);
    }

private:
    struct Cell {
        CellEntities entities;
        bool exists = false;
    };
    GridEntity* Find(NumericID id) {
        auto* entity = m_gridEntities.Find(id);
        return entity ? entity->get() : nullptr;
    }
    GridIndex IndexOfCell(std::size_t position) const;
    const Cell* FindCell(GridIndex index) const;
    Cell& GetOrCreateCell(GridIndex index);
    void GrowToHold(GridIndex index);
    void AddToCells(const GridEntity& entity);

    Registry m_gridEntities;
    // The cells of a rectangle that grows as needed, column by column.
    std::vector<Cell> m_cells;
    GridIndex m_corner;
    std::int32_t m_width = 0;
    std::int32_t m_height = 0;
    GridEntityPropertyModel m_propertyModel;
};

// Which entity stands at each cell, out of a chosen few. Where several share a cell, the last one given counts.
class MappedGridEntities {
public:
    template <class Entities>
    MappedGridEntities(std::int32_t width, std::int32_t height, const Entities& entities)
        : m_width(width), m_height(height) {
        m_indexedGridEntities.resize(static_cast<std::size_t>(width) * static_cast<std::size_t>(height));
        m_gridEntities.assign(std::begin(entities), std::end(entities));
        for (const GridEntity* entity : m_gridEntities) {
            for (const GridIndex index : entity->GridIndices()) Set(index, entity);
        }
    }
    template <class Entities>
    MappedGridEntities(const IGridLayout& layout, const Entities& entities)
        : MappedGridEntities(layout.Width(), layout.Height(), entities) {}

    const GridEntityList& GridEntities() const { return m_gridEntities; }
    // None for an empty cell. Throws for a cell off the board.
    const GridEntity* At(GridIndex index) const { return m_indexedGridEntities[Position(index)]; }
    void Set(GridIndex index, const GridEntity* entity) { m_indexedGridEntities[Position(index)] = entity; }

private:
    std::size_t Position(GridIndex index) const;

    std::int32_t m_width;
    std::int32_t m_height;
    std::vector<const GridEntity*> m_indexedGridEntities;
    GridEntityList m_gridEntities;
};

}  // namespace Velmora::Grid
