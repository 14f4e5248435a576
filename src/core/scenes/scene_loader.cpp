/*
 * Opens one scene on top of the active one and keeps track of whether it is there. Load starts the
 * check of a derived class, whose answer leads to LOADING or, after a refusal, back to NOT_LOADED.
 * LOADED comes from the engine's scene events, which are matched by path, so the state follows
 * whoever loads or unloads that scene.
 */
#include "core/scenes/scene_loader.h"

namespace Velmora {

SceneLoader::SceneLoader(SceneSettings& settings) : m_settings(settings) {
    engine::Scenes::LoadedEvent().Add(this, [this](engine::Scene& scene, engine::SceneMode) {
        if (scene.ResourcePath() != GetSceneReference(m_settings)) return;
        ChangeState(SceneLoadState::LOADED);
        OnSceneLoaded.Raise();
    });
    engine::Scenes::UnloadedEvent().Add(this, [this](const std::string& path) {
        if (path != GetSceneReference(m_settings)) return;
        ChangeState(SceneLoadState::NOT_LOADED);
        OnSceneUnloaded.Raise();
    });
}

SceneLoader::~SceneLoader() {
    engine::Scenes::LoadedEvent().RemoveAll(this);
    engine::Scenes::UnloadedEvent().RemoveAll(this);
}

void SceneLoader::OnCanLoadCheckFinished(bool success) {
    ChangeState(success ? SceneLoadState::LOADING : SceneLoadState::FAILED_CAN_LOAD_CHECK);
}

void SceneLoader::ChangeState(SceneLoadState state) {
    // The state is stored before its action runs, so a check that answers within
    // OnEnterCheckCanLoadState changes it onwards and isn't overwritten afterwards.
    if (std::exchange(m_sceneLoadState, state) == state) return;
    if (state == SceneLoadState::CHECK_CAN_LOAD) {
        OnEnterCheckCanLoadState();
    } else if (state == SceneLoadState::LOADING) {
        engine::Scenes::Load(GetSceneReference(m_settings), engine::SceneMode::Additive,
                             [self = engine::Ref(this)](engine::Container& container) {
                                 if (self) self->BindAdditionally(container);
                             });
    } else if (state == SceneLoadState::FAILED_CAN_LOAD_CHECK) {
        OnFailedCanLoadCheck();
        ChangeState(SceneLoadState::NOT_LOADED);
    }
}

void SceneLoader::BindAdditionally(engine::Container& container) {
    // Read now and copied into the factory, which gives this name even if another scene is active
    // when it runs.
    const std::string source = engine::Scenes::Active().Name();
    container.Single<std::string>([source](engine::Container&) { return std::make_unique<std::string>(source); })
        .Named("SourceScene");
}

}  // namespace Velmora
