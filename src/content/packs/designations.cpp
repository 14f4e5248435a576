/*
 * Turns folder names into designations and decides whether two lists of them fit each other.
 * ProcessTag splits a folder name and appends the outcome to its list; CompatibleWith hands both
 * lists to AreDesignationListsCompatible. That first settles from the lengths how many places need
 * comparing, then walks them from the front, judging a numbercard against a plain name by ranges
 * and other pairs by equality or wildcards.
 */
#include "content/packs/designations.h"

#include <algorithm>
#include <array>

#include "content/packs/content_utils.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

constexpr std::array<std::string_view, 2> k_numbercardRangeSplitters{"TO", "-"};

// How many designations must be compared one by one; none when the lists cannot fit for their lengths alone.
// A "**" at the end stands for one or more designations of the other list.
std::optional<std::size_t> CountToCompare(const DesignationList& a, const DesignationList& b) {
    const std::size_t countA = a.Designations.size(), countB = b.Designations.size();
    // The closing "**" is left out of the count. A list that ends in it has at least one entry, so
    // the subtraction can't wrap. MATCH, ** against MATCH, LEVELS, ** gives min(2, 3) - 1 = 1.
    if (a.EndsInDoubleWildcard() && b.EndsInDoubleWildcard()) return std::min(countA, countB) - 1;
    // MATCH, ** does not fit MATCH alone, as "**" must stand for at least one entry; against
    // MATCH, LEVELS, CH1 one place is compared.
    if (a.EndsInDoubleWildcard()) return countB < countA ? std::nullopt : std::optional(countA - 1);
    if (b.EndsInDoubleWildcard()) return countA < countB ? std::nullopt : std::optional(countB - 1);
    return countA == countB ? std::optional(countA) : std::nullopt;
}

// "CLUES#1TO5" fits "CLUES3".
bool FitsNumbercard(const Designation& numbercard, const Designation& other) {
    // The caller must have made sure that there is an index, as it is read unchecked. For
    // CLUES#1TO5 it is 5: the first five letters must agree, then "3" is read as 3 to 3 and "1TO5"
    // as 1 to 5, which overlap. The other name may hold a range as well; one shared number is
    // enough.
    const std::size_t start = *numbercard.TryGetNumbercardStartIndex(false);
    if (other.DesignationName.size() <= start) return false;
    if (other.DesignationName.compare(0, start, numbercard.DesignationName, 0, start) != 0) return false;
    const auto range = DesignationUtils::TryParseRange(other.DesignationName.substr(start));
    const auto wanted = DesignationUtils::TryParseRange(numbercard.DesignationName.substr(start + 1));
    return range && wanted && range->Overlaps(*wanted);
}

}  // namespace

std::optional<std::size_t> Designation::TryGetNumbercardStartIndex(bool includeSymbol) const {
    const auto index = DesignationName.find(k_numbercardSymbol);
    // With nothing behind the '#' there is no number to match, so CH# is compared like an ordinary
    // name. CH#3 gives 2, or 3 with includeSymbol.
    if (index == std::string::npos || index + 1 == DesignationName.size()) return std::nullopt;
    return includeSymbol ? index + 1 : index;
}

Designation::FolderName Designation::TryParseDesignationFromFolderName(std::string_view folderName) {
    if (!folderName.starts_with(ContentUtils::k_controlSymbol)) return {};
    const std::string_view rest = folderName.substr(1);
    if (rest.starts_with(ContentUtils::k_controlSymbol)) {
        LogUtils::WarningLog(fmt::format("Folder name {} is not a valid Designation", folderName));
        // The empty designation makes IsDesignation false, so ProcessTag adds nothing for such a
        // folder.
        return {{}, {}, ContentFolderType::FormatError};
    }
    const auto separator = rest.find(ContentUtils::k_controlSymbol);
    const std::string name(rest.substr(0, separator));
    if (separator == rest.npos) return {ContentUtils::ToUpper(name), name, ContentFolderType::SolidDesignation};
    if (separator + 1 == rest.size()) return {ContentUtils::ToUpper(name), name, ContentFolderType::GhostDesignation};
    // Only the designation is put in capitals; the solid name keeps its spelling and any further
    // control symbols.
    return {ContentUtils::ToUpper(name), std::string(rest.substr(separator + 1)), ContentFolderType::SolidDesignation};
}

std::string DesignationList::FullName() const {
    std::string name;
    for (const auto& designation : Designations) {
        // Compares addresses, not names, so a repeated designation still gets its separator; the
        // loop variable must stay a reference for this.
        if (&designation != &Designations.front()) name += ContentUtils::k_controlSymbol;
        name += designation.DesignationName;
    }
    return name;
}

std::optional<std::string> DesignationList::ProcessTag(std::string_view folderName) {
    auto parsed = Designation::TryParseDesignationFromFolderName(folderName);
    if (!parsed.IsDesignation()) return std::nullopt;
    // The solid name is copied here because it is still needed for the return value.
    AddDesignation(std::move(parsed.Designation), parsed.SolidName);
    return parsed.SolidName;
}

bool DesignationList::CompatibleWith(const DesignationList& other) const {
    return DesignationUtils::AreDesignationListsCompatible(*this, other);
}

std::optional<DesignationUtils::Range> DesignationUtils::TryParseRange(std::string_view text) {
    const std::string upper = ContentUtils::ToUpper(text);
    // Capitals come first so that "1to5" is read too. Once a splitter is found with text behind
    // it, it decides: if either side is no integer, the result is none and the next splitter is
    // not tried.
    for (const std::string_view splitter : k_numbercardRangeSplitters) {
        const auto at = upper.find(splitter);
        if (at == std::string::npos || at + 1 == upper.size()) continue;
        const auto min = ContentUtils::ParseInt(std::string_view(upper).substr(0, at));
        const auto max = ContentUtils::ParseInt(std::string_view(upper).substr(at + splitter.size()));
        if (min && max) return Range{*min, *max};
        LogUtils::ErrorLog(
            fmt::format("range string {} contains splitter {} but cannot parse 2 integers from the strings on "
                        "either side",
                        text, splitter));
        return std::nullopt;
    }
    const auto number = ContentUtils::ParseInt(upper);
    return number ? std::optional(Range{*number, *number}) : std::nullopt;
}

bool DesignationUtils::AreDesignationListsCompatible(const DesignationList& a, const DesignationList& b) {
    const auto count = CountToCompare(a, b);
    if (!count) return false;
    // Two empty lists give a count of 0 and therefore fit.
    for (std::size_t i = 0; i < *count; ++i) {
        const Designation &ofA = a.Designations[i], &ofB = b.Designations[i];
        const bool isNumberA = ofA.TryGetNumbercardStartIndex(false).has_value();
        const bool isNumberB = ofB.TryGetNumbercardStartIndex(false).has_value();
        // Numbers decide alone: nothing behind them is looked at.
        if (isNumberA != isNumberB) return isNumberA ? FitsNumbercard(ofA, ofB) : FitsNumbercard(ofB, ofA);
        // Reached when both or neither are numbercards; two numbercards fit only if they are
        // written alike.
        if (ofA.DesignationName == ofB.DesignationName) continue;
        // A "**" before the end of a list passes for exactly one place, as "*" does.
        if (!ofA.IsWildcardOrDoubleWildcard() && !ofB.IsWildcardOrDoubleWildcard()) return false;
    }
    return true;
}

}  // namespace Velmora::Content
