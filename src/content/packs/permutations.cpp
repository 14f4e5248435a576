/*
 * Defines the four categories in which packs vary and decides which names are valid in them and
 * which variants suit each other. PermutationCategory::All() holds one shared table; a Permutation
 * points to its category and adds a name, and a PermutationSet has one Permutation per category,
 * in the table's order. ProcessTag sets a name from that of a folder, and the compatibility of two
 * sets is settled pair by pair.
 */
#include "content/packs/permutations.h"

#include <algorithm>

#include "content/packs/content_utils.h"
#include "content/packs/permutation_names.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

std::vector<std::string> PermutationCategory::GetValidNames(bool includeUniversal) const {
    auto names = DefiniteNames;
    // The version has no universal name, so its list is the same either way.
    if (includeUniversal && !UniversalPermutationName.empty()) names.push_back(UniversalPermutationName);
    return names;
}

bool PermutationCategory::IsNameValid(std::string_view name, bool includeFilterValues) const {
    if (name.empty()) return false;
    // Checked before the version, so that a filter may leave the version open as well.
    if (includeFilterValues && (name == Designation::k_wildcardSymbol || name == Designation::k_doubleWildcardSymbol))
        return true;
    if (IsVersion) {
        // The current version is the only valid one: "V1" passes and "V2" doesn't. starts_with
        // makes sure that what substr(1) drops is the prefix.
        return name.starts_with(VersionUtils::k_versionPrefix) &&
               ContentUtils::ParseInt(name.substr(1)) == VersionUtils::k_currentIntegerVersion;
    }
    return name == UniversalPermutationName ||
           std::find(DefiniteNames.begin(), DefiniteNames.end(), name) != DefiniteNames.end();
}

std::string PermutationCategory::ProcessName(std::string_view name) const {
    // Only the platform knows NATIVE; in the other categories a name stays as it is.
    const bool isNative = CategorySymbol == "P" && name == PlatformUtils::k_nativePermutation;
    return std::string(isNative ? PlatformUtils::k_androidPermutation : name);
}

const std::array<PermutationCategory, 4>& PermutationCategory::All() {
    const auto list = [](const auto& names) { return std::vector<std::string>(names.begin(), names.end()); };
    // Made once and const, so pointers to the categories stay valid while the program runs. The
    // order is that of the parts in pack names and of PermutationSet's accessors.
    static const std::array<PermutationCategory, 4> categories{{
        {"Version", "V", "", VersionUtils::CurrentVersion(), {VersionUtils::CurrentVersion()}, true},
        {"Platform", "P", std::string(PlatformUtils::k_universalPermutation), "", list(PlatformUtils::k_permutations)},
        {"Quality", "Q", std::string(QualityUtils::k_universalPermutation), "", list(QualityUtils::k_permutations)},
        {"Locale", "L", std::string(LocaleUtils::k_universalPermutation), "", list(LocaleUtils::k_permutations)},
    }};
    return categories;
}

const PermutationCategory* PermutationCategory::WithSymbol(std::string_view symbol) {
    for (const auto& category : All()) {
        if (category.CategorySymbol == symbol) return &category;
    }
    return nullptr;
}

Permutation::Permutation(const PermutationCategory& category, std::string name, bool filter)
    : m_category(&category), m_name(std::move(name)), m_filter(filter) {
    // The universal name goes first, and the default fills in where there is none: an empty
    // platform becomes "ALL", an empty version "V1".
    if (m_name.empty()) m_name = category.UniversalPermutationName;
    if (m_name.empty()) m_name = category.DefaultPermutationName;
}

std::vector<std::string> Permutation::GetCompatiblePermutationNames() const {
    // "ANDROID" gives ANDROID and ALL, the exact name first; "ALL" gives itself once, and so does
    // a version.
    if (IsUniversal() || m_category->UniversalPermutationName.empty()) return {m_name};
    return {m_name, m_category->UniversalPermutationName};
}

// The names are left empty, so a new set is V1, ALL, ANY, UNI. The indices must follow All(),
// since Version() to Locale() go by position.
PermutationSet::PermutationSet(bool filter)
    : m_permutations{Permutation(PermutationCategory::All()[0], {}, filter),
                     Permutation(PermutationCategory::All()[1], {}, filter),
                     Permutation(PermutationCategory::All()[2], {}, filter),
                     Permutation(PermutationCategory::All()[3], {}, filter)},
      m_filter(filter) {}

const Permutation* PermutationSet::GetIndexedPermutation(int index) const {
    if (index >= 0 && index < IndexedPermutationCount) return &m_permutations[static_cast<std::size_t>(index)];
    LogUtils::ErrorLog(fmt::format("Invalid permutation index {}", index));
    return nullptr;
}

const Permutation* PermutationSet::GetPermutationWithSymbol(std::string_view symbol) const {
    for (const auto& permutation : m_permutations) {
        if (permutation.Category().CategorySymbol == symbol) return &permutation;
    }
    return nullptr;
}

bool PermutationSet::CompatibleWith(const Permutation& permutation) const {
    // The set has a permutation for each category in the table, so the search by symbol finds one.
    return PermutationUtils::ArePermutationsCompatible(*GetPermutationWithSymbol(permutation.Category().CategorySymbol),
                                                       permutation);
}
bool PermutationSet::CompatibleWith(const PermutationSet& other) const {
    return PermutationUtils::ArePermutationSetsCompatible(*this, other);
}

std::optional<std::pair<const PermutationCategory*, std::string>> PermutationSet::TryParsePermutationFromFolderName(
    std::string_view folderName) {
    const auto parts = ContentUtils::Split(folderName, ContentUtils::k_controlSymbol);
    // "P_ANDROID" has two parts and is read as platform ANDROID. A folder with more or fewer
    // parts, an unknown symbol or a name that isn't valid in its category, such as "P_HI", gives
    // nothing.
    if (parts.size() != 2) return std::nullopt;
    const PermutationCategory* category = PermutationCategory::WithSymbol(parts[0]);
    if (!category || !category->IsNameValid(parts[1], false)) return std::nullopt;
    return std::pair(category, parts[1]);
}

bool PermutationSet::ProcessTag(std::string_view folderName) {
    const auto parsed = TryParsePermutationFromFolderName(folderName);
    if (!parsed) return false;
    // The set itself isn't const here, so the cast is allowed and the const search serves for
    // writing too. A folder that isn't a tag has returned before this and changes nothing.
    const_cast<Permutation*>(GetPermutationWithSymbol(parsed->first->CategorySymbol))->SetName(parsed->second);
    return true;
}

bool PermutationUtils::ArePermutationsCompatible(const Permutation& a, const Permutation& b) {
    // Categories aren't compared, so both must be of the same one. HI goes with HI, with ANY and
    // with a filter's "*", but not with LO.
    return a.Name() == b.Name() || a.IsUniversal() || b.IsUniversal() || a.IsWildcard() || b.IsWildcard();
}

bool PermutationUtils::ArePermutationSetsCompatible(const PermutationSet& a, const PermutationSet& b) {
    for (int i = 0; i < PermutationSet::IndexedPermutationCount; ++i) {
        // One pair that doesn't fit rules out the whole set. The index stays below four, so
        // neither pointer is null.
        if (!ArePermutationsCompatible(*a.GetIndexedPermutation(i), *b.GetIndexedPermutation(i))) return false;
    }
    return true;
}

std::string VersionUtils::GetNameForIntegerVersion(int version) {
    return fmt::format("{}{}", k_versionPrefix, version);
}

}  // namespace Velmora::Content
