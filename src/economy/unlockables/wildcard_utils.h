#pragma once

#include <string>
#include <string_view>

#include "economy/unlockables/path_tree.h"

namespace Velmora {

// Compares two paths that may both hold wildcards, without building a tree.
class WildcardUtils {
public:
    static constexpr std::string_view k_wildcardString = "*";         // any one part
    static constexpr std::string_view k_doubleWildcardString = "**";  // any one part, and all behind it

    static bool IsWildcard(std::string_view part) { return part == k_wildcardString; }
    static bool IsDoubleWildcard(std::string_view part) { return part == k_doubleWildcardString; }
    static bool IsWildcardOrDoubleWildcard(std::string_view part) { return IsWildcard(part) || IsDoubleWildcard(part); }

    static bool QuickWildcardMatch(const PathTree::Parts& a, const PathTree::Parts& b) {
        for (std::size_t i = 0; i < a.size() && i < b.size(); ++i) {
            if (IsDoubleWildcard(a[i]) || IsDoubleWildcard(b[i])) return true;
            if (a[i] != b[i] && !IsWildcard(a[i]) && !IsWildcard(b[i])) return false;
        }
        return a.size() == b.size();
    }
    static bool QuickWildcardMatch(std::string_view a, std::string_view b) {
        const PathTree tree;
        return QuickWildcardMatch(tree.CreatePartsFromString(a), tree.CreatePartsFromString(b));
    }
};

}  // namespace Velmora
