#include "core/persistence/datastores/data_store_loader.h"

#include "core/persistence/files/encrypted_file_system.h"
#include "engine/base/json_mapping.h"
#include "engine/base/log.h"

namespace Velmora {

using engine::FileState;
using engine::JsonValue;
using engine::PlayerFile;
using engine::PlayerFiles;

namespace {

constexpr const char* k_latest = "-latest";
constexpr const char* k_patches = "-patches";

std::string FolderPath(const DataStoreFile& store) { return "Datastores/" + store.Name; }

// Contents that are not exactly what was saved are only used when there is nothing better.
FileState Load(const DataStoreFile& store, const PlayerFile& file, bool mustBeIntact,
               const DataStoreLoader::Accept& accept) {
    return PlayerFiles::Load(file, [&](const std::string& bytes, const engine::Path& source) {
        DecryptionResult contents =
            store.IsEncrypted ? EncryptedFileSystem::Decrypt(bytes, source) : DecryptionResult{bytes, false};
        if (!contents.File || (mustBeIntact && contents.HashTamperDetected)) return false;
        try {
            const JsonValue json = engine::ParseJson(*contents.File, source.string());
            return json.is_object() && accept(json);
        } catch (const engine::DataError& error) {
            engine::Log::Warning("{}", error.what());
            return false;
        }
    });
}

}  // namespace

PlayerFile DataStoreLoader::FileAt(const DataStoreFile& store, const std::string& path) {
    const auto version = [&](const char* name) { return FileSystem::GetPath(store.Storage(), path + name + ".ds"); };
    return {version(""), version(".staging"), version(".previous")};
}

// A player's store that was never committed is read like one of the device.
PlayerFile DataStoreLoader::FileOf(const DataStoreFile& store) {
    const std::string path = FolderPath(store);
    if (store.Type != DatastoreType::Player) return FileAt(store, path);
    const PlayerFile latest = FileAt(store, path + k_latest);
    std::error_code error;
    for (const engine::Path& file : {latest.path, latest.next, latest.previous}) {
        if (std::filesystem::exists(file, error)) return latest;
    }
    return FileAt(store, path);
}

FileState DataStoreLoader::LoadStorage(const DataStoreFile& store, const Accept& accept) {
    const PlayerFile file = FileOf(store);
    const FileState state = Load(store, file, true, accept);
    return state == FileState::Damaged && store.IsEncrypted ? Load(store, file, false, accept) : state;
}

bool DataStoreLoader::Write(const DataStoreFile& store, const PlayerFile& file, std::string text) {
    return PlayerFiles::Save(file, store.IsEncrypted ? EncryptedFileSystem::Encrypt(text) : std::move(text));
}

bool DataStoreLoader::SaveStorage(const DataStoreFile& store, const JsonValue& content) {
    return Write(store, FileAt(store, FolderPath(store)), engine::FormatJson(content));
}

bool DataStoreLoader::SaveStoragePlayer(const DataStoreFile& store, const JsonValue& content, JsonValue patch) {
    const PlayerFile latest = FileAt(store, FolderPath(store) + k_latest);
    const PlayerFile changes = FileAt(store, FolderPath(store) + k_patches);
    // Patches without their store belong to one that was deleted.
    std::error_code error;
    JsonValue patches = std::filesystem::exists(latest.path, error) ? LoadPatches(store, changes) : JsonValue::array();
    patches.push_back(std::move(patch));
    const bool isListed = Write(store, changes, engine::FormatJson(patches, true));
    return Write(store, latest, engine::FormatJson(content, true)) && isListed;
}

JsonValue DataStoreLoader::LoadPatches(const DataStoreFile& store, const PlayerFile& file) {
    JsonValue patches = JsonValue::array();
    const FileState state = PlayerFiles::Load(file, [&](const std::string& bytes, const engine::Path& source) {
        const auto text = store.IsEncrypted ? EncryptedFileSystem::Decrypt(bytes, source).File : std::optional(bytes);
        try {
            patches = engine::ParseJson(text.value_or(""), source.string());
        } catch (const engine::DataError&) { return false; }
        return patches.is_array();
    });
    if (state == FileState::Whole) return patches;
    if (state == FileState::Damaged) PlayerFiles::GiveUp(file);
    return JsonValue::array();
}

void DataStoreLoader::GiveUpStorage(const DataStoreFile& store) { PlayerFiles::GiveUp(FileOf(store)); }

void DataStoreLoader::DeleteStorage(const DataStoreFile& store) {
    for (const char* part : {"", k_latest, k_patches}) PlayerFiles::Delete(FileAt(store, FolderPath(store) + part));
}

}  // namespace Velmora
