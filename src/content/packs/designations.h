#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace Velmora::Content {

// What a folder of a content source tree is there for.
enum class ContentFolderType { Normal, Permutation, SolidDesignation, GhostDesignation, Resources, FormatError };

// One word of what a pack holds: MATCH, LEVELS, 1TO20.
// Requests and filters may say "*" for any one, "**" for all the rest, and "CH#3" or "#1TO5" for numbers in a range.
struct Designation {
    static constexpr std::string_view k_wildcardSymbol = "*", k_doubleWildcardSymbol = "**", k_numbercardSymbol = "#";

    std::string DesignationName;
    std::string SolidName;  // of the folder that stands for it in a content source tree; empty when it adds no folder

    bool IsGhost() const { return SolidName.empty(); }
    bool IsWildcard() const { return DesignationName == k_wildcardSymbol; }
    bool IsDoubleWildcard() const { return DesignationName == k_doubleWildcardSymbol; }
    bool IsWildcardOrDoubleWildcard() const { return IsWildcard() || IsDoubleWildcard(); }
    bool IsNumbercard() const { return DesignationName.find(k_numbercardSymbol) != std::string::npos; }
    // Where the '#' is, or the number behind it; none when nothing follows it.
    std::optional<std::size_t> TryGetNumbercardStartIndex(bool includeSymbol) const;

    struct FolderName {
        std::string Designation;
        std::string SolidName;
        ContentFolderType Type = ContentFolderType::Normal;
        bool IsDesignation() const { return !Designation.empty(); }
    };
    // "_CH1_Chapter One" is the designation CH1 that is seen as the folder "Chapter One".
    static FolderName TryParseDesignationFromFolderName(std::string_view folderName);
};

// All of what a pack holds, from the general to the particular.
class DesignationList {
public:
    std::vector<Designation> Designations;

    std::string FullName() const;
    bool EndsInWildcard() const { return !Designations.empty() && Designations.back().IsWildcard(); }
    bool EndsInDoubleWildcard() const { return !Designations.empty() && Designations.back().IsDoubleWildcard(); }
    bool EndsInNumbercard() const { return !Designations.empty() && Designations.back().IsNumbercard(); }

    void AddDesignation(std::string designationName, std::string solidName) {
        Designations.push_back({std::move(designationName), std::move(solidName)});
    }
    // Adds what a folder's name says; gives its solid name, or none when it is no designation.
    std::optional<std::string> ProcessTag(std::string_view folderName);
    bool CompatibleWith(const DesignationList& other) const;
};

class DesignationUtils {
public:
    struct Range {
        int Min = 0;
        int Max = 0;
        bool Overlaps(const Range& other) const { return Min <= other.Max && Max >= other.Min; }
    };
    // "1TO20", "1-20" or "7".
    static std::optional<Range> TryParseRange(std::string_view text);
    static bool AreDesignationListsCompatible(const DesignationList& a, const DesignationList& b);
};

}  // namespace Velmora::Content
