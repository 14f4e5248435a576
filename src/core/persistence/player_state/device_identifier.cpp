/*
 * Makes the device's identifier once and keeps it in a device storage. The first call loads the
 * store, and fills and commits it if the identifier is empty; later calls return the string from
 * memory.
 */
#include "core/persistence/player_state/device_identifier.h"

#include <array>
#include <random>

#include "core/persistence/datastores/data_store_manager.h"

namespace Velmora {

namespace {

class DeviceDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.DeviceDataStore";

    const std::string& Identifier() const { return m_identifier; }
    void SetIdentifier(std::string identifier) { SetField(m_identifier, std::move(identifier), "Identifier"); }

private:
    std::string m_identifier;

    DESCRIBE(DeviceDataStore, (), m_identifier)
};

std::string LoadOrMake() {
    DataStoreManager stores;
    auto& store = stores.RegisterDeviceStorage<DeviceDataStore>();
    if (store.Identifier().empty()) {
        std::random_device random;
        // Each number is padded to eight hex digits, so the text has 32 characters.
        store.SetIdentifier(fmt::format("{:08x}{:08x}{:08x}{:08x}", random(), random(), random(), random()));
        stores.Commit<DeviceDataStore>();
    }
    return store.Identifier();
}

}  // namespace

const std::string& DeviceIdentifier() {
    // A local static is initialised once even when threads meet here, so a worker and the main
    // thread get the same text.
    static const std::string identifier = LoadOrMake();
    return identifier;
}

}  // namespace Velmora
