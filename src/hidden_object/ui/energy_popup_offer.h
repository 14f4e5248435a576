#pragma once

#include "hidden_object/ui/energy_offer.h"

namespace Velmora::HiddenObject {

// Sells energy to who wants another replay, and tells when he has chosen to do something else meanwhile.
class EnergyPopupOffer : public IEnergyOffer {
public:
    void Show(PopupManager& popups, std::function<void(Outcome)> onClosed) override;
};

}  // namespace Velmora::HiddenObject
