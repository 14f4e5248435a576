/*
 * Answers lookups by following ids through the libraries: a node group names a choice set, the set
 * lists choices, a choice's id is also its option's id, and the option lists node options that
 * carry the resource. Condition checks go through Judge, which wraps the choice id in a fresh
 * context for the prerequisite provider, and the resulting visibility filters the options and
 * resources handed out. The reverse path starts at an unlockable, gets choice or collection ids
 * from the prerequisite provider and searches for the groups that offer them. The class holds
 * references and caches nothing, so each call walks the libraries again.
 */
#include "world/choices/world_builder_choice_data_provider.h"

#include <algorithm>

#include "progression/parameter_provider.h"
#include "world/choices/world_builder_prerequisite_advisor.h"
#include "world/model/world_builder_library_provider.h"
#include "world/model/world_builder_progression_data_store.h"

namespace Velmora {

// Asks the question in a context that knows which choice it is about.
template <class Question>
auto WorldBuilderChoiceDataProvider::Judge(const std::string& choiceID, Question question) const {
    // The id goes in under k_choiceID so that conditions written with a choice token can be
    // resolved for this choice. Both objects live on this stack frame, so the question must not
    // keep the context's address once it has returned.
    ParameterProvider parameters;
    parameters.TryAddStringParameter(ParameterProvider::k_choiceID, choiceID);
    PrerequisiteEvaluationService context;
    context.AddDependency(parameters);
    return question(context);
}

// Needs both a group entry for the node and a selection saved under the same id. Without a
// progress model nothing counts as built, so the answer is false.
bool WorldBuilderChoiceDataProvider::IsNodeAvailableForEditing(const std::string& nodeID) const {
    if (!m_libraries.NodeGroupLibrary.TryGetNodeGroupEntryFromNode(nodeID)) return false;
    const auto* progress = m_progressionDataStore.GetWorldBuilderProgressModel();
    return progress && progress->CurrentSelected.contains(nodeID);
}

bool WorldBuilderChoiceDataProvider::DoesNodeHaveAvailableChoiceForEditing(const std::string& nodeID) const {
    if (!m_libraries.NodeGroupLibrary.TryGetNodeGroupEntryFromNode(nodeID)) return false;
    // The set is looked up with the node's own id as the group key. A node that belongs to a group
    // but is no key in the group library therefore ends here with false.
    const auto* choiceSet = TryGetChoiceSetInfoForNodeID(nodeID);
    if (!choiceSet) return false;
    // Counts choices that are at least visible, locked ones included. With one visible choice the
    // result is 1 > 1, false; a second one, even if still locked, makes it true.
    return std::count_if(choiceSet->Choices.begin(), choiceSet->Choices.end(), [this](const ChoiceSetChoice& choice) {
               return AreAllChoiceVisibilityOrUnlockPrerequisitesMet(choice.ChoiceID);
           }) > 1;
}

const ChoiceSetLibraryEntry* WorldBuilderChoiceDataProvider::TryGetChoiceSetInfoForNodeID(
    const std::string& nodeGroupID) const {
    const auto* group = m_libraries.NodeGroupLibrary.entries.TryGet(nodeGroupID);
    return group ? m_libraries.ChoiceSetLibrary.entries.TryGet(group->ChoiceSetID) : nullptr;
}

std::vector<ChoiceSetChoice> WorldBuilderChoiceDataProvider::GetChoiceSetChoices(const std::string& nodeGroupID) const {
    const auto* choiceSet = TryGetChoiceSetInfoForNodeID(nodeGroupID);
    if (!choiceSet) return {};
    return {choiceSet->Choices.begin(), choiceSet->Choices.end()};
}

const ChoiceSetChoice* WorldBuilderChoiceDataProvider::TryGetChoiceSetChoice(const std::string& choiceID,
                                                                             const std::string& nodeGroupID) const {
    const auto* choiceSet = TryGetChoiceSetInfoForNodeID(nodeGroupID);
    // The empty check protects the last line, which dereferences begin(). The order of the
    // attempts matters: an exact match wins over an equivalent from another option, and the first
    // choice is the last resort.
    if (!choiceSet || choiceSet->Choices.empty()) return nullptr;
    if (const auto* choice = choiceSet->Choices.TryGet(choiceID)) return choice;
    if (const auto* alternative = GetChoiceSetChoiceFromAnotherOption(choiceID, nodeGroupID)) return alternative;
    return &*choiceSet->Choices.begin();
}

// Two options are related when their node lists share an id. Say choice A lists n1 and n2, and
// option B lists n2: n1 finds no partner, n2 finds B, and B's choice is returned if the first
// group using B's choice set is nodeGroupID.
const ChoiceSetChoice* WorldBuilderChoiceDataProvider::GetChoiceSetChoiceFromAnotherOption(
    const std::string& choiceID, const std::string& nodeGroupID) const {
    const auto& options = m_libraries.OptionLibrary.Options;
    const auto& groups = m_libraries.NodeGroupLibrary.entries;
    const WorldBuilderOption* own = options.TryGet(choiceID);
    if (!own) return nullptr;
    for (const std::string& nodeOption : own->worldBuilderNodeIDList) {
        // The option itself must be left out, since it shares every node with itself and would
        // otherwise be found as its own partner.
        const auto other = std::find_if(options.begin(), options.end(), [&](const WorldBuilderOption& option) {
            const auto& nodes = option.worldBuilderNodeIDList;
            return option.optionID != choiceID && std::find(nodes.begin(), nodes.end(), nodeOption) != nodes.end();
        });
        const auto* choiceSet = other == options.end() ? nullptr : TryGetChoiceSetFromChoice(other->optionID);
        if (!choiceSet) continue;
        const auto group = std::find_if(groups.begin(), groups.end(), [choiceSet](const NodeGroupLibraryEntry& entry) {
            return entry.ChoiceSetID == choiceSet->ChoiceSetID;
        });
        if (group != groups.end() && group->NodeGroupID == nodeGroupID) {
            // Cannot be null here, because the set was found by looking for this very option id.
            return choiceSet->Choices.TryGet(other->optionID);
        }
    }
    return nullptr;
}

const ChoiceSetLibraryEntry* WorldBuilderChoiceDataProvider::TryGetChoiceSetFromChoice(
    const std::string& choiceID) const {
    // A linear search in library order, so when several sets hold the choice, the earliest one
    // decides.
    for (const auto& choiceSet : m_libraries.ChoiceSetLibrary.entries) {
        if (choiceSet.Choices.TryGet(choiceID)) return &choiceSet;
    }
    return nullptr;
}

std::vector<const WorldBuilderOption*> WorldBuilderChoiceDataProvider::GetOptionsForChoiceSet(
    const std::string& choiceSetID, bool overrideLock) const {
    std::vector<const WorldBuilderOption*> options;
    const auto* choiceSet = m_libraries.ChoiceSetLibrary.entries.TryGet(choiceSetID);
    if (!choiceSet) return options;
    for (const ChoiceSetChoice& choice : choiceSet->Choices) {
        const auto* option = m_libraries.OptionLibrary.Options.TryGet(choice.ChoiceID);
        // An override skips the condition check altogether. Choices without an option in the
        // library are dropped either way, so the result can be shorter than the choice set. The
        // pointers refer to library entries and don't own them.
        if (option && (overrideLock || AreAllChoiceVisibilityOrUnlockPrerequisitesMet(choice.ChoiceID))) {
            options.push_back(option);
        }
    }
    return options;
}

std::vector<const WorldBuilderOption*> WorldBuilderChoiceDataProvider::GetOptionsForNode(
    const std::string& nodeID) const {
    const auto* group = m_libraries.NodeGroupLibrary.TryGetNodeGroupEntryFromNode(nodeID);
    // Uses the default overrideLock of false, so hidden choices are left out while visible but
    // locked ones stay in.
    return group ? GetOptionsForChoiceSet(group->ChoiceSetID) : std::vector<const WorldBuilderOption*>{};
}

std::optional<std::string> WorldBuilderChoiceDataProvider::GetResourceIDForChoice(const std::string& nodeGroupID,
                                                                                  const std::string& choiceID,
                                                                                  bool overrideLock) const {
    const auto* choiceSet = TryGetChoiceSetInfoForNodeID(nodeGroupID);
    if (!choiceSet || !choiceSet->Choices.TryGet(choiceID)) return std::nullopt;
    // Rejects hidden choices only. One that is VisibleLocked passes and still yields its resource,
    // so a result doesn't prove that the player may take the choice.
    if (!overrideLock && !AreAllChoiceVisibilityOrUnlockPrerequisitesMet(choiceID)) return std::nullopt;
    const auto* option = m_libraries.OptionLibrary.Options.TryGet(choiceID);
    if (!option) return std::nullopt;
    // The first node option that the library knows decides; ids it doesn't know are skipped. If
    // the list is n1, n2 and only n2 exists, n2's resource is returned.
    for (const std::string& nodeOptionID : option->worldBuilderNodeIDList) {
        if (const auto* nodeOption = m_libraries.NodeOptionLibrary.optionData.TryGet(nodeOptionID)) {
            return nodeOption->worldBuilderResourceDataID;
        }
    }
    return std::nullopt;
}

std::optional<std::string> WorldBuilderChoiceDataProvider::GetResourceOfSelection(
    const std::string& nodeID, const ResourceDeltaEntry& selected) const {
    // A saved resource that still exists is returned as it is, without asking whether the saved
    // choice still offers it.
    if (m_libraries.ResourceDataLibrary.resourceData.TryGet(selected.ResourceDataID)) return selected.ResourceDataID;
    const auto* choice = TryGetChoiceSetChoice(selected.ChoiceID, nodeID);
    // Locks are overridden because this is about something already selected: a place must not lose
    // its look when the choice's conditions no longer hold.
    return choice ? GetResourceIDForChoice(nodeID, choice->ChoiceID, true) : std::nullopt;
}

const ChoiceCollection* WorldBuilderChoiceDataProvider::TryGetChoiceCollectionForChoice(
    const std::string& choiceID) const {
    return m_libraries.ChoiceCollectionLibrary.TryGetChoiceCollectionFromChoice(choiceID);
}

// Derived from the visibility, so either set of conditions is enough: met unlock conditions make a
// choice visible even when its visibility conditions fail.
bool WorldBuilderChoiceDataProvider::AreAllChoiceVisibilityOrUnlockPrerequisitesMet(const std::string& choiceID) const {
    return GetChoiceVisibility(choiceID) != WorldBuilderChoiceVisibility::NotVisible;
}

bool WorldBuilderChoiceDataProvider::AreAllChoiceUnlockPrerequisitesMet(const std::string& choiceID) const {
    return Judge(choiceID, [&](auto& context) {
        return m_prerequisiteProvider.AreAllUnlockPrerequisitesMet(choiceID, &context);
    });
}

bool WorldBuilderChoiceDataProvider::AreAllChoiceVisibilityPrerequisitesMet(const std::string& choiceID) const {
    return Judge(choiceID, [&](auto& context) {
        return m_prerequisiteProvider.AreAllVisibilityPrerequisitesMet(choiceID, &context);
    });
}

// The override turns VisibleLocked into VisibleUnlocked and leaves NotVisible as it is.
WorldBuilderChoiceVisibility WorldBuilderChoiceDataProvider::GetChoiceVisibility(const std::string& choiceID,
                                                                                 bool overrideUnlock) const {
    return Judge(choiceID, [&](auto& context) {
        return m_prerequisiteProvider.GetVisibility(choiceID, &context, overrideUnlock);
    });
}

std::vector<std::shared_ptr<IPrerequisiteAdvice>> WorldBuilderChoiceDataProvider::GetChoiceUnlockAdvice(
    const std::string& choiceID) const {
    // The advisor takes the parameters themselves and no evaluation context, which is why this
    // doesn't go through Judge.
    ParameterProvider parameters;
    parameters.TryAddStringParameter(ParameterProvider::k_choiceID, choiceID);
    return m_prerequisiteAdvisor.GetAdviceForPrerequisites(m_prerequisiteProvider.GetUnlockPrerequisites(choiceID),
                                                           &parameters);
}

std::vector<NodeGroupChoicePair> WorldBuilderChoiceDataProvider::GetNodeGroupChoicePairsFromChoiceIDs(
    const std::vector<std::string>& ids) const {
    std::vector<NodeGroupChoicePair> pairs;
    for (const std::string& id : ids) {
        // Each id is tried as a collection first, so an id used for both a collection and a choice
        // is expanded to the members. Results aren't deduplicated: with A in collection C, the ids
        // C and A list A's places twice.
        if (const auto* collection = m_libraries.ChoiceCollectionLibrary.entries.TryGet(id)) {
            for (const auto& member : collection->Members) AddLocationsWithChoiceID(member.ChoiceID, pairs);
        } else {
            AddLocationsWithChoiceID(id, pairs);
        }
    }
    return pairs;
}

void WorldBuilderChoiceDataProvider::AddLocationsWithChoiceID(const std::string& choiceID,
                                                              std::vector<NodeGroupChoicePair>& pairs) const {
    // Goes through all groups, since several can share a choice set. If G1 and G2 both use a set
    // with A, the pairs (G1, A) and (G2, A) are added.
    for (const NodeGroupLibraryEntry& group : m_libraries.NodeGroupLibrary.entries) {
        const auto* choiceSet = m_libraries.ChoiceSetLibrary.entries.TryGet(group.ChoiceSetID);
        if (choiceSet && choiceSet->Choices.TryGet(choiceID)) pairs.push_back({group.NodeGroupID, choiceID});
    }
}

std::vector<NodeGroupChoicePair> WorldBuilderChoiceDataProvider::DetermineAllWorldItemsUnlockedByUnlockable(
    const std::string& unlockableID) const {
    return GetNodeGroupChoicePairsFromChoiceIDs(
        m_prerequisiteProvider.GetAllChoiceOrCollectionsUnlockedByUnlockable(unlockableID));
}

WorldBuilderChoiceDataProvider::WorldItems WorldBuilderChoiceDataProvider::RetrieveWorldBuilderChoicesFromUnlockables(
    const std::vector<std::string>& unlockableIDs) const {
    WorldItems items;
    for (const std::string& unlockableID : unlockableIDs) {
        for (NodeGroupChoicePair& pair : DetermineAllWorldItemsUnlockedByUnlockable(unlockableID)) {
            auto& unavailable = items.unavailable;
            const NodeGroupLibraryEntry* place = m_libraries.NodeGroupLibrary.entries.TryGet(pair.NodeGroupID);
            // A place counts as available if it is marked as needing no task or already has a
            // saved selection. The flag is tested first and needs no progress model.
            if ((place && place->NeedsNoTask) || IsNodeAvailableForEditing(pair.NodeGroupID)) {
                // Unlike the unavailable list, this one and the full one keep repeats. If two
                // unlockables both lead to the same unavailable pair, all holds it twice and
                // unavailable once.
                items.available.push_back(pair);
            } else if (std::find(unavailable.begin(), unavailable.end(), pair) == unavailable.end()) {
                unavailable.push_back(pair);
            }
            // The move must stay last, because the branches above still copy the pair.
            items.all.push_back(std::move(pair));
        }
    }
    return items;
}

}  // namespace Velmora
