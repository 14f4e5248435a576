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
    m_randomTextSelector.emplace(m_tips);
    ShowNextTip();
}

void InitialisationLoadingScreenController::OnDestroyed() {
    if (IStartupProgress* startup = m_startup.Find()) startup->StopFollowing(this);
}

void InitialisationLoadingScreenController::Update() {
    m_timer += engine::Time::Delta();
    if (m_timer > m_timeBetweenMessages) ShowNextTip();
}

// More steps may join on the way; the bar never moves back for them.
void InitialisationLoadingScreenController::UpdateLoadingBar(int completed, int total) {
    if (!m_isStarted || total <= 0 || !m_progressBar) return;
    const float progress = static_cast<float>(completed) / static_cast<float>(total);
    if (progress > m_progressBar->Progress()) m_progressBar->SetProgress(progress);
}

void InitialisationLoadingScreenController::OnSceneReached(const std::string& sceneName) {
    if (std::ranges::find(m_terminationScenes, sceneName) != m_terminationScenes.end()) GetObject().Destroy();
}

void InitialisationLoadingScreenController::ShowNextTip() {
    m_timer = 0;
    if (m_tipText) m_tipText->SetText(m_randomTextSelector->GetNextRandomLocalisedText());
}

}  // namespace Velmora::UI
