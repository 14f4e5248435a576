#pragma once

#include <memory>
#include <string>

#include "core/utils/library.h"
#include "economy/unlockables/path_tree.h"
#include "progression/prerequisite.h"

namespace Velmora {

// Something that a player owns or not, such as a piece of furniture for the world. Its id is its path in the tree.
struct Unlockable {
    std::string ID;
    // Shared with the entries of the single things when this one stands for many, such as "Collections.*".
    std::shared_ptr<const PrerequisiteList> AchievabilityPrerequisites;
    std::shared_ptr<const PrerequisiteList> UnlockPrerequisites;

    int CompareTo(const std::string& id) const { return ID.compare(id); }
};
using UnlockablePointer = std::shared_ptr<const Unlockable>;
using UnlockableLibrary = std::vector<UnlockablePointer>;

// All unlockables by their paths.
class UnlockableTree : public WildcardPathTree {
public:
    void BuildFromLibrary(const UnlockableLibrary& library);

    // At exactly this path.
    UnlockablePointer GetUnlockable(std::string_view path);
    // All at or below the paths that fit; those that only fit by a wildcard in the tree come last, if at all.
    UnlockableLibrary GetUnlockablesForPath(std::string_view path, bool includeWildcards);
    UnlockableLibrary GetAllUnlockables(bool includeWildcards) { return GetUnlockablesForPath("**", includeWildcards); }
    // The entry of a single thing, made now when only an entry for many admits it. None, with an error in the log, when
    // the library knows nothing of the kind.
    UnlockablePointer GetOrCreateUnlockable(const std::string& id);
    bool TryAddUnlockable(UnlockablePointer unlockable);

private:
    struct UnlockableBranch : WildcardBranch {
        using WildcardBranch::WildcardBranch;
        UnlockablePointer unlockable;
        void CopyContentTo(Branch& target) const override {
            static_cast<UnlockableBranch&>(target).unlockable = unlockable;
        }
    };
    std::unique_ptr<Branch> CreateBranch(std::string name) const override {
        return std::make_unique<UnlockableBranch>(std::move(name));
    }
    static UnlockableBranch& As(Branch& branch) { return static_cast<UnlockableBranch&>(branch); }
    Branch* Add(const UnlockablePointer& unlockable, bool skipValidation);
    static void Collect(UnlockableBranch& branch, bool includeWildcards, UnlockableLibrary& list);
};

struct UnlockableUtils {
    static constexpr char k_unlockablePartitionChar = '.';
    static std::vector<std::string> SplitID(std::string_view id) { return PathTree().CreatePartsFromString(id); }
    static void WarningLog(const std::string& text);
    static void ErrorLog(const std::string& text);
};

}  // namespace Velmora
