#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <mutex>

#include "core/persistence/datastores/data_store_manager.h"
#include "core/persistence/player_state/player_state_data_store.h"

namespace Velmora {

// The player's save on this device, for everybody who reads or changes it: the game, which saves often, and the service
// that keeps a copy at the backend. A later save is never written over by an earlier one, whoever comes first.
// Callable from any thread; what reads a document belongs on a worker.
class PlayerStateRecord {
public:
    // Reads the file.
    engine::FileState Read();
    // The same unless it was read before.
    engine::FileState ReadOnce();
    // The latest save was damaged, and the one before had to do.
    static bool HasFallenBack();
    // Sets a save aside that can't be used.
    void GiveUp();
    // Forgets the save and its file.
    void Delete();

    struct Save {
        std::uint64_t number = 0;
        std::shared_ptr<const PlayerStateData> data;  // none when there is no save
    };
    // What was read or saved last. Never waits for the disk.
    Save Current() const;

    // Saves count in the order of their numbers.
    std::uint64_t NextNumber();
    // Stores a document that the backend doesn't know yet. False when a later save was there first.
    bool Write(engine::LateText document, std::uint64_t number);
    // Stores a copy that the backend gave.
    bool Write(PlayerStateData copy, std::uint64_t number);
    // The backend has no save yet, and is about to get this one.
    void BeginFirstUpload(const Save& save);
    // The backend has this save now, under this tag.
    void Confirm(const Save& save, const std::string& etag, std::uint64_t updatedAt);

    // The backend's tag of the copy that this save goes on from.
    void SetETag(const std::string& etag);
    // The save counts as the successor of the copy with this tag and mark, which somebody decided to give up.
    void Succeed(const std::string& etag, const ProgressMark& mark);

    // World time in Unix seconds, from any thread; none means the device's own.
    void SetClock(std::function<std::uint64_t()> now);

private:
    DataStoreManager& Stores();
    std::uint64_t Now() const;
    bool Commit(PlayerStateData data, std::uint64_t number);
    void Remember(Save save);

    std::mutex m_fileMutex;  // guards the stores, and is held while the file is read
    DataStoreManager m_stores;

    mutable std::mutex m_mutex;  // guards the rest, for a moment
    Save m_current;
    std::uint64_t m_lastNumber = 0;
    std::function<std::uint64_t()> m_now;
};

}  // namespace Velmora
