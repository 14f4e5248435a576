#pragma once

#include "ui/popups/generic_popup.h"

namespace Velmora {

// Tells the player that something needs a connection, and that he can play on without one.
//
//     m_popupManager->Push<NoInternetConnectionPopup>();
class NoInternetConnectionPopup : public GenericPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/NoInternetPopup";

protected:
    void OnAwake() override { Populate("T[OFFLINE]", "S[OFFLINE]", "B[OK]"); }
    DESCRIBE(NoInternetConnectionPopup, (GenericPopup))
};

}  // namespace Velmora
