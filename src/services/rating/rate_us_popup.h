/*
 * Declares the popup with its two answers; what a yes leads to is supplied by whoever opens it.
 */
#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"

namespace Velmora {

// Asks whether the player likes the game.
class RateUsPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/RateUsPopup";

    // Set this before the popup is shown; without an action, a yes merely closes it.
    void SetPositiveButtonAction(std::function<void()> action) { m_positiveAction = std::move(action); }

    void PositiveButtonCallback();
    void NegativeButtonCallback();

private:
    std::function<void()> m_positiveAction;
    DESCRIBE(RateUsPopup, (AbstractPopupController), PositiveButtonCallback, NegativeButtonCallback)
};

}  // namespace Velmora
