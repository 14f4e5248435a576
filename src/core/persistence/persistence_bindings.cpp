/*
 * Binds the persistence services in one container, each as a Single. Preferences and
 * RemoteSettingsService come with a function that makes them; the rest leave that to the
 * container. ProgressModelRegistrar alone is also marked AtStart.
 */
#include "core/persistence/persistence_bindings.h"

#include "core/persistence/player_prefs_utils.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "core/persistence/serialization/progress_model_registrar.h"
#include "core/persistence/settings/global_remote_settings_provider.h"
#include "engine/base/files.h"
#include "engine/base/preferences.h"

namespace Velmora {

engine::Path PreferencesFile() { return engine::Folders::Persistent() / "Preferences.json"; }

void BindPersistence(engine::Container& container) {
    // The path is asked for when this function runs, not while binding.
    container.Single<engine::Preferences>([](engine::Container&) {
        return std::make_unique<engine::Preferences>(PreferencesFile());
    });
    container.Single<SerializationService>();
    container.Single<PlayerStateController>();
    container.Single<GameDataModelProvider>();
    container.Single<ProgressModelRegistrar>().AtStart();
    container.Single<PlayerPrefsUtils>();
    container.Single<RemoteSettingsService>(
        [](engine::Container&) { return std::make_unique<RemoteSettingsService>(); });
    container.Single<GlobalRemoteSettingsProvider>();
}

}  // namespace Velmora
