/*
 * Asks prerequisites written as JSON about a player whose past is written straight into the
 * models. The fixture is its own player and provider, and requests to save do nothing. The tests
 * change a model through the reference they got and ask again through the shared context, which
 * knows the same models and clock.
 */
#include <gmock/gmock.h>

#include "core/persistence/clock/server_synced_time_service.h"
#include "economy/player/economy_models.h"
#include "economy/player/player_behaviour_listener.h"
#include "economy/player/player_models.h"
#include "economy/prerequisites/player_prerequisites.h"
#include "economy/prerequisites/purchase_prerequisites.h"

namespace Velmora {
namespace {

// What offers ask about a player's past. Days are counted back from now.
class SpendingConditions : public testing::Test, public IPlayerProvider, public IPlayer {
protected:
    SpendingConditions() {
        context.AddDependency(models);
        context.AddDependency(clock);
    }
    IPlayer& Player() override { return *this; }
    const std::string& Identifier() const override { return id; }
    void RequestWriteProgressSaveDataToExternal(std::string_view, bool, bool, bool) override {}

    template <class Condition>
    bool IsMet(const char* json) {
        auto condition = engine::FromJson<Condition>(engine::ParseJson(json, "test"));
        return condition.IsMet(context);
    }
    // The extra hour keeps an age just past the full days: DaysAgo(5) is 5 days and 1 hour old,
    // which meets both MinDays 5 and MaxDays 5 but not MinDays 6.
    DateTime DaysAgo(int days) { return clock.UtcNow() - std::chrono::days(days) - std::chrono::hours(1); }

    const std::string id = "player";
    // The order of these members matters: the clock is built from the models, and the context,
    // which is given both, is destroyed before them.
    GameDataModelProvider models{*this};
    ServerSyncedTimeService clock{models};
    PrerequisiteEvaluationService context;
};

TEST_F(SpendingConditions, CountTheNewestDays) {
    using InDays = RealWorldCurrencyInDaysPrerequisite;
    EXPECT_TRUE(IsMet<InDays>(R"({"TimePeriodInDays": 3, "MaximumCurrencySpent": 0})"));
    auto& purchases = models.GetOrRegisterForCurrentPlayer<IAPUserData>();
    const auto today = clock.LocalTimeNow();
    // The sums are 50 nine days back, 4 + 1 = 5 yesterday and 2 today. A period of 1 takes today
    // alone and gives 2, 3 gives 5 + 2 = 7, and 10 reaches the first and gives 57.
    purchases.purchaseHistory.purchases = {{{Decimal(50)}, today - std::chrono::days(9)},
                                           {{Decimal(4), Decimal(1)}, today - std::chrono::days(1)},
                                           {{Decimal(2)}, today}};
    EXPECT_TRUE(IsMet<InDays>(R"({"TimePeriodInDays": 1, "MinimumCurrencySpent": 2, "MaximumCurrencySpent": 2})"));
    EXPECT_TRUE(IsMet<InDays>(R"({"TimePeriodInDays": 3, "MinimumCurrencySpent": 7, "MaximumCurrencySpent": 7})"));
    EXPECT_TRUE(IsMet<InDays>(R"({"TimePeriodInDays": 10, "MinimumCurrencySpent": 57})"));
}

TEST_F(SpendingConditions, TellBuyersFromOthers) {
    using Last = DaysSinceLastPurchasePrerequisite;
    auto& purchases = models.GetOrRegisterForCurrentPlayer<IAPUserData>();
    // Someone who never paid passes a minimum of days, fails a maximum, and fails the minimum too
    // once MustHavePurchased is set.
    EXPECT_TRUE(IsMet<Last>(R"({"MinDays": 30})"));
    EXPECT_FALSE(IsMet<Last>(R"({"MinDays": 30, "MustHavePurchased": true})"));
    EXPECT_FALSE(IsMet<Last>(R"({"MaxDays": 30})"));
    purchases.UpdateLastPurchased(DaysAgo(5));
    EXPECT_TRUE(IsMet<Last>(R"({"MinDays": 5, "MaxDays": 5, "MustHavePurchased": true})"));
    EXPECT_FALSE(IsMet<Last>(R"({"MinDays": 6})"));
    EXPECT_TRUE(IsMet<PurchaserPrerequisite>(R"({"isPurchaser": true})"));

    purchases.InstancedPurchasableDataList = {{"OFFER", {{0, 1, "SPRING"}}}};
    using Count = IndividualInstancePurchaseCountPrerequisite;
    // The purchase of SPRING already uses up a maximum of 1, while SUMMER of the same offer has
    // none and passes.
    EXPECT_FALSE(IsMet<Count>(R"({"PurchasableID": "OFFER", "InstanceID": "SPRING", "MaxPurchases": 1})"));
    EXPECT_TRUE(IsMet<Count>(R"({"PurchasableID": "OFFER", "InstanceID": "SUMMER", "MaxPurchases": 1})"));
}

TEST_F(SpendingConditions, RememberWhatWasUsedLately) {
    auto& behaviour = models.GetOrRegisterForCurrentPlayer<PlayerBehaviourDataModel>();
    behaviour.AddTransaction(DaysAgo(100), PlayerBehaviourListener::k_onBoostUsed, "Hammer");
    behaviour.AddTransaction(DaysAgo(0), PlayerBehaviourListener::k_onBoostUsed, "Hammer");
    // Adding the second entry dropped the one that was 100 days old.
    EXPECT_EQ(behaviour.m_transactions.size(), 1) << "the save would grow for ever";
    behaviour.AddTransaction(DaysAgo(1), PlayerBehaviourListener::k_onBoostUsed, "Anchor");
    behaviour.AddTransaction(DaysAgo(8), PlayerBehaviourListener::k_onBoostUsed, "Hammer");
    behaviour.AddTransaction(DaysAgo(0), PlayerBehaviourListener::k_onCoinsSpent, "900");
    using Boosts = BoostUsedInDaysPrerequisite;
    EXPECT_TRUE(IsMet<Boosts>(R"({"TimePeriodInDays": 0, "MinimumBoostsUsed": 1, "MaximumBoostsUsed": 1})"));
    // Within 7 days lie one Hammer and one Anchor; the Hammer from 8 days ago is out, so asking
    // for Hammer alone finds one.
    EXPECT_TRUE(IsMet<Boosts>(R"({"TimePeriodInDays": 7, "MinimumBoostsUsed": 2, "MaximumBoostsUsed": 2})"));
    EXPECT_FALSE(IsMet<Boosts>(R"({"BoostID": "Hammer", "TimePeriodInDays": 7, "MinimumBoostsUsed": 2})"));
    EXPECT_TRUE(IsMet<CoinsSpentInDaysPrerequisite>(R"({"MinimumCoinsSpent": 900, "MaximumCoinsSpent": 900})"));
}

}  // namespace
}  // namespace Velmora
