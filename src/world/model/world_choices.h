#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "progression/raw_prerequisite.h"
#include "world/model/entry_list.h"

// Which choices the places of the world offer, what they cost, and when they may be seen and taken.

namespace Velmora {

struct ChoiceCost {
    std::string CurrencyID;  // an item of the inventory
    int Quantity = 0;

    bool operator==(const ChoiceCost&) const = default;
    DESCRIBE(ChoiceCost, (), CurrencyID, Quantity)
};

struct ChoiceSetChoice {
    std::string ChoiceID;
    std::vector<ChoiceCost> Cost;  // only the first is shown and charged

    bool operator==(const ChoiceSetChoice&) const = default;
    DESCRIBE(ChoiceSetChoice, (), ChoiceID, Cost)
};

// Choices in the order in which they are shown.
struct ChoiceSetLibraryEntry {
    std::string ChoiceSetID;
    EntryList<&ChoiceSetChoice::ChoiceID> Choices;

    DESCRIBE(ChoiceSetLibraryEntry, (), ChoiceSetID, Choices)
};

struct ChoiceSetLibrary {
    EntryList<&ChoiceSetLibraryEntry::ChoiceSetID> entries;

    DESCRIBE(ChoiceSetLibrary, (), entries)
};

// Places that change together. A place that can be changed by itself has a group of its own with the place's id.
struct NodeGroupLibraryEntry {
    std::string NodeGroupID;
    std::vector<std::string> Nodes;
    std::string ChoiceSetID;
    bool NeedsNoTask = false;  // what is won or bought for it can stand there at once

    DESCRIBE(NodeGroupLibraryEntry, (), NodeGroupID, Nodes, ChoiceSetID, NeedsNoTask)
};

struct NodeGroupLibrary {
    EntryList<&NodeGroupLibraryEntry::NodeGroupID> entries;

    // The group that holds this place alone; none for places that only change together with others.
    const NodeGroupLibraryEntry* TryGetNodeGroupEntryFromNode(const std::string& nodeID) const;
    void AfterRead();
    DESCRIBE(NodeGroupLibrary, (), entries)

private:
    std::unordered_map<std::string, std::string> m_nodeNameToNodeGroupDictionary;
};

// Choices of several places that are sold or unlocked together.
struct ChoiceCollection {
    struct MemberInfo {
        std::string ChoiceID;
        DESCRIBE(MemberInfo, (), ChoiceID)
    };
    std::string ID;  // begins with "Collection_"
    std::vector<MemberInfo> Members;

    bool HasChoice(const std::string& choiceID) const;
    DESCRIBE(ChoiceCollection, (), ID, Members)
};

struct ChoiceCollectionLibrary {
    EntryList<&ChoiceCollection::ID> entries;

    // The first that has the choice, or none.
    const ChoiceCollection* TryGetChoiceCollectionFromChoice(const std::string& choiceID) const;
    DESCRIBE(ChoiceCollectionLibrary, (), entries)
};

// When a choice, or every choice of a collection, may be seen and taken. Data spells the first list in its own way.
struct ChoiceRawPrerequisiteContainer {
    std::string ID;
    std::vector<RawPrerequisite> VisbilityPrerequisites;
    std::vector<RawPrerequisite> UnlockPrerequisites;

    DESCRIBE(ChoiceRawPrerequisiteContainer, (), ID, VisbilityPrerequisites, UnlockPrerequisites)
};

struct ChoiceRawPrerequisiteLibrary {
    EntryList<&ChoiceRawPrerequisiteContainer::ID> entries;

    DESCRIBE(ChoiceRawPrerequisiteLibrary, (), entries)
};

// Where a collection's own pictures lie.
struct ChoiceCollectionUtils {
    static constexpr const char* k_collectionPathPrefix = "WORLD/ASSETS/COLLECTIONS/";
    static constexpr const char* k_collectionChoiceBadgePath = "UI/ChoiceBadge.png";
    static constexpr const char* k_collectionIDPrefix = "Collection_";
    static constexpr const char* k_fallbackPackName = "Default";

    // "Collection_Spring_Fair" is the pack "SpringFair".
    static std::string GetPackNameFromCollectionID(const std::string& collectionID);
    static std::string GetCollectionPath(const std::string& collectionID);
    static std::string GetCollectionChoiceBadgeFilePath(const std::string& collectionID);
};

}  // namespace Velmora
