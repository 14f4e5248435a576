#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <unordered_map>

#include "core/persistence/datastores/data_store_base.h"
#include "core/persistence/datastores/data_store_loader.h"
#include "core/utils/date_time.h"

namespace Velmora {

// One set of changes to a player's store, made since the commit before.
struct DataStorePatch {
    DateTime PatchTime;
    engine::OrderedMap<std::string, engine::JsonValue> Patches;  // property to new value

    DESCRIBE(DataStorePatch, (), PatchTime, Patches)
};

// Store classes may say how their file is kept.
template <class Store>
concept IsKeptUnencrypted = requires {
    Store::k_isUnencrypted;
};
// Of such a store a damaged file is not given up by itself: somebody asks the player first.
template <class Store>
concept IsIrreplaceable = requires {
    Store::k_isIrreplaceable;
};

// Loads data stores, hands them out and commits them. Managers are cheap: a service makes one, registers the store it
// needs (which reads the file), changes it and commits. The file is the shared truth.
//
//     DataStoreManager stores;
//     auto& language = stores.RegisterPlayerStorage<LanguageDataStore>();
//     language.SetLanguage("fr");
//     stores.Commit<LanguageDataStore>();
//
// Two commits of one store class must not run at the same time.
class DataStoreManager {
public:
    DataStoreManager() = default;
    DataStoreManager(const DataStoreManager&) = delete;
    DataStoreManager& operator=(const DataStoreManager&) = delete;

    template <class Store>
    Store& RegisterDeviceStorage() {
        return RegisterStorage<Store>(DatastoreType::Device);
    }
    template <class Store>
    Store& RegisterPlayerStorage() {
        return RegisterStorage<Store>(DatastoreType::Player);
    }

    // Throws std::out_of_range for a class that is not registered here.
    template <class Store>
    Store& Get() {
        return static_cast<Store&>(*EntryOf<Store>().store);
    }
    template <class Store>
    bool Exists() const {
        return m_dataStores.contains(engine::TypeName<Store>());
    }
    // How the store's file was found. Unless it was whole or missing, commits are refused.
    template <class Store>
    engine::FileState StateOf() {
        return EntryOf<Store>().state;
    }

    // A worker writes the store as it is now. False when that is refused, since its file could not be read. A player's
    // store without changes is not written.
    template <class Store>
    bool Commit() {
        return Commit(EntryOf<Store>());
    }
    // Saves only when this is the registered store of its class.
    template <class Store>
    bool Commit(const Store& store) {
        const bool isActive = Exists<Store>() && &Get<Store>() == &store;
        return isActive ? Commit<Store>() : RefuseInactive(engine::TypeName<Store>());
    }
    // Sets a file aside that can't be used; the store begins with its defaults.
    template <class Store>
    void GiveUp() {
        m_loader.GiveUpStorage(EntryOf<Store>().file);
    }
    // Deletes the store's files and forgets it.
    template <class Store>
    void Delete() {
        Delete(EntryOf<Store>());
    }

private:
    struct Entry {
        DataStoreFile file;
        engine::FileState state = engine::FileState::Missing;
        std::unique_ptr<DataStoreBase> store;
        std::function<DataStoreLoader::Content()> copy;
        std::unique_ptr<DataStorePatch> currentPatch;
    };

    template <class Store>
    Store& RegisterStorage(DatastoreType type) {
        Entry entry;
        entry.file = {engine::TypeName<Store>(), type, !IsKeptUnencrypted<Store>};
        auto store = std::make_unique<Store>();
        entry.state = m_loader.LoadStorage(entry.file, [&store, &entry](const engine::JsonValue& content) {
            auto read = std::make_unique<Store>();
            engine::JsonReader reader(entry.file.Name);
            reader.ReplaceLists().Read(*read, content);
            if (reader.HasProblems()) return false;
            store = std::move(read);
            return true;
        });
        if (entry.state == engine::FileState::Damaged && !IsIrreplaceable<Store>) m_loader.GiveUpStorage(entry.file);
        Store& registered = *store;
        entry.copy = [&registered]() -> DataStoreLoader::Content {
            return [copy = std::make_shared<const Store>(registered)] { return engine::ToJson(*copy); };
        };
        entry.store = std::move(store);
        Register(std::move(entry));
        return registered;
    }
    template <class Store>
    Entry& EntryOf() {
        return EntryOf(engine::TypeName<Store>());
    }

    Entry& EntryOf(const std::string& name);
    void Register(Entry entry);
    bool Commit(Entry& entry);
    void Delete(Entry& entry);
    bool RefuseInactive(const std::string& name);
    void RecordChange(Entry& entry, const std::string& propertyName);

    DataStoreLoader m_loader;
    std::unordered_map<std::string, std::unique_ptr<Entry>> m_dataStores;
};

}  // namespace Velmora
