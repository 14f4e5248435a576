#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "content/packs/designations.h"

namespace Velmora::Content {

// One way in which packs come in variants: by version, platform, quality or locale.
// The universal name fits every client; a name that a client must have exactly is a definite one.
struct PermutationCategory {
    std::string CategoryName;
    std::string CategorySymbol;
    std::string UniversalPermutationName;
    std::string DefaultPermutationName;
    std::vector<std::string> DefiniteNames;
    bool IsVersion = false;

    std::vector<std::string> GetValidNames(bool includeUniversal) const;
    // Filters may also be named "*" and "**".
    bool IsNameValid(std::string_view name, bool includeFilterValues) const;
    // Packs may be named after the platform that the game was built for, whichever that is.
    std::string ProcessName(std::string_view name) const;

    // In the order in which they stand in pack names.
    static const std::array<PermutationCategory, 4>& All();
    static const PermutationCategory* WithSymbol(std::string_view symbol);
};

// One variant of one category: "ANDROID".
class Permutation {
public:
    // An empty name stands for the category's universal or default one.
    explicit Permutation(const PermutationCategory& category, std::string name = {}, bool filter = false);

    const PermutationCategory& Category() const { return *m_category; }
    const std::string& Name() const { return m_name; }
    bool Filter() const { return m_filter; }
    void SetName(std::string_view name) { m_name = m_category->ProcessName(name); }

    bool IsUniversal() const { return m_name == m_category->UniversalPermutationName; }
    bool IsWildcard() const { return m_filter && m_name == Designation::k_wildcardSymbol; }
    bool IsValid() const { return m_category->IsNameValid(m_name, m_filter); }
    std::string FolderName() const { return m_category->CategorySymbol + "_" + m_name; }
    std::vector<std::string> GetCompatiblePermutationNames() const;

private:
    const PermutationCategory* m_category;
    std::string m_name;
    bool m_filter;
};

// One permutation of each category: which variant a pack is, or which one a client wants.
class PermutationSet {
public:
    static constexpr int IndexedPermutationCount = 4;

    explicit PermutationSet(bool filter = false);

    Permutation& Version() { return m_permutations[0]; }
    Permutation& Platform() { return m_permutations[1]; }
    Permutation& Quality() { return m_permutations[2]; }
    Permutation& Locale() { return m_permutations[3]; }
    const Permutation& Version() const { return m_permutations[0]; }
    const Permutation& Platform() const { return m_permutations[1]; }
    const Permutation& Quality() const { return m_permutations[2]; }
    const Permutation& Locale() const { return m_permutations[3]; }
    bool Filter() const { return m_filter; }

    const Permutation* GetIndexedPermutation(int index) const;
    const Permutation* GetPermutationWithSymbol(std::string_view symbol) const;
    bool CompatibleWith(const Permutation& permutation) const;
    bool CompatibleWith(const PermutationSet& other) const;

    // Folders of a content source tree are named like "P_ANDROID".
    static std::optional<std::pair<const PermutationCategory*, std::string>> TryParsePermutationFromFolderName(
        std::string_view folderName);
    bool ProcessTag(std::string_view folderName);

private:
    std::array<Permutation, IndexedPermutationCount> m_permutations;
    bool m_filter;
};

class PermutationUtils {
public:
    static bool ArePermutationsCompatible(const Permutation& a, const Permutation& b);
    static bool ArePermutationSetsCompatible(const PermutationSet& a, const PermutationSet& b);
};

struct VersionUtils {
    static constexpr std::string_view k_versionPrefix = "V";
    static constexpr int k_currentIntegerVersion = 1;
    static std::string GetNameForIntegerVersion(int version);
    static std::string CurrentVersion() { return GetNameForIntegerVersion(k_currentIntegerVersion); }
};

}  // namespace Velmora::Content
