/*
 * Takes the start-up from an optional update prompt to one save that the session goes on with.
 * When the backend finds a difference, its callback stores it in m_playerStateMergeOperation; the
 * steps after that read it there, either settling it from tags and flags or leaving it to the
 * popup's answers. The steps are coroutines started through Guard, which turns an exception into
 * an ordinary end. The paths that go on meet in Complete(), which drops the operation, allows
 * inventory merging again and tells the scene to continue.
 */
#include "core/persistence/conflicts/conflict_resolution_initilisation.h"

#include <boost/algorithm/string/predicate.hpp>

#include "core/persistence/settings/client_update_settings_model.h"
#include "core/persistence/settings/social_linking_settings_model.h"
#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

// The classic locale keeps the result independent of the device's language; under Turkish rules,
// for example, "I" and "i" would not match.
bool SameIgnoringCase(std::string_view a, std::string_view b) { return boost::iequals(a, b, std::locale::classic()); }

// A missing save and one without a device ID get the same name, so two such saves count as coming
// from one device.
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
    // With version 1.4.0, a forced minimum of 1.5.0 forces the update, while a forced minimum of
    // 1.3.0 and a soft one of 1.5.0 merely offer it. A version equal to a minimum is not below it
    // and passes.
    const bool isForced = *version < settings->ForceUpdateMinVersion;
    if (!isForced && !(*version < settings->SoftUpdateMinVersion)) return false;
    // After this Begin() does nothing more: the resolution starts from the second callback alone,
    // when the player continues without updating.
    m_scene.ShowAppUpdate(
        isForced, [this] { m_scene.OpenAppStore(); }, [this] { PerformConflictResolution(); });
    return true;
}

void ConflictResolutionInitilisation::PerformConflictResolution() {
    // Resolve() uses m_backend unchecked; the condition before it has made sure that there is one.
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

// A step that succeeds has already called Complete() or handed over to the popup, so only a
// failure completes here. The object may be gone once the step ends, hence the test of self.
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
    // Merging stays off while the progress is undecided, since the goods must follow the side that
    // wins.
    m_backend->SetPerformInventoryMerge(false);
    const engine::Task<> inventory = m_backend->BuildInventory();
    const auto loading = m_backend->LoadPlayerState(ConflictCallback());
    co_await inventory;
    co_await loading;
    // Read only after the loading has ended, because its callback is what fills the operation.
    // Without a complete login on this device the difference is dropped, and HandleConflicts()
    // goes straight to joining the inventories.
    if (m_backend->IsFirstTimePlayer()) m_playerStateMergeOperation.reset();
    const auto handling = HandleConflicts();
    co_await handling;
}

engine::Task<> ConflictResolutionInitilisation::HandleConflicts() {
    if (m_playerStateMergeOperation && m_playerStateMergeOperation->remote) {
        if (MustAskPlayer()) {
            const auto comparing = m_backend->ComparePurses();
            const std::optional<Purses> purses = co_await comparing;
            // Nobody can choose between what he can't see: the next start asks, and until then nothing is sent.
            if (!purses) co_return Complete();
            m_scene.PauseLoadTime();
            // This coroutine ends with the popup on screen; the answers carry on from there and
            // call Complete() themselves.
            LaunchSaveConflictPopup(*purses);
            co_return;
        }
        const auto merging = m_backend->PerformMerge(*m_playerStateMergeOperation);
        co_await merging;
    }
    m_backend->SetPerformInventoryMerge(true);
    const auto joining = m_backend->JoinInventories();
    co_await joining;
    Complete();
}

bool ConflictResolutionInitilisation::MustAskPlayer() {
    MergeOperation& operation = *m_playerStateMergeOperation;
    const std::string knownTag = m_backend->GetLocalETag();
    // Equal tags mean that the backend's save is still the one this device last knew, so only this
    // device can have moved on and its save is the one to send.
    if (!knownTag.empty() && SameIgnoringCase(knownTag, m_backend->GetRemoteETag())) {
        operation.localOutdated = false;
        operation.remoteOutdated = true;
        return false;
    }
    // A device that never met the backend's save may have begun anew.
    const bool isSameDevice =
        !knownTag.empty() && SameIgnoringCase(DeviceOf(operation.remote.get()), DeviceOf(operation.local.get()));
    const bool isDecided = isSameDevice || !operation.localChanged || operation.isOneSided;
    // A decided case is still put to the player when the flags would load a save that this game is
    // too old for. With localChanged false, localOutdated true and a remote save that is too new,
    // the answer is true.
    return !isDecided || (operation.localOutdated && !CanLoadTheirs());
}

void ConflictResolutionInitilisation::LaunchSaveConflictPopup(const Purses& purses) {
    const MergeOperation& operation = *m_playerStateMergeOperation;
    const SaveConflict conflict{{operation.local, purses.mine, operation.localTime},
                                {operation.remote, purses.theirs, operation.remoteTime},
                                CanLoadTheirs()};
    // The purses are captured by value because the answer comes after this call has returned. If
    // theirs can't be loaded, the store opens and the same question is shown again; the operation
    // is still there, as only Complete() resets it.
    const auto onTheirs = [this, purses, canLoad = conflict.canLoadTheirs] {
        if (canLoad) return Guard(Choose(true)).Forget();
        m_scene.OpenAppStore();
        LaunchSaveConflictPopup(purses);
    };
    // Who decides later plays on here: nothing is sent, and the next start asks again.
    m_scene.ShowSaveConflict(conflict, {onTheirs, [this] { Guard(Choose(false)).Forget(); }, [this] { Complete(); }});
}

engine::Task<> ConflictResolutionInitilisation::Choose(bool theirs) {
    const auto choosing = m_backend->Choose(*m_playerStateMergeOperation, theirs);
    co_await choosing;
    Complete();
}

void ConflictResolutionInitilisation::Complete() {
    m_playerStateMergeOperation.reset();
    // However it ended: from now on the goods are kept in step again.
    if (m_backend) m_backend->SetPerformInventoryMerge(true);
    // Told last, so that the scene goes on with no operation pending and merging allowed.
    m_scene.CompleteConflictResolution();
}

IConflictBackend::OnConflict ConflictResolutionInitilisation::ConflictCallback() {
    // The backend may keep the callback longer than this object lives; a late call then does
    // nothing.
    return [self = engine::Ref<ConflictResolutionInitilisation>(this)](MergeOperation operation) {
        if (self) self->OnPlayerStateConflict(std::move(operation));
    };
}

void ConflictResolutionInitilisation::OnPlayerStateConflict(MergeOperation operation) {
    // The list copies shared pointers, not saves, so the version update reaches the very objects
    // that the operation holds.
    for (const auto& save : {operation.remote, operation.local}) {
        if (save) PlayerStateSaveVersionUtils::TryForceUpdateSaveDataVersion(*save);
    }
    m_playerStateMergeOperation = std::move(operation);
}

// Needs an operation with a remote save; HandleConflicts() checks both before anything that calls
// this.
bool ConflictResolutionInitilisation::CanLoadTheirs() const {
    return !PlayerStateSaveVersionUtils::IsTooNew(*m_playerStateMergeOperation->remote);
}

}  // namespace Velmora
