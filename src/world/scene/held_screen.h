#pragma once

#include "core/popups/abstract_popup_controller.h"
#include "world/scene/world_builder_ui.h"

namespace Velmora {

// Has the home scene's screen for as long as it lives, and gives it back whatever ends its owner, and whoever has taken
// the screen over meanwhile. Several may live at a time.
//
//     const HeldScreen screen(&m_ui, WorldBuilderUIMode::UIHiddenMode);
class HeldScreen {
public:
    using Callback = IWorldBuilderUI::Callback;

    // Nothing happens without an interface. The callbacks are those of PushUIMode.
    HeldScreen(IWorldBuilderUI* ui, WorldBuilderUIMode mode, bool lockCamera = true, bool skipAnimation = false,
               Callback onComplete = {}, Callback onViewsDismissed = {})
        : m_ui(ui) {
        if (ui)
            m_ticket =
                ui->PushUIMode(mode, lockCamera, skipAnimation, std::move(onComplete), std::move(onViewsDismissed));
    }
    ~HeldScreen() { GiveBack(); }
    HeldScreen(const HeldScreen&) = delete;
    HeldScreen& operator=(const HeldScreen&) = delete;

    // Before its life ends.
    void GiveBack() {
        // None when the scene has ended.
        if (IWorldBuilderUI* ui = std::exchange(m_ui, nullptr).Get()) ui->GiveBackUIMode(m_ticket);
    }

    // A popup has the screen until it has closed.
    static void WhileOpen(AbstractPopupController& popup, IWorldBuilderUI& ui, WorldBuilderUIMode mode) {
        popup.OnPopupClosed.Add(&ui, [screen = std::make_shared<HeldScreen>(&ui, mode)] { screen->GiveBack(); });
    }

private:
    engine::Ref<IWorldBuilderUI> m_ui;
    IWorldBuilderUI::Ticket m_ticket = 0;
};

}  // namespace Velmora
