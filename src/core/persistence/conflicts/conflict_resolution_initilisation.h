#pragma once

#include <memory>
#include <optional>

#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "core/persistence/settings/game_settings_data_model_provider.h"

namespace Velmora {

// Decides at the start which progress the session goes on with, when the player has played on another device or
// offline: this device's, the backend's, or the one that the player picks. He is only asked when he has got on with
// both, and the goods go with the progress that he picks. Before that it offers an update of the application when the
// settings ask for one. Whatever fails here, the game goes on with this device's save.
class ConflictResolutionInitilisation : public engine::Tracked {
public:
    // Without a backend there is nothing to decide.
    ConflictResolutionInitilisation(IConflictBackend* backend, IConflictResolutionScene& scene,
                                    const ISceneRemoteSettingsDataProvider& settings)
        : m_backend(backend), m_scene(scene), m_sceneRemoteSettingsData(settings) {}

    void Begin();

private:
    bool TryShowAppUpdate();
    void PerformConflictResolution();
    bool CheckConflictResolutionEnabled() const;
    engine::Task<> Resolve();
    engine::Task<> InitialiseWithoutQuestions();
    engine::Task<> HandleConflicts();
    // Makes sure that the operation's flags say what is to be done otherwise.
    bool MustAskPlayer();
    void LaunchSaveConflictPopup(const Purses& purses);
    engine::Task<> Choose(bool theirs);
    void OnPlayerStateConflict(MergeOperation operation);
    IConflictBackend::OnConflict ConflictCallback();
    // Runs a step; when it fails, the start-up goes on without a decision.
    engine::Task<> Guard(engine::Task<> step);
    void Complete();

    bool CanLoadTheirs() const;

    IConflictBackend* m_backend;
    IConflictResolutionScene& m_scene;
    const ISceneRemoteSettingsDataProvider& m_sceneRemoteSettingsData;

    std::optional<MergeOperation> m_playerStateMergeOperation;
};

}  // namespace Velmora
