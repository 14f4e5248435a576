/*
 * Joins a relative path to the cache or the persistent folder and passes the result to the
 * engine's file functions or the standard library.
 */
#include "core/persistence/files/file_system.h"

namespace Velmora {

engine::Path FileSystem::GetPath(StorageType type, const engine::Path& relativePath) {
    return (type == StorageType::Cache ? engine::Folders::Cache() : engine::Folders::Persistent()) / relativePath;
}

bool FileSystem::FileExists(StorageType type, const engine::Path& relativePath) {
    // With an error code given, exists() doesn't throw; a failed lookup returns false and counts
    // as absent.
    std::error_code error;
    return std::filesystem::exists(GetPath(type, relativePath), error);
}

std::optional<std::string> FileSystem::LoadFile(StorageType type, const engine::Path& relativePath) {
    return engine::Files::Read(GetPath(type, relativePath));
}

bool FileSystem::SaveFile(StorageType type, const engine::Path& relativePath, std::string_view contents) {
    return engine::Files::Write(GetPath(type, relativePath), contents);
}

void FileSystem::DeleteFile(StorageType type, const engine::Path& relativePath) {
    // Deleting a missing file is no error.
    std::error_code error;
    std::filesystem::remove(GetPath(type, relativePath), error);
}

}  // namespace Velmora
