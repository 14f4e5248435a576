/*
 * Finds the one container of raw conditions that governs a choice or collection and evaluates its
 * unlock and visibility lists. Both checks and GetVisibility start from the same container lookup,
 * so they agree on whose conditions count. The search for what an unlockable opens runs the other
 * way: it visits every container and asks whether owning that unlockable is the last thing
 * missing.
 */
#include "world/choices/world_builder_choice_prerequisite_provider.h"

#include <algorithm>

#include "economy/prerequisites/unlockable_prerequisites.h"
#include "economy/unlockables/wildcard_utils.h"
#include "progression/parameter_provider.h"
#include "world/model/world_builder_library_provider.h"

namespace Velmora {

// Collection ids are recognised first and go straight to the collection's container. For a choice,
// having a container of its own is what counts, not what is in it: one with empty lists still
// hides the collection's conditions. Unlock and visibility lists are thus never mixed from two
// sources.
WorldBuilderChoicePrerequisiteProvider::GoverningContainer
WorldBuilderChoicePrerequisiteProvider::GetPrerequisiteContainerAndSourceForID(const std::string& id) const {
    const auto& containers = m_libraries.ChoiceRawPrerequisiteLibrary.entries;
    const auto& collections = m_libraries.ChoiceCollectionLibrary;
    const ChoiceCollection* collection = collections.entries.TryGet(id);
    if (!collection) {
        if (const auto* own = containers.TryGet(id)) return {own, WorldBuilderPrerequisiteSource::Choice, {}};
        collection = collections.TryGetChoiceCollectionFromChoice(id);
    }
    const auto* shared = collection ? containers.TryGet(collection->ID) : nullptr;
    // A null container with source None means unrestricted; the checks below read it as met.
    if (!shared) return {};
    return {shared, WorldBuilderPrerequisiteSource::Collection, collection->ID};
}

bool WorldBuilderChoicePrerequisiteProvider::AreAllUnlockPrerequisitesMet(
    const std::string& id, PrerequisiteEvaluationService* context) const {
    const auto* container = GetPrerequisiteContainerAndSourceForID(id).container;
    return !container || m_prerequisites.AreAllPrerequisitesMet(container->UnlockPrerequisites, context);
}

bool WorldBuilderChoicePrerequisiteProvider::AreAllVisibilityPrerequisitesMet(
    const std::string& id, PrerequisiteEvaluationService* context) const {
    const auto* container = GetPrerequisiteContainerAndSourceForID(id).container;
    return !container || m_prerequisites.AreAllPrerequisitesMet(container->VisbilityPrerequisites, context);
}

bool WorldBuilderChoicePrerequisiteProvider::AreAllVisibilityOrUnlockPrerequisitesMet(
    const std::string& id, PrerequisiteEvaluationService* context) const {
    return GetVisibility(id, context, false) != WorldBuilderChoiceVisibility::NotVisible;
}

// Unlock conditions are asked first because they settle the matter when met. If they fail and the
// visibility conditions hold, the result is VisibleLocked, or VisibleUnlocked with the override.
// If both fail, it is NotVisible whatever the override says. An id without a container comes out
// as VisibleUnlocked.
WorldBuilderChoiceVisibility WorldBuilderChoicePrerequisiteProvider::GetVisibility(
    const std::string& id, PrerequisiteEvaluationService* context, bool overrideUnlock) const {
    if (AreAllUnlockPrerequisitesMet(id, context)) return WorldBuilderChoiceVisibility::VisibleUnlocked;
    if (!AreAllVisibilityPrerequisitesMet(id, context)) return WorldBuilderChoiceVisibility::NotVisible;
    return overrideUnlock ? WorldBuilderChoiceVisibility::VisibleUnlocked : WorldBuilderChoiceVisibility::VisibleLocked;
}

PrerequisiteList WorldBuilderChoicePrerequisiteProvider::GetUnlockPrerequisites(const std::string& id) const {
    const auto* container = GetPrerequisiteContainerAndSourceForID(id).container;
    if (!container) return {};
    return m_prerequisites.Factory().CreatePrerequisitesFromRawData(container->UnlockPrerequisites);
}

std::vector<std::string> WorldBuilderChoicePrerequisiteProvider::GetAllChoiceOrCollectionsUnlockedByUnlockable(
    const std::string& unlockableID) const {
    std::vector<std::string> ids;
    // The list is shared by all containers so that repeats are caught across them: a choice found
    // through its collection and again through its own container appears once.
    for (const auto& container : m_libraries.ChoiceRawPrerequisiteLibrary.entries) {
        AddUnlockedBy(container, unlockableID, ids);
    }
    return ids;
}

void WorldBuilderChoicePrerequisiteProvider::AddUnlockedBy(const ChoiceRawPrerequisiteContainer& container,
                                                           const std::string& unlockableID,
                                                           std::vector<std::string>& ids) const {
    const auto add = [&ids](const std::string& id) {
        if (std::find(ids.begin(), ids.end(), id) == ids.end()) ids.push_back(id);
    };
    // The condition may speak of "{ChoiceID}", which stands for each choice that it governs.
    const auto fits = [&unlockableID](const std::string& asked, const std::string& choiceID) {
        // Filled anew for each choice, so that a condition such as "look_{ChoiceID}" is compared
        // as "look_oak" for the choice oak. The filled-in text is the pattern and may still hold
        // wildcards.
        ParameterProvider parameters;
        parameters.TryAddStringParameter(ParameterProvider::k_choiceID, choiceID);
        return WildcardUtils::QuickWildcardMatch(parameters.InsertParameters(asked), unlockableID);
    };
    // A list built for this call, so taking a condition out below leaves the library's raw data
    // untouched.
    auto prerequisites = m_prerequisites.Factory().CreatePrerequisitesFromRawData(container.UnlockPrerequisites);
    for (auto at = prerequisites.begin(); at != prerequisites.end(); ++at) {
        const auto* owning = dynamic_cast<const UnlockableIsObtainedPrerequisite*>(at->get());
        if (!owning) continue;
        // A copy, because erasing the condition below may destroy the object that holds the text.
        const std::string asked = owning->UnlockableID;
        const bool matches = WildcardUtils::QuickWildcardMatch(asked, unlockableID);
        const bool isTemplate =
            asked.find(ParameterProvider::GetTokenWithBraces(ParameterProvider::k_choiceID)) != std::string::npos;
        if (!matches && !isTemplate) continue;

        // With the ownership condition gone, the rest is judged as if the unlockable were already
        // owned. If something else is still unmet, owning it would not open the container. Erasing
        // invalidates the iterator, so every path from here must return and not go on with the
        // loop.
        prerequisites.erase(at);
        if (!m_prerequisites.AreAllPrerequisitesMet(prerequisites)) return;
        // A match without filling in a choice holds for the whole container, so a collection is
        // reported by its own id and not member by member.
        if (matches) return add(container.ID);
        if (const auto* collection = m_libraries.ChoiceCollectionLibrary.entries.TryGet(container.ID)) {
            for (const auto& member : collection->Members) {
                // The condition differs per member here, so those that fit are reported singly.
                // With members oak and elm and the unlockable look_oak, "look_{ChoiceID}" adds oak
                // alone.
                if (fits(asked, member.ChoiceID)) add(member.ChoiceID);
            }
        } else if (fits(asked, container.ID)) {
            add(container.ID);
        }
        return;
    }
}

}  // namespace Velmora
