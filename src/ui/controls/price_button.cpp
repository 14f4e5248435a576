/*
 * Writes the price as localised text and picks the sprite by affordability; the button stays
 * clickable as far as this code goes.
 */
#include "ui/controls/price_button.h"

#include "engine/ui/image.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(PriceButton);

void PriceButton::Show(int price, bool isAffordable) {
    m_label->SetText(LocalisationUtils::GetLocalisedDouble(price));
    Get<engine::Image>()->SetSprite(isAffordable ? m_affordable : m_tooDear);
}

}  // namespace Velmora::UI
