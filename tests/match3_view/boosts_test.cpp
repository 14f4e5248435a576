/*
 * Follows a boost from its button to the board and the inventory. A click in the
 * BoostWindowController chooses a boost for the match, a tap on the board uses it, and one is
 * taken from the inventory only when it has worked. The fixture joins these parts to one real
 * match and one player, and notes each refusal of the window. The last test buys boosts through
 * the purchase popup.
 */
#include <gmock/gmock.h>

#include "../match3/played_match.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "economy/player/currency_spent_signal.h"
#include "match3/boosts/boost_inventory_listener.h"
#include "match3/flow/boost_purchaser_popup.h"
#include "match3/view/boost_window_controller.h"
#include "ui/game_with_player.h"

namespace Velmora::MatchThree {
namespace {

constexpr const char* k_hammer = ItemBankTypes::k_boostM3InGameRemoveOne;
constexpr const char* k_board = R"(
    b r g b y
    r b r g y
    g y b y b)";
// More tokens than these tests clear, so no win gets in the way.
constexpr const char* k_objectives =
    R"([{"type": "RemoveEntities", "data": {"goal": 99, "entries": [{"id": "Token"}]}}])";

// The boosts beside a board, and a new player who may use all of them.
struct BoostsBesideTheBoard : GameWithPlayer {
    BoostsBesideTheBoard() {
        project.Instance(match.game);
        project.Single<SceneRemoteSettingsDataProvider>().As<ISceneRemoteSettingsDataProvider>();
        signals.Declare<SelectBoostSignal>();
        signals.Declare<ClearBoostSignal>();
        signals.Declare<ConsumeBoostSignal>();
        signals.Declare<CurrencySpentSignal>();
        project.Instance(signals);
        listener.emplace(signals, project.Get<PlayerProvider>(), match.game);
        ReachLevel(20);
        window = engine::Instantiate<BoostWindowController>("Prefabs/UI/BoostWindow");
        window->OnBoostUnavailable.Add(this, [this](const std::string& id, bool isLocked) {
            refusals.push_back(id + (isLocked ? " is locked" : " is used up"));
        });
        Play(k_frame);
    }
    // The window goes by the level at the time of a click, so a test may also lower it later.
    void ReachLevel(int level) {
        project.Get<GameDataModelProvider>()
            .GetOrRegisterForCurrentPlayer<MatchThreeLevelsProgressModel>()
            .CurrentLevelIndex = level;
    }
    // Rests before the tap, as a boost is used only on a resting board, and afterwards, so that
    // its effect can be counted.
    void Tap(Grid::GridIndex cell) {
        match.LetRest();
        match.game.OnTapped({.gridIndex = cell});
        match.LetRest();
    }
    // An item the player does not have counts as 0.
    int Have(const std::string& id) { return Inventory().TryGetItemQuantity(id).value_or(0); }

    Match match{MakeLevel({k_board}, k_objectives, 9)};
    engine::SignalBus signals;
    // Optional because it can only be made in the constructor's body, after the signals are
    // declared.
    std::optional<BoostInventoryListener> listener;
    engine::Ref<BoostWindowController> window;
    std::vector<std::string> refusals;
};

TEST_F(BoostsBesideTheBoard, CostOneForEachTimeTheyWork) {
    const int before = Have(k_hammer);
    window->OnBoostClicked(0);
    // Far outside the board of 5 by 3 cells. The miss costs nothing but puts the boost away, so
    // the next tap, on a real piece, costs nothing either.
    Tap({40, 40});
    EXPECT_EQ(Have(k_hammer), before) << "nothing was hit";
    Tap({0, 0});
    EXPECT_EQ(Have(k_hammer), before) << "the miss has put it away";
    window->OnBoostClicked(0);
    // Changing to another boost and back is free; only the use is paid for.
    window->OnBoostClicked(1);
    window->OnBoostClicked(0);
    Tap({0, 0});
    EXPECT_EQ(Have(k_hammer), before - 1);
    EXPECT_EQ(match.game.StateModel()->MovesRemaining(), 9);
    EXPECT_THAT(refusals, testing::IsEmpty());
}

// Two different reasons: first none are left, then the level is too low for the second boost. The
// refusals come in the order of the clicks.
TEST_F(BoostsBesideTheBoard, TellWhyTheyCannotBeHad) {
    Inventory().SubtractItemFromInventory(k_hammer, Have(k_hammer), true);
    window->OnBoostClicked(0);
    ReachLevel(1);
    window->OnBoostClicked(1);
    EXPECT_THAT(refusals,
                testing::ElementsAre(std::string(k_hammer) + " is used up", "BoostM3InGameRemoveMultiple is locked"));
}

// A pack is 3 boosts for 600 coins. The new player has too few at first, so the first press
// changes nothing. With 1000 more the next press buys one pack, which leaves coins + 1000 - 600,
// and the press after that must be ignored.
TEST_F(BoostsBesideTheBoard, AreSoldInPacksToThoseWhoCanPay) {
    const int before = Have(k_hammer), coins = Have("Coin");
    const engine::Ref<BoostPurchaserUIPopup> popup = BoostPurchaserUIPopup::Create(project, k_hammer);
    ASSERT_FALSE(popup->HasEnoughCurrencyToPurchase());
    popup->OnBuyPressed();
    EXPECT_EQ(Have(k_hammer), before);
    EXPECT_EQ(Have("Coin"), coins);
    std::vector<CurrencySpentSignal> spent;
    signals.Subscribe<CurrencySpentSignal>(this,
                                           [&spent](const CurrencySpentSignal& signal) { spent.push_back(signal); });
    Inventory().AddItemToInventory("Coin", 1000, true);
    popup->OnBuyPressed();
    popup->OnBuyPressed();
    ASSERT_EQ(spent.size(), 1u);
    EXPECT_EQ(spent[0].SpentQuantity, 600);
    EXPECT_EQ(spent[0].PurchasedItemId, k_hammer);
    EXPECT_EQ(spent[0].PurchasedQuantity, 3);
    EXPECT_EQ(Have(k_hammer), before + 3) << "a second touch buys nothing more";
    EXPECT_EQ(Have("Coin"), coins + 400);
}

}  // namespace
}  // namespace Velmora::MatchThree
