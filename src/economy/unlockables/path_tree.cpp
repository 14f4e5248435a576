/*
 * Keeps named branches in a tree and turns paths into branches and back. A path is cut into parts,
 * and a search goes down from the root one part per level, by exact name or by asking each branch
 * to compare itself. Additions are cloned into the receiving tree, so the caller keeps what it
 * passed in. The wildcard tree reuses all of this and changes only how branches are made, compared
 * and validated.
 */
#include "economy/unlockables/path_tree.h"

#include <algorithm>

#include "core/utils/log_utils.h"

namespace Velmora {

const PathTree::Branch* PathTree::Branch::Base() const {
    if (IsRoot()) return nullptr;
    const Branch* base = this;
    while (base->m_parent && !base->m_parent->IsRoot()) base = base->m_parent;
    return base;
}

// The root is not counted: in "A.B.C" the branch C has depth 2 and A has 0, as does the root
// itself.
int PathTree::Branch::Depth() const {
    int depth = 0;
    for (const Branch* above = m_parent; above && !above->IsRoot(); above = above->m_parent) ++depth;
    return depth;
}

std::string PathTree::Branch::FullName() const {
    if (IsRoot()) return {};
    return m_parent && !m_parent->IsRoot() ? m_parent->FullName() + m_tree->Separator() + m_name : m_name;
}

// Sets the tree on the child alone, not on what hangs below it, so whoever builds a deeper piece
// must set it on each branch.
PathTree::Branch& PathTree::Branch::Adopt(std::unique_ptr<Branch> child) {
    child->m_parent = this;
    child->m_tree = m_tree;
    return *m_branches.emplace(child->m_name, std::move(child)).first->second;
}

std::unique_ptr<PathTree::Branch> PathTree::Branch::CloneFor(Branch& newParent) const {
    auto clone = newParent.m_tree->CreateBranch(m_name);
    // Parent and tree must be set before the children are cloned, since each child asks its new
    // parent's tree to create its branch.
    clone->m_parent = &newParent;
    clone->m_tree = newParent.m_tree;
    CopyContentTo(*clone);
    for (const auto& [name, child] : m_branches) clone->Adopt(child->CloneFor(*clone));
    return clone;
}

PathTree::Branch* PathTree::Branch::TryAddBranch(const Branch& branch, bool allowMerge, bool skipValidation) {
    if (const auto* existing = m_branches.Find(branch.m_name)) {
        if (!allowMerge) return nullptr;
        for (const auto& [name, child] : branch.m_branches) {
            if (!(*existing)->TryAddBranch(*child, true, false)) return nullptr;
        }
        // The result is the branch at this level, not the deepest one: adding the chain "A.B.C"
        // where A exists gives A.
        return existing->get();
    }
    if (!skipValidation && !ValidateBranch(branch)) return nullptr;
    return &Adopt(branch.CloneFor(*this));
}

// With "A.*", A fits the first part and the search goes on below it; there "*" is the last part,
// so each child of A is a result. The search never goes below a result, so no result lies under
// another.
void PathTree::Branch::FindMatching(const Parts& parts, std::size_t index, std::vector<Branch*>& results) {
    const bool isLast = index + 1 == parts.size();
    for (const auto& [name, child] : m_branches) {
        const auto comparison = child->Compare(parts[index]);
        if (comparison == PathBranchComparisonResult::NonMatch) continue;
        if (comparison == PathBranchComparisonResult::Match || isLast) results.push_back(child.get());
        else child->FindMatching(parts, index + 1, results);
    }
}

// Made on first use because CreateBranch is virtual: called from the base constructor, it would
// not reach the subclass's version.
PathTree::Branch& PathTree::Root() {
    if (!m_root) {
        m_root = CreateBranch({});
        m_root->m_tree = this;
    }
    return *m_root;
}

// There is at least one part, and empty ones are kept: "A..B" gives "A", "" and "B", and an empty
// path gives one empty part, which does not stand for the root.
PathTree::Parts PathTree::CreatePartsFromString(std::string_view path) const {
    Parts parts;
    for (auto at = path.find(Separator()); at != path.npos; at = path.find(Separator())) {
        parts.emplace_back(path.substr(0, at));
        path.remove_prefix(at + 1);
    }
    parts.emplace_back(path);
    return parts;
}

std::string PathTree::CreatePathFromParts(const Parts& parts) const {
    std::string path;
    for (const auto& part : parts) {
        // Compares addresses, not texts, so two equal parts still get their separator: "A" and "A"
        // give "A.A".
        if (&part != &parts.front()) path += Separator();
        path += part;
    }
    return path;
}

// Gives null for an empty list of parts.
std::unique_ptr<PathTree::Branch> PathTree::CreateBranchFromParts(const Parts& parts) {
    std::unique_ptr<Branch> chain;
    Branch* tip = nullptr;
    for (const auto& part : parts) {
        auto branch = CreateBranch(part);
        branch->m_tree = this;
        if (tip) {
            tip = &tip->Adopt(std::move(branch));
        } else {
            chain = std::move(branch);
            tip = chain.get();
        }
    }
    return chain;
}

PathTree::Branch& PathTree::TipOf(Branch& chain) {
    Branch* tip = &chain;
    while (!tip->m_branches.empty()) tip = tip->m_branches.begin()->second.get();
    return *tip;
}

PathTree::Branch* PathTree::GetBranch(std::string_view path) {
    Branch* branch = &Root();
    for (const auto& part : CreatePartsFromString(path)) {
        const auto* child = branch->m_branches.Find(part);
        if (!child) return nullptr;
        branch = child->get();
    }
    return branch;
}

std::vector<PathTree::Branch*> PathTree::FindMatchingBranches(std::string_view path) {
    std::vector<Branch*> results;
    Root().FindMatching(CreatePartsFromString(path), 0, results);
    return results;
}

std::string PathTree::CreatePathFromThinBranch(const Branch& branch) const {
    if (branch.IsThin()) return branch.FullName();
    LogUtils::ErrorLog(fmt::format("Branch {} is not thin and cannot be converted to a path", branch.Name()));
    return {};
}

bool WildcardPathTree::WildcardBranch::ContainsWildcardsTowardBase() const {
    const auto* above = static_cast<const WildcardBranch*>(Parent());
    return IsWildcardOrDoubleWildcard() || (above && above->ContainsWildcardsTowardBase());
}

bool WildcardPathTree::WildcardBranch::ContainsWildcardsTowardTips() const {
    return IsWildcardOrDoubleWildcard() || std::any_of(Branches().begin(), Branches().end(), [](const auto& child) {
               return static_cast<const WildcardBranch&>(*child.second).ContainsWildcardsTowardTips();
           });
}

PathBranchComparisonResult WildcardPathTree::WildcardBranch::Compare(std::string_view part) const {
    // The double wildcard is tested first, so a "*" branch asked for "**" is a full match and is
    // not searched further.
    if (IsDoubleWildcard() || part == "**") return PathBranchComparisonResult::Match;
    if (IsWildcard() || part == "*") return PathBranchComparisonResult::Continue;
    return Branch::Compare(part);
}

bool WildcardPathTree::WildcardBranch::ValidateBranch(const Branch& branch) const {
    return static_cast<const WildcardPathTree*>(Tree())->AllowWildcardsInTree() ||
           !static_cast<const WildcardBranch&>(branch).IsWildcardOrDoubleWildcard();
}

}  // namespace Velmora
