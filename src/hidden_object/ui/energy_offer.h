#pragma once

#include <functional>

#include "core/popups/popup_manager.h"

namespace Velmora::HiddenObject {

// Offers new energy to a player who has none left for another replay. Whoever sells energy binds it; without it the
// player is only told to come back later.
class IEnergyOffer {
public:
    enum class Outcome { Closed, Refilled, WentElsewhere };
    virtual ~IEnergyOffer() = default;
    virtual void Show(PopupManager& popups, std::function<void(Outcome)> onClosed) = 0;
};

}  // namespace Velmora::HiddenObject
