/*
 * Makes a counter rise as pictures reach it, while the inventory itself is read but not changed.
 * PrepareCurrencyView first lowers the shown value; Play then raises it with each landing and
 * finally syncs it with the inventory. The handler does the timing, and the stage owns the
 * routine.
 */
#include "ui/currency/currency_stream_service.h"

#include <algorithm>

#include "engine/base/resources.h"

namespace Velmora::UI {

void CurrencyStreamService::PrepareCurrencyView(const std::string& currency, int amount) {
    PlayerInventory& inventory = m_playerProvider.Player().Inventory();
    // With 120 owned and 50 just won the counter shows 70. An unknown item leaves the views alone.
    const auto quantity = inventory.TryGetItemQuantity(currency);
    // Some of it may be spent already.
    if (quantity) inventory.OverrideItemInventoryViews(currency, std::max(*quantity - amount, 0));
}

void CurrencyStreamService::PlayCurrencyStream(engine::Component& stage, Stream stream) {
    stage.StartRoutine(Play(stage, std::move(stream)));
}

// The stream comes by value because the routine outlives its caller, and countUp refers to this
// copy.
engine::Routine CurrencyStreamService::Play(engine::Component& stage, Stream stream) {
    const auto configs = engine::Resources::Record<CurrencyStreamConfigs>(CurrencyStreamConfigs::k_path);
    const CurrencyStreamConfig* found = configs->Configs.Find(stream.config);
    const engine::Ref<TopMenuView> menu = stream.topMenu ? stream.topMenu.Get() : &m_topMenu.GetTopMenu();
    CurrencyView* counter = menu->FindView(stream.currency);
    PlayerInventory& inventory = m_playerProvider.Player().Inventory();
    // If anything is lacking, the flight is skipped, but the sync and onCompleted below still run.
    if (found && counter && stream.amount > 0) {
        const bool wasVisible = counter->IsVisible();
        menu->PresentCurrencyView(stream.currency);
        CurrencyStreamConfig config = *found;
        config.Amount = stream.amount;
        config.Origin = stream.origin;
        config.Target = {counter->GetIconTransform(), {}};
        config.CurrencyStreamContainer = &stage.GetObject();
        m_audio.Play("victory_coins");
        const auto countUp = [&](int value) {
            const int shown = inventory.TryGetItemViewValue(stream.currency).value_or(0);
            const int owned = inventory.TryGetItemQuantity(stream.currency).value_or(0);
            // Capped at what is owned, in case some is spent during the flight: 70 shown plus 10
            // landed gives 75 if 75 are left.
            inventory.OverrideItemInventoryViews(stream.currency, std::min(shown + value, owned));
        };
        // No top menu is passed, since the counter has already been presented here.
        CurrencyStreamHandler handler(nullptr, config,
                                      {.onCountUpdate = stream.onCountUpdate, .onAddCurrency = countUp});
        // Waits for the landings too, so that the counter isn't hidden while it still counts.
        co_await handler.PlayCurrencyStream(true);
        // The menu may have gone during the wait. A counter that was visible before stays so.
        if (!wasVisible && menu) menu->DismissCurrencyView(stream.currency);
    }
    inventory.SyncViewsWithInventory(stream.currency);
    if (stream.onCompleted) stream.onCompleted();
}

}  // namespace Velmora::UI
