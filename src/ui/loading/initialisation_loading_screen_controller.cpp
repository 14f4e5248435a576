/*
 * Runs the start-up screen: reports of progress fill the bar, time changes the tips, and a scene
 * change either ends the screen or brings it into sight. OnCreated ties it to the start-up and the
 * transitions, and Update counts down to the moment it is seen. To be hidden is an alpha of 0, so
 * the timers run on meanwhile.
 */
#include "ui/loading/initialisation_loading_screen_controller.h"

#include <algorithm>

#include "engine/scene/object.h"

namespace Velmora::UI {

REGISTER_COMPONENT(InitialisationLoadingScreenController);

void InitialisationLoadingScreenController::OnCreated() {
    GetObject().KeepAcrossScenes();
    m_startup->Follow(this, [this](int completed, int total) { UpdateLoadingBar(completed, total); });
    m_startup->StartedEvent().Add(this, [this] { m_isStarted = true; });
    m_transitionService->TransitionRevealBeginning.Add(this, &InitialisationLoadingScreenController::OnSceneReached);
    // Must be there before the first tip, which is read from it.
    m_randomTextSelector.emplace(m_tips);
    ShowNextTip();
    // When the game begins again, this is what the curtains open on.
    SetVisible(m_timeUntilShown <= 0 || !m_transitionService->CurrentSceneName().empty());
}

void InitialisationLoadingScreenController::SetVisible(bool isVisible) {
    // Ends the countdown in Update, which would otherwise show the screen a second time.
    if (isVisible) m_timeUntilShown = 0;
    if (m_group) m_group->SetAlpha(isVisible ? 1 : 0);
    m_transitionService->SetIsScreenEmpty(!isVisible);
}

void InitialisationLoadingScreenController::OnDestroyed() {
    if (IStartupProgress* startup = m_startup.Find()) startup->StopFollowing(this);
}

void InitialisationLoadingScreenController::Update() {
    // Goes by unscaled time, so a slowed or halted game clock does not delay the screen as it does
    // the tips.
    if (m_timeUntilShown > 0 && (m_timeUntilShown -= engine::Time::UnscaledDelta()) <= 0) SetVisible(true);
    m_timer += engine::Time::Delta();
    if (m_timer > m_timeBetweenMessages) ShowNextTip();
}

// More steps may join on the way; the bar never moves back for them.
void InitialisationLoadingScreenController::UpdateLoadingBar(int completed, int total) {
    if (!m_isStarted || total <= 0 || !m_progressBar) return;
    const float progress = static_cast<float>(completed) / static_cast<float>(total);
    // At 3 of 4 the bar stands at 0.75; should the total grow to 6, it waits there until 5 of 6.
    if (progress > m_progressBar->Progress()) m_progressBar->SetProgress(progress);
}

void InitialisationLoadingScreenController::OnSceneReached(const std::string& sceneName) {
    if (std::ranges::find(m_terminationScenes, sceneName) != m_terminationScenes.end()) return GetObject().Destroy();
    // It is what lies behind a scene that only asks something.
    SetVisible(true);
}

void InitialisationLoadingScreenController::ShowNextTip() {
    m_timer = 0;
    if (m_tipText) m_tipText->SetText(m_randomTextSelector->GetNextRandomLocalisedText());
}

}  // namespace Velmora::UI
