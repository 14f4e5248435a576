/*
 * Shows and removes the tab with an animation where there is one, and at once where there is none.
 * Either way the caller's callback reports the end.
 */
#include "world/ui/cases/bio_browser_view_controller.h"

namespace Velmora {

REGISTER_COMPONENT(BioBrowserViewController);

void BioBrowserViewController::ShowView(std::function<void()> onViewShown, const TabLaunchParameters&) {
    if (!m_animatedGameComponent) return onViewShown();
    m_animatedGameComponent->TriggerAnimation("Intro", std::move(onViewShown));
}

void BioBrowserViewController::DismissView(bool instant, std::function<void()> onViewDismissed) {
    const engine::Ref<BioBrowserViewController> self = this;
    // The view may be gone before the animation ends, so it is tested first; the callback, if
    // given, runs regardless.
    const auto leave = [self, onViewDismissed = std::move(onViewDismissed)] {
        if (self) self->GetObject().Destroy();
        if (onViewDismissed) onViewDismissed();
    };
    if (instant || !m_animatedGameComponent) return leave();
    m_animatedGameComponent->TriggerAnimation("Exit", leave);
}

void BioBrowserViewController::SetInputEnabled(bool isEnabled) {
    if (m_canvasGroup) m_canvasGroup->SetInteractable(isEnabled);
}

}  // namespace Velmora
