/*
 * Keeps board entities in reference-counted blocks of memory. A block is one allocation, a header
 * with its entities behind it, and pointers to an entity are counted on its block, so holding one
 * entity keeps all its neighbours alive too. Reserve makes the room, AddCopy fills it from the
 * front, and Free runs when the last holder lets go.
 */
#include "board/model/grid_entity.h"

#include <algorithm>
#include <new>

#include <fmt/format.h>

#include "board/model/grid_entity_data.h"

namespace Velmora::Grid {

bool GridEntity::Covers(GridIndex index) const {
    return std::find(m_gridIndices.begin(), m_gridIndices.end(), index) != m_gridIndices.end();
}

bool GridEntity::IntersectsOther(const GridEntity& other) const {
    return std::any_of(m_gridIndices.begin(), m_gridIndices.end(),
                       [&](GridIndex index) { return other.Covers(index); });
}

// The other cells keep their order, so removing the first makes the next one the origin: (3, 4),
// (3, 5) without (3, 4) has its origin at (3, 5).
void GridEntity::RemoveGridIndex(GridIndex index) {
    const auto found = std::find(m_gridIndices.begin(), m_gridIndices.end(), index);
    if (found != m_gridIndices.end()) m_gridIndices.erase(found);
}

void GridEntity::Transform(const GridEntityData& transformData) { m_templateID = transformData.TemplateID(); }

std::string GridEntity::ToString() const {
    // Origin() needs a cell, and AddEntity prints entities that have none.
    return fmt::format("{} {} {}", m_templateID, m_id.ToString(), m_gridIndices.empty() ? "" : Origin().ToString());
}

// The entities lie right behind the block itself.
static_assert(sizeof(GridEntityBlock) % alignof(GridEntity) == 0);

GridEntity* GridEntityBlock::Room() const {
    return reinterpret_cast<GridEntity*>(const_cast<GridEntityBlock*>(this) + 1);
}

boost::intrusive_ptr<GridEntityBlock> GridEntityBlock::Reserve(std::size_t capacity) {
    void* memory = ::operator new(sizeof(GridEntityBlock) + capacity * sizeof(GridEntity));
    return new (memory) GridEntityBlock;
}

boost::intrusive_ptr<GridEntity> GridEntityBlock::Create(NumericID id, SharedText templateID,
                                                         std::span<const GridIndex> gridIndices) {
    // The temporary pointer from Reserve holds the block until the returned pointer has counted
    // itself, so the count goes 1, 2, 1 and the block isn't freed in between.
    return Reserve(1)->AddCopy(GridEntity(id, templateID, gridIndices));
}

GridEntity* GridEntityBlock::AddCopy(const GridEntity& entity) {
    // Nothing here checks the capacity: the caller must not add more copies than it reserved.
    GridEntity* copy = new (Room() + m_count) GridEntity(entity);
    // The copy constructor took over the source's block; without this line, holders of the copy
    // would be counted there.
    copy->m_block = this;
    ++m_count;
    return copy;
}

void GridEntityBlock::Free(const GridEntityBlock* block) {
    // Destroys the entities that were built, not the whole capacity, and does so while the header
    // with the count still exists.
    std::destroy_n(block->Room(), block->m_count);
    block->~GridEntityBlock();
    ::operator delete(const_cast<GridEntityBlock*>(block));
}

void intrusive_ptr_add_ref(const GridEntity* entity) { intrusive_ptr_add_ref(entity->m_block); }
void intrusive_ptr_release(const GridEntity* entity) { intrusive_ptr_release(entity->m_block); }

boost::intrusive_ptr<GridEntity> GridEntityFactory::CreateGridEntity(SharedText templateID,
                                                                     std::span<const GridIndex> gridIndices) {
    return GridEntityBlock::Create(m_numericIDGenerator.GenerateID(), templateID, gridIndices);
}

boost::intrusive_ptr<GridEntity> GridEntityFactory::CreateGridEntity(const GridEntityData& entityData) {
    return CreateGridEntity(entityData.TemplateID(), entityData.GridIndices());
}

}  // namespace Velmora::Grid
