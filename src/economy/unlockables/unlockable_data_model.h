#pragma once

#include <set>
#include <string>

#include "core/persistence/serialization/data_model.h"

namespace Velmora {

// The unlockables that the player owns, by their ids.
struct UnlockableDataModel : DataModel<UnlockableDataModel> {
    static constexpr const char* k_typeName = "Velmora.Core.Serialization.UnlockableDataModel";

    std::set<std::string> OwnedUnlockables;
    SavedVersion<1> Version;

    DESCRIBE(UnlockableDataModel, (), OwnedUnlockables, Version)
};

}  // namespace Velmora
