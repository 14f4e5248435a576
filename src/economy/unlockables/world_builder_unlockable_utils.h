#pragma once

#include <optional>
#include <set>
#include <string>

#include "economy/unlockables/unlockable.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// The ids of looks for the world that a player owns: "WorldBuilder.Collections.Harbour.SIGN.SIGN_LANTERN" is the look
// SIGN_LANTERN for the plot SIGN, of the collection Harbour. A query may have "*" for any part.
class WorldBuilderUnlockableUtils {
public:
    struct CollectionChoice {
        std::string collection, plot, choice;
        bool operator==(const CollectionChoice&) const = default;
    };

    static std::string CollectionUnlockableKeyBase() { return "WorldBuilder.Collections"; }
    static std::string UnlockableKeyForCollection(const std::string& collection) {
        return CollectionUnlockableKeyBase() + UnlockableUtils::k_unlockablePartitionChar + collection;
    }
    static std::string UnlockableKeyForCollectionPlot(const std::string& collection, const std::string& plot) {
        return UnlockableKeyForCollection(collection) + UnlockableUtils::k_unlockablePartitionChar + plot;
    }
    static std::string UnlockableKeyForCollectionPlotChoice(const std::string& collection, const std::string& plot,
                                                            const std::string& choice) {
        return UnlockableKeyForCollectionPlot(collection, plot) + UnlockableUtils::k_unlockablePartitionChar + choice;
    }

    static std::string UnlockableQueryForAllChoicesInCollectionPlot(const std::string& collection,
                                                                    const std::string& plot) {
        return UnlockableKeyForCollectionPlotChoice(collection, plot, "*");
    }
    static std::string UnlockableQueryForAllChoicesInCollection(const std::string& collection) {
        return UnlockableKeyForCollectionPlotChoice(collection, "*", "*");
    }
    static std::string UnlockableQueryForAllChoicesInAllCollections() {
        return UnlockableKeyForCollectionPlotChoice("*", "*", "*");
    }
    static std::string UnlockableQueryForAllCollections() { return UnlockableKeyForCollection("*"); }

    // None for everything else that can be owned.
    static std::optional<CollectionChoice> TryParseWBCollectionFromID(const std::string& id);
    // Ids that are too short are named in the log and left out.
    static std::set<std::string> GetCollectionListFromUnlockableList(const UnlockableLibrary& unlockables);
    static engine::OrderedMap<std::string, std::set<std::string>> GetCollectionPlotListsFromUnlockableList(
        const UnlockableLibrary& unlockables);
};

}  // namespace Velmora
