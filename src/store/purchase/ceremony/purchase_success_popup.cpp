/*
 * Fills the popup with the picture, name and goods of a purchase, and lets the coins fly to their
 * counter when the player claims them. Nothing is granted here: the goods are only shown, and on
 * the way out the counters are brought in line with the inventory. Init has to run before the
 * claim, because the m_coins it gathers decides whether there is a stream or the popup closes at
 * once.
 */
#include "store/purchase/ceremony/purchase_success_popup.h"

#include "store/purchase/packs/pack_picture.h"

namespace Velmora {

REGISTER_COMPONENT(PurchaseSuccessPopup);

void PurchaseSuccessPopup::Init(const RealCurrencyPurchaseableModel& purchasable,
                                const std::vector<ItemInformation>& payout, UI::TopMenuView* topMenu) {
    m_payout = payout;
    m_topMenu = topMenu;
    PackPicture picture;
    engine::JsonReader("the shop's picture of " + purchasable.purchaseableIdentifier)
        .Read(picture, purchasable.viewData.data);
    picture.ShowIn(m_packPicture, *m_content);
    if (!picture.BundleNameLocalisationKey.empty()) m_name->SetKey(picture.BundleNameLocalisationKey);
    for (const ItemInformation& item : payout) ShowItem(item);
    if (m_coins > 0) m_streams->PrepareCurrencyView(ItemBankTypes::k_coin, m_coins);
}

void PurchaseSuccessPopup::ShowItem(const ItemInformation& item) {
    const engine::SpriteRef icon = m_icons->GetSprite(item.ItemID);
    // An item without an icon is left out. For coins this also means that m_coins stays 0, so
    // claiming closes the popup without a stream.
    if (!icon) return;
    engine::Object& shown = (m_payout.size() == 1 ? m_onlyItemTemplate : m_itemTemplate).Instantiate(m_goods);
    auto* view = shown.Get<UI::GenericRewardItemView>();
    if (!view) return;
    view->Setup(item, icon);
    if (item.ItemID != ItemBankTypes::k_coin) return;
    m_coins = item.Quantity;
    m_coinView = view;
}

void PurchaseSuccessPopup::OnClaimButtonPressed() {
    // The claim button and the back button both lead here; only the first press counts, or the
    // coins would fly twice.
    if (std::exchange(m_isClaimed, true)) return;
    SetIsInteractive(false);
    if (m_coins <= 0) return Dismiss();
    m_streams->PlayCurrencyStream(
        *this,
        {.config = m_payout.size() == 1 ? "Coin" : "coin_small",
         .currency = ItemBankTypes::k_coin,
         .amount = m_coins,
         .origin = {m_coinView ? &m_coinView->GetObject() : &GetObject(), {}},
         .topMenu = m_topMenu,
         .onCountUpdate =
             [this](int remaining) {
                 if (m_coinView)
                     m_coinView->Setup({ItemBankTypes::k_coin, remaining}, m_icons->GetSprite(ItemBankTypes::k_coin));
             },
         .onCompleted = [this] { Dismiss(); }});
}

// However it ends, the counters must tell the truth behind it.
void PurchaseSuccessPopup::OnDestroying() {
    for (const ItemInformation& item : m_payout)
        m_playerProvider->Player().Inventory().SyncViewsWithInventory(item.ItemID);
}

}  // namespace Velmora
