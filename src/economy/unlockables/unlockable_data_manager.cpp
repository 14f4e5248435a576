/*
 * Loads the unlockables from JSON into a tree and keeps track of which ones the player owns.
 * Ownership is a set of ids in the player's data model, while the tree supplies the entries behind
 * them. Questions about a pattern go to the tree first and then to the set, and an id must be
 * accepted by the tree before it enters the set. Initialize has to run before the rest is of use,
 * because the tree is empty until then.
 */
#include "economy/unlockables/unlockable_data_manager.h"

#include <algorithm>

#include "core/persistence/json/json.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

// One record as read, before the factory turns its raw lists into prerequisites.
struct RawUnlockable {
    std::vector<RawPrerequisite> AchievabilityPrerequisites;
    std::vector<RawPrerequisite> UnlockPrerequisites;
    DESCRIBE(RawUnlockable, (), AchievabilityPrerequisites, UnlockPrerequisites)
};

}  // namespace

UnlockableLibrary UnlockableLibraryLoader::LoadFromCAS(const std::string& virtualPath) const {
    const auto text = m_cas.LoadAllText(virtualPath);
    if (text) return LoadFromJSON(*text, virtualPath);
    LogUtils::ErrorLog(fmt::format("Couldn't load {} from {}", "UnlockableLibrary", virtualPath));
    return {};
}

UnlockableLibrary UnlockableLibraryLoader::LoadFromJSON(std::string_view text, const std::string& source) const {
    UnlockableLibrary library;
    engine::JsonValue json;
    try {
        json = engine::ParseJson(text, source);
    } catch (const engine::DataError& error) {
        LogUtils::ErrorLog(error.what());
        return library;
    }
    if (!json.is_object() || !json.contains("Unlockables")) {
        LogUtils::ErrorLog(source + ": expected an object with \"Unlockables\"");
        return library;
    }
    for (const auto& [id, record] : json["Unlockables"].items()) {
        try {
            const auto raw = Json::Deserialize<RawUnlockable>(record, source + " " + id);
            // An empty list still gives a list object, so entries loaded here have no null
            // prerequisite pointers.
            const auto build = [this](const auto& prerequisites) {
                return std::make_shared<const PrerequisiteList>(
                    m_prerequisiteFactory.CreatePrerequisitesFromRawData(prerequisites));
            };
            library.push_back(std::make_shared<Unlockable>(
                Unlockable{id, build(raw.AchievabilityPrerequisites), build(raw.UnlockPrerequisites)}));
        } catch (const engine::DataError& error) { LogUtils::ErrorLog(error.what()); }
    }
    return library;
}

void UnlockableDataManager::Initialize() {
    // Starts from a new tree, so entries made for ids owned earlier do not linger. References
    // taken from Tree() before this call are no longer valid.
    m_tree = std::make_unique<UnlockableTree>();
    m_tree->BuildFromLibrary(m_loader.Load());
    // The library must be in the tree by now, since an owned id may be covered only by a wildcard.
    // Giving it its own entry lets the later lookups by exact path find it. An id that the tree
    // does not admit is logged but stays in the save.
    for (const auto& id : Model().OwnedUnlockables) m_tree->GetOrCreateUnlockable(id);
}

UnlockableDataModel& UnlockableDataManager::Model() const {
    // A new player has none yet; what is awarded must be kept all the same.
    return m_dataModelProvider.GetOrRegisterForCurrentPlayer<UnlockableDataModel>();
}

UnlockablePointer UnlockableDataManager::TryGetSingleMatchingUnlockable(const std::string& id, bool includeWildcards,
                                                                        bool logFailure) const {
    const auto found = m_tree->GetUnlockablesForPath(id, includeWildcards);
    if (found.size() == 1) return found.front();
    if (logFailure) {
        std::string message = fmt::format("Failed to get unlockable {}: expected 1 but {} found:\n", id, found.size());
        for (const auto& unlockable : found) message += unlockable->ID + "\n";
        LogUtils::ErrorLog(message);
    }
    return nullptr;
}

// Relies on the order of the search: an entry reached without wildcards comes before one such as
// "Collections.*".
UnlockablePointer UnlockableDataManager::TryGetBestMatchingUnlockable(const std::string& id) const {
    const auto found = m_tree->GetUnlockablesForPath(id, true);
    return found.empty() ? nullptr : found.front();
}

UnlockableLibrary UnlockableDataManager::GetAllOwnedUnlockables() const {
    UnlockableLibrary owned;
    for (const auto& id : Model().OwnedUnlockables) {
        // An owned id without an entry is left out of the result, though it remains in the save.
        if (auto unlockable = m_tree->GetUnlockable(id)) owned.push_back(std::move(unlockable));
    }
    return owned;
}

bool UnlockableDataManager::HasExactUnlockableInSaveData(const std::string& id) const {
    return Model().OwnedUnlockables.contains(id);
}

// The id may be a pattern: "A.*" is first turned into the entries below A, and one owned entry
// among them is enough.
bool UnlockableDataManager::HasAnyMatchingUnlockableInSaveData(const std::string& id) const {
    const auto matching = m_tree->GetUnlockablesForPath(id, false);
    return std::any_of(matching.begin(), matching.end(),
                       [this](const auto& entry) { return HasExactUnlockableInSaveData(entry->ID); });
}

UnlockablePointer UnlockableDataManager::AddUnlockableToSaveData(const std::string& id) {
    if (HasExactUnlockableInSaveData(id)) return nullptr;
    // Asked before the set is touched, so that an id the tree refuses never reaches the save.
    auto unlockable = m_tree->GetOrCreateUnlockable(id);
    if (unlockable) {
        Model().OwnedUnlockables.insert(id);
    } else {
        LogUtils::WarningLog(fmt::format("Couldn't verify unlockableID {} in tree - unlockable will not be added", id));
    }
    SaveIfRequired();
    return unlockable;
}

void UnlockableDataManager::AddUnlockablesToSaveData(const std::vector<std::string>& ids) {
    for (const auto& id : ids) AddUnlockableToSaveData(id);
    SaveIfRequired();
}

void UnlockableDataManager::RemoveUnlockableFromSaveData(const std::string& id) {
    // Nothing is erased for an id that is not owned, and then no save is asked for.
    if (Model().OwnedUnlockables.erase(id) > 0) SaveIfRequired();
}

// With the flag off this does nothing, even when called from outside.
void UnlockableDataManager::SaveIfRequired() {
    if (ShouldTriggerSaveAutomatically) m_dataModelProvider.RequestWriteProgressSaveDataToExternal(k_saveString);
}

}  // namespace Velmora
