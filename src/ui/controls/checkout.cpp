/*
 * Compares a price with the player's inventory, shows the result and carries out the purchase.
 * Offer sets the price that all the other methods work from, so it must come first; until then
 * CanPay is false and TryBuy fails. TryBuy either exchanges price for goods and fires a signal, or
 * goes through TurnAway to the shop or an error sound. Refresh brings the display up to date after
 * a new offer, a gain of a priced item or a return from the shop.
 */
#include "ui/controls/checkout.h"

#include <algorithm>

#include "core/popups/abstract_popup_controller.h"
#include "economy/player/currency_spent_signal.h"
#include "ui/text/localisation_utils.h"

namespace Velmora::UI {

REGISTER_COMPONENT(Checkout);

// Something that was paid for may arrive late. Spending refreshes nothing: who has just paid would read that he can't.
void Checkout::OnStart() {
    Inventory().OnItemQuantityChangedEvent.Add(this, [this](const std::string& itemId, int change) {
        const bool isAsked = std::ranges::find(m_price, itemId, &ItemInformation::ItemID) != m_price.end();
        if (isAsked && change > 0) Refresh();
    });
}

void Checkout::Offer(std::vector<ItemInformation> price) {
    m_price = std::move(price);
    Refresh();
}

bool Checkout::CanPay() const {
    return !m_price.empty() && std::ranges::all_of(m_price, [this](const ItemInformation& part) {
        // The quantity is an optional, and an empty one compares less than any number, so an
        // unknown item fails even a price of 0.
        return Inventory().TryGetItemQuantity(part.ItemID) >= part.Quantity;
    });
}

void Checkout::Refresh() {
    const bool canPay = CanPay();
    if (m_enough) m_enough->SetActive(canPay);
    if (m_notEnough) m_notEnough->SetActive(!canPay && !m_price.empty());
    if (m_price.empty()) return;
    // The button shows the first part's quantity alone, but canPay covers the whole price: with
    // 300 of one item and 2 of another it reads 300 and still needs both.
    m_button->Show(m_price.front().Quantity, canPay);
    ShowPurse();
}

void Checkout::ShowPurse() {
    const int purse = Inventory().TryGetItemQuantity(m_price.front().ItemID).value_or(0);
    if (m_purseText) m_purseText->SetText(LocalisationUtils::GetLocalisedDouble(purse));
}

bool Checkout::TryBuy(const std::vector<ItemInformation>& goods, std::optional<ItemInformation> boughtAs) {
    // The order matters: the exchange is tried only once the price can be paid and there are
    // goods, so a refusal by these checks takes nothing.
    if (!CanPay() || goods.empty() || !Inventory().TryExchange(m_price, goods)) {
        TurnAway();
        return false;
    }
    // Who has just paid is not told that he couldn't do so again.
    if (m_notEnough) m_notEnough->SetActive(false);
    // Only the number is renewed; a full Refresh could switch the "not enough" notice back on.
    ShowPurse();
    const ItemInformation& paid = m_price.front();
    const ItemInformation& bought = boughtAs ? *boughtAs : goods.front();
    if (m_signalBus) m_signalBus->Fire(CurrencySpentSignal{paid.ItemID, paid.Quantity, bought.ItemID, bought.Quantity});
    return true;
}

void Checkout::TurnAway() {
    // The shop helps only if something is missing. A purchase that failed with enough in the
    // purse, such as one with no goods, gets the error sound instead.
    if (m_shopDoor && !m_price.empty() && !CanPay()) return VisitShop();
    m_audioDispatcher->Play("ui_error");
    Refresh();
}

// The popup waits behind the shop, and can't be closed meanwhile.
void Checkout::VisitShop() {
    const auto setOpen = [popup = engine::Ref(Get<AbstractPopupController>())](bool isOpen) {
        if (!popup) return;
        popup->SetIsInteractive(isOpen);
        popup->SetIsClosableByUser(isOpen);
    };
    setOpen(false);
    // Popup and checkout are held by separate references, since either may be gone when the shop
    // closes; the popup is opened up again even if the checkout no longer exists.
    m_shopDoor->LaunchShop(true, [self = engine::Ref(this), setOpen] {
        setOpen(true);
        if (self) self->Refresh();
    });
}

}  // namespace Velmora::UI
