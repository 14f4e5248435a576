/*
 * Finds the group of a single node and the collection of a choice, and turns a collection's id
 * into the folder of its pictures. The group lookup goes through a dictionary that AfterRead
 * fills, so it finds nothing until that has run.
 */
#include "world/model/world_choices.h"

#include <algorithm>

namespace Velmora {

const NodeGroupLibraryEntry* NodeGroupLibrary::TryGetNodeGroupEntryFromNode(const std::string& nodeID) const {
    const auto found = m_nodeNameToNodeGroupDictionary.find(nodeID);
    return found == m_nodeNameToNodeGroupDictionary.end() ? nullptr : entries.TryGet(found->second);
}

void NodeGroupLibrary::AfterRead() {
    for (const NodeGroupLibraryEntry& group : entries) {
        // A node alone in group "A" and with two others in "B" leads to "A". If two groups hold
        // the same node alone, the later one replaces the earlier.
        if (group.Nodes.size() == 1) m_nodeNameToNodeGroupDictionary[group.Nodes.front()] = group.NodeGroupID;
    }
}

bool ChoiceCollection::HasChoice(const std::string& choiceID) const {
    return std::any_of(Members.begin(), Members.end(),
                       [&choiceID](const MemberInfo& member) { return member.ChoiceID == choiceID; });
}

const ChoiceCollection* ChoiceCollectionLibrary::TryGetChoiceCollectionFromChoice(const std::string& choiceID) const {
    for (const ChoiceCollection& collection : entries) {
        if (collection.HasChoice(choiceID)) return &collection;
    }
    return nullptr;
}

std::string ChoiceCollectionUtils::GetPackNameFromCollectionID(const std::string& collectionID) {
    const std::string_view prefix = k_collectionIDPrefix;
    // "Collection_" by itself leaves nothing to name a pack, so it falls back just like an id
    // without the prefix.
    if (!collectionID.starts_with(prefix) || collectionID.size() == prefix.size()) return k_fallbackPackName;
    std::string name = collectionID.substr(prefix.size());
    std::erase(name, '_');
    return name;
}

std::string ChoiceCollectionUtils::GetCollectionPath(const std::string& collectionID) {
    return k_collectionPathPrefix + GetPackNameFromCollectionID(collectionID) + "/";
}

std::string ChoiceCollectionUtils::GetCollectionChoiceBadgeFilePath(const std::string& collectionID) {
    return GetCollectionPath(collectionID) + k_collectionChoiceBadgePath;
}

}  // namespace Velmora
