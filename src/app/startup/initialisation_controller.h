#pragma once

#include <optional>

#include "app/startup/task_sequencer.h"
#include "core/audio/audio_service.h"
#include "core/persistence/conflicts/conflict_resolution_initilisation.h"
#include "core/persistence/player_prefs_utils.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "economy/inventory/item_manager_provider.h"
#include "economy/player/player.h"
#include "economy/unlockables/unlockable_data_manager.h"
#include "engine/base/signal_bus.h"
#include "services/consent/gdpr_service.h"

namespace Velmora::Core::Initialisation {

// Knows the steps in which the game comes up, and what each one needs. The scenes on the way complete its triggers:
// the launcher when the save is chosen, the consent scene when the player has agreed.
class InitialisationController : public engine::Tracked {
public:
    static constexpr const char* k_initPhaseConflictResolutionComplete = "ConflictResolutionComplete";
    static constexpr const char* k_initPhaseGdprConfirmComplete = "GdprConfirmComplete";

    InitialisationController(engine::Container& container, TaskSequencer& taskSequencer, SceneSettings& sceneSettings,
                             TransitionService& transitionService, engine::SignalBus& signalBus,
                             RemoteSettingsService& remoteSettings, PlayerProvider& playerProvider,
                             ItemManagerProvider& itemManagerProvider, UnlockableDataManager& unlockableDataManager,
                             GdprService& gdprService, IAudioService& audioService, PlayerPrefsUtils& playerPrefs);

    // A run of steps begins; the loading screen moves its bar from now on.
    engine::Event<> OnInitStartedEvent;
    Initialisation::TaskSequencer& TaskSequencer() { return m_taskSequencer; }

    // The launcher hands over who decides between saves.
    void Setup(ConflictResolutionInitilisation& conflictResolution) { m_conflictResolution = &conflictResolution; }
    void BeginInitialisationSequence();
    // For those who work on levels: the start-up ends in this level instead of the story's hub, and asks nothing.
    void StartWithLevel(int level) { m_startLevel = level; }

private:
    using Step = engine::Task<> (InitialisationController::*)();
    void Add(const char* name, Step step, std::vector<std::string> prerequisites = {});

    engine::Task<> SetupBackend();
    engine::Task<> InitRemoteSettings();
    engine::Task<> InitContent();
    engine::Task<> InitSystemsPostContentRoot();
    engine::Task<> BeginConflictResolution();
    engine::Task<> LoadPlayerSave();
    engine::Task<> InitSystemsPostPlayerSaveLoaded();
    engine::Task<> SetSavedPreferences();
    engine::Task<> InitInventory();
    engine::Task<> ConfirmGdpr();
    engine::Task<> SetLifecycleSignalTriggers();
    engine::Task<> ExitLauncher();
    engine::Task<> SetGameSettingsUserProperties();
    engine::Task<> StartGame();

    engine::Container& m_container;
    Initialisation::TaskSequencer& m_taskSequencer;
    SceneSettings& m_sceneSettings;
    TransitionService& m_transitionService;
    engine::SignalBus& m_signalBus;
    RemoteSettingsService& m_remoteSettings;
    PlayerProvider& m_playerProvider;
    ItemManagerProvider& m_itemManagerProvider;
    UnlockableDataManager& m_unlockableDataManager;
    GdprService& m_gdprService;
    IAudioService& m_audioService;
    PlayerPrefsUtils& m_playerPrefs;
    engine::Ref<ConflictResolutionInitilisation> m_conflictResolution;
    bool m_hasLifecycleSignals = false;
    std::optional<int> m_startLevel;
};

}  // namespace Velmora::Core::Initialisation
