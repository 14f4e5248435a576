/*
 * Fills one shelf of the shop with packs and animates them. Products, offers and passes all go
 * through AddItem, which makes a prefab, initialises it and keeps it in m_items; offers and passes
 * then hang their own handlers on the pack. Show starts a routine that walks m_items in the order
 * of adding, so packs must be added before it: a vector that grows while the routine waits would
 * invalidate its iterator. TearDown stops that routine.
 */
#include "store/front/store_view_controller.h"

#include "engine/ui/scroll_view.h"
#include "store/offers/special_offer_details.h"

namespace Velmora {

REGISTER_COMPONENT(PassPack);
REGISTER_COMPONENT(StoreViewController);

void StoreViewController::Add(const RealCurrencyPurchaseableModel& purchasable, const PurchasableBundleModel& bundle) {
    const StoreFrontItemType type = purchasable.viewData.type;
    if (type == StoreFrontItemType::CoinPack || type == StoreFrontItemType::BundlePack)
        AddItem(type, purchasable, bundle);
}

void StoreViewController::AddOffer(const SpecialOffer& offer) {
    auto* item = AddItem(StoreFrontItemType::SpecialOfferPack, offer.purchasable, offer.bundle, offer.SuccessSkin());
    if (!item) return;
    HideWhenPaidLate(*item, offer.purchasable);
    auto* details = item->Get<SpecialOfferDetails>();
    details->Show(offer);
    // The handler runs after this call has returned and keeps its own copy of the offer, since the
    // parameter is only a reference.
    details->OnPreviewRequestedEvent.Add(this, [this, offer] {
        m_looks->PreviewWBChoicesFromStoreFront(*m_world, *m_home, offer.bundle.ContentToItemInformation(),
                                                offer.view.PreviewCaptionLocalisationKey);
        OnLeaveRequestedEvent.Raise();
    });
    item->OnBoughtEvent.Add(this, [this, offer] {
        if (m_world && offer.CanBePreviewed()) m_looks->ApplyWBChoicesFromWBStoreFront(*m_world, *m_home);
        m_offers->CheckForExpiry(offer.key);
    });
}

void StoreViewController::AddPass(IPassForSale& pass, const RealCurrencyPurchaseableModel& purchasable) {
    auto* item = AddItem(StoreFrontItemType::PremiumPassPack, purchasable, {});
    if (!item) return;
    HideWhenPaidLate(*item, purchasable);
    // The pass is held by reference here, unlike an offer, so it has to live as long as the pack
    // can be pressed.
    item->Get<PassPack>()->OnPressedEvent.Add(this, [this, &pass] {
        pass.PresentBehindShop();
        OnLeaveRequestedEvent.Raise();
    });
}

StoreItemViewController* StoreViewController::AddItem(StoreFrontItemType type,
                                                      const RealCurrencyPurchaseableModel& purchasable,
                                                      const PurchasableBundleModel& bundle,
                                                      const std::string& successSkin) {
    // The enumerator's name is the prefab's name: CoinPack gives Prefabs/UI/StoreFront/CoinPack.
    // Renaming one means renaming the other.
    const std::string path = fmt::format("Prefabs/UI/StoreFront/{}", engine::EnumName(type));
    auto* item = engine::Instantiate<StoreItemViewController>(path, m_list);
    if (!item) return nullptr;
    item->Init(purchasable, bundle, successSkin);
    m_items.emplace_back(item);
    return item;
}

void StoreViewController::HideWhenPaidLate(StoreItemViewController& item,
                                           const RealCurrencyPurchaseableModel& purchasable) {
    m_purchases->LatePurchaseEvent.Add(
        &item, [&item, sold = purchasable.storeIDs.IdFor(k_currentStore)](const std::string& productID) {
            if (productID == sold) item.GetObject().SetActive(false);
        });
}

void StoreViewController::Show() {
    GetObject().SetActive(true);
    // Hidden before the routine starts, because BuildUp lets a frame pass before it presents the
    // first pack.
    for (const auto& item : m_items) item->AnimationHelper().Hide();
    StartRoutine(BuildUp());
}

engine::Routine StoreViewController::BuildUp() {
    // The first thing is seen first, however many there are.
    co_await engine::NextFrame();
    Get<engine::ScrollView>()->SetNormalizedPosition({});
    for (const auto& item : m_items) {
        item->AnimationHelper().Present();
        co_await engine::Seconds(m_buildUpAnimationStagger);
    }
    // Has no end of its own. With ten packs and the default times, a round is 5 s of rest and 10
    // times 0.15 s of sheen, so the sound comes every 6.5 s.
    while (true) {
        co_await engine::Seconds(m_particleSystemLoopTime);
        m_audioDispatcher->Play(m_shimmerAudioKey);
        for (const auto& item : m_items) {
            item->PlaySheen();
            co_await engine::Seconds(0.15);
        }
    }
}

void StoreViewController::TearDown() {
    // Before the packs are dismissed, so that the routine can't present one again.
    StopRoutines();
    for (const auto& item : m_items) item->AnimationHelper().Dismiss();
}

}  // namespace Velmora
