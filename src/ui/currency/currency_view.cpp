/*
 * Keeps the number apart from its text, so that a change of language can write it again without a
 * new total. SetCurrency and the locale event both end in SetLocalisedNumbering, which derived
 * counters may override.
 */
#include "ui/currency/currency_view.h"

#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(CurrencyView);

void CurrencyView::OnCreated() {
    UIAnimatedGameComponent::OnCreated();
    LocalisationUtils::SubscribeLocaleChangedEvent(this, &CurrencyView::SetLocalisedNumbering);
}

void CurrencyView::SetCurrency(int newTotal) {
    m_totalCurrency = newTotal;
    SetLocalisedNumbering();
}

void CurrencyView::SetLocalisedNumbering() {
    if (totalCurrencyLabel) totalCurrencyLabel->SetText(LocalisationUtils::GetLocalisedDouble(m_totalCurrency));
}

void CurrencyView::SetOptionalInteractionState(bool isEnabled, AnimationCallback onAnimationComplete,
                                               bool forceAnimation) {
    if (isEnabled == m_interactionEnabled && !forceAnimation) return;
    // Stored even without a button, so IsInteractionEnabled still answers; the callback is then
    // dropped. The flag starts true, so a first call with true does nothing unless forced.
    m_interactionEnabled = isEnabled;
    if (!m_optionalContextualButton) return;
    if (isEnabled) m_optionalContextualButton->Present(std::move(onAnimationComplete), forceAnimation);
    else m_optionalContextualButton->Dismiss(std::move(onAnimationComplete));
}

void CurrencyView::SetIconSprite(const engine::SpriteRef& sprite) {
    if (m_iconImg) m_iconImg->SetSprite(sprite);
}

}  // namespace Velmora::UI
