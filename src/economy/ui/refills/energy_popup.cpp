/*
 * Draws the energy popup's amount as a bar and as text. With 30 of 20 the bar is just full while
 * the text says 30 / 20.
 */
#include "economy/ui/refills/energy_popup.h"

#include <algorithm>

#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(EnergyPopup);

void EnergyPopup::ShowAmount(float amount) {
    const int most = m_energyController->GetItemSoftMax();
    // At least 1, so that a soft maximum of 0 doesn't divide by zero.
    m_bar->SetValue(std::min(1.0f, amount / static_cast<float>(std::max(1, most))));
    m_energyCount->SetText(LocalisationUtils::GetLocalisedDouble(static_cast<int>(amount)) + " / " +
                           LocalisationUtils::GetLocalisedDouble(most));
}

}  // namespace Velmora
