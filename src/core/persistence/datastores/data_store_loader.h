#pragma once

#include <functional>
#include <string>

#include "core/persistence/files/file_system.h"
#include "engine/base/json_value.h"
#include "engine/base/storage/player_files.h"

namespace Velmora {

enum class DatastoreType { Cache, Device, Player };

// What the loader must know of a store class.
struct DataStoreFile {
    std::string Name;  // the class's full name
    DatastoreType Type = DatastoreType::Device;
    bool IsEncrypted = true;

    StorageType Storage() const { return Type == DatastoreType::Cache ? StorageType::Cache : StorageType::Permanent; }
};

// Gives the data stores their files, as JSON, encrypted or plain:
//
//     NAME.staging.ds   the next version while it is being saved; a complete one is taken over by the next load
//     NAME.ds           the store
//     NAME.previous.ds  the version before, for when the store is damaged
//
// Stores of the player lie in NAME-latest.ds, with their changes in NAME-patches.ds.
class DataStoreLoader {
public:
    // Takes the content of a store; false when it does not fit the store's class.
    using Accept = std::function<bool(const engine::JsonValue&)>;
    // Gives the content of a copy that was made of the store; a worker asks for it.
    using Content = std::function<engine::JsonValue()>;

    // Offers the newest whole version.
    engine::FileState LoadStorage(const DataStoreFile& store, const Accept& accept);
    // False when it is refused, since what the file holds could not be read.
    bool SaveStorage(const DataStoreFile& store, Content content);
    // The same for a player's store, whose changes are kept as well.
    bool SaveStoragePlayer(const DataStoreFile& store, Content content, engine::JsonValue patch);
    // Sets the files of a store aside that can't be used.
    void GiveUpStorage(const DataStoreFile& store);
    void DeleteStorage(const DataStoreFile& store);

private:
    static engine::PlayerFile FileAt(const DataStoreFile& store, const std::string& path);
    static engine::PlayerFile FileOf(const DataStoreFile& store);
    static bool Write(const DataStoreFile& store, const engine::PlayerFile& file, Content content, bool isIndented);
    engine::JsonValue LoadPatches(const DataStoreFile& store, const engine::PlayerFile& file);
};

}  // namespace Velmora
