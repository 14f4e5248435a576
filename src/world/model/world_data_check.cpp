/*
 * Follows the ids by which the world's tree, its first-day data and the choice libraries refer to
 * each other, and writes down each one that leads nowhere. The public checks can be called in any
 * order, because they only read the data and append to one shared list of problems. Nearly all
 * findings go through Expect; duplicates and unequal counts are worded where they are found. No
 * check stops at its first finding, so one run shows everything that it can compare.
 */
#include "world/model/world_data_check.h"

#include <algorithm>

#include <fmt/format.h>

#include "world/model/world_builder_library_provider.h"
#include "world/model/world_content.h"
#include "world/model/world_model.h"
#include "world/model/world_model_loader.h"

namespace Velmora {

using Files = WorldBuilderLibraryProvider;

// The caller does the lookup and passes its result; a pointer from TryGet counts as true when it
// isn't null. A group "Gate" that names an unknown node "Gate_1" gives:
// WORLD/NodeGroupLibrary.json: Gate: there is no entity "Gate_1".
void WorldDataCheck::Expect(bool isThere, const char* file, const std::string& place, const char* kind,
                            const std::string& id) {
    if (!isThere) m_problems.push_back(fmt::format("{}: {}: there is no {} \"{}\"", file, place, kind, id));
}

bool WorldDataCheck::HasEntity(const std::string& id) const { return m_world.TryGetEntity(id) != nullptr; }

bool WorldDataCheck::HasResource(const std::string& id) const {
    return m_libraries.ResourceDataLibrary.resourceData.TryGet(id) != nullptr;
}

// A choice exists here only if some choice set offers it. An entry in the option library that no
// set names doesn't count.
bool WorldDataCheck::HasChoice(const std::string& id) const {
    return std::ranges::any_of(m_libraries.ChoiceSetLibrary.entries,
                               [&id](const auto& choiceSet) { return choiceSet.Choices.TryGet(id) != nullptr; });
}

void WorldDataCheck::CheckWorld(const WorldEntityData& firstDay) {
    std::set<std::string> seen;
    m_world.ForEach([&](const WorldEntityModel& entity) {
        // The index of WorldModel keeps only the first entity with an id, so changes by id would
        // never reach the second one. ForEach walks the tree itself and therefore meets both.
        if (!seen.insert(entity.id).second) {
            m_problems.push_back(fmt::format("{}: the entity \"{}\" stands there twice",
                                             WorldModelLoader::k_worldModelVirtualFilename, entity.id));
        }
        Expect(HasResource(entity.resourceID), WorldModelLoader::k_worldModelVirtualFilename, entity.id, "resource",
               entity.resourceID);
    });
    // Gives "WORLD/World_DATA.json", so that problems of the first day are reported under the file
    // that holds them.
    const std::string file =
        WorldModelLoader::ConvertWorldLocationToWorldDataLocation(WorldModelLoader::k_worldModelVirtualFilename);
    // Both maps lead from an entity to a resource, so one loop serves them. The entity's id is
    // also the place named in the report, as the entries have no other name.
    for (const auto* map : {&firstDay.StartLocationData, &firstDay.EmptyLocationData}) {
        for (const auto& [entityID, resourceID] : *map) {
            Expect(HasEntity(entityID), file.c_str(), entityID, "entity", entityID);
            Expect(HasResource(resourceID), file.c_str(), entityID, "resource", resourceID);
        }
    }
}

void WorldDataCheck::CheckSortingLayers(const std::vector<std::string>& layers) {
    m_world.ForEach([&](const WorldEntityModel& entity) {
        // An entity without view information names no layer, so there is nothing to compare.
        if (!entity.viewInfo) return;
        const std::string& layer = entity.viewInfo->sortingLayer;
        Expect(std::ranges::find(layers, layer) != layers.end(), WorldModelLoader::k_worldModelVirtualFilename,
               entity.id, "sorting layer", layer);
    });
}

// The order of these calls only decides the order of the problems in the list; none of them uses
// what another found.
void WorldDataCheck::CheckChoices() {
    CheckResources();
    CheckOptions();
    CheckNodeGroups();
    CheckCollectionsAndConditions();
    CheckSelectionInformation();
}

void WorldDataCheck::CheckResources() {
    // The path is built from resourceID, while the report below names the entry by its dataID,
    // under which it can be found in the JSON file.
    const auto artOf = [](const WorldBuilderResourceData& resource) {
        return fmt::format("WORLD/ASSETS/PLOTS/{}.prefab", resource.resourceID);
    };
    const auto& resources = m_libraries.ResourceDataLibrary.resourceData;
    // Content without any pictures is used by tools and tests.
    if (std::ranges::none_of(resources, [&](const auto& resource) { return m_content.Exists(artOf(resource)); }))
        return;
    // Reached only when at least one picture exists; from then on each missing one is reported.
    for (const auto& resource : resources) {
        const std::string art = artOf(resource);
        Expect(m_content.Exists(art), Files::k_resourceDataLibraryJSONVirtualFile, resource.dataID, "file", art);
    }
}

// Follows the chain from a choice to what is shown: a choice's id must be that of an option, the
// option lists node options, and each of these names a resource. Each link is checked by itself,
// so a break in one doesn't hide a break in another.
void WorldDataCheck::CheckOptions() {
    for (const auto& option : m_libraries.NodeOptionLibrary.optionData) {
        Expect(HasResource(option.worldBuilderResourceDataID), Files::k_nodeOptionLibraryVirtualFile,
               option.nodeOptionID, "resource", option.worldBuilderResourceDataID);
    }
    for (const auto& option : m_libraries.OptionLibrary.Options) {
        for (const std::string& nodeOption : option.worldBuilderNodeIDList) {
            Expect(m_libraries.NodeOptionLibrary.optionData.TryGet(nodeOption), Files::k_optionLibraryVirtualFile,
                   option.optionID, "node option", nodeOption);
        }
    }
    for (const auto& choiceSet : m_libraries.ChoiceSetLibrary.entries) {
        for (const auto& choice : choiceSet.Choices) {
            // A choice "Oak" in the set "Trees" is reported at "Trees.Oak", since the same choice
            // may stand in several sets.
            const std::string place = choiceSet.ChoiceSetID + "." + choice.ChoiceID;
            Expect(m_libraries.OptionLibrary.Options.TryGet(choice.ChoiceID), Files::k_choiceSetLibraryVirtualFileName,
                   place, "option", choice.ChoiceID);
            // The list must have an entry even for a choice that costs nothing: a Quantity of 0
            // passes, an empty list doesn't.
            Expect(!choice.Cost.empty(), Files::k_choiceSetLibraryVirtualFileName, place, "cost of", choice.ChoiceID);
        }
    }
}

void WorldDataCheck::CheckNodeGroups() {
    constexpr const char* file = Files::k_nodeGroupLibraryVirtualFileName;
    for (const auto& group : m_libraries.NodeGroupLibrary.entries) {
        for (const std::string& node : group.Nodes) {
            Expect(HasEntity(node), file, group.NodeGroupID, "entity", node);
        }
        const auto* choiceSet = m_libraries.ChoiceSetLibrary.entries.TryGet(group.ChoiceSetID);
        Expect(choiceSet, file, group.NodeGroupID, "choice set", group.ChoiceSetID);
        // Without the set there are no choices to compare with the group, and its absence has just
        // been reported.
        if (!choiceSet) continue;
        for (const auto& choice : choiceSet->Choices) {
            const auto* option = m_libraries.OptionLibrary.Options.TryGet(choice.ChoiceID);
            // An option must list as many node options as the group has nodes: 3 nodes and an
            // option with 2 give a problem. An unknown option is passed over here because
            // CheckOptions already reports it.
            if (!option || option->worldBuilderNodeIDList.size() == group.Nodes.size()) continue;
            m_problems.push_back(fmt::format("{}: {}: the group has {} nodes, but the option \"{}\" has {}", file,
                                             group.NodeGroupID, group.Nodes.size(), choice.ChoiceID,
                                             option->worldBuilderNodeIDList.size()));
        }
    }
}

void WorldDataCheck::CheckCollectionsAndConditions() {
    const auto& collections = m_libraries.ChoiceCollectionLibrary.entries;
    for (const auto& collection : collections) {
        for (const auto& member : collection.Members) {
            Expect(HasChoice(member.ChoiceID), Files::k_choiceCollectionLibraryVirtualFileName, collection.ID, "choice",
                   member.ChoiceID);
        }
    }
    for (const auto& container : m_libraries.ChoiceRawPrerequisiteLibrary.entries) {
        // The id may be that of a collection or of a single choice; it is a problem only when it
        // is neither.
        Expect(collections.TryGet(container.ID) || HasChoice(container.ID),
               Files::k_choicePrerequisuteLibraryVirtualFileName, "entries", "choice or collection", container.ID);
    }
}

void WorldDataCheck::CheckSelectionInformation() {
    constexpr const char* file = Files::k_choiceSelectionInformationLibraryVirtualFileName;
    const auto& information = m_libraries.ChoiceSelectionInformationLibrary;
    const auto& groups = m_libraries.NodeGroupLibrary.entries;
    for (const auto& icon : information.IconData) {
        Expect(groups.TryGet(icon.NodeGroupID), file, "IconData", "node group", icon.NodeGroupID);
        // Each icon needs a camera position for the same group. The reverse isn't asked: a
        // position without an icon passes as long as its group exists.
        Expect(information.RedeployCameraPositions.TryGet(icon.NodeGroupID), file, "RedeployCameraPositions",
               "entry for", icon.NodeGroupID);
    }
    for (const auto& position : information.RedeployCameraPositions) {
        Expect(groups.TryGet(position.NodeGroupID), file, "RedeployCameraPositions", "node group",
               position.NodeGroupID);
    }
    for (const auto& position : information.CollectionCameraPositions) {
        Expect(m_libraries.ChoiceCollectionLibrary.entries.TryGet(position.ChoiceCollectionID), file,
               "CollectionCameraPositions", "collection", position.ChoiceCollectionID);
    }
}

}  // namespace Velmora
