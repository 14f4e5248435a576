/*
 * Keeps the player's progress on the disk and tells the cloud saves about it. Load lets the
 * backend update the record, reads it on a worker and decides whether saving is allowed.
 * SetSaveData then freezes a copy of the models, and RequestSave, at once or later through Update,
 * has that copy written. m_canSave guards the way in: it is off during a load and after
 * StopSaving.
 */
#include "core/persistence/player_state/player_state_controller.h"

#include "core/persistence/json/json.h"
#include "core/persistence/player_state/device_identifier.h"
#include "core/persistence/player_state/player_state_backend.h"
#include "core/persistence/player_state/player_state_record.h"
#include "core/persistence/serialization/serialization_service.h"
#include "core/utils/log_utils.h"

namespace Velmora {

using engine::FileState;

// Everything that a save is made of, at one moment. Nothing changes it, so that a worker may read it.
struct PlayerStateController::Snapshot {
    std::string playerId, deviceId;
    GameDataModelProvider::DataModelMap models;
    SavedModelMap unknownEntries;
    std::shared_ptr<const PlayerDataObj> loaded;  // for the blocks of other services that nobody here knows
    SavedModelMap internalData;                   // the other blocks

    std::string MakeDocument(const SerializationService& serialization, std::uint64_t number) const {
        PlayerDataObj document;
        // Loaded blocks come first and current ones overwrite them: with "mail" and "shop" loaded
        // and a new "shop" given, the old "mail" is kept.
        if (loaded) document.internalData = loaded->internalData;
        for (const auto& [name, block] : internalData) document.internalData[name] = block;
        document.m_typesDictionary = serialization.ConvertToSerializableFormat(models, unknownEntries);
        document.m_playerID = playerId;
        document.m_deviceID = deviceId;
        // Counts on from the loaded save: 40 there and number 3 here give 43.
        document.SetSaveNumber((loaded ? loaded->SaveNumber() : 0) + number);
        document.m_version = PlayerStateSaveVersionUtils::k_currentSaveVersion;
        return Json::Serialize(document);
    }
};

namespace {

struct Found {
    FileState state = FileState::Missing;
    std::shared_ptr<PlayerDataObj> document;
};

Found Read(PlayerStateRecord& record) {
    DeviceIdentifier();  // reads a file, too
    const FileState state = record.Read();
    const auto save = record.Current().data;
    if (!save) return {state, nullptr};
    if (save->IsTooNew()) return {FileState::TooNew, nullptr};
    return {FileState::Whole, std::make_shared<PlayerDataObj>(save->Document())};
}

}  // namespace

PlayerStateController::PlayerStateController(const SerializationService& serialization)
    : m_serialization(serialization), m_record(std::make_shared<PlayerStateRecord>()) {}

PlayerStateController::~PlayerStateController() { Dispose(); }

// An exception from the backend ends here, so that Load goes on with the record as it is.
engine::Task<> PlayerStateController::UpdateFromBackend() {
    IPlayerStateBackend* backend = m_cloudSaves.Backend();
    if (!backend) co_return;
    try {
        const engine::Task<> updating = backend->UpdateRecord();
        co_await updating;
    } catch (const std::exception& error) { LogUtils::ExceptionLog(error, "comparing the save with the backend's"); }
}

engine::Task<> PlayerStateController::Load() {
    m_canSave = false;
    const engine::Ref<PlayerStateController> self(this);
    const engine::Task<> updating = UpdateFromBackend();
    co_await updating;
    // The controller may be destroyed during a wait, so no member is touched before this check.
    if (!self) co_return;
    // The worker shares ownership of the record, which thus outlives a controller destroyed
    // meanwhile.
    const auto reading = engine::OnWorker([record = m_record] { return Read(*record); });
    Found found = co_await reading;
    if (!self) co_return;
    m_state = found.state;
    // A missing save may be started and a whole one replaced; in other states saving is refused,
    // so that it can't overwrite what lies there.
    m_canSave = m_state == FileState::Missing || m_state == FileState::Whole;
    m_loaded = std::move(found.document);
    IPlayerStateBackend* backend = m_cloudSaves.Backend();
    if (backend && m_loaded) backend->LoadInternalData(m_loaded->internalData);
}

void PlayerStateController::GiveUp() { m_record->GiveUp(); }

void PlayerStateController::SetSaveData(const std::string& playerId, const GameDataModelProvider::DataModelMap& models,
                                        const SavedModelMap& unknownEntries) {
    if (!m_canSave) return;
    auto snapshot =
        std::make_shared<Snapshot>(Snapshot{playerId, DeviceIdentifier(), {}, unknownEntries, m_loaded, {}});
    if (IPlayerStateBackend* backend = m_cloudSaves.Backend()) backend->SaveInternalData(snapshot->internalData);
    // Clones, because the live models may change before the document is made. A later call
    // replaces a snapshot not yet saved.
    for (const auto& [key, model] : models) snapshot->models.emplace(key, model->Clone());
    m_snapshot = std::move(snapshot);
}

void PlayerStateController::RequestSave(std::string_view requestFrom, bool immediate, bool synchronous,
                                        bool forceOfflineSave) {
    if (!m_canSave) {
        LogUtils::WarningLog(fmt::format("The save that {} asked for is refused: no save was loaded", requestFrom));
        return;
    }
    // One request that allows the upload decides for all that are joined in this save.
    m_staysOnDevice = m_staysOnDevice && forceOfflineSave;
    if (immediate) {
        Save(true);
        if (synchronous) engine::PlayerFiles::WriteDue();
        return;
    }
    // Each request starts m_delay afresh, but only the first sets the longest delay, so steady
    // requests can't put the save off for ever.
    if (!std::exchange(m_saveWaiting, true)) m_longestDelay = k_longestDelay;
    m_delay = k_saveDelay;
}

void PlayerStateController::StopSaving() {
    m_canSave = m_saveWaiting = false;
    m_snapshot = nullptr;
}

void PlayerStateController::Update() {
    // Stands before the return, since an upload can be due while no save is waiting.
    m_cloudSaves.Update(engine::Time::UnscaledDelta());
    if (!m_saveWaiting) return;
    m_delay -= engine::Time::UnscaledDelta();
    m_longestDelay -= engine::Time::UnscaledDelta();
    if (m_delay <= 0 || m_longestDelay <= 0) Save(false);
}

void PlayerStateController::Save(bool isUrgent) {
    m_saveWaiting = false;
    // Set back to true, so that the requests for the next save are judged afresh.
    const bool staysOnDevice = std::exchange(m_staysOnDevice, true);
    if (!m_snapshot) return;
    const std::uint64_t number = m_record->NextNumber();
    // The snapshot is handed over, so another save needs a new SetSaveData first. The function
    // holds all it uses and doesn't reach back to the controller.
    m_record->Write([snapshot = std::exchange(m_snapshot, nullptr), serialization = m_serialization,
                     number] { return snapshot->MakeDocument(serialization, number); },
                    number);
    if (!staysOnDevice) m_cloudSaves.OnSaveWritten(isUrgent);
}

void PlayerStateController::Dispose() {
    // Nobody would wait for an upload now; the next start sees to it.
    m_staysOnDevice = true;
    if (m_saveWaiting) Save(false);
    engine::PlayerFiles::WriteDue();
}

}  // namespace Velmora
