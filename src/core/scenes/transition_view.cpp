/*
 * Fades a sheet over the old scene and off the new one. StartHideCurrent and StartRevealNext each
 * set up a fade through Begin; Update counts its time down, and at the end moves the state on and
 * runs the callback once. Between the two the view waits in WaitingOnLoad with the sheet opaque,
 * until StartRevealNext is called.
 */
#include "core/scenes/transition_view.h"

#include <algorithm>

#include "engine/scene/template.h"

namespace Velmora {

REGISTER_COMPONENT(TransitionCanvas);
REGISTER_COMPONENT(TransitionView);

void TransitionCanvas::UseBlackBacking(bool use) {
    if (Backing) Backing->SetColor(use ? engine::Color{0, 0, 0, 1} : engine::Color::k_white);
}

void TransitionCanvas::SetOpacity(float opacity) {
    if (CanvasGroup) CanvasGroup->SetAlpha(opacity);
}

void TransitionView::OnCreated() {
    m_transitionCanvas = engine::Instantiate<TransitionCanvas>(k_templatePath, &GetObject());
    ShowCanvas(false);
}

void TransitionView::ShowCanvas(bool isShown) {
    if (m_transitionCanvas) m_transitionCanvas->GetObject().SetActive(isShown);
}

void TransitionView::StartHideCurrent(float duration, Callback onCurrentHidden, bool useBlackTransition) {
    if (m_transitionCanvas) m_transitionCanvas->UseBlackBacking(useBlackTransition);
    Begin(TransitionState::HideCurrent, duration, std::move(onCurrentHidden));
    // Shown only after Begin has set the opacity to 0, so no full sheet flashes up. Without a
    // duration it stays hidden and the callback comes in the next active Update.
    if (duration > 0) ShowCanvas(true);
}

void TransitionView::StartRevealNext(float duration, Callback onNextRevealed) {
    Begin(TransitionState::RevealNext, duration, std::move(onNextRevealed));
}

void TransitionView::Begin(TransitionState state, float duration, Callback callback) {
    m_duration = m_remainingTime = duration;
    m_transitionState = state;
    m_onDone = std::move(callback);
    UpdateView();
}

void TransitionView::Update() {
    // While the next scene loads the sheet stays as it is.
    if (!IsActivelyTransitioning()) return;
    m_remainingTime -= engine::Time::Delta();
    UpdateView();
    if (m_remainingTime > 0 || !m_onDone) return;
    if (m_transitionState == TransitionState::RevealNext) {
        m_transitionState = TransitionState::NotTransitioning;
        ShowCanvas(false);
    } else {
        m_transitionState = TransitionState::WaitingOnLoad;
    }
    // The state is set and the callback taken out before it runs, because it may start the next
    // fade. Clearing m_onDone afterwards would lose that fade's callback.
    std::exchange(m_onDone, {})();
}

void TransitionView::UpdateView() {
    if (!m_transitionCanvas) return;
    // With 0.25 seconds in all and 0.1 left, progress is 0.6: a hiding sheet has opacity 0.6, a
    // revealing one 0.4. The last frame may take the rest below 0, hence the clamp; a duration of
    // 0 counts as finished and isn't divided by.
    const float progress = m_duration > 0 ? engine::Clamp01(1 - m_remainingTime / m_duration) : 1;
    m_transitionCanvas->SetOpacity(m_transitionState == TransitionState::HideCurrent ? progress : 1 - progress);
}

}  // namespace Velmora
