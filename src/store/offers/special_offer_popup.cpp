#include "store/offers/special_offer_popup.h"

namespace Velmora {

REGISTER_COMPONENT(SpecialOfferPopup);

namespace {

struct SpecialOfferCaption {
    std::string CaptionLocalisationKey;
    DESCRIBE(SpecialOfferCaption, (), CaptionLocalisationKey)
};

}  // namespace

void SpecialOfferPopup::Setup(const SpecialOffer& offer) {
    m_triggerableKey = offer.key;
    m_item->Init(offer.purchasable, offer.bundle);
    m_details->Show(offer);
    SpecialOfferCaption caption;
    engine::JsonReader("the caption of " + offer.key).Read(caption, offer.purchasable.viewData.data);
    m_caption->GetObject().SetActive(!caption.CaptionLocalisationKey.empty());
    if (!caption.CaptionLocalisationKey.empty()) m_caption->SetKey(caption.CaptionLocalisationKey);

    m_ceremony->StartSession(IAPCeremonyController::StoreTypes::special_offer);
    m_item->OnPendingStateChangedEvent.Add(this, [this](bool isPending) {
        SetIsClosableByUser(!isPending);
        if (isPending) HideCloseButton();
        else ShowCloseButton();
    });
    m_item->OnBoughtEvent.Add(this, [this] {
        SetConsumeContext("purchased");
        PurchaseSuccessfulEvent.Raise();
        Dismiss(true);
    });
}

void SpecialOfferPopup::BeginDismissing() {
    m_ceremony->EndSession();
    AbstractPopupController::BeginDismissing();
    m_offers->CheckForExpiry(m_triggerableKey);
}

}  // namespace Velmora
