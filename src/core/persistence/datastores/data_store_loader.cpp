#include "core/persistence/datastores/data_store_loader.h"

#include <array>
#include <stdexcept>

#include "core/persistence/files/encrypted_file_system.h"
#include "engine/base/json_mapping.h"
#include "engine/base/log.h"

namespace Velmora {

using engine::Files;
using engine::JsonValue;
using engine::Log;

namespace {

constexpr const char* k_staging = ".staging";
constexpr const char* k_previous = ".previous";
constexpr const char* k_latest = "-latest";
constexpr const char* k_patches = "-patches";

std::string FolderPath(const DataStoreFile& store) { return "Datastores/" + store.Name; }
std::string FileName(const std::string& path) { return path + ".ds"; }

}  // namespace

// A player's store that was never committed is read like one of the device.
std::string DataStoreLoader::PathOf(const DataStoreFile& store) {
    const std::string path = FolderPath(store);
    if (store.Type != DatastoreType::Player) return path;
    for (const char* version : {"", k_staging, k_previous}) {
        if (FileExists(store, path + k_latest + version)) return path + k_latest;
    }
    return path;
}

bool DataStoreLoader::LoadStorage(const DataStoreFile& store, const Accept& accept) {
    const std::string path = PathOf(store);
    // Newest first. Contents that are not exactly what was saved come last, but they are better than nothing.
    struct Version {
        std::string path;
        std::optional<Contents> contents;
    };
    std::array<Version, 3> versions{{{path + k_staging, {}}, {path, {}}, {path + k_previous, {}}}};
    const auto& [staging, production, previous] = versions;
    bool isAny = false;
    for (Version& version : versions) {
        if (!FileExists(store, version.path)) continue;
        isAny = true;
        version.contents = GetFileBytes(store, version.path);
    }
    if (!isAny) return false;

    const auto isUsable = [&](const Version& version, bool isIntact) {
        if (!version.contents || version.contents->isIntact != isIntact) return false;
        try {
            return accept(engine::ParseJson(version.contents->text, version.path));
        } catch (const engine::DataError& error) {
            Log::Warning("{}", error.what());
            return false;
        }
    };
    const Version* used = nullptr;
    for (const bool isIntact : {true, false}) {
        for (const Version& version : versions) {
            if (!used && isUsable(version, isIntact)) used = &version;
        }
    }

    if (used == &staging) {
        CopyStagingFileToProductionFile(store, path);
        return true;
    }
    if (FileExists(store, staging.path)) DeleteStagingFile(store, path);
    if (used == &production) return true;
    const engine::Path file = FileSystem::GetPath(store.Storage(), FileName(path));
    if (FileExists(store, path)) {
        Files::SetAside(file, used ? "the version before it is used" : "the defaults are used");
    }
    // What can't even be moved would be written over by the next save.
    if (FileExists(store, path)) throw std::runtime_error(file.string() + " can neither be read nor set aside");
    if (!used) return false;
    Log::Warning("{}: the last good version was restored", file.string());
    Write(store, path, previous.contents->text);
    return true;
}

bool DataStoreLoader::SaveStorage(const DataStoreFile& store, const JsonValue& content) {
    return SaveStaged(store, FolderPath(store), engine::FormatJson(content));
}

bool DataStoreLoader::SaveStaged(const DataStoreFile& store, const std::string& path, std::string_view text) {
    return WriteToStagingFile(store, path, text) && CopyStagingFileToProductionFile(store, path);
}

bool DataStoreLoader::SaveStoragePlayer(const DataStoreFile& store, const JsonValue& content, JsonValue patch) {
    const std::string path = FolderPath(store);
    // Patches without their store belong to one that was deleted.
    JsonValue patches = FileExists(store, path + k_latest) ? LoadPatches(store, path + k_patches) : JsonValue::array();
    patches.push_back(std::move(patch));
    return Write(store, path + k_patches, engine::FormatJson(patches, true)) &&
           SaveStaged(store, path + k_latest, engine::FormatJson(content, true));
}

JsonValue DataStoreLoader::LoadPatches(const DataStoreFile& store, const std::string& path) {
    if (!FileExists(store, path)) return JsonValue::array();
    if (const auto contents = GetFileBytes(store, path)) {
        JsonValue patches = JsonValue::parse(contents->text, nullptr, /* allow_exceptions */ false);
        if (patches.is_array()) return patches;
    }
    Files::SetAside(FileSystem::GetPath(store.Storage(), FileName(path)), "the list of changes starts anew");
    return JsonValue::array();
}

void DataStoreLoader::DeleteStorage(const DataStoreFile& store) {
    const std::string path = FolderPath(store);
    for (const std::string& each : {path, path + k_latest}) {
        for (const char* version : {k_staging, "", k_previous}) {
            FileSystem::DeleteFile(store.Storage(), FileName(each + version));
        }
    }
    FileSystem::DeleteFile(store.Storage(), FileName(path + k_patches));
}

bool DataStoreLoader::FileExists(const DataStoreFile& store, const std::string& path) {
    return FileSystem::FileExists(store.Storage(), FileName(path));
}

std::optional<DataStoreLoader::Contents> DataStoreLoader::GetFileBytes(const DataStoreFile& store,
                                                                       const std::string& path) {
    if (!store.IsEncrypted) {
        auto text = FileSystem::LoadFile(store.Storage(), FileName(path));
        return text ? std::optional(Contents{std::move(*text), true}) : std::nullopt;
    }
    DecryptionResult result = EncryptedFileSystem::LoadFile(store.Storage(), FileName(path));
    if (!result.File) return std::nullopt;
    return Contents{std::move(*result.File), !result.HashTamperDetected};
}

bool DataStoreLoader::Write(const DataStoreFile& store, const std::string& path, std::string_view text) {
    return store.IsEncrypted ? EncryptedFileSystem::SaveFile(store.Storage(), FileName(path), text)
                             : FileSystem::SaveFile(store.Storage(), FileName(path), text);
}

bool DataStoreLoader::WriteToStagingFile(const DataStoreFile& store, const std::string& path, std::string_view text) {
    return Write(store, path + k_staging, text);
}

// Moves instead of copying: each of the two steps happens wholly or not at all.
bool DataStoreLoader::CopyStagingFileToProductionFile(const DataStoreFile& store, const std::string& path) {
    const StorageType storage = store.Storage();
    if (FileExists(store, path)) FileSystem::MoveFile(storage, FileName(path), FileName(path + k_previous));
    return FileSystem::MoveFile(storage, FileName(path + k_staging), FileName(path));
}

void DataStoreLoader::DeleteStagingFile(const DataStoreFile& store, const std::string& path) {
    FileSystem::DeleteFile(store.Storage(), FileName(path + k_staging));
}

}  // namespace Velmora
