/*
 * Maps the names of language, platform and quality variants to bit flags. Universal names give All
 * and unknown names None; languages and platforms get their bit from the position in a name list,
 * qualities from direct comparison.
 */
#include "content/packs/download_utils.h"

#include <algorithm>

#include "content/packs/permutation_names.h"

namespace Velmora::Content {

namespace {

// Gives -1 for an unknown name, which callers must catch before they shift by it.
template <class Names>
std::ptrdiff_t IndexOf(const Names& names, std::string_view name) {
    const auto found = std::find(names.begin(), names.end(), name);
    return found == names.end() ? -1 : found - names.begin();
}

}  // namespace

DLCLanguage DownloadUtils::LanguagePermutationsToDLCLanguageFlags(std::string_view name) {
    if (name == LocaleUtils::k_universalPermutation) return DLCLanguage::All;
    const auto index = IndexOf(LocaleUtils::k_permutations, name);  // both follow ContentLocale
    // Position 3 gives 1 << 3 = 8, which is German, so reordering either the names or the flags
    // alone would mix up languages.
    return index < 0 ? DLCLanguage::None : static_cast<DLCLanguage>(1 << index);
}

DLCPlatform DownloadUtils::PlatformPermutationsToDLCPlatformFlags(std::string_view name) {
    if (name == PlatformUtils::k_universalPermutation) return DLCPlatform::All;
    const auto index = IndexOf(PlatformUtils::k_permutations, name);
    // Relies on the same order in both places: position 2 gives 4, Windows.
    return index < 0 ? DLCPlatform::None : static_cast<DLCPlatform>(1 << index);
}

DLCQualityLevel DownloadUtils::QualityPermutationsToDLCQualityFlags(std::string_view name) {
    // Each quality is named here, so the order of a list plays no part.
    if (name == QualityUtils::k_universalPermutation) return DLCQualityLevel::All;
    if (name == QualityUtils::k_lowPermutation) return DLCQualityLevel::Low;
    if (name == QualityUtils::k_mediumPermutation) return DLCQualityLevel::Medium;
    return name == QualityUtils::k_highPermutation ? DLCQualityLevel::High : DLCQualityLevel::None;
}

}  // namespace Velmora::Content
