/*
 * Adds up the sizes and counts of files in a tree of directories and finds an entry of that tree
 * by its path. A lookup splits the path into names and goes down one level for each, starting at
 * Root; a file is sought by first finding the directory in front of its last separator. What isn't
 * there comes back as null, as does every lookup when the manifest has no Root.
 */
#include "content/packs/pack_manifest.h"

#include <algorithm>

#include "content/packs/content_utils.h"

namespace Velmora::Content {

namespace {

template <class Entry>
const Entry* FindNamed(const std::vector<Entry>& entries, std::string_view name) {
    const auto found =
        std::find_if(entries.begin(), entries.end(), [name](const auto& entry) { return entry.Name == name; });
    return found == entries.end() ? nullptr : &*found;
}

}  // namespace

std::int64_t ManifestDirectory::DirectorySize() const {
    std::int64_t size = 0;
    for (const auto& file : Files) size += file.Size;
    return size;
}
std::int64_t ManifestDirectory::HierarchySize() const {
    std::int64_t size = DirectorySize();
    for (const auto& directory : SubDirectories) size += directory.HierarchySize();
    return size;
}
std::int64_t ManifestDirectory::HierarchyFileCount() const {
    auto count = static_cast<std::int64_t>(Files.size());
    for (const auto& directory : SubDirectories) count += directory.HierarchyFileCount();
    return count;
}

std::vector<std::string> PackManifest::GetParts(std::string_view path) {
    return ContentUtils::Split(path, DirectorySeparator);
}

const ManifestDirectory* PackManifest::GetDirectoryManifest(std::string_view path) const {
    const ManifestDirectory* directory = Root ? &*Root : nullptr;
    if (path.empty()) return directory;
    // After a miss the pointer stays null through the remaining parts, so a deeper name is never
    // sought in the wrong directory.
    for (const auto& part : GetParts(path)) {
        if (directory) directory = FindNamed(directory->SubDirectories, part);
    }
    return directory;
}

const ManifestFile* PackManifest::GetFileManifest(std::string_view path) const {
    const auto separator = path.rfind(DirectorySeparator);
    if (separator == 0) return nullptr;  // "/x" lies in a directory without a name
    const bool isAtTop = separator == path.npos;
    // "Data/WORLD/a.json" looks for "a.json" in "Data/WORLD"; "a.json" alone has no separator and
    // is sought directly in Root, which the empty path stands for.
    const ManifestDirectory* directory = GetDirectoryManifest(isAtTop ? std::string_view{} : path.substr(0, separator));
    return directory ? FindNamed(directory->Files, isAtTop ? path : path.substr(separator + 1)) : nullptr;
}

}  // namespace Velmora::Content
