/*
 * Tests the currency bar at the top of the screen and the streams of coins that fly to it. The
 * menu tests change the inventory, the language or the wanted items and read back numbers and
 * visible views. The stream tests write every callback into one string, so its text shows the
 * order of launches and landings. Times matter there, because launches and landings overlap.
 */
#include "ui/currency/currency_stream_utils.h"
#include "ui/currency/top_menu_controller.h"
#include "ui/game_with_player.h"

namespace Velmora::UI {
namespace {

struct TopMenu : GameWithPlayer {
    TopMenu() : menu(project.Get<TopMenuController>().GetTopMenu()) {}
    static std::string Number(const CurrencyView* view) {
        return view->GetObject().FindChild("Number")->Get<engine::Label>()->Text();
    }
    // Gives the first letter of each visible view in the order of this list, not in the order they
    // appeared. Energy and EventCurrency both give an E.
    std::string Shown() {
        std::string shown;
        for (const char* type : {"Coin", "Star", "Heart", "Energy", "EventCurrency", "Trophy"}) {
            if (menu.FindView(type)->IsVisible()) shown += type[0];
        }
        return shown;
    }
    TopMenuView& menu;
};

TEST_F(TopMenu, CountsWhatThePlayerHas) {
    const CurrencyView* coins = menu.FindView("Coin");
    EXPECT_EQ(Number(coins), "500");
    Inventory().AddItemToInventory("Coin", 1000, true);
    EXPECT_EQ(Number(coins), "1,500");
    Speak("de");
    EXPECT_EQ(Number(coins), "1.500");
    // The inventory changes but the counter is not told, so it stays at 1500.
    Inventory().AddItemToInventory("Coin", 1000, false);
    EXPECT_EQ(coins->TotalCurrency(), 1500) << "what comes silently is shown when it lands";
}

TEST_F(TopMenu, ShowsWhatAScreenAsksFor) {
    using enum TopMenuItems;
    EXPECT_EQ(Shown(), "");
    // Settings has no letter in Shown, so four letters stand for five items.
    menu.SetItemStateUsingAnimation(Coins | Stars | Lives | Energy | Settings, true);
    Play(1);
    EXPECT_EQ(Shown(), "CSHE");
    menu.SetItemStateUsingAnimation(Coins | Trophy, true);
    // The last request wins: the trophy asked for just before must not appear. The false also
    // switches off interaction with the coins.
    menu.SetItemStateUsingAnimation(Coins | Stars, false);  // before anything has moved
    Play(1);
    EXPECT_EQ(Shown(), "CS");
    EXPECT_FALSE(menu.FindView("Coin")->IsInteractionEnabled());
    Play(0.1);
    menu.SetItemStateUsingAnimation(None, false);
    Play(0.1);
    // The coins are called back 0.1 s into their exit, which must not go on and hide them
    // afterwards.
    menu.SetItemStateUsingAnimation(Coins, false);  // on its way out
    Play(1);
    EXPECT_EQ(Shown(), "C");
    EXPECT_TRUE(menu.FindView("Coin")->IsActive());
    // Unlike the animated call, this one takes effect at once, so no time is played before the
    // check.
    menu.SetItemsState(All);
    EXPECT_EQ(Shown(), "CSHEET");
    int called = 0;
    // No view belongs to this type, yet the callback still runs at once, so a caller waiting for
    // it can go on.
    menu.DismissCurrencyView("BoostM3PreGameColourBomb", [&called] { ++called; });
    EXPECT_EQ(called, 1);
    EXPECT_EQ(menu.GetPositionForView("BoostM3PreGameColourBomb"), std::nullopt);
}

TEST_F(TopMenu, EverySceneHasItsOwn) {
    project.Get<TopMenuController>().ShowEventCurrency(engine::PictureLibrary::Find("icons/kite"), 12);
    EXPECT_EQ(Number(menu.FindView("EventCurrency")), "12");
    // From here on the menu reference is dead, so the test asks for a new view. That one starts
    // with no items, but its numbers are filled in again, including the 12 of the event.
    menu.GetObject().Destroy();
    Play(k_frame);
    TopMenuView& next = project.Get<TopMenuController>().GetTopMenu();
    EXPECT_EQ(next.CurrentState(), TopMenuItems::None);
    EXPECT_EQ(Number(next.FindView("Coin")), "500");
    EXPECT_EQ(Number(next.FindView("EventCurrency")), "12");
}

struct Streams : GameWithPlayer {
    CurrencyStreamHandler& Start(int amount, int most, int least) {
        CurrencyStreamConfig config;
        config.CurrencyTemplate = engine::TemplateLink("Prefabs/UI/Currency/FlyingCurrency");
        config.Amount = amount;
        config.MAXAmountOfCurrencies = most;
        config.MINValuePerCurrency = least;
        config.CurrencyTravelTime = 0.25f;
        config.TimePerCurrency = 0.1f;
        config.Target.position = {500, 400};
        config.CurrencyStreamContainer = container;
        // Assigning destroys the handler before it, so call Start again only when the earlier
        // routine has ended.
        stream = std::make_unique<CurrencyStreamHandler>(
            nullptr, config,
            CurrencyStreamHandler::Callbacks{
                .onCountUpdate = [this](int remaining) { notes += fmt::format("-{} ", remaining); },
                .onAddCurrency = [this](int value) { notes += fmt::format("+{} ", value); },
                .onCurrencyUpdate = [this] { notes += "sync "; },
                .onFinalCurrencyLaunched = [this] { notes += "last "; },
                .onCompleted = [this] { notes += "done"; }});
        routine = engine::RoutineRunner::Start(stream->PlayCurrencyStream(true));
        return *stream;
    }
    engine::Object* container = &engine::Object::Create("Popup", canvas);
    std::unique_ptr<CurrencyStreamHandler> stream;
    engine::RoutineHandle routine;
    std::string notes;
};

TEST_F(Streams, SplitAmountsEvenly) {
    using Split = std::pair<int, int>;
    // Each case gives amount, most pieces and least value, then the value per piece and the number
    // of pieces. Ten in at most four gives 3 each, rounded up, and the last piece carries the
    // remaining 1. Limits of 0 count as 1, so 5 flies as one piece.
    const std::tuple<int, int, int, Split> cases[] = {{10, 4, 1, {3, 4}}, {100, 10, 1, {10, 10}}, {5, 10, 2, {2, 3}},
                                                      {7, 50, 1, {1, 7}}, {0, 5, 1, {0, 0}},      {5, 0, 0, {5, 1}}};
    for (const auto& [amount, most, least, split] : cases) {
        EXPECT_EQ(CurrencyStreamUtils::GetCurrencyValues(amount, most, least), split) << amount;
    }
}

TEST_F(Streams, CountDownAtTheSourceAndUpAtTheCounter) {
    Start(10, 4, 1);
    // Pieces start at 0, 0.1, 0.2 and 0.3 s and fly for 0.25 s, so the first +3 lands between the
    // third and fourth launch. The source counts down 10, 7, 4, 1, 0.
    Play(0.32);
    EXPECT_EQ(notes, "-10 -7 -4 -1 +3 -0 last ");
    EXPECT_TRUE(routine.IsRunning());
    Play(0.5);
    // The other three land with 3, 3 and the remaining 1, and only then come the sync and the end.
    EXPECT_EQ(notes, "-10 -7 -4 -1 +3 -0 last +3 +3 +1 sync done");
    EXPECT_FALSE(routine.IsRunning());
    EXPECT_TRUE(container->Children().empty());
}

TEST_F(Streams, AlwaysEnd) {
    Start(0, 4, 1);
    Play(0.1);
    EXPECT_FALSE(routine.IsRunning()) << "with nothing to fly";
    EXPECT_EQ(notes, "-0 last sync done");

    notes.clear();
    Start(10, 4, 1);
    Play(0.15);
    // Two pieces are in the air and none has landed. No +3 comes any more, but the sync still
    // does, so the counter can catch up.
    container->SetActive(false);
    Play(0.1);
    EXPECT_FALSE(routine.IsRunning()) << "when their popup closes";
    EXPECT_EQ(notes, "-10 -7 -4 last sync done");

    container->SetActive(true);
    notes.clear();
    // Cut short right after the start, the stream reports its last launch but neither sync nor
    // done.
    Start(10, 4, 1).Shutdown();
    Play(0.1);
    EXPECT_FALSE(routine.IsRunning()) << "when they are cut short";
    EXPECT_EQ(notes, "-10 last ");
}

}  // namespace
}  // namespace Velmora::UI
