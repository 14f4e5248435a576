/*
 * Takes the player through the consent question at the start and then lets the start go on.
 * GdprService runs the question, while its events are gathered in m_feedback. Each way out leads
 * to OnAccepted, which queues the report and completes the consent phase; that includes a missing
 * popup manager and a failed flow.
 */
#include "app/scenes/gdpr_scene_controller.h"

#include "app/startup/initialisation_controller.h"
#include "autotest/hooks/game_hooks.h"
#include "core/utils/log_utils.h"
#include "services/consent/gdpr_popup_shown_signal.h"
#include "services/consent/terms_of_service_popup.h"
#include "ui/popups/quit_game_popup.h"

namespace Velmora {

REGISTER_COMPONENT(GdprSceneController);

void GdprSceneController::OnStart() {
    LET_TESTS_CALL(this);
    m_music->Play(BackgroundMusicDefs::k_welcome);
    m_inputService->OnBackButtonPressedEvent.Add(this, &GdprSceneController::OnBackButtonPressed);
    // Nothing can be asked without a popup manager. The feedback is then reported as it stands,
    // since nothing has been counted yet.
    if (!m_popupManager) return OnAccepted();
    // The three listeners are added before the flow starts, so that nothing it raises is missed.
    m_gdprService->OnTOSOpened.Add(this, [this] { ++m_feedback.TOSOpenedCounter; });
    m_gdprService->OnPPOpened.Add(this, [this] { ++m_feedback.PPOpenedCounter; });
    m_gdprService->OnTosConsentTypeSet.Add(this, [this](ConsentType type) { m_feedback.GivenConsentType = type; });
    // Both callbacks hold a reference that they check first, because the controller may be gone by
    // the time they run.
    m_gdprService->ProcessTermsAndPrivacyState(
        *m_popupManager,
        [self = engine::Ref(this)] {
            if (self) self->OnAccepted();
        },
        [self = engine::Ref(this)](const std::exception& error) {
            // Nobody could ever accept what can't be shown, so the game asks again at the next start.
            LogUtils::ExceptionLog(error, "The consent flow");
            if (self) self->OnAccepted();
        });
}

void GdprSceneController::OnAccept() {
    // Another popup may lie on top, or none at all; the cast then gives null and nothing is
    // accepted.
    auto* question = dynamic_cast<TermsOfServicePopup*>(m_popupManager->CurrentPopup());
    if (question) question->OnAcceptPressed();
}

void GdprSceneController::OnAccepted() {
    // The question is over, so the back button no longer offers to quit from here.
    m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
    m_loadingMonitor->ResumeLoad(LoadingMonitor::k_gameLoadTime);
    // Told once there is somebody to listen.
    m_taskSequencer->Add("GdprAnalyticsLog",
                         [bus = &*m_signalBus, feedback = m_feedback]() -> engine::Task<> {
                             // Uses the copy of the feedback taken when the task was added, so the
                             // controller isn't needed any more.
                             bus->Fire(Core::Analytics::Signals::GdprPopupShownSignal{"gdpr_scene", feedback});
                             co_return;
                         },
                         {"Signals"});
    m_taskSequencer->TryComplete(Core::Initialisation::InitialisationController::k_initPhaseGdprConfirmComplete);
}

// With one popup stacked, the question itself, the back button offers to quit; with two or more
// nothing is opened here.
void GdprSceneController::OnBackButtonPressed() {
    // Whoever reads the terms only closes them.
    if (m_popupManager->GetNumPopupsStacked() < 2) QuitGamePopup::Show(*m_popupManager);
}

}  // namespace Velmora
