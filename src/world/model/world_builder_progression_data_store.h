#pragma once

#include "core/persistence/serialization/game_data_model_provider.h"
#include "world/model/world_progress_models.h"

namespace Velmora {

// The way to what the player made of the world, and to saving it.
class WorldBuilderProgressionDataStore {
public:
    static constexpr const char* k_saveReason = "World Builder";

    explicit WorldBuilderProgressionDataStore(GameDataModelProvider& dataModelProvider)
        : m_dataModelProvider(dataModelProvider) {}

    // None when the player has none. Ask each time: loading a save replaces it.
    WorldBuilderProgressModel* GetWorldBuilderProgressModel() const {
        return m_dataModelProvider.TryGetForCurrentPlayer<WorldBuilderProgressModel>();
    }
    void SaveWorldData() { m_dataModelProvider.RequestWriteProgressSaveDataToExternal(k_saveReason); }

private:
    GameDataModelProvider& m_dataModelProvider;
};

}  // namespace Velmora
