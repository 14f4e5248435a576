/*
 * Keeps the tree of places together with an index from id to entity, through which lookups and
 * changes go. The index holds plain pointers into the vectors of the tree, so it has to be built
 * anew whenever entities are copied or added. Changing a resource leaves every entity where it is
 * and needs no new index.
 */
#include "world/model/world_model.h"

namespace Velmora {

WorldEntityModel WorldModel::WorldEntityModel::CopyModelDataWithoutChildren() const {
    return {id, resourceID, parentNode, position, viewInfo, {}};
}

// A copied index would still point into the other world's entities, so only the tree and the grid
// are copied.
WorldModel::WorldModel(const WorldModel& other)
    : m_entityModels(other.m_entityModels), m_imageGridModel(other.m_imageGridModel) {
    Index();
}

WorldModel& WorldModel::operator=(const WorldModel& other) {
    m_entityModels = other.m_entityModels;
    m_imageGridModel = other.m_imageGridModel;
    Index();
    return *this;
}

void WorldModel::Index() {
    m_index.clear();
    const auto enter = [this](auto& self, std::vector<WorldEntityModel>& entities, const std::string& parent) -> void {
        for (WorldEntityModel& entity : entities) {
            // The parent's id is taken from the nesting and replaces whatever the data said.
            entity.parentNode = parent;
            // With a duplicate id the first entity stays in the index.
            m_index.try_emplace(entity.id, &entity);
            self(self, entity.children, entity.id);
        }
    };
    enter(enter, m_entityModels, "");
}

WorldEntityModel* WorldModel::TryGetEntity(const std::string& entityID) {
    const auto found = m_index.find(entityID);
    return found == m_index.end() ? nullptr : found->second;
}

const WorldEntityModel* WorldModel::TryGetEntity(const std::string& entityID) const {
    return const_cast<WorldModel*>(this)->TryGetEntity(entityID);
}

bool WorldModel::UpdateEntityResource(const std::string& entityID, const std::string& resourceID) {
    WorldEntityModel* entity = TryGetEntity(entityID);
    if (entity) entity->resourceID = resourceID;
    return entity != nullptr;
}

bool WorldModel::ResetEntityToEmptyEntity(const std::string& entityID) {
    return UpdateEntityResource(entityID, k_defaultResourceID);
}

bool WorldModel::CreateEntity(WorldEntityModel entity, const std::string& parentEntityID) {
    WorldEntityModel* parent = TryGetEntity(parentEntityID);
    if (!parent) return false;
    parent->children.push_back(std::move(entity));
    Index();  // siblings may have moved
    return true;
}

}  // namespace Velmora
