#pragma once

#include "core/audio/background_music_dispatcher.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/world_builder_session_state.h"
#include "hidden_object/game/hog_progress_listener.h"

namespace Velmora::HiddenObject {

// Leads into the hidden-object scene and out of it. What the scene was entered with decides where the player goes on:
// a task of the story gets its context back.
class HiddenObjectSceneController : public engine::Component {
public:
    // Home, whatever has been found.
    void OnBackButtonClicked();

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    static constexpr const char* k_fromScene = "fromScene";
    static constexpr const char* k_crossFeatureSelected = "hiddenObjectCrossFeatureSelected";

    // For those who work on scenes and come from nowhere.
    void SupplyTryOut();
    void ExitLevel();
    // The level is broken: the player gets back what he paid, reads why nothing comes, and goes home.
    void GiveUp();
    void OnQuitButtonPressed();
    void OnCrossFeatureActionEvent();
    void Leave(std::shared_ptr<GenericSceneParameters> parameters);

    engine::Ref<engine::Object> m_sceneViewContainer;  // where the picture goes
    engine::Inject<HiddenObjectGameController> m_game;
    engine::Inject<HiddenObjectGameSettings> m_settings;
    engine::Inject<HOGManager> m_replays;
    engine::Inject<GameDataModelProvider> m_dataModels;
    engine::Inject<TransitionService> m_transitionService;
    engine::Inject<SceneSettings> m_sceneSettings;
    engine::Inject<BackgroundMusicDispatcher> m_music;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<WorldBuilderSessionState> m_session;
    std::unique_ptr<HOGProgressListener> m_progressListener;
    bool m_isCrossFeatureSelected = false;
    DESCRIBE(HiddenObjectSceneController, (engine::Component), m_sceneViewContainer, OnBackButtonClicked)
};

}  // namespace Velmora::HiddenObject
