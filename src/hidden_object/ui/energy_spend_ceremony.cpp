/*
 * Shows the cost of a replay as energy that flies from the top menu's counter to a target,
 * followed by an indicator with the amount. Play is a coroutine: Fly only starts the stream, and
 * Play then waits for a flag that the stream's completion sets. No energy is taken here; the code
 * only brings the displayed amount in line with the inventory.
 */
#include "hidden_object/ui/energy_spend_ceremony.h"

#include "ui/currency/currency_stream.h"
#include "ui/items/spending_indicator.h"

namespace Velmora::HiddenObject {

REGISTER_COMPONENT(EnergySpendCeremony);

engine::Routine EnergySpendCeremony::Play(int cost, engine::Ref<engine::Object> target) {
    // Shared, because the stream's callback and this coroutine both need the flag and either may
    // outlast the other.
    const auto hasLanded = std::make_shared<bool>(false);
    // With nothing to pay, no target or no counter to start from, the routine ends at once,
    // without indicator or delay.
    if (cost < 1 || !target || !Fly(cost, *target, [hasLanded] { *hasLanded = true; })) co_return;
    const auto landed = engine::Until([hasLanded] { return *hasLanded; });
    co_await landed;
    // The target may have been destroyed while the energy was in the air.
    if (!target) co_return;
    if (auto* amount = m_spendingIndicator.Instantiate(target).Get<UI::SpendingIndicator>()) amount->Setup(-cost);
    co_await engine::Seconds(m_endDelay);
}

bool EnergySpendCeremony::Fly(int cost, engine::Object& target, std::function<void()> onLanded) {
    PlayerInventory& inventory = m_playerProvider->Player().Inventory();
    engine::Object* counter = m_topMenu->GetTopMenu().GetViewIconTransform(ItemBankTypes::k_energy);
    if (!counter) {
        // No launch will update the counter in this case, so it is done right away.
        inventory.SyncViewsWithInventory(ItemBankTypes::k_energy);
        return false;
    }
    const HOGSettingsModel& settings = m_replays->Settings();
    // At least 1, as it divides the cost below. The division rounds up and the minimum is applied
    // after it: by default a cost of 20 gives 4, raised to 5, and a cost of 30 gives 6.
    const int portion = std::max(settings.MaxAmountOfCurrencies, 1);
    m_audioDispatcher->Play("hog_replay/replay_energyFly");
    // The player sees where it comes from.
    if (m_startFX) m_startFX.Instantiate(&GetObject()).SetWorldPosition(counter->WorldPosition());
    // The launch callback holds the inventory by reference, so the inventory has to outlive the
    // stream. The landing callback holds Refs instead, as popup and target may go first.
    UI::CurrencyStream::Create(&GetObject(), k_streamOrder)
        .Initialise({.start = {counter, {}},
                     .end = {&target, {}},
                     .cp1Offset = m_purchaseWithEnergy1Offset,
                     .cp2Offset = m_purchaseWithEnergy2Offset,
                     .travelDuration = settings.TravelDuration,
                     .timeBetweenCurrency = settings.TimeBetweenCurrencies,
                     .currencyQuantity = std::max((cost + portion - 1) / portion, settings.MinValuePerCurrency),
                     .currencyTemplate = m_energyTemplate,
                     .onCurrencyLaunched = [&inventory] { inventory.SyncViewsWithInventory(ItemBankTypes::k_energy); },
                     .onCurrencyLand =
                         [self = engine::Ref(this), end = engine::Ref(&target)](int) {
                             // What was still flying lands when the popup closes, and nobody sees it.
                             if (!self || self->GetObject().IsDestroyed()) return;
                             self->m_audioDispatcher->Play("hog_replay/replay_energyLand");
                             // If only the target has gone, the sound still plays and just the
                             // effect is left out.
                             if (end) self->m_landFX.Instantiate(end);
                         },
                     .onStreamCompleted = std::move(onLanded)});
    return true;
}

}  // namespace Velmora::HiddenObject
