/*
 * Keeps a queue of sets of choices in the current player's data: sets are added at the back, read
 * at the front and dropped from there once handled, and each change is followed by a request to
 * write the save.
 */
#include "world/choices/world_builder_pending_choices_provider.h"

namespace Velmora {

WorldBuilderPendingChoicesModel& WorldBuilderPendingChoicesProvider::Model() const {
    return m_dataModelProvider.GetOrRegisterForCurrentPlayer<WorldBuilderPendingChoicesModel>();
}

const WorldBuilderPendingChoicesSet* WorldBuilderPendingChoicesProvider::CurrentSet() const {
    const auto& queue = Model().PendingChoices;
    // Points into the queue, so it holds only until SaveAndMoveToNextSet removes that set; whoever
    // needs it longer has to copy it.
    return queue.empty() ? nullptr : &queue.front();
}

void WorldBuilderPendingChoicesProvider::QueueSetToBeApplied(std::vector<NodeGroupChoicePair> available,
                                                             std::vector<NodeGroupChoicePair> unavailable,
                                                             std::optional<CameraPosition> desiredCameraPosition) {
    Model().PendingChoices.push_back({std::move(available), std::move(unavailable), std::move(desiredCameraPosition)});
    SaveQueueData();
}

bool WorldBuilderPendingChoicesProvider::SaveAndMoveToNextSet() {
    auto& queue = Model().PendingChoices;
    if (queue.empty()) return false;
    queue.pop_front();
    SaveQueueData();
    return true;
}

void WorldBuilderPendingChoicesProvider::SaveQueueData() {
    m_dataModelProvider.RequestWriteProgressSaveDataToExternal(k_saveReason, true);
}

}  // namespace Velmora
