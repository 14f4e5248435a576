/*
 * Splits ids into parts and picks collection, plot and choice by their positions. The parser
 * accepts only complete ids with the right beginning, while the two list methods go by length
 * alone and gather the names in sets, so that duplicates collapse.
 */
#include "economy/unlockables/world_builder_unlockable_utils.h"

#include <fmt/format.h>

namespace Velmora {

namespace {
constexpr std::size_t k_collectionPart = 2, k_plotPart = 3, k_choicePart = 4;
}

std::optional<WorldBuilderUnlockableUtils::CollectionChoice> WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(
    const std::string& id) {
    const auto parts = UnlockableUtils::SplitID(id);
    // Exactly five parts are needed: "WorldBuilder.Collections.Harbour.SIGN.SIGN_LANTERN" gives
    // Harbour, SIGN and SIGN_LANTERN, while the shorter key "WorldBuilder.Collections.Harbour"
    // gives nothing.
    if (parts.size() != k_choicePart + 1 || parts[0] != "WorldBuilder" || parts[1] != "Collections") return {};
    return CollectionChoice{parts[k_collectionPart], parts[k_plotPart], parts[k_choicePart]};
}

std::set<std::string> WorldBuilderUnlockableUtils::GetCollectionListFromUnlockableList(
    const UnlockableLibrary& unlockables) {
    std::set<std::string> collections;
    for (const UnlockablePointer& unlockable : unlockables) {
        const auto parts = UnlockableUtils::SplitID(unlockable->ID);
        // Three parts are enough here. The first two aren't compared, so the caller chooses which
        // unlockables to pass.
        if (parts.size() > k_collectionPart) collections.insert(parts[k_collectionPart]);
        else
            UnlockableUtils::ErrorLog(fmt::format("Can't parse collection from {} because element {} doesn't exist",
                                                  unlockable->ID, k_collectionPart));
    }
    return collections;
}

engine::OrderedMap<std::string, std::set<std::string>>
WorldBuilderUnlockableUtils::GetCollectionPlotListsFromUnlockableList(const UnlockableLibrary& unlockables) {
    engine::OrderedMap<std::string, std::set<std::string>> plots;
    for (const UnlockablePointer& unlockable : unlockables) {
        const auto parts = UnlockableUtils::SplitID(unlockable->ID);
        // A collection gets its entry together with its first plot, so none is listed with an
        // empty set.
        if (parts.size() > k_plotPart) plots[parts[k_collectionPart]].insert(parts[k_plotPart]);
        else
            UnlockableUtils::ErrorLog(fmt::format(
                "Can't parse collection plot from {} because element {} doesn't exist", unlockable->ID, k_plotPart));
    }
    return plots;
}

}  // namespace Velmora
