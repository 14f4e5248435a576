/*
 * Finds the files of a source tree that a virtual path stands for, turns real paths into virtual
 * ones, and holds the text helpers for this. Both directions rest on GetContentFolderTypeFromName,
 * which decides what a folder name means. The search walks down from the base folder and can pass
 * through variant, ghost and Resources folders without using up a part of the virtual path;
 * ReformatPathAsVirtual drops the same kinds of folder. No state is kept between calls.
 */
#include "content/packs/content_utils.h"

#include <algorithm>
#include <charconv>

#include "content/packs/permutations.h"
#include "core/utils/log_utils.h"

namespace Velmora::Content {

namespace {

bool IsBlank(char c) { return c == ' ' || (c >= '\t' && c <= '\r'); }

std::string_view Trim(std::string_view text) {
    while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
    return text;
}

// Looks through a source tree for the files of one virtual path.
class SourceTreeSearch {
public:
    SourceTreeSearch(std::string_view virtualPath, const PermutationSet* permutations)
        : m_parts(ContentUtils::Split(virtualPath, ContentUtils::k_virtualFolderSeparator)),
          m_permutations(permutations) {}

    std::vector<engine::Path> found;

    // part is the index of the part still to be found below folder. For "Story/intro.*" the base
    // folder starts with 0, its sub-folder "Story" is entered with 1, and there the files are
    // compared, since 1 is the last part. A "P_ANDROID" folder on the way is entered with the
    // index unchanged.
    void Explore(const engine::Path& folder, std::size_t part) {
        const bool isLast = part + 1 == m_parts.size();
        std::vector<engine::Path> folders, files;
        std::error_code error;
        // Given the error code, a folder that can't be opened counts as empty instead of throwing.
        for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
            (entry.is_directory(error) ? folders : files).push_back(entry.path());
        }
        // The file system lists entries in no fixed order; sorting makes the order of the results
        // repeatable.
        std::sort(folders.begin(), folders.end());
        // Sub-folders are searched even at the last part, as the file may lie in a variant or
        // Resources folder.
        for (const auto& subFolder : folders) {
            if (const auto next = PartBelow(subFolder.filename().string(), part, isLast)) Explore(subFolder, *next);
        }
        if (!isLast) return;
        std::erase_if(files, [this](const auto& file) {
            return !ContentUtils::MatchesPattern(file.filename().string(), m_parts.back());
        });
        // A folder adds at most one file: when "intro.*" fits both intro.png and intro.txt, it
        // adds none.
        if (files.size() == 1) found.push_back(files.front());
    }

private:
    // The part to look for in the sub-folder; none when the path does not lead there.
    std::optional<std::size_t> PartBelow(const std::string& folderName, std::size_t part, bool isLast) const {
        const auto [type, basicName] = ContentUtils::GetContentFolderTypeFromName(folderName);
        switch (type) {
            case ContentFolderType::Normal:
            case ContentFolderType::SolidDesignation:
                // Folder names must equal their part exactly; '*' and '?' work only in the file
                // name.
                return !isLast && basicName == m_parts[part] ? std::optional(part + 1) : std::nullopt;
            case ContentFolderType::Permutation: return IsWanted(folderName) ? std::optional(part) : std::nullopt;
            case ContentFolderType::GhostDesignation:
            case ContentFolderType::Resources: return part;
            case ContentFolderType::FormatError: break;
        }
        return std::nullopt;
    }
    bool IsWanted(const std::string& folderName) const {
        // The result needs no check before use: only names that GetContentFolderTypeFromName has
        // already parsed as a permutation get here.
        const auto permutation = PermutationSet::TryParsePermutationFromFolderName(folderName);
        return !m_permutations || m_permutations->CompatibleWith(Permutation(*permutation->first, permutation->second));
    }

    std::vector<std::string> m_parts;
    const PermutationSet* m_permutations;
};

// As built-in resources are called: behind "Resources/", without the ending.
std::string FormatAsResource(const engine::Path& file, const engine::Path& basePath) {
    // "Art/Resources/UI/logo.png" becomes "UI/logo". "DisabledResources/" ends in the same
    // fragment, so paths are cut behind it too.
    const std::string path = file.lexically_relative(basePath).replace_extension().generic_string();
    const auto resources = path.find(ContentUtils::k_resourcesPathFragment);
    return resources == path.npos ? path : path.substr(resources + ContentUtils::k_resourcesPathFragment.size());
}

}  // namespace

std::string ContentUtils::ConvertToVirtualFolderSeparators(std::string path) {
    std::replace(path.begin(), path.end(), SystemDirectorySeparator, k_virtualFolderSeparator);
    return path;
}
std::string ContentUtils::ConvertToSystemDirectorySeparators(std::string path) {
    std::replace(path.begin(), path.end(), k_virtualFolderSeparator, SystemDirectorySeparator);
    return path;
}

std::optional<engine::Path> ContentUtils::PathInside(const engine::Path& folder, std::string_view relativePath) {
    const engine::Path relative(relativePath);
    // Judges the text alone; the file need not exist. ".." is refused wherever it stands, so
    // "a/../b" fails although it would end inside, while "a..b" is an ordinary name. A backslash
    // separates folders on some systems only, so it is refused on all of them.
    const bool leavesFolder =
        relativePath.empty() || relative.is_absolute() || relativePath.find('\0') != relativePath.npos ||
        relativePath.find('\\') != relativePath.npos ||
        std::any_of(relative.begin(), relative.end(), [](const auto& part) { return part == ".."; });
    if (leavesFolder) return std::nullopt;
    return folder / relative;
}

ContentUtils::FolderName ContentUtils::GetContentFolderTypeFromName(std::string_view name) {
    const std::string whole(name);
    if (name == k_resourcesFolderName || name == k_disabledResourcesFolderName)
        return {ContentFolderType::Resources, whole};
    if (PermutationSet::TryParsePermutationFromFolderName(name)) return {ContentFolderType::Permutation, whole};
    const auto designation = Designation::TryParseDesignationFromFolderName(name);
    if (designation.IsDesignation()) return {designation.Type, designation.SolidName};
    // This test has to come last: a well-formed variant name holds the control symbol too, so only
    // what neither parser took can be called malformed.
    const bool isMalformed = name.find(k_controlSymbol) != name.npos;
    return {isMalformed ? ContentFolderType::FormatError : ContentFolderType::Normal, whole};
}

bool ContentUtils::FolderTypeIncludedInVirtualPath(ContentFolderType type) {
    // Malformed names stay in, because the last part of a path may be a file whose name simply
    // holds a '_'.
    return type == ContentFolderType::Normal || type == ContentFolderType::SolidDesignation ||
           type == ContentFolderType::FormatError;
}

// "Art/P_ANDROID/Resources/logo.png" becomes "Art/logo.png".
std::string ContentUtils::ReformatPathAsVirtual(std::string path) {
    std::string virtualPath;
    bool isFirst = true;
    for (const auto& part : Split(ConvertToVirtualFolderSeparators(std::move(path)), k_virtualFolderSeparator)) {
        const auto [type, basicName] = GetContentFolderTypeFromName(part);
        if (!FolderTypeIncludedInVirtualPath(type)) continue;
        // Set only between kept parts, so a dropped first folder leaves no separator in front.
        if (!std::exchange(isFirst, false)) virtualPath += k_virtualFolderSeparator;
        virtualPath += basicName;
    }
    return virtualPath;
}

std::vector<std::string> ContentUtils::GetFilePathsForVirtualPath(std::string_view virtualPath,
                                                                  const engine::Path& basePath,
                                                                  const PermutationSet* permutations,
                                                                  bool formatAsResource, bool validateAsResource) {
    // Trimming serves this test only; the search gets the path with its blanks.
    if (Trim(virtualPath).empty()) return {};
    SourceTreeSearch search(virtualPath, permutations);
    search.Explore(basePath, 0);

    std::vector<std::string> paths;
    for (const auto& file : search.found) {
        const bool isResource = std::find(file.begin(), file.end(), engine::Path(k_resourcesFolderName)) != file.end();
        if (validateAsResource && !isResource) continue;
        paths.push_back(formatAsResource ? FormatAsResource(file, basePath) : file.string());
    }
    return paths;
}

std::optional<std::string> ContentUtils::TryResolveSingleFilePathFromVirtualPath(std::string_view virtualPath,
                                                                                 const engine::Path& basePath,
                                                                                 const PermutationSet* permutations,
                                                                                 bool asResource, bool resourcesOnly,
                                                                                 bool logFailure) {
    const auto paths = GetFilePathsForVirtualPath(virtualPath, basePath, permutations, asResource, resourcesOnly);
    // Without a set, a picture that lies in two variant folders gives two paths and so no answer.
    if (paths.size() == 1) return paths.front();
    if (logFailure) {
        std::string message = fmt::format(
            "Virtual path {} couldn't be resolved to a single resource because {} resources "
            "matched the path.",
            virtualPath, paths.size());
        for (const auto& path : paths) message += "\n" + path;
        LogUtils::ErrorLog(message);
    }
    return std::nullopt;
}

std::vector<std::string> ContentUtils::Split(std::string_view text, char separator) {
    std::vector<std::string> parts;
    for (auto at = text.find(separator); at != text.npos; at = text.find(separator)) {
        parts.emplace_back(text.substr(0, at));
        text.remove_prefix(at + 1);
    }
    // What follows the last separator, so even an empty text gives one part; the search relies on
    // that when it reads m_parts.back().
    parts.emplace_back(text);
    return parts;
}

std::string ContentUtils::ToUpper(std::string_view text) {
    std::string upper(text);
    for (char& c : upper) {
        // Only ASCII letters change, so the bytes of other UTF-8 characters stay as they are.
        if (c >= 'a' && c <= 'z') c = static_cast<char>(c - 'a' + 'A');
    }
    return upper;
}

std::optional<int> ContentUtils::ParseInt(std::string_view text) {
    text = Trim(text);
    // from_chars takes a '-' but no '+', so the '+' is dropped here; "+-5" keeps it and fails
    // instead of becoming -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    int number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // A number too large for int sets error, and "12px" stops before the end; both give none.
    if (error != std::errc{} || end != text.data() + text.size()) return std::nullopt;
    return number;
}

bool ContentUtils::MatchesPattern(std::string_view name, std::string_view pattern) {
    if (pattern.empty()) return name.empty();
    if (pattern.front() == '*') {
        // The star first stands for nothing, then swallows one character at a time: with "*.png"
        // and "a.png" the first try fails at 'a', the second drops the 'a' and fits.
        return MatchesPattern(name, pattern.substr(1)) || (!name.empty() && MatchesPattern(name.substr(1), pattern));
    }
    if (name.empty() || (pattern.front() != '?' && pattern.front() != name.front())) return false;
    return MatchesPattern(name.substr(1), pattern.substr(1));
}

}  // namespace Velmora::Content
