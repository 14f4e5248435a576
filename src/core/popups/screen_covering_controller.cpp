/*
 * Lets the cover report taps on its button and, while input is caught, the back key through the
 * same event, OnInput. Whether input is caught is read back from the dimming image, so no separate
 * flag is kept. Fades run as one coroutine at a time, and Destroy hangs the removal of the object
 * on the end of such a fade.
 */
#include "core/popups/screen_covering_controller.h"

#include "autotest/hooks/game_hooks.h"
#include "core/input/input_service.h"

namespace Velmora {

REGISTER_COMPONENT(ScreenCoveringController);

void ScreenCoveringController::OnCreated() {
    LET_TESTS_CALL(this);
    if (!m_inputService) return;
    m_inputService->OnBackButtonPressedEvent.Add(this, [this] {
        if (ShouldCatchInput()) OnInput.Raise();
    });
}

void ScreenCoveringController::OnDestroyed() {
    if (m_inputService) m_inputService->OnBackButtonPressedEvent.RemoveAll(this);
}

void ScreenCoveringController::SetShouldCatchInput(bool shouldCatch) {
    if (m_invisibleButton) m_invisibleButton->SetEnabled(shouldCatch);
    if (m_dimmingImage) m_dimmingImage->SetTakesTouches(shouldCatch);
}

void ScreenCoveringController::SetAlpha(float alpha, bool shouldAnimate, std::function<void()> onComplete) {
    m_alphaChangeCoroutine.Stop();
    // Starting from the present alpha avoids a jump when a fade is cut short.
    m_alphaChangeCoroutine =
        StartRoutine(Fade(Alpha(), alpha, shouldAnimate ? m_alphaChangeTime : 0, std::move(onComplete)));
}

engine::Routine ScreenCoveringController::Fade(float from, float to, float time, std::function<void()> onComplete) {
    // A time of 0 skips the loop, so nothing is divided by 0 and the target is set below.
    for (float t = 0; t < time; t += engine::Time::Delta()) {
        if (m_dimmingImage) m_dimmingImage->SetAlpha(engine::Lerp(from, to, t / time));
        co_await engine::NextFrame();
    }
    if (m_dimmingImage) m_dimmingImage->SetAlpha(to);
    if (onComplete) onComplete();
}

void ScreenCoveringController::Destroy() {
    if (Alpha() <= 0) return GetObject().Destroy();
    // Taps pass through already while the cover fades out.
    SetShouldCatchInput(false);
    SetAlpha(0, true, [this] { GetObject().Destroy(); });
}

}  // namespace Velmora
