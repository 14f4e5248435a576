/*
 * Writes a localised amount into the label, if there is one, and returns the indicator for chained
 * calls.
 */
#include "ui/items/spending_indicator.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(SpendingIndicator);

SpendingIndicator& SpendingIndicator::Setup(int amount) {
    if (m_amountText) m_amountText->SetText(LocalisationUtils::GetLocalisedDouble(amount));
    return *this;
}

}  // namespace Velmora::UI
