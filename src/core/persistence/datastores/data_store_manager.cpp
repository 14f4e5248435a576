/*
 * Keeps the registered stores by class name and turns their change events into what a commit
 * saves. Registering subscribes to the store; each change to a player's store is then gathered in
 * the entry's current patch, which the next commit hands to the loader together with a copy of the
 * store. Other stores are written whole, without patches.
 */
#include "core/persistence/datastores/data_store_manager.h"

#include "engine/base/log.h"

namespace Velmora {

DataStoreManager::Entry& DataStoreManager::EntryOf(const std::string& name) {
    const auto found = m_dataStores.find(name);
    if (found == m_dataStores.end()) throw std::out_of_range(fmt::format("the data store {} is not registered", name));
    return *found->second;
}

void DataStoreManager::Register(Entry entry) {
    auto& registered = m_dataStores[entry.file.Name];
    registered = std::make_unique<Entry>(std::move(entry));
    // The captured pointer survives a rehash of the map, because the map owns entries through
    // unique_ptr.
    registered->store->PropertyChanged.Add(
        this, [this, entry = registered.get()](DataStoreBase&, const std::string& property) {
            RecordChange(*entry, property);
        });
}

void DataStoreManager::RecordChange(Entry& entry, const std::string& propertyName) {
    // The values stay out of the log: stores hold logins too.
    engine::Log::Info("Property {} of the data store {} changed.", propertyName, entry.file.Name);
    if (entry.file.Type != DatastoreType::Player) return;
    if (!entry.currentPatch) {
        entry.currentPatch = std::make_unique<DataStorePatch>(DataStorePatch{DateTime::UtcNow(), {}});
    }
    // The whole store is turned into JSON to pick one value, so propertyName must be the field's
    // key there. A second change of the same property replaces the first.
    entry.currentPatch->Patches[propertyName] = entry.copy()().at(propertyName);
}

bool DataStoreManager::Commit(Entry& entry) {
    if (entry.file.Type != DatastoreType::Player) return m_loader.SaveStorage(entry.file, entry.copy());
    if (!entry.currentPatch) return true;
    const auto patch = std::exchange(entry.currentPatch, nullptr);
    return m_loader.SaveStoragePlayer(entry.file, entry.copy(), engine::ToJson(*patch));
}

void DataStoreManager::Delete(Entry& entry) {
    m_loader.DeleteStorage(entry.file);
    // The name is copied because erasing destroys the entry that holds it.
    m_dataStores.erase(std::string(entry.file.Name));
}

bool DataStoreManager::RefuseInactive(const std::string& name) {
    engine::Log::Error("Provided instance is not the active storage for {}, won't save", name);
    return false;
}

}  // namespace Velmora
