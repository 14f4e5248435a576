#include "events/league/zeve_small_popups.h"

#include "events/league/zeve_world_builder_ui_controller.h"

namespace Velmora {

REGISTER_COMPONENT(ZeVEInfoPopup);
REGISTER_COMPONENT(ZeVEEndOfMatchContentPopup);

void ZeVEInfoPopup::BeginDismissing() {
    // Not when the scene ends with all its popups.
    if (!GetObject().IsDestroyed()) m_ui->LaunchMainPopup("");
    AbstractPopupController::BeginDismissing();
}

void ZeVEEndOfMatchContentPopup::OnGoToZeVEEventButtonPressed() {
    if (IsDismissing()) return;
    SetConsumeContext("launch_zeve_popup");
    m_ui->LaunchMainPopup("");
    Dismiss();
}

}  // namespace Velmora
