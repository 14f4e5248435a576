#pragma once

#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/ordered_map.h"
#include "world/model/image_grid_model.h"
#include "world/model/serializable_vectors.h"

namespace Velmora {

// What each place shows when the story begins ("WORLD/World_DATA.json").
struct WorldEntityData {
    std::string WorldFileName;
    engine::OrderedMap<std::string, std::string> EmptyLocationData;  // entity -> resource while it is empty
    engine::OrderedMap<std::string, std::string> StartLocationData;  // entity -> resource on the first day

    DESCRIBE(WorldEntityData, (), WorldFileName, EmptyLocationData, StartLocationData)
};

// The story's world as a tree of places ("WORLD/World.json"), and what each of them shows at the moment.
// Only WorldBuilderController changes it while the game runs.
class WorldModel {
public:
    static constexpr const char* k_defaultResourceID = "Location";  // an empty place

    struct EntityViewInfo {
        std::string sortingLayer;
        int orderInLayer = 0;

        DESCRIBE(EntityViewInfo, (), sortingLayer, orderInLayer)
    };
    struct WorldEntityModel {
        std::string id;
        std::string resourceID = k_defaultResourceID;
        std::string parentNode;        // the parent's id, empty at the top; set when the world is read
        SerializableVector3 position;  // seen from the parent
        std::optional<EntityViewInfo> viewInfo;
        std::vector<WorldEntityModel> children;

        // For views that show something else than the world does.
        WorldEntityModel CopyModelDataWithoutChildren() const;
        DESCRIBE(WorldEntityModel, (), id, resourceID, parentNode, position, viewInfo, children)
    };

    WorldModel() = default;
    WorldModel(const WorldModel& other);
    WorldModel& operator=(const WorldModel& other);
    WorldModel(WorldModel&&) noexcept = default;
    WorldModel& operator=(WorldModel&&) noexcept = default;

    const std::vector<WorldEntityModel>& EntityModels() const { return m_entityModels; }
    const Velmora::ImageGridModel& ImageGridModel() const { return m_imageGridModel; }
    std::size_t Count() const { return m_index.size(); }

    // None when there is no such entity. Valid until an entity is created.
    WorldEntityModel* TryGetEntity(const std::string& entityID);
    const WorldEntityModel* TryGetEntity(const std::string& entityID) const;
    // These give false, and change nothing, for an entity or parent that isn't there.
    bool UpdateEntityResource(const std::string& entityID, const std::string& resourceID);
    bool ResetEntityToEmptyEntity(const std::string& entityID);
    bool CreateEntity(WorldEntityModel entity, const std::string& parentEntityID);

    // Calls with each entity, parents before their children.
    template <class Function>
    void ForEach(Function function) {
        ForEachIn(m_entityModels, function);
    }
    template <class Function>
    void ForEach(Function function) const {
        ForEachIn(m_entityModels, function);
    }

    void AfterRead() { Index(); }

private:
    template <class Entities, class Function>
    static void ForEachIn(Entities& entities, Function& function) {
        for (auto& entity : entities) {
            function(entity);
            ForEachIn(entity.children, function);
        }
    }
    void Index();

    std::vector<WorldEntityModel> m_entityModels;
    Velmora::ImageGridModel m_imageGridModel;
    std::unordered_map<std::string, WorldEntityModel*> m_index;
    DESCRIBE(WorldModel, (), m_entityModels, m_imageGridModel)
};

using WorldEntityModel = WorldModel::WorldEntityModel;

}  // namespace Velmora
