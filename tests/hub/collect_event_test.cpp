/*
 * Checks a shop that sells decorations for event tokens, from the preview in the world to the
 * purchase. The test changes the saved token count through a reference and reads the outcome from
 * the world, the unlockables and two counters. One press comes a token short, and then two come
 * with exactly the price.
 */
#include "events/event_progress_models.h"
#include "ui/ui_bindings.h"
#include "world/home_game.h"
#include "world/ui/collect_event/collect_event_choice_ui_controller.h"

namespace Velmora {
namespace {

using CollectEvent = HomeTest;

TEST_F(CollectEvent, SellsWhatThePlayerCanPayForAndLeavesTheWorldAloneOtherwise) {
    HomeGame game(files);
    UI::BindUI(game.container);
    const engine::Container::Scope scope(game.container);
    const TokenAndShopEventData fair{
        "Shell", {{"WorldBuilder.Collections.Harbour.SIGN.SIGN_LANTERN", "Harbour", "SIGN", "SIGN_LANTERN", 30}}};
    auto& tokens = game.Saved<EventCurrencyProgressModel>().EventCurrencies["Shell"];
    auto& unlockables = game.container.Get<UnlockableService>();
    // The wildcards cover the sign's id, and both prerequisite lists are empty, so the tokens
    // alone decide about the purchase.
    game.container.Get<UnlockableDataManager>().Tree().BuildFromLibrary(
        {std::make_shared<Unlockable>(Unlockable{"WorldBuilder.Collections.*.*.*", std::make_shared<PrerequisiteList>(),
                                                 std::make_shared<PrerequisiteList>()})});
    EventCurrencyService currencies(game.container.Get<GameDataModelProvider>());
    CollectEventChoiceUIController shop(fair, game.controller(), game.changes(),
                                        game.container.Get<WorldBuilderChoiceDataProvider>(), unlockables, currencies,
                                        engine::Object::Create("Shop"));
    int stands = 0, refusals = 0;
    shop.OnActionButtonPressedEvent.Add(&game, [&stands] { ++stands; });
    shop.OnCantAffordEvent.Add(&game, [&refusals] { ++refusals; });

    // One less than the price of 30. The preview is still shown, but the refused purchase puts the
    // old sign back and takes no tokens.
    tokens.Quantity = 29;
    shop.Show("SIGN_LANTERN", "SIGN", true);
    game.Play(1);
    EXPECT_EQ(game.Shows("SIGN"), "SIGN_LANTERN") << "to be looked at";
    shop.OnAcceptButtonPressed();
    EXPECT_EQ(refusals, 1);
    EXPECT_EQ(game.Shows("SIGN"), "SIGN_BEFORE");
    EXPECT_EQ(tokens.Quantity, 29);

    tokens.Quantity = 30;
    shop.OnAcceptButtonPressed();
    // The second press must neither charge again nor report another purchase: 30 - 30 leaves 0,
    // and stands remains 1.
    shop.OnAcceptButtonPressed();  // twice in a hurry
    game.Play(5);
    EXPECT_EQ(stands, 1);
    EXPECT_EQ(tokens.Quantity, 0);
    EXPECT_TRUE(unlockables.IsOwned(fair.PurchasableItems.front().UnlockableID));
    EXPECT_EQ(game.Shows("SIGN"), "SIGN_LANTERN");
}

}  // namespace
}  // namespace Velmora
