/*
 * Plays a banner from its trigger to the player's click, then takes it away. ShowHerald puts the
 * current popup out of sight and holds the sheet dark; HideHerald gives both back. Init has to run
 * first, as it finds the animator and passes clicks on to OnAccept.
 */
#include "core/popups/base_herald_controller.h"

namespace Velmora {

REGISTER_COMPONENT(BaseHeraldController);

void BaseHeraldController::Init() {
    m_animatedGameComponent = Get<AnimatedGameComponent>();
    if (!AcceptButton) return;
    AcceptButton->ClickEvent().Add(this, [this] {
        if (OnAccept) OnAccept();
    });
}

void BaseHeraldController::SetText(const std::string& text) {
    if (HeraldText) HeraldText->SetText(text);
}

engine::Routine BaseHeraldController::PlayHeraldRoutine() {
    co_await ShowHerald();
    co_await HideHerald();
}

engine::Routine BaseHeraldController::ShowHerald() {
    // Shared by the click handler and the wait below, so it lives as long as either of them.
    const auto isAccepted = std::make_shared<bool>(false);
    OnAccept = [isAccepted] { *isAccepted = true; };
    m_putAway = m_popupManager->CurrentPopup();
    if (m_putAway) m_putAway->Hide();
    m_darkness.emplace(*m_popupManager, OverlayLook::Dark);
    m_animatedGameComponent->TriggerAnimation("Play");
    const auto untilAccepted = engine::Until([isAccepted] { return *isAccepted; });
    co_await untilAccepted;
}

engine::Routine BaseHeraldController::HideHerald() {
    OnAccept = nullptr;
    AbstractPopupController* popup = m_popupManager->CurrentPopup();
    // A popup that has closed or been covered meanwhile isn't called back.
    if (popup && popup == m_putAway.Get() && !popup->IsDismissing()) popup->Show();
    m_darkness.reset();
    co_await m_animatedGameComponent->TriggerAndWaitForAnimation("Exit");
}

}  // namespace Velmora
