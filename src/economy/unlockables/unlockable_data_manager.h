#pragma once

#include <optional>
#include <string>
#include <vector>

#include "content/content_abstraction_system.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "economy/unlockables/unlockable.h"
#include "economy/unlockables/unlockable_data_model.h"
#include "progression/prerequisite_factory.h"

namespace Velmora {

// Reads the list of all unlockables.
class UnlockableLibraryLoader {
public:
    static constexpr const char* k_unlockableLibraryVirtualPath = "DATA/UnlockableLibrary.json";

    UnlockableLibraryLoader(Content::ContentAbstractionSystem& cas, const KZRPrerequisiteFactory& prerequisiteFactory)
        : m_cas(cas), m_prerequisiteFactory(prerequisiteFactory) {}
    // Empty, with an error in the log, when the file is missing or damaged. One damaged entry costs only itself.
    UnlockableLibrary Load() const { return LoadFromCAS(k_unlockableLibraryVirtualPath); }
    UnlockableLibrary LoadFromCAS(const std::string& virtualPath) const;
    UnlockableLibrary LoadFromJSON(std::string_view text, const std::string& source) const;

private:
    Content::ContentAbstractionSystem& m_cas;
    const KZRPrerequisiteFactory& m_prerequisiteFactory;
};

// Brings together which unlockables there are and which of them the player owns.
class UnlockableDataManager {
public:
    static constexpr const char* k_saveString = "UnlockableService";

    UnlockableDataManager(const UnlockableLibraryLoader& loader, GameDataModelProvider& dataModelProvider)
        : m_loader(loader), m_dataModelProvider(dataModelProvider) {}

    // Every change of what is owned asks for a save.
    bool ShouldTriggerSaveAutomatically = true;

    // After the player's save was loaded. May be called again.
    void Initialize();

    UnlockableTree& Tree() const { return *m_tree; }
    // The one that fits; none when there are more.
    UnlockablePointer TryGetSingleMatchingUnlockable(const std::string& id, bool includeWildcards,
                                                     bool logFailure) const;
    UnlockablePointer TryGetBestMatchingUnlockable(const std::string& id) const;
    UnlockableLibrary GetAllOwnedUnlockables() const;
    bool HasExactUnlockableInSaveData(const std::string& id) const;
    bool HasAnyMatchingUnlockableInSaveData(const std::string& id) const;

    // None when nothing was added: it is owned already, or the library does not admit it.
    UnlockablePointer AddUnlockableToSaveData(const std::string& id);
    void AddUnlockablesToSaveData(const std::vector<std::string>& ids);
    void RemoveUnlockableFromSaveData(const std::string& id);
    void SaveIfRequired();

private:
    // Looked up each time, since loading a save replaces it.
    UnlockableDataModel& Model() const;

    const UnlockableLibraryLoader& m_loader;
    GameDataModelProvider& m_dataModelProvider;
    std::unique_ptr<UnlockableTree> m_tree = std::make_unique<UnlockableTree>();
};

}  // namespace Velmora
