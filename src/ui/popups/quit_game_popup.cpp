#include "ui/popups/quit_game_popup.h"

#include "core/popups/popup_manager.h"
#include "engine/app/main_loop.h"
#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(QuitGamePopup);

void QuitGamePopup::Show(PopupManager& popups) {
    if (dynamic_cast<QuitGamePopup*>(popups.CurrentPopup())) return;
    popups.Push<QuitGamePopup>();
}

void QuitGamePopup::OnAwake() {
    SetIsInteractive(false);
    SetupTwoButtonPopup("T[QUIT]", "I[QUIT_GAME_POP_UP]", "B[QUIT]", "B[KEEP_PLAYING]", true);
    SetPrimaryButtonAction([] { engine::MainLoop::Quit(); });
    SetSecondaryButtonAction([this] { Dismiss(); });
    HideCloseButton();
    SetIsClosableByUser(true);
}

void QuitGamePopup::Launch() {
    GenericTwoButtonPopup::Launch();
    SetIsInteractive(false);
}

}  // namespace Velmora
