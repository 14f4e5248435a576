#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/files.h"

namespace Velmora {

enum class StorageType { Cache, Permanent };

// The game's own files, named relative to the folder for things that can be made again or to the one for things that
// the player must not lose.
class FileSystem {
public:
    static engine::Path GetPath(StorageType type, const engine::Path& relativePath);
    static bool FileExists(StorageType type, const engine::Path& relativePath);
    // None when the file is missing or can't be read.
    static std::optional<std::string> LoadFile(StorageType type, const engine::Path& relativePath);
    // The old content stays until the new one is whole. False, with a log entry, when it could not be written.
    static bool SaveFile(StorageType type, const engine::Path& relativePath, std::string_view contents);
    static void DeleteFile(StorageType type, const engine::Path& relativePath);
};

}  // namespace Velmora
