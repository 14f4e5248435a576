#include "core/persistence/player_state/player_state_controller.h"

#include "core/persistence/json/json.h"
#include "core/persistence/player_state/device_identifier.h"
#include "core/persistence/player_state/player_state_backend.h"
#include "core/persistence/player_state/player_state_record.h"
#include "core/persistence/serialization/serialization_service.h"
#include "core/utils/log_utils.h"

namespace Velmora {

using engine::FileState;

// The player's models at one moment; never changed, so a worker may read it.
struct PlayerStateController::Snapshot {
    std::string playerId;
    GameDataModelProvider::DataModelMap models;
    SavedModelMap unknownEntries;
    std::shared_ptr<const PlayerDataObj> loaded;  // for the blocks of other services that nobody here knows
    SavedModelMap internalData;                   // the other blocks
};

// Makes documents of snapshots and back, for the workers that read and write.
class PlayerStateController::Writer {
public:
    explicit Writer(const SerializationService& serialization) : m_serialization(serialization) {}

    struct Found {
        FileState state = FileState::Missing;
        std::shared_ptr<PlayerDataObj> document;
    };
    Found Read() {
        const FileState state = record->Read();
        const auto save = record->Current().data;
        if (!save) return {state, nullptr};
        if (save->IsTooNew()) return {FileState::TooNew, nullptr};
        return {FileState::Whole, std::make_shared<PlayerDataObj>(save->Document())};
    }
    void Write(const Snapshot& snapshot, std::uint64_t number) {
        try {
            record->Write(Json::Serialize(MakeDocument(snapshot, number)), number);
        } catch (const std::exception& error) { LogUtils::ExceptionLog(error, "saving the player's progress"); }
    }

    const std::shared_ptr<PlayerStateRecord> record = std::make_shared<PlayerStateRecord>();

private:
    PlayerDataObj MakeDocument(const Snapshot& snapshot, std::uint64_t number) const {
        PlayerDataObj document;
        if (snapshot.loaded) document.internalData = snapshot.loaded->internalData;
        for (const auto& [name, block] : snapshot.internalData) document.internalData[name] = block;
        document.m_typesDictionary =
            m_serialization.ConvertToSerializableFormat(snapshot.models, snapshot.unknownEntries);
        document.m_playerID = snapshot.playerId;
        document.m_deviceID = DeviceIdentifier();
        document.SetSaveNumber((snapshot.loaded ? snapshot.loaded->SaveNumber() : 0) + number);
        document.m_version = PlayerStateSaveVersionUtils::k_currentSaveVersion;
        return document;
    }

    const SerializationService& m_serialization;
};

PlayerStateController::PlayerStateController(const SerializationService& serialization)
    : m_writer(std::make_shared<Writer>(serialization)) {}

PlayerStateController::~PlayerStateController() { Dispose(); }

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
    if (!self) co_return;
    const auto reading = engine::OnWorker([writer = m_writer] { return writer->Read(); });
    Writer::Found found = co_await reading;
    if (!self) co_return;
    m_state = found.state;
    m_canSave = m_state == FileState::Missing || m_state == FileState::Whole;
    m_loaded = std::move(found.document);
    IPlayerStateBackend* backend = m_cloudSaves.Backend();
    if (backend && m_loaded) backend->LoadInternalData(m_loaded->internalData);
}

const std::shared_ptr<PlayerStateRecord>& PlayerStateController::Record() const { return m_writer->record; }

void PlayerStateController::GiveUp() { Record()->GiveUp(); }

void PlayerStateController::SetSaveData(const std::string& playerId, const GameDataModelProvider::DataModelMap& models,
                                        const SavedModelMap& unknownEntries) {
    if (!m_canSave) return;
    auto snapshot = std::make_shared<Snapshot>(Snapshot{playerId, {}, unknownEntries, m_loaded, {}});
    if (IPlayerStateBackend* backend = m_cloudSaves.Backend()) backend->SaveInternalData(snapshot->internalData);
    for (const auto& [key, model] : models) snapshot->models.emplace(key, model->Clone());
    m_snapshot = std::move(snapshot);
}

void PlayerStateController::RequestSave(std::string_view requestFrom, bool immediate, bool synchronous,
                                        bool forceOfflineSave) {
    if (!m_canSave) {
        LogUtils::WarningLog(fmt::format("The save that {} asked for is refused: no save was loaded", requestFrom));
        return;
    }
    m_staysOnDevice = m_staysOnDevice && forceOfflineSave;
    if (immediate && synchronous) return SaveSynchronously();
    if (immediate && !IsSaving()) return Save(true).Forget();
    m_saveWaiting = true;
    m_delay = k_saveDelay;
}

void PlayerStateController::StopSaving() {
    m_canSave = m_saveWaiting = false;
    m_snapshot = nullptr;
}

void PlayerStateController::Update() {
    m_cloudSaves.Update(engine::Time::UnscaledDelta());
    if (!m_saveWaiting) return;
    m_delay -= engine::Time::UnscaledDelta();
    if (m_delay <= 0 && !IsSaving()) Save(false).Forget();
}

engine::Task<> PlayerStateController::Save(bool isUrgent) {
    m_saveWaiting = false;
    const bool staysOnDevice = std::exchange(m_staysOnDevice, true);
    if (!m_snapshot) co_return;
    ++m_savesUnderWay;
    const engine::Ref<PlayerStateController> self(this);
    // The worker also frees the snapshot.
    const auto writing = engine::OnWorker(
        [writer = m_writer, snapshot = std::exchange(m_snapshot, nullptr), number = Record()->NextNumber()]() mutable {
            writer->Write(*snapshot, number);
            snapshot = nullptr;
        });
    co_await writing;
    if (!self) co_return;
    --m_savesUnderWay;
    if (!staysOnDevice) m_cloudSaves.OnSaveWritten(isUrgent);
}

void PlayerStateController::SaveSynchronously() {
    m_saveWaiting = false;
    const bool staysOnDevice = std::exchange(m_staysOnDevice, true);
    if (!m_snapshot) return;
    m_writer->Write(*m_snapshot, Record()->NextNumber());
    if (!staysOnDevice) m_cloudSaves.OnSaveWritten(true);
}

void PlayerStateController::Dispose() {
    // Workers still use the services that end with this one.
    if (IsSaving()) engine::WorkerPool::WaitUntilIdle();
    // Nobody would wait for an upload now; the next start sees to it.
    m_staysOnDevice = true;
    if (m_saveWaiting) SaveSynchronously();
}

}  // namespace Velmora
