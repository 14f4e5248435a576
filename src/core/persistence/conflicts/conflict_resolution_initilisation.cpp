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
    Guard(CheckConflictResolutionEnabled() ? Resolve() : InitialiseWithoutQuestions()).Forget();
}

engine::Task<> ConflictResolutionInitilisation::InitialiseWithoutQuestions() {
    if (m_backend) {
        // The game must not read the save before it is known which one counts.
        const auto initialising = m_backend->InitialisePlayerState(false, ConflictCallback());
        co_await initialising;
    }
    Complete();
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
        if (!m_playerStateMergeOperation || !m_playerStateMergeOperation->remote) co_return Complete();
        const std::string knownTag = m_backend->GetLocalETag();
        const bool isSameSave = SameIgnoringCase(knownTag, m_backend->GetRemoteETag());
        // A device that never met the backend's save may have begun anew.
        const bool isSameDevice = !knownTag.empty() && SameIgnoringCase(DeviceOf(Theirs()), DeviceOf(Mine()));
        const bool onlyTheirsChanged = !m_playerStateMergeOperation->localChanged && CanLoadTheirs();
        if (isSameSave || isSameDevice || onlyTheirsChanged) {
            const auto merging = Merge(isSameSave ? Choice::Mine : Choice::AsFound);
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
        if (canLoad) return Guard(Merge(Choice::Theirs)).Forget();
        m_scene.OpenAppStore();
        LaunchSaveConflictPopup();
    };
    m_scene.ShowSaveConflict(conflict, onTheirs, [this] { Guard(Merge(Choice::Mine)).Forget(); });
}

engine::Task<> ConflictResolutionInitilisation::Merge(Choice choice) {
    if (m_inventoryConflict) {
        m_backend->SetPerformInventoryMerge(true);
        const auto updating = m_backend->UseInventory(choice != Choice::Mine);
        co_await updating;
    }
    if (m_playerStateMergeOperation) {
        if (choice != Choice::AsFound) {
            m_playerStateMergeOperation->localOutdated = choice == Choice::Theirs;
            m_playerStateMergeOperation->remoteOutdated = choice == Choice::Mine;
        }
        const auto merging = m_backend->PerformMerge(*m_playerStateMergeOperation);
        co_await merging;
    }
    Complete();
}

void ConflictResolutionInitilisation::Complete() {
    m_inventoryConflict.reset();
    m_playerStateMergeOperation.reset();
    // However it ended: from now on the goods are kept in step again.
    if (m_backend) m_backend->SetPerformInventoryMerge(true);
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
    return operation && operation->askPlayer && operation->remote ? operation->remote.get() : Mine();
}

bool ConflictResolutionInitilisation::CanLoadTheirs() const {
    const PlayerDataObj* theirs = Theirs();
    return !theirs || !PlayerStateSaveVersionUtils::IsTooNew(*theirs);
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
