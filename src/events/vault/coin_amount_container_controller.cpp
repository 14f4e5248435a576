/*
 * Switches the three looks of a coin mark on and off; Hidden matches none of them, so all go dark
 * while the numbers are still written.
 */
#include "events/vault/coin_amount_container_controller.h"

#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(CoinAmountContainerController);

void CoinAmountContainerController::Show(int coins, VisualState state) {
    m_normalView->SetActive(state == VisualState::Normal);
    m_nextView->SetActive(state == VisualState::Next);
    m_tick->SetActive(state == VisualState::Reached);
    for (const auto& number : m_numbers) number->SetText(LocalisationUtils::GetLocalisedDouble(coins));
}

}  // namespace Velmora
