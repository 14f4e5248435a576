/*
 * Answers questions about ownership by taking a local collection of unlockables from the data
 * manager's tree and erasing what doesn't fit the save data. The achievability service builds on
 * this one: it looks an unlockable up there and then reads its prerequisites.
 */
#include "economy/unlockables/unlockable_service.h"

#include <algorithm>

namespace Velmora {

UnlockableLibrary UnlockableService::GetNonOwnedUnlockables(bool includeWildcards) const {
    auto unlockables = m_dataManager.Tree().GetAllUnlockables(includeWildcards);
    // Tests the exact id, while the method below uses IsOwned, which accepts any match for a path.
    std::erase_if(unlockables, [this](const auto& unlockable) { return IsExactUnlockableOwned(unlockable->ID); });
    return unlockables;
}

UnlockableLibrary UnlockableService::GetMatchingOwnedUnlockables(const std::string& path) const {
    auto unlockables = m_dataManager.Tree().GetUnlockablesForPath(path, false);
    std::erase_if(unlockables, [this](const auto& unlockable) { return !IsOwned(unlockable->ID); });
    return unlockables;
}

std::vector<std::string> UnlockableService::GetValidUnlockableIdsFromRewards(
    const std::vector<ItemInformation>& rewards) const {
    std::vector<std::string> ids;
    for (const auto& reward : rewards) {
        // Keeps the order of the rewards, and an id that is rewarded twice appears twice.
        if (IsValidUnlockable(reward.ItemID)) ids.push_back(reward.ItemID);
    }
    return ids;
}

bool UnlockableAchievabilityService::IsAchievable(const std::string& id) const {
    const auto unlockable = m_unlockableService.TryGetExactUnlockable(id);
    if (!unlockable) return false;
    const auto& prerequisites = unlockable->AchievabilityPrerequisites;
    // Having no prerequisite list counts as achievable; an unknown id was already answered with
    // false.
    return !prerequisites || KZRPrerequisiteUtils::AreAllPrerequisitesMet(*prerequisites, m_evaluationService);
}

std::shared_ptr<const PrerequisiteList> UnlockableAchievabilityService::GetUnlockPrerequisites(
    const std::string& id, bool includeWildcards) const {
    const auto unlockable = m_unlockableService.TryGetSingleUnlockable(id, includeWildcards);
    if (unlockable) return unlockable->UnlockPrerequisites;
    UnlockableUtils::WarningLog(fmt::format("Tried to get UnlockPrerequisites for {}, but it is not valid.", id));
    return nullptr;
}

}  // namespace Velmora
