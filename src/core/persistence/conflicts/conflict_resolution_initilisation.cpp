#include "core/persistence/conflicts/conflict_resolution_initilisation.h"

#include <boost/algorithm/string/predicate.hpp>

#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/persistence/serialization/serialization_service.h"
#include "core/persistence/settings/client_update_settings_model.h"
#include "core/persistence/settings/social_linking_settings_model.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

bool SameIgnoringCase(std::string_view a, std::string_view b) { return boost::iequals(a, b, std::locale::classic()); }

std::string DeviceOf(const PlayerDataObj* save) {
    return save && !save->m_deviceID.empty() ? save->m_deviceID : "DefaultDeviceID";
}

}  // namespace

void ConflictResolutionInitilisation::Begin() {
    if (!TryShowAppUpdate()) PerformConflictResolution();
}

bool ConflictResolutionInitilisation::TryShowAppUpdate() {
    const auto settings = m_sceneRemoteSettingsData.GetSettingsData<ClientUpdateSettingsModel>();
    if (!settings) return false;
    const auto version = Version::FromText(m_scene.ApplicationVersion());
    if (!version) {
        LogUtils::WarningLog(
            fmt::format("ConflictResolutionInitilisation::TryShowAppUpdate - \"{}\" is no version such as 1.4.0",
                        m_scene.ApplicationVersion()));
        return false;
    }
    const bool isForced = *version < settings->ForceUpdateMinVersion;
    if (!isForced && !(*version < settings->SoftUpdateMinVersion)) return false;
    m_scene.ShowAppUpdate(
        isForced, [this] { m_scene.OpenAppStore(); }, [this] { PerformConflictResolution(); });
    return true;
}

void ConflictResolutionInitilisation::PerformConflictResolution() {
    if (CheckConflictResolutionEnabled()) return Guard(Resolve()).Forget();
    if (m_backend) m_backend->InitialisePlayerState(false, ConflictCallback()).Forget();
    m_scene.CompleteConflictResolution();
}

bool ConflictResolutionInitilisation::CheckConflictResolutionEnabled() const {
    const auto settings = m_sceneRemoteSettingsData.GetSettingsData<SocialLinkingSettingsModel>();
    return settings && !settings->IsLinkingOff() && m_backend && m_backend->IsAuthenticatedAndOnline();
}

engine::Task<> ConflictResolutionInitilisation::Guard(engine::Task<> step) {
    const engine::Ref<ConflictResolutionInitilisation> self(this);
    try {
        co_await step;
        co_return;
    } catch (const std::exception& error) {
        LogUtils::ExceptionLog(error, "comparing this device's save with the backend's");
    }
    if (self) Complete();
}

engine::Task<> ConflictResolutionInitilisation::Resolve() {
    m_backend->SetPerformInventoryMerge(false);
    const engine::Task<> inventory = m_backend->BuildInventory();
    const auto loading = m_backend->LoadPlayerState(ConflictCallback());
    co_await inventory;
    m_playerSave = co_await loading;

    if (m_backend->IsFirstTimePlayer()) {
        m_playerStateMergeOperation.reset();
    } else {
        const auto finding = m_backend->FindInventoryConflict();
        m_inventoryConflict = co_await finding;
        if (m_inventoryConflict && m_inventoryConflict->isRemoteEmpty) m_inventoryConflict.reset();
    }
    const auto handling = HandleConflicts();
    co_await handling;
}

engine::Task<> ConflictResolutionInitilisation::HandleConflicts() {
    if (!m_inventoryConflict) {
        if (!m_playerStateMergeOperation || !m_playerStateMergeOperation->remote) {
            m_backend->SetPerformInventoryMerge(true);
            Complete();
            co_return;
        }
        const bool isSameSave = SameIgnoringCase(m_backend->GetLocalETag(), m_backend->GetRemoteETag());
        if (isSameSave || SameIgnoringCase(DeviceOf(Theirs()), DeviceOf(Mine()))) {
            m_backend->SetPerformInventoryMerge(true);
            const auto merging = isSameSave ? MergeLocal() : MergeRemote();
            co_await merging;
            co_return;
        }
    }
    m_scene.PauseLoadTime();
    LaunchSaveConflictPopup();
}

void ConflictResolutionInitilisation::LaunchSaveConflictPopup() {
    SaveConflict conflict;
    conflict.theirsCoins = m_inventoryConflict ? m_inventoryConflict->remoteCoins : m_backend->CoinAmount();
    conflict.mineCoins = m_inventoryConflict ? m_inventoryConflict->localCoins : m_backend->CoinAmount();
    conflict.theirsLevel = GetLevel(Theirs());
    conflict.mineLevel = GetLevel(Mine());
    conflict.canLoadTheirs = CanLoadTheirs();
    const auto onTheirs = [this, canLoad = conflict.canLoadTheirs] {
        if (canLoad) return Guard(MergeRemote()).Forget();
        m_scene.OpenAppStore();
        LaunchSaveConflictPopup();
    };
    m_scene.ShowSaveConflict(conflict, onTheirs, [this] { Guard(MergeLocal()).Forget(); });
}

engine::Task<> ConflictResolutionInitilisation::Merge(bool remote) {
    if (m_inventoryConflict) {
        m_backend->SetPerformInventoryMerge(true);
        const auto updating = m_backend->UseInventory(remote);
        co_await updating;
    }
    if (m_playerStateMergeOperation) {
        if (!remote) {
            m_playerStateMergeOperation->localOutdated = false;
            m_playerStateMergeOperation->remoteOutdated = true;
        }
        const auto merging = m_backend->PerformMerge(*m_playerStateMergeOperation);
        co_await merging;
    }
    Complete();
}

void ConflictResolutionInitilisation::Complete() {
    m_inventoryConflict.reset();
    m_playerStateMergeOperation.reset();
    m_scene.CompleteConflictResolution();
}

IConflictBackend::OnConflict ConflictResolutionInitilisation::ConflictCallback() {
    return [self = engine::Ref<ConflictResolutionInitilisation>(this)](MergeOperation operation) {
        if (self) self->OnPlayerStateConflict(std::move(operation));
    };
}

void ConflictResolutionInitilisation::OnPlayerStateConflict(MergeOperation operation) {
    for (const auto& save : {operation.remote, operation.local}) {
        if (save) PlayerStateSaveVersionUtils::TryForceUpdateSaveDataVersion(*save);
    }
    m_playerStateMergeOperation = std::move(operation);
}

const PlayerDataObj* ConflictResolutionInitilisation::Mine() const {
    const auto& operation = m_playerStateMergeOperation;
    return operation && operation->askPlayer ? operation->local.get() : m_playerSave.get();
}

const PlayerDataObj* ConflictResolutionInitilisation::Theirs() const {
    const auto& operation = m_playerStateMergeOperation;
    return operation && operation->askPlayer && operation->localOutdated ? operation->remote.get() : Mine();
}

bool ConflictResolutionInitilisation::CanLoadTheirs() const {
    const auto& operation = m_playerStateMergeOperation;
    if (!operation || !operation->askPlayer || !operation->localOutdated) return true;
    return operation->remote && !PlayerStateSaveVersionUtils::IsTooNew(*operation->remote);
}

int ConflictResolutionInitilisation::GetLevel(const PlayerDataObj* save) const {
    if (!save) return 1;
    for (const auto& [name, entry] : save->m_typesDictionary) {
        if (!SameIgnoringCase(name, engine::TypeName<MatchThreeLevelsProgressModel>())) continue;
        const auto levels = m_serializationService.DeserializeDataModel<MatchThreeLevelsProgressModel>(entry);
        if (levels) return levels->CurrentLevelIndex;
    }
    return 1;
}

}  // namespace Velmora
