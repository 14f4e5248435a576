#include "events/league/zeve_small_popups.h"

#include "events/league/zeve_world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(ZeVEInfoPopup);
REGISTER_COMPONENT(ZeVEEndOfMatchContentPopup);

void ZeVEInfoPopup::BeginDismissing() {
    // Not when the scene ends with all its popups. Testers open it away from home, too.
    auto* ui = m_ui.Find();
    if (ui && !GetObject().IsDestroyed()) ui->LaunchMainPopup("");
    AbstractPopupController::BeginDismissing();
}

void ZeVEEndOfMatchContentPopup::OnGoToZeVEEventButtonPressed() {
    if (IsDismissing()) return;
    SetConsumeContext("launch_zeve_popup");
    if (auto* ui = m_ui.Find()) ui->LaunchMainPopup("");  // testers open it away from home, too
    Dismiss();
}

}  // namespace Velmora
