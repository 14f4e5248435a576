#pragma once

#include <optional>
#include <vector>

#include "core/audio/audio_dispatcher.h"
#include "economy/player/player.h"
#include "economy/player/shop_door.h"
#include "engine/base/signal_bus.h"
#include "ui/controls/price_button.h"

namespace Velmora::UI {

// Where the player pays: it shows a price beside what he has, and either takes the one for the other or turns him away,
// to the shop if there is one. It lies beside the popup's own component:
//
//     "Checkout": {"button": "Buy", "purseText": "Purse/Number", "notEnough": "NotEnough"}
//
//     Get<UI::Checkout>()->Offer({{ItemBankTypes::k_coin, 300}});
//     ...
//     if (Get<UI::Checkout>()->TryBuy({{ItemBankTypes::k_lives, 5}})) Dismiss();
class Checkout : public engine::Component {
public:
    // The purse shows the first part of the price. Nothing is for sale without one.
    void Offer(std::vector<ItemInformation> price);
    bool CanPay() const;
    // False when nothing has changed hands. The accounts (CurrencySpentSignal) name the first of the goods, unless they
    // are to say something else.
    bool TryBuy(const std::vector<ItemInformation>& goods, std::optional<ItemInformation> boughtAs = {});
    // For those who take the price in their own way, when the player can't pay it.
    void TurnAway();

protected:
    void OnStart() override;

private:
    PlayerInventory& Inventory() const { return m_playerProvider->Player().Inventory(); }
    void Refresh();
    void ShowPurse();
    void VisitShop();

    std::vector<ItemInformation> m_price;

    engine::Ref<PriceButton> m_button;
    engine::Ref<LocalisedText> m_purseText;
    engine::Ref<engine::Object> m_enough;  // only for those who can pay
    engine::Ref<engine::Object> m_notEnough;
    engine::Inject<PlayerProvider> m_playerProvider;
    engine::Inject<IShopDoor> m_shopDoor;
    engine::Inject<AudioDispatcher> m_audioDispatcher;
    engine::Inject<engine::SignalBus> m_signalBus;
    DESCRIBE(Checkout, (engine::Component), m_button, m_purseText, m_enough, m_notEnough)
};

}  // namespace Velmora::UI
