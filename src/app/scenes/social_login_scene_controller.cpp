/*
 * Runs the title screen: music, splash picture, back button and the way out through Launch. Launch
 * either moves straight to the world builder scene, when the title was opened from the settings,
 * or completes the trigger that the start-up sequence waits for. When the old scene is covered in
 * full view, the splash canvas takes the menu along into the next scene.
 */
#include "app/scenes/social_login_scene_controller.h"

#include "app/startup/initialisation_controller.h"
#include "autotest/hooks/game_hooks.h"
#include "core/utils/log_utils.h"
#include "engine/app/frame_diary.h"
#include "engine/app/main_loop.h"
#include "engine/scene/expected_pictures.h"
#include "ui/popups/quit_game_popup.h"

namespace Velmora {

REGISTER_COMPONENT(SocialLoginSceneController);

void SocialLoginSceneController::OnStart() {
    LET_TESTS_CALL(this);
    m_music->Play(BackgroundMusicDefs::k_welcome);
    m_inputService->OnBackButtonPressedEvent.Add(this, &SocialLoginSceneController::OnBackButtonPressed);
    m_transitionService->OldSceneCoveredEvent.Add(this, [this] {
        if (m_transitionService->IsInFullView()) m_splashCanvas->StayUntilNextScene(*m_menu);
    });
    ShowSplash();
    m_loadingMonitor->LoadEnded(LoadingMonitor::k_gameLoadTime);
    // While the player looks around, home's pictures come.
    engine::ExpectPicturesOf(m_sceneSettings->worldBuilderScene);
}

void SocialLoginSceneController::OnDestroyed() { m_inputService->OnBackButtonPressedEvent.RemoveAll(this); }

// The style names the folder: a style "Winter" would load "UI/SPLASH/Winter/SplashScene.prefab".
// If that fails, the default style is tried, and if that fails too the title goes on without a
// splash.
void SocialLoginSceneController::ShowSplash() {
    const auto load = [this](const std::string& style) {
        return m_contentAbstractionSystem->LoadAsset<const engine::Template>("UI/SPLASH/" + style +
                                                                             "/SplashScene.prefab");
    };
    const std::string style = m_splashStyles->GetSplashStyle();
    auto splash = load(style);
    if (!splash) {
        LogUtils::WarningLog(fmt::format("Could not load splash scene for style `{}`. Check OTA settings.", style));
        splash = load(SplashStyleProvider::k_defaultSplashStyle);
    }
    if (splash) splash->Instantiate(&m_splashCanvas->GetObject());
}

// Back closes the open options first. The question about quitting comes only when no popup is
// active, so it never lands on top of another.
void SocialLoginSceneController::OnBackButtonPressed() {
    if (m_optionsButtonController->IsOpen()) m_optionsButtonController->Close();
    else if (m_popupManager->HasNoActivePopup()) QuitGamePopup::Show(*m_popupManager);
}

void SocialLoginSceneController::Launch() {
    engine::FrameDiary::NoteMoment("Play is pressed");
    using Core::Initialisation::InitialisationController;
    const auto& parameters = m_transitionService->SceneParameters;
    if (parameters && parameters->GetParameterOfType<bool>(k_launchedFromSettings)) {
        // The same parameters travel on to the next scene, so the flag is cleared first; otherwise
        // a title that receives them later would take this branch again.
        parameters->SetParameterOfType<bool>(k_launchedFromSettings, false);
        return m_transitionService->StartTransition(
            {.targetScene = m_sceneSettings->worldBuilderScene, .duration = 0.125f, .parameters = parameters});
    }
    constexpr double k_secondsForSteps = 1;
    engine::MainLoop::Hurry(k_secondsForSteps);
    m_taskSequencer->TryComplete(InitialisationController::k_initPhaseSocialLoginComplete);
}

}  // namespace Velmora
