/*
 * Shows a product's name and price and passes the player's choice to the callback from Setup, at
 * most once.
 */
#include "store/purchase/practice/practice_purchase_popup.h"

namespace Velmora {

REGISTER_COMPONENT(PracticePurchasePopup);

void PracticePurchasePopup::Setup(const std::string& titleKey, const std::string& price,
                                  std::function<void(bool)> answer) {
    m_name->Populate(titleKey);
    m_price->SetText(price);
    m_answer = std::move(answer);
}

void PracticePurchasePopup::OnBuyPressed() {
    PlaySound("ui_select");
    // The yes has to come before Dismiss: the closing hooks answer no, and only the first answer
    // finds m_answer still set.
    Answer(true);
    Dismiss();
}

void PracticePurchasePopup::Answer(bool wantsIt) {
    if (const auto answer = std::exchange(m_answer, nullptr)) answer(wantsIt);
}

}  // namespace Velmora
