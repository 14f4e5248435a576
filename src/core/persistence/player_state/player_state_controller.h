#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/persistence/player_state/cloud_saves.h"
#include "core/persistence/serialization/game_data_model_provider.h"
#include "core/persistence/serialization/save_document.h"
#include "engine/base/container.h"
#include "engine/base/storage/player_files.h"
#include "engine/base/task.h"

namespace Velmora {

class PlayerStateRecord;
class SerializationService;

// Stands between the game, which asks for saves often, and the disk. It gathers requests for a moment and copies the
// models; the worker that writes the file makes the save of them. It never writes before a save was loaded: what the
// game holds until then is not the player's progress. From the disk the saves go on to the backend. Main thread only.
class PlayerStateController : public engine::Tracked, public engine::IUpdatable, public engine::IDisposable {
public:
    explicit PlayerStateController(const SerializationService& serialization);
    ~PlayerStateController() override;

    // Reads the save, once the backend's newer one has taken its place. Saving stays off when there is one that can't
    // be used: see State.
    engine::Task<> Load();
    // How the save was found.
    engine::FileState State() const { return m_state; }
    // Sets a save aside that can't be used; the next load finds a new player.
    void GiveUp();
    // The save as it was loaded; none for a new player.
    const PlayerDataObj* GetSaveData() const { return m_loaded.get(); }
    // What the next save is made of: the models as they are now, and the entries that this build does not know.
    void SetSaveData(const std::string& playerId, const GameDataModelProvider::DataModelMap& models,
                     const SavedModelMap& unknownEntries);

    // Where the saves lie on this device, for whoever else keeps a copy of them.
    const std::shared_ptr<PlayerStateRecord>& Record() const { return m_record; }

    // Asks for a save. immediate: without waiting for more requests. synchronous: on the disk when the call returns,
    // for who can't wait for PlayerFiles::WhenStored. forceOfflineSave: on this device only. While nothing was loaded
    // the request is refused, with a warning.
    void RequestSave(std::string_view requestFrom, bool immediate = false, bool synchronous = false,
                     bool forceOfflineSave = false);
    bool CanSave() const { return m_canSave; }
    // What the game holds belongs to somebody who has left this device. The next load ends it.
    void StopSaving();
    CloudSaves& Cloud() { return m_cloudSaves; }

    void Update() override;
    // Writes what is still waiting.
    void Dispose() override;

private:
    static constexpr float k_saveDelay = 0.5f;  // seconds after the last request
    static constexpr float k_longestDelay = 5;  // after the first, when they don't end

    struct Snapshot;

    engine::Task<> UpdateFromBackend();
    void Save(bool isUrgent);

    const SerializationService& m_serialization;
    const std::shared_ptr<PlayerStateRecord> m_record;
    std::shared_ptr<const PlayerDataObj> m_loaded;
    std::shared_ptr<const Snapshot> m_snapshot;
    engine::FileState m_state = engine::FileState::Missing;
    bool m_canSave = false;
    bool m_saveWaiting = false;
    bool m_staysOnDevice = true;  // what is waiting
    float m_delay = 0, m_longestDelay = 0;
    CloudSaves m_cloudSaves;
};

}  // namespace Velmora
