#pragma once

#include <optional>
#include <vector>

#include "core/persistence/serialization/game_data_model_provider.h"
#include "world/model/world_progress_models.h"

namespace Velmora {

// Things for the world that were bought elsewhere and wait for the player to come home. The oldest purchase comes
// first.
class WorldBuilderPendingChoicesProvider {
public:
    static constexpr const char* k_saveReason = "World Builder Pending Items";

    explicit WorldBuilderPendingChoicesProvider(GameDataModelProvider& dataModelProvider)
        : m_dataModelProvider(dataModelProvider) {}

    bool AnyQueuedItemsToApply() const { return CurrentSet() != nullptr; }
    // None when nothing waits.
    const WorldBuilderPendingChoicesSet* CurrentSet() const;
    void QueueSetToBeApplied(std::vector<NodeGroupChoicePair> available, std::vector<NodeGroupChoicePair> unavailable,
                             std::optional<CameraPosition> desiredCameraPosition = {});
    // The first set was put in place. False when there was none.
    bool SaveAndMoveToNextSet();

private:
    // Looked up each time: loading a save replaces it, and what goes into the old one is lost.
    WorldBuilderPendingChoicesModel& Model() const;
    void SaveQueueData();

    GameDataModelProvider& m_dataModelProvider;
};

}  // namespace Velmora
