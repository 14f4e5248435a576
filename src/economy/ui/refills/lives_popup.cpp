/*
 * Shows lives as a row of hearts and adds an advert as a second way to get one. The advert's
 * reward callback credits the heart; its end callback then decides whether the popup celebrates
 * and closes or stays open.
 */
#include "economy/ui/refills/lives_popup.h"

#include <algorithm>

#include "engine/animation/easing.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(LivesPopup);

// With five hearts, 2.5 shows two in full and the third at the eased scale for 0.5, and hides the
// rest; 7 fills all five and shows "+2".
void LivesPopup::ShowAmount(float amount) {
    for (std::size_t i = 0; i < m_hearts.size(); ++i) {
        const float part = std::clamp(amount - static_cast<float>(i), 0.0f, 1.0f);
        m_hearts[i]->GetObject().SetActive(part > 0);
        m_hearts[i]->GetObject().SetScale(engine::Eased(engine::Ease::EaseOutBack, part));
    }
    const int extra = static_cast<int>(amount) - static_cast<int>(m_hearts.size());
    m_extraText->GetObject().SetActive(extra > 0);
    m_extraText->SetText("+" + LocalisationUtils::GetLocalisedDouble(extra));
}

// --- a heart for an advert

void LivesPopup::Launch() {
    RefillPopup::Launch();
    if (m_adverts) m_adverts->OnAdArrived.Add(this, &LivesPopup::OfferMore);
}

// Runs on each ShowMode and when an advert arrives. m_wasAdOffered is only ever switched on, so
// IsAdOffered stays true after the button has gone.
void LivesPopup::OfferMore() {
    const bool isOffered =
        IsSomethingMissing() && !WasRefilled() && m_adverts && m_adverts->CanOffer(AdPlacements::Lives);
    m_advertButton->SetActive(isOffered);
    m_wasAdOffered |= isOffered;
}

void LivesPopup::OnShowAdPressed() {
    if (IsDismissing() || WasRefilled()) return;
    // Nothing else can be pressed until OnAdEnded restores it.
    SetIsInteractive(false);
    m_adverts->ShowRewardedAd(
        AdPlacements::Lives,
        [&players = m_playerProvider.Get()](const ItemInformation& heart) {
            players.Player().AddRewards({heart}, false);
            players.Player().Inventory().SyncViewsWithInventory(heart.ItemID);
        },
        [self = engine::Ref(this), before = Amount()](bool wasWatched) {
            if (self) self->OnAdEnded(wasWatched, before);
        });
}

void LivesPopup::OnAdEnded(bool wasWatched, int heartsBefore) {
    SetIsInteractive(true);
    if (!wasWatched) return OfferMore();
    SetConsumeContext("ad_watched");
    // Who had none can go on now; others may want more.
    if (heartsBefore == 0) Celebrate(heartsBefore);
    else PlayRefillSound();
}

}  // namespace Velmora
