/*
 * Keeps one cover alive for three kinds of need: waiting callbacks, dimming and blocking. A
 * request first drops the state of a lost cover, notes its need and then gets or creates the
 * cover. A withdrawal clears its need and leaves ReviewCover to decide whether the cover goes or
 * merely stops catching taps. A tap reaches OnInput, which runs and empties the waiting callbacks
 * unless input is blocked.
 */
#include "core/popups/screen_covering_service.h"

#include <algorithm>

#include "engine/scene/template.h"

namespace Velmora {

void ScreenCoveringService::ForgetLostCover() {
    // The flag still set beside an empty reference means that the cover went without ReviewCover,
    // which clears both.
    if (!m_hasCover || m_screenCover) return;
    m_hasCover = m_isDimmingScreen = m_isBlockingInput = false;
    m_callbacks.clear();
}

ScreenCoveringController* ScreenCoveringService::GetOrCreateCover() {
    if (!m_screenCover) {
        m_screenCover =
            engine::Instantiate<ScreenCoveringController>(ScreenCoveringController::k_canvasTemplateResource);
        if (m_screenCover) m_screenCover->OnInput.Add(this, &ScreenCoveringService::OnInput);
        m_hasCover = m_screenCover != nullptr;
    }
    return m_screenCover;
}

void ScreenCoveringService::ReviewCover() {
    if (!m_screenCover) return;
    if (IsCoverNeeded()) return m_screenCover->SetShouldCatchInput(m_isBlockingInput || !m_callbacks.empty());
    m_screenCover->OnInput.RemoveAll(this);
    m_screenCover->Destroy();
    m_screenCover = nullptr;
    m_hasCover = false;
}

int ScreenCoveringService::RegisterCallbackOnce(Callback callback) {
    ForgetLostCover();
    m_callbacks.push_back({++m_lastNumber, std::move(callback)});
    if (auto* cover = GetOrCreateCover()) cover->SetShouldCatchInput(true);
    return m_lastNumber;
}

void ScreenCoveringService::UnregisterCallback(int number) {
    std::erase_if(m_callbacks, [number](const WaitingCallback& waiting) { return waiting.number == number; });
    ReviewCover();
}

void ScreenCoveringService::StartBlockingInput() {
    ForgetLostCover();
    m_isBlockingInput = true;
    auto* cover = GetOrCreateCover();
    if (!cover) return;
    cover->SetShouldCatchInput(true);
    // Blocking alone must not darken, but a dimmed screen keeps its alpha.
    if (!m_isDimmingScreen) cover->SetAlpha(0, false);
}

void ScreenCoveringService::StopBlockingInput() {
    m_isBlockingInput = false;
    ReviewCover();
}

void ScreenCoveringService::DimScreen(float alpha) {
    ForgetLostCover();
    m_isDimmingScreen = true;
    auto* cover = GetOrCreateCover();
    if (!cover) return;
    cover->SetAlpha(alpha, true);
    ReviewCover();
}

void ScreenCoveringService::UnDimScreen() {
    if (!m_screenCover || !m_isDimmingScreen) return;
    m_isDimmingScreen = false;
    // Without another need ReviewCover destroys the cover, and Destroy does the fading itself.
    if (IsCoverNeeded()) m_screenCover->SetAlpha(0, true);
    ReviewCover();
}

void ScreenCoveringService::OnInput() {
    if (m_isBlockingInput) return;
    // The list is emptied before the callbacks run, so one registered by a callback waits for the
    // next tap.
    for (const WaitingCallback& waiting : std::exchange(m_callbacks, {})) waiting.callback();
    ReviewCover();
}

}  // namespace Velmora
