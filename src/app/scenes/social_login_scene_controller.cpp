#include "app/scenes/social_login_scene_controller.h"

#include "analytics/signals/player_signals.h"
#include "app/startup/initialisation_controller.h"
#include "core/utils/log_utils.h"
#include "engine/app/frame_diary.h"
#include "engine/app/main_loop.h"
#include "engine/scene/expected_pictures.h"
#include "ui/popups/quit_game_popup.h"

namespace Velmora {

REGISTER_COMPONENT(SocialLoginSceneController);

void SocialLoginSceneController::OnStart() {
    m_music->Play(BackgroundMusicDefs::k_welcome);
    m_inputService->OnBackButtonPressedEvent.Add(this, &SocialLoginSceneController::OnBackButtonPressed);
    m_transitionService->OldSceneCoveredEvent.Add(this, [this] {
        if (m_transitionService->IsInFullView()) m_splashCanvas->StayUntilNextScene(*m_menu);
    });
    ShowSplash();
    RefreshVisuals();
    if (!m_flow->IsKillswitchEngaged()) m_flow->Setup(*m_popupManager, false).Forget();
    m_loadingMonitor->LoadEnded(LoadingMonitor::k_gameLoadTime);
    // While the player looks around, home's pictures come.
    engine::ExpectPicturesOf(m_sceneSettings->worldBuilderScene);
}

void SocialLoginSceneController::OnDestroyed() { m_inputService->OnBackButtonPressedEvent.RemoveAll(this); }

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

// --- accounts

void SocialLoginSceneController::RefreshVisuals() {
    const bool isRegistered = m_gmBridge->IsFacebookLinked() || m_gmBridge->IsAppleIDLinked();
    const bool hasChoice = m_flow->AllowDummySIWAflow;
    m_signInButton->SetActive(!m_flow->IsKillswitchEngaged() && (hasChoice || !isRegistered));
    m_signInText->Populate(isRegistered ? "T[SIGN_IN_OPTIONS_TITLE]" : "B[SIGN_IN]");
    m_signInReason->GetObject().SetActive(!isRegistered);
    m_signInReason->Populate("I[SIGN_IN_REWARD_SHORT]", {m_flow->CoinReward()});
}

void SocialLoginSceneController::OnMainSignInButtonPressed() {
    m_optionsButtonController->Close();
    if (m_flow->AllowDummySIWAflow) return LaunchSignInPopup();
    m_flow->LinkToFacebook([this] { OnSocialServiceLinkedEvent(); }, [this] { RefreshVisuals(); },
                           [this] { OnLinkingCancelled(); });
}

void SocialLoginSceneController::LaunchSignInPopup() {
    const auto linked = [this] { OnSocialServiceLinkedEvent(); };
    const auto refresh = [this] { RefreshVisuals(); };
    const auto cancelled = [this] { OnLinkingCancelled(); };
    m_flow->LaunchSignInPopup([=, this] { m_flow->LinkToApple(linked, refresh, cancelled); },
                              [=, this] { m_flow->UnlinkFromApple(refresh, refresh, cancelled); },
                              [=, this] { m_flow->UnlinkFromFacebook(refresh, refresh, cancelled); },
                              [=, this] { m_flow->LinkToFacebook(linked, refresh, cancelled); }, refresh);
}

void SocialLoginSceneController::OnSocialServiceLinkedEvent() {
    m_signalBus->Fire(SignedUpSignal{"login_scene"});
    RefreshVisuals();
}

void SocialLoginSceneController::OnLinkingCancelled() {
    if (m_flow->AllowDummySIWAflow) LaunchSignInPopup();
    else RefreshVisuals();
}

// --- on

void SocialLoginSceneController::OnBackButtonPressed() {
    if (m_optionsButtonController->IsOpen()) m_optionsButtonController->Close();
    else if (m_popupManager->HasNoActivePopup()) QuitGamePopup::Show(*m_popupManager);
}

void SocialLoginSceneController::Launch() {
    engine::FrameDiary::NoteMoment("Play is pressed");
    using Core::Initialisation::InitialisationController;
    const auto& parameters = m_transitionService->SceneParameters;
    if (parameters && parameters->GetParameterOfType<bool>(k_launchedFromSettings)) {
        parameters->SetParameterOfType<bool>(k_launchedFromSettings, false);
        return m_transitionService->StartTransition(
            {.targetScene = m_sceneSettings->worldBuilderScene, .duration = 0.125f, .parameters = parameters});
    }
    constexpr double k_secondsForSteps = 1;
    engine::MainLoop::Hurry(k_secondsForSteps);
    m_taskSequencer->TryComplete(InitialisationController::k_initPhaseSocialLoginComplete);
}

}  // namespace Velmora
