#pragma once

#include "economy/resources/cumulative_resource_controller.h"
#include "economy/ui/refills/refill_popup.h"
#include "hidden_object/ui/energy_offer.h"

namespace Velmora::HiddenObject {

// Sells energy to who wants another replay, or leads him to a level meanwhile if he has a heart for it.
class EnergyPopupOffer : public IEnergyOffer, public IWaitingPastime {
public:
    explicit EnergyPopupOffer(PlayerLivesController& lives) : m_lives(lives) {}

    void Show(PopupManager& popups, std::function<void(Outcome)> onClosed) override;

    const UI::CrossFeaturePanelModel* FindPastime(const std::string& missingItem) const override;
    // Whoever asked for energy learns of the choice, and leaves the scene.
    void GoToPastime(const std::string& /*missingItem*/) override {}

private:
    PlayerLivesController& m_lives;
    UI::CrossFeaturePanelModel m_nextLevel{"T[MEANWHILE]", "L[NEXT_LEVEL]", "I[MEANWHILE]", {}, {}};
};

}  // namespace Velmora::HiddenObject
