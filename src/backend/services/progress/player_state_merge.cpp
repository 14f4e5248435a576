#include "backend/services/progress/player_state_merge.h"

namespace Velmora {

namespace {

std::shared_ptr<PlayerDataObj> DocumentOf(const PlayerStateData& save) {
    try {
        return std::make_shared<PlayerDataObj>(save.Document());
    } catch (const engine::DataError&) { return nullptr; }
}

void Decide(MergeOperation& operation, const PlayerStateData* local, const BackendSave& remote) {
    if (local && !remote.etag.empty() && remote.updatedAt != 0) {
        if (remote.etag != local->Etag && remote.updatedAt > local->UpdatedAt) {
            operation.localOutdated = operation.askPlayer = true;
            return;
        }
        if (remote.updatedAt < local->UpdatedAt) {
            operation.remoteOutdated = operation.askPlayer = true;
            return;
        }
    }
    if (local && local->SavedWhileOffline) operation.remoteOutdated = operation.askPlayer = true;
    else operation.localOutdated = remote.document != nullptr;
}

}  // namespace

MergeOperation DecideMerge(const PlayerStateData* local, const BackendSave& remote) {
    MergeOperation operation;
    operation.localTime = local ? local->UpdatedAt : 0;
    operation.remoteTime = remote.updatedAt;
    operation.localChanged = local && local->SavedWhileOffline;
    operation.local = local ? DocumentOf(*local) : nullptr;
    operation.remote = remote.document;
    Decide(operation, local, remote);

    if (operation.remoteOutdated && !operation.local) {
        operation.remoteOutdated = operation.askPlayer = false;
        operation.localOutdated = remote.document != nullptr;
    } else if (operation.localOutdated && !operation.remote) {
        operation.localOutdated = operation.askPlayer = false;
        operation.remoteOutdated = operation.localChanged;
    }
    return operation;
}

}  // namespace Velmora
