/*
 * Asks before the game is left, and changes the question if a coroutine finds that storing has
 * failed.
 */
#include "ui/popups/quit_game_popup.h"

#include "core/popups/popup_manager.h"
#include "engine/app/main_loop.h"
#include "engine/base/storage/player_files.h"
#include "engine/scene/scene.h"

namespace Velmora {

REGISTER_COMPONENT(QuitGamePopup);

void QuitGamePopup::Show(PopupManager& popups) {
    // Looks at the current popup alone; one that lies deeper does not prevent a second.
    if (dynamic_cast<QuitGamePopup*>(popups.CurrentPopup())) return;
    popups.Push<QuitGamePopup>();
}

void QuitGamePopup::OnAwake() {
    SetIsInteractive(false);
    Tell("I[QUIT_GAME_POP_UP]");
    WarnUnlessSaved().Forget();
    SetPrimaryButtonAction([] { engine::MainLoop::Quit(); });
    // Tell() switches off closing by button, so this action must dismiss the popup itself.
    SetSecondaryButtonAction([this] { Dismiss(); });
    HideCloseButton();
    SetIsClosableByUser(true);
}

engine::Task<> QuitGamePopup::WarnUnlessSaved() {
    const engine::Ref<QuitGamePopup> self(this);
    const auto storing = engine::PlayerFiles::WhenStored();
    const bool isSaved = co_await storing;
    // The popup may be gone after the wait, hence the check of the reference.
    if (self && !isSaved) self->Tell("I[QUIT_NOT_SAVED]");
}

void QuitGamePopup::Launch() {
    GenericTwoButtonPopup::Launch();
    SetIsInteractive(false);
}

}  // namespace Velmora
