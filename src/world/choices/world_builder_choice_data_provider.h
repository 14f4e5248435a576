#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "world/choices/world_builder_choice_prerequisite_provider.h"
#include "world/model/world_progress_models.h"

namespace Velmora {

class IPrerequisiteAdvice;
class ParameterProvider;
class WorldBuilderPrerequisiteAdvisor;
class WorldBuilderProgressionDataStore;
struct WorldBuilderOption;

// Answers every question about the world's choices: what a place offers, what a choice puts there, and what may be
// changed now. Unknown ids are answered with nothing.
class WorldBuilderChoiceDataProvider {
public:
    WorldBuilderChoiceDataProvider(const WorldBuilderLibraryProvider& libraries,
                                   const WorldBuilderChoicePrerequisiteProvider& prerequisiteProvider,
                                   const WorldBuilderProgressionDataStore& progressionDataStore,
                                   const WorldBuilderPrerequisiteAdvisor& prerequisiteAdvisor)
        : m_libraries(libraries),
          m_prerequisiteProvider(prerequisiteProvider),
          m_progressionDataStore(progressionDataStore),
          m_prerequisiteAdvisor(prerequisiteAdvisor) {}

    // --- places
    // It can be changed by itself, and something was built there.
    bool IsNodeAvailableForEditing(const std::string& nodeID) const;
    // There is more than one thing to choose from.
    bool DoesNodeHaveAvailableChoiceForEditing(const std::string& nodeID) const;

    // --- what a group of places offers
    const ChoiceSetLibraryEntry* TryGetChoiceSetInfoForNodeID(const std::string& nodeGroupID) const;
    std::vector<ChoiceSetChoice> GetChoiceSetChoices(const std::string& nodeGroupID) const;
    // The choice itself; else what comes nearest to it there; else the first. None when nothing is offered.
    const ChoiceSetChoice* TryGetChoiceSetChoice(const std::string& choiceID, const std::string& nodeGroupID) const;
    // The choice that puts the same thing there as another group's choice does. None when there is no such choice.
    const ChoiceSetChoice* GetChoiceSetChoiceFromAnotherOption(const std::string& choiceID,
                                                               const std::string& nodeGroupID) const;
    // The first choice set with this choice, or none.
    const ChoiceSetLibraryEntry* TryGetChoiceSetFromChoice(const std::string& choiceID) const;
    // Only of choices that may be seen, unless told otherwise.
    std::vector<const WorldBuilderOption*> GetOptionsForChoiceSet(const std::string& choiceSetID,
                                                                  bool overrideLock = false) const;
    std::vector<const WorldBuilderOption*> GetOptionsForNode(const std::string& nodeID) const;
    // What the choice shows at a single place. None when it isn't offered there, or is locked and locks count.
    std::optional<std::string> GetResourceIDForChoice(const std::string& nodeGroupID, const std::string& choiceID,
                                                      bool overrideLock) const;
    // What a place shows for its entry in the save. When the data has lost the thing, what the choice shows today;
    // without that choice, the first one there. None when nothing fits any more.
    std::optional<std::string> GetResourceOfSelection(const std::string& nodeID,
                                                      const ResourceDeltaEntry& selected) const;
    const ChoiceCollection* TryGetChoiceCollectionForChoice(const std::string& choiceID) const;

    // --- conditions, each judged for this very choice
    bool AreAllChoiceVisibilityOrUnlockPrerequisitesMet(const std::string& choiceID) const;
    bool AreAllChoiceUnlockPrerequisitesMet(const std::string& choiceID) const;
    bool AreAllChoiceVisibilityPrerequisitesMet(const std::string& choiceID) const;
    WorldBuilderChoiceVisibility GetChoiceVisibility(const std::string& choiceID, bool overrideUnlock = false) const;
    std::vector<std::shared_ptr<IPrerequisiteAdvice>> GetChoiceUnlockAdvice(const std::string& choiceID) const;

    // --- things that the player can own
    // Where choices, or all choices of collections, can be placed.
    std::vector<NodeGroupChoicePair> GetNodeGroupChoicePairsFromChoiceIDs(const std::vector<std::string>& ids) const;
    std::vector<NodeGroupChoicePair> DetermineAllWorldItemsUnlockedByUnlockable(const std::string& unlockableID) const;
    struct WorldItems {
        std::vector<NodeGroupChoicePair> all;
        std::vector<NodeGroupChoicePair> available;    // their places can be changed now
        std::vector<NodeGroupChoicePair> unavailable;  // each once
    };
    WorldItems RetrieveWorldBuilderChoicesFromUnlockables(const std::vector<std::string>& unlockableIDs) const;

private:
    template <class Question>
    auto Judge(const std::string& choiceID, Question question) const;
    void AddLocationsWithChoiceID(const std::string& choiceID, std::vector<NodeGroupChoicePair>& pairs) const;

    const WorldBuilderLibraryProvider& m_libraries;
    const WorldBuilderChoicePrerequisiteProvider& m_prerequisiteProvider;
    const WorldBuilderProgressionDataStore& m_progressionDataStore;
    const WorldBuilderPrerequisiteAdvisor& m_prerequisiteAdvisor;
};

}  // namespace Velmora
