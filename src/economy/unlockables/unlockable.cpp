/*
 * Fills the tree from the library and finds, or makes, the entry for an id. An add builds a loose
 * chain of branches from the id, hangs the entry on its tip and merges a copy into the tree. A
 * search first finds the branches that fit and then gathers the entries at and below them.
 */
#include "economy/unlockables/unlockable.h"

#include <algorithm>

#include "core/utils/log_utils.h"

namespace Velmora {

void UnlockableUtils::WarningLog(const std::string& text) { LogUtils::WarningLog("[Unlockables] " + text); }
void UnlockableUtils::ErrorLog(const std::string& text) { LogUtils::ErrorLog("[Unlockables] " + text); }

// The branch returned is the one for the first part of the id, not the one with the entry, so it
// serves only as a sign of success.
PathTree::Branch* UnlockableTree::Add(const UnlockablePointer& unlockable, bool skipValidation) {
    const auto chain = CreateBranchFromParts(CreatePartsFromString(unlockable->ID));
    As(TipOf(*chain)).unlockable = unlockable;
    return TryAddBranch(*chain, true, skipValidation);
}

void UnlockableTree::BuildFromLibrary(const UnlockableLibrary& library) {
    for (const auto& unlockable : library) {
        Add(unlockable, true);
        // A longer id that came earlier made this branch already, with nothing on it.
        auto& own = As(*GetBranch(unlockable->ID));
        // After "A.B.C", adding "A.B" finds B in place and leaves it empty, so the entry is set
        // here. If an id comes twice, the first entry stays.
        if (!own.unlockable) own.unlockable = unlockable;
    }
}

UnlockablePointer UnlockableTree::GetUnlockable(std::string_view path) {
    Branch* branch = GetBranch(path);
    return branch ? As(*branch).unlockable : nullptr;
}

void UnlockableTree::Collect(UnlockableBranch& branch, bool includeWildcards, UnlockableLibrary& list) {
    // Leaves out what lies below the wildcard as well.
    if (branch.IsWildcardOrDoubleWildcard() && !includeWildcards) return;
    if (branch.unlockable) list.push_back(branch.unlockable);
    for (const auto& [name, child] : branch.Branches()) Collect(As(*child), includeWildcards, list);
}

UnlockableLibrary UnlockableTree::GetUnlockablesForPath(std::string_view path, bool includeWildcards) {
    const auto matching = FindMatchingBranches(path);
    UnlockableLibrary list;
    const auto collect = [&](bool throughWildcards) {
        for (Branch* branch : matching) {
            if (As(*branch).ContainsWildcardsTowardBase() == throughWildcards)
                Collect(As(*branch), includeWildcards, list);
        }
    };
    // Entries reached without a wildcard go first, which lets a caller take the front one as the
    // best fit.
    collect(false);
    if (includeWildcards) collect(true);
    return list;
}

UnlockablePointer UnlockableTree::GetOrCreateUnlockable(const std::string& id) {
    const auto matching = FindMatchingBranches(id);
    if (matching.empty()) {
        LogUtils::ErrorLog(
            fmt::format("Search for unlockable {} returned no branches. An exact match or compatible wildcard "
                        "branch is required as validation",
                        id));
        return nullptr;
    }
    const auto plain =
        std::find_if(matching.begin(), matching.end(), [](Branch* branch) { return !As(*branch).ContainsWildcards(); });
    if (plain != matching.end()) {
        auto& branch = As(**plain);
        // A branch that was only a step toward longer ids gets a bare entry, with null
        // prerequisite pointers.
        if (!branch.unlockable && matching.size() == 1)
            branch.unlockable = std::make_shared<Unlockable>(Unlockable{id, {}, {}});
        return branch.unlockable;
    }
    if (matching.size() > 1) {
        LogUtils::ErrorLog(fmt::format("Search for unlockable {} returned multiple wildcard branches", id));
        return nullptr;
    }

    const UnlockablePointer forMany = As(*matching.front()).unlockable;
    // Copies the entry for many but not its prerequisite lists, which both then share:
    // "Collections.Halloween" takes over those of "Collections.*".
    auto own = std::make_shared<Unlockable>(forMany ? *forMany : Unlockable{});
    own->ID = id;
    if (!Add(own, false)) {
        LogUtils::ErrorLog("Couldn't add branch " + id);
        return nullptr;
    }
    auto& branch = As(*GetBranch(id));
    // Needed when the branch was there before, as when "A" exists only as the parent of "A.*":
    // merging leaves such a branch as it was.
    branch.unlockable = own;
    return own;
}

bool UnlockableTree::TryAddUnlockable(UnlockablePointer unlockable) {
    const auto matching = FindMatchingBranches(unlockable->ID);
    if (matching.size() == 1) return Add(unlockable, true) != nullptr;
    LogUtils::ErrorLog(
        fmt::format("Couldn't add unlockable {} - expected 1 matching path in UnlockableTree but found {}",
                    unlockable->ID, matching.size()));
    return false;
}

}  // namespace Velmora
