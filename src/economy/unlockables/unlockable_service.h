#pragma once

#include <string>
#include <vector>

#include "economy/inventory/item_information.h"
#include "economy/unlockables/unlockable_data_manager.h"
#include "progression/prerequisites_service.h"

namespace Velmora {

// What the game asks about things that a player owns or not, and how he comes to own them.
// Ids may be paths to many things: "WorldBuilder.Collections" is owned as soon as one of them is.
class UnlockableService {
public:
    explicit UnlockableService(UnlockableDataManager& dataManager) : m_dataManager(dataManager) {}

    bool IsValidUnlockable(const std::string& id) const {
        return !m_dataManager.Tree().GetUnlockablesForPath(id, true).empty();
    }
    UnlockablePointer TryGetExactUnlockable(const std::string& id) const {
        return m_dataManager.Tree().GetUnlockable(id);
    }
    UnlockablePointer TryGetSingleUnlockable(const std::string& id, bool includeWildcards) const {
        return m_dataManager.TryGetSingleMatchingUnlockable(id, includeWildcards, false);
    }

    bool IsOwned(const std::string& id) const { return m_dataManager.HasAnyMatchingUnlockableInSaveData(id); }
    bool IsExactUnlockableOwned(const std::string& id) const { return m_dataManager.HasExactUnlockableInSaveData(id); }
    UnlockableLibrary GetOwnedUnlockables() const { return m_dataManager.GetAllOwnedUnlockables(); }
    UnlockableLibrary GetNonOwnedUnlockables(bool includeWildcards) const;
    UnlockableLibrary GetMatchingOwnedUnlockables(const std::string& path) const;
    std::vector<std::string> GetValidUnlockableIdsFromRewards(const std::vector<ItemInformation>& rewards) const;

    void AwardUnlockable(const std::string& id) { m_dataManager.AddUnlockableToSaveData(id); }
    void RemoveUnlockable(const std::string& id) { m_dataManager.RemoveUnlockableFromSaveData(id); }

private:
    UnlockableDataManager& m_dataManager;
};

// Whether a thing can be had now, and what must be done for it.
class UnlockableAchievabilityService {
public:
    UnlockableAchievabilityService(UnlockableService& unlockableService,
                                   const KZRPrerequisiteEvaluationService& evaluationService)
        : m_unlockableService(unlockableService), m_evaluationService(evaluationService) {}

    bool IsAchievable(const std::string& id) const;
    // None, with a warning, unless exactly one thing fits.
    std::shared_ptr<const PrerequisiteList> GetUnlockPrerequisites(const std::string& id, bool includeWildcards) const;

private:
    UnlockableService& m_unlockableService;
    const KZRPrerequisiteEvaluationService& m_evaluationService;
};

}  // namespace Velmora
