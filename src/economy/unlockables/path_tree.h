#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/ordered_map.h"

namespace Velmora {

// How a branch fits one part of a path that is looked for.
enum class PathBranchComparisonResult {
    NonMatch,
    Continue,  // fits this part; the next part is for its children
    Match      // fits this part and everything behind it
};

// A tree of named branches that are addressed by paths such as "WorldBuilder.Collections.Halloween".
// Subclasses give the branches something to carry, or names with a special meaning.
class PathTree {
public:
    using Parts = std::vector<std::string>;

    class Branch {
    public:
        using Children = engine::OrderedMap<std::string, std::unique_ptr<Branch>>;

        explicit Branch(std::string name) : m_name(std::move(name)) {}
        virtual ~Branch() = default;
        Branch(const Branch&) = delete;
        Branch& operator=(const Branch&) = delete;

        const std::string& Name() const { return m_name; }
        Branch* Parent() const { return m_parent; }
        const Children& Branches() const { return m_branches; }
        bool IsRoot() const { return m_tree && m_tree->m_root.get() == this; }
        // The highest one above it, but not the root, which has no base itself.
        const Branch* Base() const;
        int Depth() const;
        std::string FullName() const;
        // Without children; only such a branch stands for one path.
        bool IsThin() const { return m_branches.empty(); }

        // Adds a copy of the branch with everything below it, and gives what stands for it here. Where a child of this
        // name exists, allowMerge adds what it lacks; the child keeps what it carries. None when refused.
        Branch* TryAddBranch(const Branch& branch, bool allowMerge, bool skipValidation);

        virtual PathBranchComparisonResult Compare(std::string_view part) const {
            return part == m_name ? PathBranchComparisonResult::Continue : PathBranchComparisonResult::NonMatch;
        }

    protected:
        // Copies what subclasses carry.
        virtual void CopyContentTo(Branch& /*target*/) const {}
        virtual bool ValidateBranch(const Branch& /*branch*/) const { return true; }
        PathTree* Tree() const { return m_tree; }

    private:
        friend class PathTree;
        Branch& Adopt(std::unique_ptr<Branch> child);
        std::unique_ptr<Branch> CloneFor(Branch& newParent) const;
        void FindMatching(const Parts& parts, std::size_t index, std::vector<Branch*>& results);

        std::string m_name;
        Branch* m_parent = nullptr;
        PathTree* m_tree = nullptr;
        Children m_branches;
    };

    PathTree() = default;
    virtual ~PathTree() = default;
    PathTree(const PathTree&) = delete;
    PathTree& operator=(const PathTree&) = delete;

    virtual char Separator() const { return '.'; }
    Branch& Root();

    Parts CreatePartsFromString(std::string_view path) const;
    std::string CreatePathFromParts(const Parts& parts) const;
    // One branch below the other, not yet in the tree.
    std::unique_ptr<Branch> CreateBranchFromParts(const Parts& parts);
    // The last branch of such a chain.
    static Branch& TipOf(Branch& chain);
    Branch* TryAddBranch(const Branch& branch, bool allowMerge, bool skipValidation) {
        return Root().TryAddBranch(branch, allowMerge, skipValidation);
    }

    // By the exact names.
    Branch* GetBranch(std::string_view path);
    // All that fit, each standing for everything below it.
    std::vector<Branch*> FindMatchingBranches(std::string_view path);
    // Empty, with an error in the log, for a branch that has children.
    std::string CreatePathFromThinBranch(const Branch& branch) const;

protected:
    virtual std::unique_ptr<Branch> CreateBranch(std::string name) const {
        return std::make_unique<Branch>(std::move(name));
    }

private:
    std::unique_ptr<Branch> m_root;
};

// A tree in which "*" stands for any one part and "**" for all the rest, in the tree as well as in questions.
class WildcardPathTree : public PathTree {
public:
    class WildcardBranch : public Branch {
    public:
        using Branch::Branch;
        bool IsWildcard() const { return Name() == "*"; }
        bool IsDoubleWildcard() const { return Name() == "**"; }
        bool IsWildcardOrDoubleWildcard() const { return IsWildcard() || IsDoubleWildcard(); }
        bool ContainsWildcardsTowardBase() const;
        bool ContainsWildcardsTowardTips() const;
        bool ContainsWildcards() const { return ContainsWildcardsTowardBase() || ContainsWildcardsTowardTips(); }
        PathBranchComparisonResult Compare(std::string_view part) const override;

    protected:
        bool ValidateBranch(const Branch& branch) const override;
    };

    virtual bool AllowWildcardsInTree() const { return true; }

protected:
    std::unique_ptr<Branch> CreateBranch(std::string name) const override {
        return std::make_unique<WildcardBranch>(std::move(name));
    }
};

}  // namespace Velmora
