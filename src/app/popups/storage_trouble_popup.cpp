/*
 * Chooses the texts and the primary button's action from the file and its state. The secondary
 * button always tries again.
 */
#include "app/popups/storage_trouble_popup.h"

#include "engine/app/main_loop.h"

namespace Velmora {

REGISTER_COMPONENT(StorageTroublePopup);

void StorageTroublePopup::Setup(IStorageMessages::File file, engine::FileState state, std::function<void()> onTryAgain,
                                std::function<void()> onBeginAnew) {
    // The player has to answer with one of the two buttons, so every other way out is closed.
    SetIsClosableByUser(false);
    HideCloseButton();
    const bool isDamaged = state == engine::FileState::Damaged;
    // Tested before the general damaged case, which would otherwise take damaged goods too.
    if (isDamaged && file == IStorageMessages::File::Goods)
        SetupTwoButtonPopup("T[GOODS_DAMAGED]", "I[GOODS_DAMAGED]", "B[CONTINUE]", "B[RETRY]");
    else if (isDamaged) SetupTwoButtonPopup("T[SAVE_DAMAGED]", "I[SAVE_DAMAGED]", "B[BEGIN_ANEW]", "B[RETRY]");
    else if (state == engine::FileState::TooNew)
        SetupTwoButtonPopup("T[UPDATE]", "I[SAVE_TOO_NEW]", "B[QUIT]", "B[RETRY]");
    else SetupTwoButtonPopup("T[SAVE_UNREADABLE]", "I[SAVE_UNREADABLE]", "B[QUIT]", "B[RETRY]");
    // Only damage leads to onBeginAnew, for goods behind "Continue". In any other state the
    // primary button quits and the callback is not used.
    if (isDamaged) SetPrimaryButtonAction(std::move(onBeginAnew));
    else SetPrimaryButtonAction([] { engine::MainLoop::Quit(); });
    SetSecondaryButtonAction(std::move(onTryAgain));
}

}  // namespace Velmora
