#pragma once

#include <string>
#include <vector>

#include "progression/prerequisites_service.h"
#include "world/model/world_choices.h"

namespace Velmora {

class WorldBuilderLibraryProvider;

enum class WorldBuilderChoiceVisibility { NotVisible, VisibleLocked, VisibleUnlocked };
DESCRIBE_ENUM(WorldBuilderChoiceVisibility, NotVisible, VisibleLocked, VisibleUnlocked)

// Decides whether a choice may be seen and taken. Its own conditions count; without any, those of the first collection
// that holds it; without those, it is free for all.
class WorldBuilderChoicePrerequisiteProvider {
public:
    WorldBuilderChoicePrerequisiteProvider(const WorldBuilderLibraryProvider& libraries,
                                           const KZRPrerequisitesService& prerequisites)
        : m_libraries(libraries), m_prerequisites(prerequisites) {}

    enum class WorldBuilderPrerequisiteSource { None, Choice, Collection };
    struct GoverningContainer {
        const ChoiceRawPrerequisiteContainer* container = nullptr;
        WorldBuilderPrerequisiteSource source = WorldBuilderPrerequisiteSource::None;
        std::string collectionID;  // when it is the collection's
    };
    // All ids may be those of choices or of collections.
    GoverningContainer GetPrerequisiteContainerAndSourceForID(const std::string& id) const;

    // The context tells the conditions which choice they are about.
    bool AreAllUnlockPrerequisitesMet(const std::string& id, PrerequisiteEvaluationService* context) const;
    bool AreAllVisibilityPrerequisitesMet(const std::string& id, PrerequisiteEvaluationService* context) const;
    bool AreAllVisibilityOrUnlockPrerequisitesMet(const std::string& id, PrerequisiteEvaluationService* context) const;
    // What may be taken can also be seen, whatever the conditions of its visibility say.
    WorldBuilderChoiceVisibility GetVisibility(const std::string& id, PrerequisiteEvaluationService* context,
                                               bool overrideUnlock) const;
    PrerequisiteList GetUnlockPrerequisites(const std::string& id) const;

    // The choices and collections for which owning this thing is what is still missing, each once.
    std::vector<std::string> GetAllChoiceOrCollectionsUnlockedByUnlockable(const std::string& unlockableID) const;

private:
    void AddUnlockedBy(const ChoiceRawPrerequisiteContainer& container, const std::string& unlockableID,
                       std::vector<std::string>& ids) const;

    const WorldBuilderLibraryProvider& m_libraries;
    const KZRPrerequisitesService& m_prerequisites;
};

}  // namespace Velmora
