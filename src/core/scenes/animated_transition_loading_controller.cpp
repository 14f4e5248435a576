/*
 * Steers the curtains through their animator and leaves the timing to its clips, which call back
 * to raise the events and to note whether the curtains are closed. StartTransition wakes the
 * object, and TransitionComplete puts it to sleep again once the scene is revealed. The loading
 * screen's audio preset is added at the start and removed at the stop, so both calls need the same
 * dispatcher.
 */
#include "core/scenes/animated_transition_loading_controller.h"

namespace Velmora {

REGISTER_COMPONENT(AnimatedTransitionLoadingController);

namespace {

constexpr const char* k_loadingScreenPreset = "LoadingScreen";

}  // namespace

void AnimatedTransitionLoadingController::StartTransition(engine::SpriteRef sprite, AudioDispatcher* audioDispatcher,
                                                          bool pause, bool isClosedAtOnce) {
    GetObject().SetActive(true);
    m_imageSprite = std::move(sprite);
    if (m_image) {
        m_image->GetObject().SetActive(m_imageSprite != nullptr);
        m_image->SetSprite(m_imageSprite);
    }
    if (audioDispatcher) {
        if (!isClosedAtOnce) audioDispatcher->Play("curtain_close");
        audioDispatcher->AddPreset(k_loadingScreenPreset);
    }
    // A pause takes precedence: with both set, only its trigger fires.
    if (pause) m_animator->SetTrigger("DropCurtainsPause");
    else if (isClosedAtOnce) m_animator->SetTrigger("CloseAtOnce");
    m_animator->SetBool("DropCurtains", true);
}

void AnimatedTransitionLoadingController::StartLoading() { m_animator->SetTrigger("StartLoading"); }

void AnimatedTransitionLoadingController::StopTransition(AudioDispatcher* audioDispatcher) {
    if (audioDispatcher) {
        audioDispatcher->Play("curtain_open");
        audioDispatcher->RemovePreset(k_loadingScreenPreset);
    }
    m_animator->SetBool("DropCurtains", false);
}

void AnimatedTransitionLoadingController::StopTransitionImmediately(AudioDispatcher* audioDispatcher) {
    m_animator->SetTrigger("SkipCurtains");
    StopTransition(audioDispatcher);
}

void AnimatedTransitionLoadingController::TransitionComplete() {
    // Switched off before the event, so that a listener may start the next transition without
    // having its curtains switched off afterwards.
    GetObject().SetActive(false);
    OnSceneRevealed.Raise();
}

}  // namespace Velmora
