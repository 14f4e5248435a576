/*
 * Wires an offer to the popup that sells it. Setup fills the pack and the details, starts a
 * ceremony session and subscribes to the purchase; BeginDismissing ends that session and has the
 * offer's expiry checked, whether or not something was bought. A preview leaves the popup in place
 * but not interactive until the world calls back.
 */
#include "store/offers/special_offer_popup.h"

namespace Velmora {

REGISTER_COMPONENT(SpecialOfferPopup);

void SpecialOfferPopup::Setup(const SpecialOffer& offer) {
    m_triggerableKey = offer.key;
    // An offer without a closing time is never a last chance.
    m_isLastChanceVersion = offer.closingTime && *offer.closingTime < m_timeService->UtcNow();
    m_item->Init(offer.purchasable, offer.bundle, offer.SuccessSkin());
    m_details->Show(offer);
    m_details->OnPreviewRequestedEvent.Add(this, [this, offer] { Preview(offer); });
    const std::string& caption = offer.view.CaptionLocalisationKey;
    m_caption->GetObject().SetActive(!caption.empty());
    if (!caption.empty()) m_caption->SetKey(caption);

    m_ceremony->StartSession(IAPCeremonyController::StoreTypes::special_offer);
    m_item->OnPendingStateChangedEvent.Add(this, [this](bool isPending) {
        SetIsClosableByUser(!isPending);
        if (isPending) HideCloseButton();
        else ShowCloseButton();
    });
    // Its payment has come after all; he hears of it when this is closed.
    m_purchases->LatePurchaseEvent.Add(this, [this, offer](const std::string& productID) {
        if (productID == offer.purchasable.storeIDs.IdFor(k_currentStore)) Dismiss();
    });
    m_item->OnBoughtEvent.Add(this, [this] {
        SetConsumeContext("purchased");
        // Raised before Dismiss, so that whoever waits for the closing already knows of the
        // purchase.
        PurchaseSuccessfulEvent.Raise();
        Dismiss(true);
    });
}

// It comes back when the player has looked around.
void SpecialOfferPopup::Preview(const SpecialOffer& offer) {
    if (!IsInteractive()) return;
    SetIsInteractive(false);
    auto preview =
        m_looks->PreviewOf(offer.bundle.ContentToItemInformation(), offer.view.PreviewCaptionLocalisationKey);
    // The popup may be gone when the preview ends, hence a Ref that is tested first.
    const auto comeBack = [self = engine::Ref(this)] {
        if (self) self->SetIsInteractive(true);
    };
    engine::RoutineRunner::Start(m_world->ShowPreviewOfWorldBuilderItems(std::move(preview), comeBack), &*m_world);
}

void SpecialOfferPopup::BeginDismissing() {
    m_ceremony->EndSession();
    AbstractPopupController::BeginDismissing();
    m_offers->CheckForExpiry(m_triggerableKey);
}

}  // namespace Velmora
