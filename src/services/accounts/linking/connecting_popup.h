#pragma once

#include "core/popups/abstract_popup_controller.h"

namespace Velmora {

// Asks for patience while the game speaks with a network and the backend.
class ConnectingPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/ConnectingPopup";

    bool IsClosableByUser() const override { return false; }
    DESCRIBE(ConnectingPopup, (AbstractPopupController))
};

}  // namespace Velmora
