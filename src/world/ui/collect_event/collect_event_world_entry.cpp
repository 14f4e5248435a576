/*
 * Fills an entry for an item that an event sells: title, picture, price and whether it is bought.
 * RefreshVisuals ends in SetPurchaseState, which alone decides between price, purchased mark and
 * effect.
 */
#include "world/ui/collect_event/collect_event_world_entry.h"

#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(CollectEventWorldEntry);

void CollectEventWorldEntry::RefreshVisuals(const std::string& titleKey, const engine::SpriteRef& picture,
                                            const std::string& currencyID, int cost, bool isPurchased,
                                            bool isAffordable) {
    // An empty title or missing picture leaves what the entry already shows.
    if (m_titleLabel && !titleKey.empty()) m_titleLabel->Populate(titleKey);
    if (m_contentImage && picture) m_contentImage->SetSprite(picture);
    if (m_currencyImage) m_currencyImage->SetSprite(m_storeIconProvider->GetSprite(currencyID));
    if (m_costLabel) m_costLabel->SetText(LocalisationUtils::GetLocalisedDouble(cost));
    SetPurchaseState(isPurchased, isAffordable);
}

void CollectEventWorldEntry::SetPurchaseState(bool isPurchased, bool isAffordable) const {
    if (m_costCanvasGroup) m_costCanvasGroup->SetAlpha(isPurchased ? 0 : 1);
    if (m_purchasedImage) m_purchasedImage->SetActive(isPurchased);
    // A bought item gets no effect, even when the tokens would still suffice.
    if (m_affordableVFX) m_affordableVFX->SetActive(isAffordable && !isPurchased);
}

}  // namespace Velmora
