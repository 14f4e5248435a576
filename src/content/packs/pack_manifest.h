/*
 * Holds a pack's files as a tree of named directories, each with its own files and
 * sub-directories, and answers questions about totals and paths from it. The totals aren't stored:
 * they are summed over the tree at each call.
 */
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/describe.h"

namespace Velmora::Content {

struct ManifestFile {
    std::string Name;
    std::string Hash;
    std::int64_t Size = 0;
    DESCRIBE(ManifestFile, (), Name, Hash, Size)
};

struct ManifestDirectory {
    std::string Name;
    std::vector<ManifestFile> Files;
    std::vector<ManifestDirectory> SubDirectories;
    DESCRIBE(ManifestDirectory, (), Name, Files, SubDirectories)

    std::int64_t DirectorySize() const;
    std::int64_t HierarchySize() const;
    std::int64_t HierarchyFileCount() const;
};

// The list of a pack's files, as the catalog of packs has it. Paths go below the root: "Data/WORLD/PlotPacks.json".
struct PackManifest {
    static constexpr char DirectorySeparator = '/';

    std::string Name;
    // May be absent; then the totals are 0 and lookups give null.
    std::optional<ManifestDirectory> Root;
    DESCRIBE(PackManifest, (), Name, Root)

    std::int64_t TotalFiles() const { return Root ? Root->HierarchyFileCount() : 0; }
    std::int64_t TotalSize() const { return Root ? Root->HierarchySize() : 0; }
    static std::vector<std::string> GetParts(std::string_view path);
    // Points into Root, so the result lasts no longer than that tree stays unchanged.
    const ManifestDirectory* GetDirectoryManifest(std::string_view path) const;
    const ManifestFile* GetFileManifest(std::string_view path) const;
};

}  // namespace Velmora::Content
