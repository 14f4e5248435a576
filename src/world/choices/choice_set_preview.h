#pragma once

#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "world/model/world_model.h"

namespace Velmora {

// What each choice of a group of places would show there, and what stands there now.
class ChoiceSetPreview {
public:
    static constexpr const char* k_originalResources = "Original";

    struct EntityResource {
        std::string entityID;
        std::string resourceID;
        bool operator==(const EntityResource&) const = default;
    };

    explicit ChoiceSetPreview(std::string nodeGroupID_) : nodeGroupID(std::move(nodeGroupID_)) {}
    const std::string nodeGroupID;

    void StoreOriginalChoice(const WorldEntityModel& entity) {
        AddChoice(k_originalResources, entity.id, entity.resourceID);
    }
    void AddChoice(const std::string& choiceID, const std::string& entityID, const std::string& resourceID) {
        m_choiceSetsPreviewResources[choiceID].push_back({entityID, resourceID});
    }
    // Empty, with an error in the log, for a choice that isn't offered here.
    std::vector<EntityResource> GetChoiceResourceList(const std::string& choiceID) const;
    std::vector<EntityResource> GetOriginalResources() const;

private:
    engine::OrderedMap<std::string, std::vector<EntityResource>> m_choiceSetsPreviewResources;
};

}  // namespace Velmora
