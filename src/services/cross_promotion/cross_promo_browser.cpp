/*
 * Fills the popup of other games. Launch creates the browser and hands it the reason for its
 * opening; the browser makes a card for each promotion and reports it as shown. A press on a card
 * comes back through its event, is reported as followed and opens the store.
 */
#include "services/cross_promotion/cross_promo_browser.h"

#include "engine/platform/desktop.h"
#include "services/cross_promotion/cross_promo_hub_popup.h"

namespace Velmora {

REGISTER_COMPONENT(CrossPromoBrowserEntry);
REGISTER_COMPONENT(CrossPromoBrowserViewController);
REGISTER_COMPONENT(CrossPromoCTAController);
REGISTER_COMPONENT(CrossPromoHubPopup);

void CrossPromoHubPopup::Launch() {
    AbstractPopupController::Launch();
    m_browser = m_browserTemplate.Instantiate(m_contentRoot).Get<CrossPromoBrowserViewController>();
    if (!m_browser) return;
    m_browser->rootPopup = this;
    // Set before the view is shown, as the signals carry it; otherwise they would give the
    // default, Manual.
    m_browser->SetPromoType(m_promoType);
    m_browser->ShowView({}, {"crossPromo", {}});
    if (m_flow) m_flow->ResetCrossPromoState();
}

void CrossPromoBrowserEntry::Setup(CrossPromoService::Promo promo) {
    m_promo = std::move(promo);
    if (m_picture && m_promo->GetPicture()) m_picture->SetSprite(m_promo->GetPicture());
    if (m_text) m_text->Populate(m_promo->TitleKey);
    if (m_button) m_button->SetActive(!m_promo->IsStillToCome());
    if (m_notYetText) m_notYetText->GetObject().SetActive(m_promo->IsStillToCome());
    // One key serves both cases: it labels the button of a game that is out, or the text that
    // replaces the button of one still to come.
    if (const auto& text = m_promo->IsStillToCome() ? m_notYetText : m_buttonText)
        text->Populate(m_promo->ButtonTitleNotInstalledKey);
}

void CrossPromoBrowserViewController::ConstructViews() {
    const auto promos = m_promos->GetCrossPromoSequence();
    for (const CrossPromoService::Promo& promo : promos) {
        auto* card = m_entryTemplate.Instantiate(m_contentRoot).Get<CrossPromoBrowserEntry>();
        if (!card) continue;
        card->Setup(promo);
        // The card raises the event with its own promotion, so one handler serves all the cards.
        card->MainActionPressed.Add(this, &CrossPromoBrowserViewController::OnCrossPromoAction);
        AddEntry(promo->Id, *card);
        m_signalBus->Fire(CrossPromoShownSignal{SignalFor(*promo)});
    }
    if (!promos.empty()) return;
    // Added under an empty id, as no promotion stands behind it, and no signal is fired for it.
    if (auto* card = m_comingSoonTemplate.Instantiate(m_contentRoot).Get<BrowserEntryView>()) AddEntry("", *card);
}

void CrossPromoBrowserViewController::OnCrossPromoAction(const CrossPromo& promo) {
    // Reported before the store is opened, whether or not that succeeds.
    m_signalBus->Fire(CrossPromoFollowedSignal{SignalFor(promo)});
    engine::Desktop::Open(promo.AndroidStoreUrl);
}

// Shown and followed signals are both built here, so their fields match for the same promotion.
CrossPromoSignal CrossPromoBrowserViewController::SignalFor(const CrossPromo& promo) const {
    return {.CreativeId = promo.CreativeId,
            .FromGame = promo.SourceGameId,
            .ToGame = promo.TargetGameId,
            .Deeplink = promo.Deeplink,
            .Reason = m_promoType};
}

}  // namespace Velmora
