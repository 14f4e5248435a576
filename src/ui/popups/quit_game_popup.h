#pragma once

#include "engine/base/task.h"
#include "ui/popups/generic_popup.h"

namespace Velmora {

// Asks whether the player really wants to leave the game.
class QuitGamePopup : public GenericTwoButtonPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/QuitGamePopup";

    // Opens it, unless it is already on top.
    static void Show(PopupManager& popups);

    void Launch() override;
    // Whoever changes their mind need not aim at a button.
    void OnBackButtonPressed() override {
        if (!IsDismissing()) Dismiss();
    }

protected:
    void OnAwake() override;
    void OnIntroComplete() override { SetIsInteractive(true); }
    void OnBeginDismissing() override { SetIsInteractive(false); }

private:
    void Tell(const std::string& key) { SetupTwoButtonPopup("T[QUIT]", key, "B[QUIT]", "B[KEEP_PLAYING]", true); }
    // The disk may be full.
    engine::Task<> WarnUnlessSaved();

    DESCRIBE(QuitGamePopup, (GenericTwoButtonPopup))
};

}  // namespace Velmora
