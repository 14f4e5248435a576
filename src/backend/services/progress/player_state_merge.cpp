#include "backend/services/progress/player_state_merge.h"

namespace Velmora {

namespace {

std::shared_ptr<PlayerDataObj> DocumentOf(const PlayerStateData& save) {
    try {
        return std::make_shared<PlayerDataObj>(save.Document());
    } catch (const engine::DataError&) { return nullptr; }
}

// Some backends give no tags. Then nobody knows.
bool IsKnownCopy(const BackendSave& remote, const PlayerStateData& local) {
    return !remote.etag.empty() && remote.etag == local.Etag;
}

// An upload of this device whose answer got lost, or progress from before a backup was put back: no clock tells as well
// as the number which of the two came first.
bool AreInOneRow(const MergeOperation& operation) {
    const auto &mine = operation.local, &theirs = operation.remote;
    return mine && theirs && !mine->m_deviceID.empty() && mine->m_deviceID == theirs->m_deviceID &&
           mine->SaveNumber() != 0 && theirs->SaveNumber() != 0;
}

// Sent from here; only the answer never came, or it came without a tag.
bool IsOwnUpload(const MergeOperation& operation, const PlayerStateData& local) {
    const bool hasMetTheBackend = !local.Common.Text.empty();
    return local.Etag.empty() && AreInOneRow(operation) &&
           (hasMetTheBackend || operation.remote->SaveNumber() == local.FirstUpload);
}

// Something older has taken the place of what both sides had: the save of a device that had missed the latest, or a
// backup. Even somebody who has changed nothing since must not lose it unasked.
bool HasFallenBack(const BackendSave& remote, const PlayerStateData& local) {
    const std::uint64_t number = remote.document ? remote.document->SaveNumber() : 0;
    return !IsKnownCopy(remote, local) && number != 0 && number < local.Common.SaveNumber;
}

void Decide(MergeOperation& operation, const PlayerStateData* local, const BackendSave& remote) {
    if (operation.localChanged && !IsKnownCopy(remote, *local) && AreInOneRow(operation)) {
        operation.askPlayer = true;
        operation.remoteOutdated = operation.remote->SaveNumber() <= operation.local->SaveNumber();
        operation.localOutdated = !operation.remoteOutdated;
        return;
    }
    if (local && HasFallenBack(remote, *local)) {
        operation.remoteOutdated = operation.askPlayer = true;
        return;
    }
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

// Whoever only looked in on one device has nothing to lose there.
void JudgeProgress(MergeOperation& operation, const ProgressMark& common) {
    if (!operation.localChanged || !operation.local || !operation.remote || common.Text.empty()) return;
    const ProgressMark mine = ProgressMark::Of(*operation.local), theirs = ProgressMark::Of(*operation.remote);
    // The backend fell back on something older, so what is missing there says nothing.
    if (theirs.SaveNumber < common.SaveNumber) return;
    const bool haveIGotOn = mine.Text != common.Text, haveTheyGotOn = theirs.Text != common.Text;
    if (haveIGotOn && haveTheyGotOn) return;
    operation.isOneSided = true;
    operation.localOutdated = !haveIGotOn;
    operation.remoteOutdated = haveIGotOn;
}

}  // namespace

MergeOperation DecideMerge(const PlayerStateData* local, const BackendSave& remote) {
    MergeOperation operation;
    operation.localTime = local ? local->UpdatedAt : 0;
    operation.remoteTime = remote.updatedAt;
    operation.localChanged = local && (local->SavedWhileOffline || HasFallenBack(remote, *local));
    operation.local = local ? DocumentOf(*local) : nullptr;
    operation.remote = remote.document;
    Decide(operation, local, remote);
    if (operation.askPlayer && local && !IsKnownCopy(remote, *local) && !AreInOneRow(operation))
        JudgeProgress(operation, local->Common);
    if (operation.askPlayer && local) operation.isOneSided |= IsOwnUpload(operation, *local);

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
