#pragma once

#include <atomic>
#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include <boost/container/small_vector.hpp>
#include <boost/smart_ptr/intrusive_ptr.hpp>

#include "board/model/grid_index.h"
#include "board/model/shared_text.h"
#include "core/utils/numeric_id.h"

namespace Velmora::Grid {

class GridEntity;
class GridEntityBlock;
class GridEntityData;
class GridEntityModel;

void intrusive_ptr_add_ref(const GridEntity* entity);
void intrusive_ptr_release(const GridEntity* entity);

// Most entities cover one cell.
using GridIndexList = boost::container::small_vector<GridIndex, 2>;

// One thing on the board: a floor tile, a token, a cage, a spawner. What it does follows from its template and its
// properties; it only knows which cells it covers. Two entities with the same id are the same thing at different
// times: every step of the board has its own copies.
class GridEntity {
public:
    NumericID ID() const { return m_id; }
    SharedText GridEntityTemplateID() const { return m_templateID; }
    // The first is its origin.
    std::span<const GridIndex> GridIndices() const { return {m_gridIndices.data(), m_gridIndices.size()}; }
    GridIndex Origin() const { return m_gridIndices.front(); }
    bool MultiCell() const { return m_gridIndices.size() > 1; }

    bool Covers(GridIndex index) const;
    bool IntersectsOther(const GridEntity& other) const;

    void AddGridIndex(GridIndex index) { m_gridIndices.push_back(index); }
    void RemoveGridIndex(GridIndex index);
    // Takes over the template; the model's TransformEntity sees to the properties.
    void Transform(const GridEntityData& transformData);

    // "Token 12 (3, 4)"
    std::string ToString() const;
    bool operator==(const GridEntity& other) const { return m_id == other.m_id; }

private:
    friend class GridEntityModel;
    friend class GridEntityBlock;
    friend void intrusive_ptr_add_ref(const GridEntity* entity);
    friend void intrusive_ptr_release(const GridEntity* entity);

    GridEntity(NumericID id, SharedText templateID, std::span<const GridIndex> gridIndices)
        : m_id(id), m_templateID(templateID), m_gridIndices(gridIndices.begin(), gridIndices.end()) {}
    GridEntity(const GridEntity&) = default;

    NumericID m_id;
    SharedText m_templateID;
    GridIndexList m_gridIndices;
    GridEntityBlock* m_block = nullptr;
};

// The memory that a board's entities share, so that copying a board takes one allocation. It lives as long as anybody
// holds on to one of them.
class GridEntityBlock {
public:
    // A new entity on its own.
    static boost::intrusive_ptr<GridEntity> Create(NumericID id, SharedText templateID,
                                                   std::span<const GridIndex> gridIndices);
    // Room for as many copies as given. The caller holds the block until it has taken hold of the copies.
    static boost::intrusive_ptr<GridEntityBlock> Reserve(std::size_t capacity);
    GridEntity* AddCopy(const GridEntity& entity);

private:
    friend void intrusive_ptr_add_ref(const GridEntityBlock* block) {
        block->m_users.fetch_add(1, std::memory_order_relaxed);
    }
    friend void intrusive_ptr_release(const GridEntityBlock* block) {
        if (block->m_users.fetch_sub(1, std::memory_order_acq_rel) == 1) Free(block);
    }
    static void Free(const GridEntityBlock* block);
    GridEntity* Room() const;

    mutable std::atomic<std::uint32_t> m_users = 0;
    std::uint32_t m_count = 0;
};

// Keeps an entity alive beyond the board that it belongs to, as records do.
using GridEntityPtr = boost::intrusive_ptr<const GridEntity>;
// What lookups return. In the order in which the entities were found.
using GridEntityList = std::vector<const GridEntity*>;

// Both absent, or the same entity.
inline bool AreSameEntity(const GridEntity* a, const GridEntity* b) { return a == b || (a && b && *a == *b); }

// An entity and the cell of it that is meant.
struct GridEntityWithIndex {
    GridEntityPtr Entity;
    GridIndex Index;

    GridEntityWithIndex() = default;
    GridEntityWithIndex(const GridEntity* entity, GridIndex index) : Entity(entity), Index(index) {}
    bool operator==(const GridEntityWithIndex& other) const {
        return AreSameEntity(Entity.get(), other.Entity.get()) && Index == other.Index;
    }
};

// Makes the entities of a scene's boards; each gets an id of its own, counting up.
class GridEntityFactory {
public:
    boost::intrusive_ptr<GridEntity> CreateGridEntity(SharedText templateID,
                                                      std::span<const GridIndex> gridIndices = {});
    // Takes over template and cells. Properties are the model's: see GridRuleUtils::CreateGridEntity.
    boost::intrusive_ptr<GridEntity> CreateGridEntity(const GridEntityData& entityData);

private:
    NumericIDGenerator m_numericIDGenerator;
};

}  // namespace Velmora::Grid
