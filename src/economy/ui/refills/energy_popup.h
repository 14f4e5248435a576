#pragma once

#include "economy/ui/refills/refill_popup.h"
#include "engine/ui/progress_bar.h"

namespace Velmora {

// All about energy, which playing hidden-object scenes again costs.
class EnergyPopup : public RefillPopup {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/EnergyPopup";

protected:
    CumulativeResourceController& Resource() const override { return *m_energyController; }
    void ShowAmount(float amount) override;
    // However much was missing, it is one refill.
    ItemInformation BoughtRefill(int /*amount*/) const override { return {"energy_refill", 1}; }

private:
    engine::Ref<engine::ProgressBar> m_bar;
    engine::Ref<UI::LocalisedText> m_energyCount;
    engine::Inject<EnergyController> m_energyController;
    DESCRIBE(EnergyPopup, (RefillPopup), m_bar, m_energyCount)
};

}  // namespace Velmora
