#pragma once

#include <memory>
#include <optional>

#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "core/persistence/settings/game_settings_data_model_provider.h"

namespace Velmora {

class SerializationService;

// Decides at the start which save and which inventory the session goes on with, when the player has played on another
// device or offline: this device's, the backend's, or the one that the player picks. Before that it offers an update of
// the application when the settings ask for one. Whatever fails here, the game goes on with this device's save.
class ConflictResolutionInitilisation : public engine::Tracked {
public:
    // Without a backend there is nothing to decide.
    ConflictResolutionInitilisation(IConflictBackend* backend, IConflictResolutionScene& scene,
                                    const SerializationService& serialization,
                                    const ISceneRemoteSettingsDataProvider& settings)
        : m_backend(backend),
          m_scene(scene),
          m_serializationService(serialization),
          m_sceneRemoteSettingsData(settings) {}

    void Begin();

private:
    bool TryShowAppUpdate();
    void PerformConflictResolution();
    bool CheckConflictResolutionEnabled() const;
    engine::Task<> Resolve();
    engine::Task<> InitialiseWithoutQuestions();
    engine::Task<> HandleConflicts();
    void LaunchSaveConflictPopup();
    enum class Choice { Mine, Theirs, AsFound };
    engine::Task<> Merge(Choice choice);
    void OnPlayerStateConflict(MergeOperation operation);
    IConflictBackend::OnConflict ConflictCallback();
    // Runs a step; when it fails, the start-up goes on without a decision.
    engine::Task<> Guard(engine::Task<> step);
    void Complete();

    // The two saves as the player compares them.
    const PlayerDataObj* Mine() const;
    const PlayerDataObj* Theirs() const;
    bool CanLoadTheirs() const;
    int GetLevel(const PlayerDataObj* save) const;

    IConflictBackend* m_backend;
    IConflictResolutionScene& m_scene;
    const SerializationService& m_serializationService;
    const ISceneRemoteSettingsDataProvider& m_sceneRemoteSettingsData;

    std::optional<InventoryConflict> m_inventoryConflict;
    std::optional<MergeOperation> m_playerStateMergeOperation;
    std::shared_ptr<const PlayerDataObj> m_playerSave;
};

}  // namespace Velmora
