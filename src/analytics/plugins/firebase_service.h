#pragma once

#include "core/utils/build_info.h"
#include "engine/base/event.h"

namespace Velmora {

// Tells its users when the service for events and messages can be used. Builds for stores that bring it need its
// settings; all others go without, and count as ready at once.
class FirebaseService {
public:
    using StoreVendor = BuildManager::StoreVendor;

    static constexpr const char* k_config = "VelmoraPlugins/FirebaseConfig";

    explicit FirebaseService(StoreVendor vendor = BuildManager::Data().Vendor);

    bool Initialised() const { return m_isInitialised; }

private:
    bool m_isInitialised = false;
};

}  // namespace Velmora
