/*
 * Checks that the event currency view in the top menu starts at the quantity of the primary
 * currency and follows an increment, from 30 to 35.
 */
#include "events/live/event_currency_counter.h"

#include "ui/game_with_player.h"

namespace Velmora {
namespace {

struct EventCounter : GameWithPlayer {};

TEST_F(EventCounter, CountsWhatMattersNow) {
    project.Single<EventCurrencyService>();
    project.Single<EventCurrencyCounter>().AtStart();
    project.Start();
    auto& currencies = project.Get<EventCurrencyService>();
    currencies.RegisterEventCurrency({.ID = "shells", .Quantity = 30});
    currencies.SetPrimaryCurrencyView("shells");
    // Looks the view up anew on each call, so it reads what the menu holds at that moment.
    const auto shown = [this] {
        return project.Get<UI::TopMenuController>().GetTopMenu().FindView("EventCurrency")->TotalCurrency();
    };
    EXPECT_EQ(shown(), 30);
    currencies.IncrementPrimaryEventCurrencyView(5);
    EXPECT_EQ(shown(), 35);
}

}  // namespace
}  // namespace Velmora
