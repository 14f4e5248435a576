#pragma once

#include <string>

#include "core/scenes/scene_settings.h"
#include "engine/base/container.h"
#include "engine/base/event.h"
#include "engine/scene/scene.h"

namespace Velmora {

// Base of whoever opens one more scene on top of the current one, after a check that it may: the store front does.
class SceneLoader : public engine::Tracked {
public:
    enum class SceneLoadState { NOT_LOADED, CHECK_CAN_LOAD, FAILED_CAN_LOAD_CHECK, LOADING, LOADED };

    explicit SceneLoader(SceneSettings& settings);
    ~SceneLoader() override;

    engine::Event<> OnSceneLoaded;
    engine::Event<> OnSceneUnloaded;

    void Load() { ChangeState(SceneLoadState::CHECK_CAN_LOAD); }
    // The answer of the check; after a refusal the loader can be asked again.
    void OnCanLoadCheckFinished(bool success);
    bool IsInState(SceneLoadState state) const { return m_sceneLoadState == state; }

protected:
    // Starts the check that ends in OnCanLoadCheckFinished.
    virtual void OnEnterCheckCanLoadState() {}
    virtual void OnFailedCanLoadCheck() {}
    // Binds the name of the scene below, found under "SourceScene".
    virtual void BindAdditionally(engine::Container& container);
    // The path of the scene that is opened.
    virtual const std::string& GetSceneReference(const SceneSettings& sceneSettings) const = 0;

private:
    void ChangeState(SceneLoadState state);

    SceneSettings& m_settings;
    SceneLoadState m_sceneLoadState = SceneLoadState::NOT_LOADED;
};

}  // namespace Velmora
