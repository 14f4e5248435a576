/*
 * Checks that event currencies keep their quantities per player and when they are saved, and that
 * adverts are chosen by priority. The EventCurrencies fixture is itself the player and the
 * provider of that player, so a test can swap the player through id and count save requests in
 * saves. Handlers have to find their currency anew on each use, which is why they may come before
 * it or outlast it.
 */
#include "events/event_currency_service.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "events/event_adverts.h"

namespace Velmora {
namespace {

class EventCurrencies : public testing::Test, public IPlayerProvider, public IPlayer {
protected:
    IPlayer& Player() override { return *this; }
    const std::string& Identifier() const override { return id; }
    void RequestWriteProgressSaveDataToExternal(std::string_view, bool, bool, bool) override { ++saves; }

    const EventCurrencyData shells{.ID = "shells",
                                   .DisplayName = "Shells",
                                   .Quantity = 3,
                                   .IconPaths = {{ItemIconType::DropShadow, "shell"}},
                                   .DefaultIconType = ItemIconType::DropShadow};
    std::string id = "player";
    int saves = 0;
    // Declared before currencies, which is built from it; members are made in this order.
    GameDataModelProvider models{*this};
    EventCurrencyService currencies{models};
};

TEST_F(EventCurrencies, AKnownOneKeepsItsQuantityAndTakesOverItsLook) {
    EventCurrencyHandler early = currencies.GetEventCurrencyHandler("shells");
    EXPECT_EQ(early.Quantity(), 0);
    currencies.RegisterEventCurrency(shells).SetQuantity(8);
    EXPECT_EQ(early.Quantity(), 8) << "a handle may be older than its currency";
    // One save for registering and one for SetQuantity; the exchange sets the count back to 0.
    EXPECT_EQ(std::exchange(saves, 0), 2);

    EventCurrencyData renamed = shells;
    renamed.DisplayName = "Pearls";
    currencies.RegisterEventCurrency(renamed);
    EXPECT_EQ(currencies.TryGetEventCurrencyData("shells")->DisplayName, "Shells");
    EXPECT_EQ(saves, 0);
    // A new name alone was ignored. Once the icons differ too, the name is taken over with them,
    // but the quantity stays 8 and not the 3 in the data.
    renamed.IconPaths[ItemIconType::ThickOutline] = "pearl";
    currencies.RegisterEventCurrency(renamed);
    EXPECT_EQ(currencies.TryGetEventCurrencyData("shells")->DisplayName, "Pearls");
    EXPECT_EQ(early.Quantity(), 8);
    EXPECT_EQ(saves, 1);
}

TEST_F(EventCurrencies, HandlesOutliveWhatTheySpeakOf) {
    const engine::LogCapture log;
    EventCurrencyHandler tokens = currencies.RegisterEventCurrency(shells);
    EXPECT_EQ(currencies.GetCurrencyViewID("shells"), "EventCurrency");
    EXPECT_EQ(currencies.GetCurrencyViewID("kites"), "kites");
    id = "another player";
    EXPECT_EQ(tokens.Quantity(), 0);
    id = "player";
    EXPECT_EQ(tokens.Quantity(), 3);
    currencies.RemoveEventCurrency("shells");
    currencies.RemoveEventCurrency("shells");
    tokens.SetQuantity(5);
    EXPECT_EQ(tokens.Quantity(), 0);
    EXPECT_TRUE(log.Has("Tried to remove EventCurrency shells which is not registered."));
}

struct Advert : IEventAdvert {
    explicit Advert(int priority) : priority(priority) {}
    int AdvertPriority() const override { return priority; }
    bool HasAdvert() const override { return hasAdvert; }
    // Only the address matters: shown casts it back to Advert, and nothing may use it as an
    // engine::Object in between.
    engine::Object* GetAdvertObject() override { return reinterpret_cast<engine::Object*>(this); }
    int priority;
    bool hasAdvert = true;
};

TEST(EventAdverts, TheFirstOfTheMostUrgentIsShown) {
    Advert late(7), first(3), second(3);
    EventAdvertProvider adverts;
    const auto shown = [&] { return reinterpret_cast<Advert*>(adverts.TryGetEventAdvertObject()); };
    EXPECT_EQ(shown(), nullptr);
    // A smaller number is more urgent. first is registered twice, yet a single UnRegisterAdvert is
    // enough to let second through.
    for (Advert* advert : {&late, &first, &first, &second}) adverts.RegisterAdvert(*advert);
    EXPECT_EQ(shown(), &first);
    adverts.UnRegisterAdvert(first);
    EXPECT_EQ(shown(), &second);
    second.hasAdvert = false;
    EXPECT_EQ(shown(), &late);
}

}  // namespace
}  // namespace Velmora
