#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "core/persistence/files/file_system.h"
#include "engine/base/json_value.h"

namespace Velmora {

enum class DatastoreType { Cache, Device, Player };

// What the loader must know of a store class.
struct DataStoreFile {
    std::string Name;  // the class's full name
    DatastoreType Type = DatastoreType::Device;
    bool IsEncrypted = true;

    StorageType Storage() const { return Type == DatastoreType::Cache ? StorageType::Cache : StorageType::Permanent; }
};

// Keeps the files of the data stores. A save goes through a staging file, and the version before stays beside the new
// one, so that at every moment a whole version lies on the disk:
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

    virtual ~DataStoreLoader() = default;

    // Offers the newest whole version. False when there is none, and the store keeps its defaults; files that can't be
    // used have been set aside then.
    bool LoadStorage(const DataStoreFile& store, const Accept& accept);
    // False when the store could not be written; the version before stays in force.
    bool SaveStorage(const DataStoreFile& store, const engine::JsonValue& content);
    // The same for a player's store, whose changes are kept as well.
    bool SaveStoragePlayer(const DataStoreFile& store, const engine::JsonValue& content, engine::JsonValue patch);
    void DeleteStorage(const DataStoreFile& store);

protected:
    // The steps of loading and saving; paths are without their ending.
    virtual bool FileExists(const DataStoreFile& store, const std::string& path);
    struct Contents {
        std::string text;
        bool isIntact = false;  // exactly what was saved
    };
    virtual std::optional<Contents> GetFileBytes(const DataStoreFile& store, const std::string& path);
    virtual void DeleteStagingFile(const DataStoreFile& store, const std::string& path);
    virtual bool CopyStagingFileToProductionFile(const DataStoreFile& store, const std::string& path);
    virtual bool WriteToStagingFile(const DataStoreFile& store, const std::string& path, std::string_view text);

private:
    std::string PathOf(const DataStoreFile& store);
    bool Write(const DataStoreFile& store, const std::string& path, std::string_view text);
    bool SaveStaged(const DataStoreFile& store, const std::string& path, std::string_view text);
    engine::JsonValue LoadPatches(const DataStoreFile& store, const std::string& path);
};

}  // namespace Velmora
