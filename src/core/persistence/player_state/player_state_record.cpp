/*
 * Keeps the current save both in the device store and in memory, and lets changes through in the
 * order of their save numbers. NextNumber hands the numbers out, and Commit turns away one that is
 * lower than the current. What only changes the knowledge of the backend copies the current data,
 * alters the copy and commits it under the number it already had. m_fileMutex is held from the
 * first look to the commit; m_mutex covers single accesses to the memory fields and is taken
 * second.
 */
#include "core/persistence/player_state/player_state_record.h"

#include "engine/base/frame_time.h"

namespace Velmora {

engine::FileState PlayerStateRecord::Read() {
    const std::lock_guard lock(m_fileMutex);
    const auto& found = m_stores.RegisterDeviceStorage<PlayerStateDataStore>().PlayerState();
    Remember({Current().number, found ? std::make_shared<PlayerStateData>(*found) : nullptr});
    return m_stores.StateOf<PlayerStateDataStore>();
}

engine::FileState PlayerStateRecord::ReadOnce() {
    {
        // The lock ends with this block because Read takes the same mutex, which one thread can't
        // lock twice.
        const std::lock_guard lock(m_fileMutex);
        if (m_stores.Exists<PlayerStateDataStore>()) return m_stores.StateOf<PlayerStateDataStore>();
    }
    return Read();
}

bool PlayerStateRecord::HasFallenBack() {
    // By the name that the stores give their files.
    const std::string file = "Datastores/" + std::string(engine::TypeName<PlayerStateDataStore>()) + ".ds";
    return engine::PlayerFiles::HasFallenBack(engine::PlayerFile(FileSystem::GetPath(StorageType::Permanent, file)));
}

void PlayerStateRecord::GiveUp() {
    const std::lock_guard lock(m_fileMutex);
    Stores().GiveUp<PlayerStateDataStore>();
}

void PlayerStateRecord::Delete() {
    const std::lock_guard lock(m_fileMutex);
    // With save 4 still on its way, the deletion takes number 5, and Commit then refuses 4.
    Stores().Delete<PlayerStateDataStore>();
    // Saves that are still on their way belong to what was deleted.
    Remember({NextNumber(), nullptr});
}

PlayerStateRecord::Save PlayerStateRecord::Current() const {
    const std::lock_guard lock(m_mutex);
    return m_current;
}

std::uint64_t PlayerStateRecord::NextNumber() {
    const std::lock_guard lock(m_mutex);
    return ++m_lastNumber;
}

bool PlayerStateRecord::Write(engine::LateText document, std::uint64_t number) {
    const std::lock_guard lock(m_fileMutex);
    PlayerStateData data;
    data.SavedWhileOffline = true;
    data.Data = std::move(document);
    if (const auto before = Current().data) {
        data.Etag = before->Etag;
        data.Common = before->Common;
        data.FirstUpload = before->FirstUpload;
    }
    data.UpdatedAt = Now();
    return Commit(std::move(data), number);
}

bool PlayerStateRecord::Write(PlayerStateData copy, std::uint64_t number) {
    // The copy itself is what both sides now have in common. Its mark is worked out before the
    // lock, as parsing the document would keep others waiting.
    copy.Common = copy.Mark();
    const std::lock_guard lock(m_fileMutex);
    return Commit(std::move(copy), number);
}

void PlayerStateRecord::BeginFirstUpload(const Save& save) {
    const std::uint64_t saveNumber = save.data->Mark().SaveNumber;
    const std::lock_guard lock(m_fileMutex);
    const Save current = Current();
    if (!current.data) return;
    PlayerStateData data = *current.data;
    data.FirstUpload = saveNumber;
    Commit(std::move(data), current.number);
}

void PlayerStateRecord::Confirm(const Save& save, const std::string& etag, std::uint64_t updatedAt) {
    const ProgressMark mark = save.data->Mark();
    const std::lock_guard lock(m_fileMutex);
    const Save current = Current();
    if (!current.data) return;
    PlayerStateData data = *current.data;
    data.Etag = etag;
    data.Common = mark;
    // A later save is the next that the backend must hear of.
    if (current.number == save.number) {
        // If save 7 is confirmed while 8 is current, the tag and Common move on to 7, but 8 keeps
        // its flag and its time.
        data.SavedWhileOffline = false;
        data.UpdatedAt = updatedAt;
    }
    Commit(std::move(data), current.number);
}

void PlayerStateRecord::SetETag(const std::string& etag) {
    const std::lock_guard lock(m_fileMutex);
    const Save current = Current();
    if (!current.data || current.data->Etag == etag) return;
    PlayerStateData data = *current.data;
    data.Etag = etag;
    Commit(std::move(data), current.number);
}

void PlayerStateRecord::Succeed(const std::string& etag, const ProgressMark& mark) {
    const std::lock_guard lock(m_fileMutex);
    const Save current = Current();
    if (!current.data) return;
    PlayerStateData data = *current.data;
    data.SavedWhileOffline = true;
    data.Etag = etag;
    data.Common = mark;
    data.FirstUpload = 0;
    data.UpdatedAt = Now();
    // A device that still has that copy must not take this save for an earlier one.
    if (PlayerDataObj document = data.Document(); document.SaveNumber() <= mark.SaveNumber) {
        // Against a mark of 12, a document numbered 9 or 12 becomes 13, while 15 stays. This
        // number is inside the document; Commit compares another.
        document.SetSaveNumber(mark.SaveNumber + 1);
        data.Data = Json::Serialize(document);
    }
    Commit(std::move(data), current.number);
}

void PlayerStateRecord::SetClock(std::function<std::uint64_t()> now) {
    const std::lock_guard lock(m_mutex);
    m_now = std::move(now);
}

std::uint64_t PlayerStateRecord::Now() const {
    const std::lock_guard lock(m_mutex);
    // The clock function runs under m_mutex, so it must not call back into methods that take it,
    // such as Current.
    if (m_now) return m_now();
    return static_cast<std::uint64_t>(std::chrono::system_clock::to_time_t(engine::Time::UtcNow()));
}

DataStoreManager& PlayerStateRecord::Stores() {
    if (!m_stores.Exists<PlayerStateDataStore>()) m_stores.RegisterDeviceStorage<PlayerStateDataStore>();
    return m_stores;
}

bool PlayerStateRecord::Commit(PlayerStateData data, std::uint64_t number) {
    // Callers hold m_fileMutex, so no other save comes between this check and the write. An equal
    // number passes, which lets Confirm and SetETag rewrite the save they found.
    if (number < Current().number) return false;
    auto& stores = Stores();
    stores.Get<PlayerStateDataStore>().SetPlayerState(data);
    stores.Commit<PlayerStateDataStore>();
    // A new object replaces the old one, so whoever still holds an earlier Save goes on reading
    // unchanged data.
    Remember({number, std::make_shared<PlayerStateData>(std::move(data))});
    return true;
}

void PlayerStateRecord::Remember(Save save) {
    const std::lock_guard lock(m_mutex);
    m_current = std::move(save);
}

}  // namespace Velmora
