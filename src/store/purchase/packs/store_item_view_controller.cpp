/*
 * Fills one shop tile from a product's settings and runs its buy button. Init has to come first,
 * because it sets the store's product identifier that both the price lookup and the purchase use.
 * A click shows the pending sign and hands the purchase to the ceremony controller, whose
 * callbacks bring the button back or raise OnBoughtEvent. Parts of the tile that aren't linked,
 * such as the sticker or the sheen, are left out.
 */
#include "store/purchase/packs/store_item_view_controller.h"

#include "core/utils/log_utils.h"
#include "economy/unlockables/world_builder_unlockable_utils.h"
#include "store/purchase/packs/pack_picture.h"
#include "ui/items/reward_item_views.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(StoreItemViewController);

namespace {

// What the settings say about a product's looks in the shop.
struct StoreItemLook : PackPicture {
    bool stickerActive = false;
    StoreFrontItemData sticker;
    DESCRIBE(StoreItemLook, (PackPicture), stickerActive, sticker)
};

}  // namespace

void StoreItemViewController::Init(const RealCurrencyPurchaseableModel& purchasable,
                                   const PurchasableBundleModel& bundle, const std::string& successSkin) {
    // The identifier differs from store to store, so the one for the current store is taken here
    // and not purchaseableIdentifier.
    m_productID = purchasable.storeIDs.IdFor(k_currentStore);
    m_successSkin = successSkin;
    StoreItemLook look;
    engine::JsonReader("the shop's look of " + purchasable.purchaseableIdentifier)
        .Read(look, purchasable.viewData.data);
    if (m_bundleName && !look.BundleNameLocalisationKey.empty()) m_bundleName->SetKey(look.BundleNameLocalisationKey);
    look.ShowIn(m_packImageContainer, *m_content);
    if (look.stickerActive && m_stickerContainer)
        engine::TemplateLink(fmt::format("Prefabs/UI/StoreFront/{}", engine::EnumName(look.sticker.type)))
            .Instantiate(m_stickerContainer);
    ShowPrice();
    PopulateContent(bundle);
    SetPending(false);
}

void StoreItemViewController::ShowPrice() {
    const std::string price = m_purchases->GetProductPriceString(m_productID);
    // An empty text means that the product is unknown, the shop isn't open yet or it gave no
    // price. The tile can still be bought from, with a general label in place of the price.
    if (!price.empty()) return m_cost->SetText(price);
    // The platform says it again before anybody pays.
    LogUtils::ErrorLog("Unable to resolve a cost for " + m_productID);
    m_cost->SetKey("B[BUY]");
}

void StoreItemViewController::PopulateContent(const PurchasableBundleModel& bundle) {
    for (const PurchasePair& part : bundle.Content) {
        // Coins go to the amount label and take no place in the grid: 500 coins and a hat give the
        // label 500 and the grid one icon. On a tile without that label, coins are treated like
        // the other parts.
        if (part.ID == ItemBankTypes::k_coin && m_contentAmount) {
            m_contentAmount->SetText(LocalisationUtils::GetLocalisedDouble(part.Amount));
            continue;
        }
        const engine::SpriteRef icon = m_contentGrid ? m_icons->GetSprite(part.ID) : nullptr;
        if (!icon) continue;
        auto* view = m_contentTemplate.Instantiate(m_contentGrid).Get<UI::GenericRewardItemView>();
        if (!view) continue;
        view->Setup(part, icon);
        // There is only one of each look for the world.
        if (WorldBuilderUnlockableUtils::TryParseWBCollectionFromID(part.ID))
            view->GetLabelTransform()->SetActive(false);
    }
}

void StoreItemViewController::OnBuyButtonClicked() {
    SetPending(true);
    // The answer can come after the tile has been destroyed, so the callbacks hold a reference
    // that they check, not a bare pointer.
    const auto returnToIdle = [self = engine::Ref(this)] {
        if (self) self->SetPending(false);
    };
    // The callback is registered before the purchase starts, so that it is in place even if the
    // answer comes at once.
    m_ceremony->GetIapController().AddToPending(m_productID, returnToIdle);
    m_ceremony->InitiatePurchase({.productId = m_productID,
                                  .onBought =
                                      [self = engine::Ref(this)] {
                                          if (self) self->OnBoughtEvent.Raise();
                                      },
                                  .onNotBought = returnToIdle,
                                  .successSkin = m_successSkin});
}

void StoreItemViewController::SetPending(bool isPending) {
    if (m_buyButton) m_buyButton->SetActive(!isPending);
    if (m_pendingView) m_pendingView->SetActive(isPending);
    OnPendingStateChangedEvent.Raise(isPending);
}

}  // namespace Velmora
