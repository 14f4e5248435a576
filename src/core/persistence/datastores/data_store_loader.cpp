/*
 * Turns data stores into files and back. Saving formats the JSON and encrypts it if the store asks
 * for that; loading reverses this and offers the result to the caller's Accept. A player's store
 * is written to a "-latest" file beside a growing "-patches" list, other stores to the plain name,
 * and FileOf() decides which of them is read or given up.
 */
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
        // Plain text carries no hash, so it never counts as tampered with.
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
    // For the path "Datastores/Foo-latest" this gives "Foo-latest.ds", "Foo-latest.staging.ds" and
    // "Foo-latest.previous.ds" in the folder Datastores.
    const auto version = [&](const char* name) { return FileSystem::GetPath(store.Storage(), path + name + ".ds"); };
    return {version(""), version(".staging"), version(".previous")};
}

// A player's store that was never committed is read like one of the device.
PlayerFile DataStoreLoader::FileOf(const DataStoreFile& store) {
    const std::string path = FolderPath(store);
    if (store.Type != DatastoreType::Player) return FileAt(store, path);
    const PlayerFile latest = FileAt(store, path + k_latest);
    // Commits of a player's store go to the "-latest" file, so once that exists the plain one is
    // no longer read.
    return PlayerFiles::Exists(latest) ? latest : FileAt(store, path);
}

FileState DataStoreLoader::LoadStorage(const DataStoreFile& store, const Accept& accept) {
    const PlayerFile file = FileOf(store);
    const FileState state = Load(store, file, true, accept);
    // The second pass accepts contents whose hash doesn't match. For a plain store it would repeat
    // the first, as there is no hash to overlook.
    return state == FileState::Damaged && store.IsEncrypted ? Load(store, file, false, accept) : state;
}

bool DataStoreLoader::Write(const DataStoreFile& store, const PlayerFile& file, Content content, bool isIndented) {
    // The function owns all it needs, since a worker may call it after the store entry has changed
    // or gone.
    return PlayerFiles::Save(file, [content = std::move(content), isIndented, isEncrypted = store.IsEncrypted] {
        std::string text = engine::FormatJson(content(), isIndented);
        return isEncrypted ? EncryptedFileSystem::Encrypt(text) : text;
    });
}

bool DataStoreLoader::SaveStorage(const DataStoreFile& store, Content content) {
    return Write(store, FileAt(store, FolderPath(store)), std::move(content), false);
}

bool DataStoreLoader::SaveStoragePlayer(const DataStoreFile& store, Content content, JsonValue patch) {
    const PlayerFile latest = FileAt(store, FolderPath(store) + k_latest);
    const PlayerFile changes = FileAt(store, FolderPath(store) + k_patches);
    // Patches without their store belong to one that was deleted.
    JsonValue patches = PlayerFiles::Exists(latest) ? LoadPatches(store, changes) : JsonValue::array();
    patches.push_back(std::move(patch));
    const bool isListed = Write(
        store, changes, [patches = std::move(patches)] { return patches; }, true);
    // The write stands before isListed, so the store is saved even when its list of changes was
    // refused; the result is true only if both were accepted.
    return Write(store, latest, std::move(content), true) && isListed;
}

// Gives an array in every case, an empty one when the list is missing or damaged.
JsonValue DataStoreLoader::LoadPatches(const DataStoreFile& store, const PlayerFile& file) {
    JsonValue patches = JsonValue::array();
    const FileState state = PlayerFiles::Load(file, [&](const std::string& bytes, const engine::Path& source) {
        const auto text = store.IsEncrypted ? EncryptedFileSystem::Decrypt(bytes, source).File : std::optional(bytes);
        try {
            patches = engine::ParseJson(text.value_or(""), source.string());
        } catch (const engine::DataError&) { return false; }
        return patches.is_array();
    });
    // A rejected version may have left its content in patches, so they count only when the state
    // is Whole.
    if (state == FileState::Whole) return patches;
    // A file that could not be read would make the next save be refused; setting it aside lets a
    // new list begin.
    if (state == FileState::Damaged) PlayerFiles::GiveUp(file);
    return JsonValue::array();
}

void DataStoreLoader::GiveUpStorage(const DataStoreFile& store) { PlayerFiles::GiveUp(FileOf(store)); }

void DataStoreLoader::DeleteStorage(const DataStoreFile& store) {
    // The empty part is the plain name, which a player's store may have from before its first
    // commit.
    for (const char* part : {"", k_latest, k_patches}) PlayerFiles::Delete(FileAt(store, FolderPath(store) + part));
}

}  // namespace Velmora
