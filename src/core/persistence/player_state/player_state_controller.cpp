#include "core/persistence/player_state/player_state_controller.h"

#include <mutex>
#include <optional>

#include "core/persistence/datastores/data_store_manager.h"
#include "core/persistence/json/json.h"
#include "core/persistence/player_state/device_identifier.h"
#include "core/persistence/player_state/player_state_data_store.h"
#include "core/persistence/serialization/serialization_service.h"
#include "core/utils/log_utils.h"

namespace Velmora {

using engine::FileState;

// The player's models at one moment; never changed, so a worker may read it.
struct PlayerStateController::Snapshot {
    std::string playerId;
    GameDataModelProvider::DataModelMap models;
    SavedModelMap unknownEntries;
    std::shared_ptr<const PlayerDataObj> loaded;  // for the blocks of other services
};

// Reads and writes the file. Shared by the controller and the workers that write for it; a later document is never
// written over by an earlier one, whichever thread comes first.
class PlayerStateController::Writer {
public:
    explicit Writer(const SerializationService& serialization) : m_serialization(serialization) {}

    struct Found {
        FileState state = FileState::Missing;
        std::shared_ptr<PlayerDataObj> document;
    };
    Found Read() {
        const std::lock_guard lock(m_mutex);
        const auto& state = m_stores.RegisterDeviceStorage<PlayerStateDataStore>().PlayerState();
        if (!state) return {m_stores.StateOf<PlayerStateDataStore>(), nullptr};
        if (state->IsTooNew()) return {FileState::TooNew, nullptr};
        return {FileState::Whole, std::make_shared<PlayerDataObj>(state->Document())};
    }
    void GiveUp() {
        const std::lock_guard lock(m_mutex);
        m_stores.GiveUp<PlayerStateDataStore>();
    }

    // Main thread: the number under which a snapshot is written.
    std::uint64_t NextNumber() { return ++m_lastNumber; }

    // What the disk doesn't take now stays due with the player's other files.
    void Write(const Snapshot& snapshot, std::uint64_t number) {
        const std::lock_guard lock(m_mutex);
        if (number < m_writtenNumber) return;
        try {
            Write(MakeDocument(snapshot));
            m_writtenNumber = number;
        } catch (const std::exception& error) { LogUtils::ExceptionLog(error, "saving the player's progress"); }
    }

private:
    void Write(const PlayerDataObj& document) {
        PlayerStateData state = m_stores.Get<PlayerStateDataStore>().PlayerState().value_or(PlayerStateData());
        state.SavedWhileOffline = true;
        state.Data = Json::Serialize(document);
        state.UpdatedAt = static_cast<std::uint64_t>(std::chrono::system_clock::to_time_t(engine::Time::UtcNow()));
        m_stores.Get<PlayerStateDataStore>().SetPlayerState(std::move(state));
        m_stores.Commit<PlayerStateDataStore>();
    }
    PlayerDataObj MakeDocument(const Snapshot& snapshot) const {
        PlayerDataObj document;
        if (snapshot.loaded) document.internalData = snapshot.loaded->internalData;
        document.m_typesDictionary =
            m_serialization.ConvertToSerializableFormat(snapshot.models, snapshot.unknownEntries);
        document.m_playerID = snapshot.playerId;
        document.m_deviceID = DeviceIdentifier();
        document.m_version = PlayerStateSaveVersionUtils::k_currentSaveVersion;
        return document;
    }

    const SerializationService& m_serialization;
    std::mutex m_mutex;
    DataStoreManager m_stores;
    std::uint64_t m_lastNumber = 0;
    std::uint64_t m_writtenNumber = 0;
};

PlayerStateController::PlayerStateController(const SerializationService& serialization)
    : m_writer(std::make_shared<Writer>(serialization)) {}

PlayerStateController::~PlayerStateController() { Dispose(); }

engine::Task<> PlayerStateController::Load() {
    m_canSave = false;
    const engine::Ref<PlayerStateController> self(this);
    const auto reading = engine::OnWorker([writer = m_writer] { return writer->Read(); });
    Writer::Found found = co_await reading;
    if (!self) co_return;
    m_state = found.state;
    m_canSave = m_state == FileState::Missing || m_state == FileState::Whole;
    m_loaded = std::move(found.document);
}

void PlayerStateController::GiveUp() { m_writer->GiveUp(); }

void PlayerStateController::SetSaveData(const std::string& playerId, const GameDataModelProvider::DataModelMap& models,
                                        const SavedModelMap& unknownEntries) {
    if (!m_canSave) return;
    auto snapshot = std::make_shared<Snapshot>(Snapshot{playerId, {}, unknownEntries, m_loaded});
    for (const auto& [key, model] : models) snapshot->models.emplace(key, model->Clone());
    m_snapshot = std::move(snapshot);
}

void PlayerStateController::RequestSave(std::string_view requestFrom, bool immediate, bool synchronous, bool) {
    if (!m_canSave) {
        LogUtils::WarningLog(fmt::format("The save that {} asked for is refused: no save was loaded", requestFrom));
        return;
    }
    if (immediate && synchronous) return SaveSynchronously();
    if (immediate && !IsSaving()) return Save().Forget();
    m_saveWaiting = true;
    m_delay = k_saveDelay;
}

void PlayerStateController::Update() {
    if (!m_saveWaiting) return;
    m_delay -= engine::Time::UnscaledDelta();
    if (m_delay <= 0 && !IsSaving()) Save().Forget();
}

engine::Task<> PlayerStateController::Save() {
    m_saveWaiting = false;
    if (!m_snapshot) co_return;
    ++m_savesUnderWay;
    const engine::Ref<PlayerStateController> self(this);
    // The worker also frees the snapshot.
    const auto writing = engine::OnWorker(
        [writer = m_writer, snapshot = std::exchange(m_snapshot, nullptr), number = m_writer->NextNumber()]() mutable {
            writer->Write(*snapshot, number);
            snapshot = nullptr;
        });
    co_await writing;
    if (self) --m_savesUnderWay;
}

void PlayerStateController::SaveSynchronously() {
    m_saveWaiting = false;
    if (m_snapshot) m_writer->Write(*m_snapshot, m_writer->NextNumber());
}

void PlayerStateController::Dispose() {
    // Workers still use the services that end with this one.
    if (IsSaving()) engine::WorkerPool::WaitUntilIdle();
    if (m_saveWaiting) SaveSynchronously();
}

}  // namespace Velmora
