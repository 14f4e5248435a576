#pragma once

#include "analytics/loading_monitor.h"
#include "app/scenes/social_login_feature_advert_controller.h"
#include "app/scenes/splash_canvas.h"
#include "app/startup/task_sequencer.h"
#include "content/content_abstraction_system.h"
#include "core/audio/background_music_dispatcher.h"
#include "core/input/input_service.h"
#include "core/scenes/scene_settings.h"
#include "core/scenes/transition_service.h"
#include "services/records/customer_support.h"
#include "services/records/splash_style_provider.h"
#include "ui/controls/panels.h"

namespace Velmora {

// The title: the start-up waits here until the player presses Play. Meanwhile he may link an account, and the game
// begins with the progress that belongs to it.
class SocialLoginSceneController : public engine::Component {
public:
    // A parameter for this scene: the game was running already, and goes on at home.
    static constexpr const char* k_launchedFromSettings = "SocialLogin_LaunchedFromSettings";

    void Launch();
    void OnFAQButtonPressed() { m_support->ShowFAQs(*m_popupManager); }
    // What the menu's clip calls.
    void OnIntroHasPlayed() { m_invitation->BeginAdvertIntro(); }

protected:
    void OnStart() override;
    void OnDestroyed() override;

private:
    void ShowSplash();
    void OnBackButtonPressed();

    engine::Ref<PopupManager> m_popupManager;
    engine::Ref<SplashCanvas> m_splashCanvas;
    engine::Ref<engine::Object> m_menu;
    engine::Ref<UI::AccordionController> m_optionsButtonController;
    engine::Ref<SocialLoginFeatureAdvertController> m_invitation;

    engine::Inject<SplashStyleProvider> m_splashStyles;
    engine::Inject<Content::ContentAbstractionSystem> m_contentAbstractionSystem;
    engine::Inject<Core::Initialisation::TaskSequencer> m_taskSequencer;
    engine::Inject<TransitionService> m_transitionService;
    engine::Inject<LoadingMonitor> m_loadingMonitor;
    engine::Inject<InputService> m_inputService;
    engine::Inject<BackgroundMusicDispatcher> m_music;
    engine::Inject<SceneSettings> m_sceneSettings;
    engine::Inject<ICustomerSupport> m_support;
    DESCRIBE(SocialLoginSceneController, (engine::Component), m_popupManager, m_splashCanvas, m_menu,
             m_optionsButtonController, m_invitation, Launch, OnFAQButtonPressed, OnIntroHasPlayed)
};

}  // namespace Velmora
