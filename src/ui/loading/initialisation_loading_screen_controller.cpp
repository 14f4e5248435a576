#include "ui/loading/initialisation_loading_screen_controller.h"

#include <algorithm>

#include "engine/base/random.h"
#include "engine/scene/object.h"

namespace Velmora::UI {

REGISTER_COMPONENT(InitialisationLoadingScreenController);

namespace {

// How much of the way to its target the bar glides in a second.
constexpr float k_glide = 8;

}  // namespace

void InitialisationLoadingScreenController::OnCreated() {
    GetObject().KeepAcrossScenes();
    m_startup->Follow(this, [this](int completed, int total) { UpdateLoadingBar(completed, total); });
    m_startup->StartedEvent().Add(this, [this] { m_isStarted = true; });
    m_transitionService->TransitionRevealBeginning.Add(this, &InitialisationLoadingScreenController::OnSceneReached);
    if (m_progressBar) m_progressBar->SetValue(0);
    ShowNextTip();
}

void InitialisationLoadingScreenController::OnDestroyed() {
    if (IStartupProgress* startup = m_startup.Find()) startup->StopFollowing(this);
}

void InitialisationLoadingScreenController::Update() {
    m_timer += engine::Time::Delta();
    if (m_timer > m_timeBetweenMessages) ShowNextTip();
    m_shown += (m_target - m_shown) * std::min(1.0f, engine::Time::Delta() * k_glide);
    if (m_progressBar) m_progressBar->SetValue(m_shown);
}

// More steps may join on the way; the bar never moves back for them.
void InitialisationLoadingScreenController::UpdateLoadingBar(int completed, int total) {
    if (!m_isStarted || total <= 0) return;
    m_target = std::max(m_target, static_cast<float>(completed) / static_cast<float>(total));
}

void InitialisationLoadingScreenController::OnSceneReached(const std::string& sceneName) {
    if (std::find(m_terminationScenes.begin(), m_terminationScenes.end(), sceneName) != m_terminationScenes.end()) GetObject().Destroy();
}

void InitialisationLoadingScreenController::ShowNextTip() {
    m_timer = 0;
    if (m_tips.empty() || !m_tipText) return;
    // Never the same one twice in a row.
    const auto step = m_tips.size() > 1 ? 1 + engine::Random::Range(0, static_cast<int>(m_tips.size()) - 1) : 0;
    m_lastTip = (m_lastTip + static_cast<std::size_t>(step)) % m_tips.size();
    m_tipText->Populate(m_tips[m_lastTip]);
}

}  // namespace Velmora::UI
