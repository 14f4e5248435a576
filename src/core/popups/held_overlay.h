#pragma once

#include "core/popups/popup_manager.h"

namespace Velmora {

// Keeps the sheet behind the popups dark or light for as long as it lives, where what is open now would have it
// otherwise: a popup that shows the world is light, a banner without a popup is dark. What opens over it is dark again.
//
//     const HeldOverlay light(m_popupManager, OverlayLook::Light);
class HeldOverlay {
public:
    HeldOverlay(PopupManager& popups, OverlayLook look) : m_popups(&popups), m_ticket(popups.HoldOverlay(look)) {}
    ~HeldOverlay() {
        // None when the scene has ended.
        if (m_popups) m_popups->GiveBackOverlay(m_ticket);
    }
    HeldOverlay(const HeldOverlay&) = delete;
    HeldOverlay& operator=(const HeldOverlay&) = delete;

private:
    engine::Ref<PopupManager> m_popups;
    int m_ticket;
};

}  // namespace Velmora
