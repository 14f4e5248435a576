/*
 * Checks the arithmetic around prices: which price point follows a given price, how a price is
 * written in its currency, and what value a purchase history yields for a spending tier. Fixed
 * numbers go in and exact decimals or texts are expected.
 */
#include <gtest/gtest.h>

#include "progression/prerequisite_evaluation_service.h"
#include "store/purchase/iap_tier_utils.h"
#include "store/purchase/price_points.h"
#include "store/purchase/spending_utils.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

std::vector<Decimal> Prices(const std::vector<double>& values) {
    std::vector<Decimal> prices;
    for (const double value : values) prices.push_back(Decimal::From(value));
    return prices;
}

TEST(PricePoints, AreFoundOrGuessed) {
    // The values are out of order and 0.99 occurs twice; the set has to cope with both.
    const IAPTierSet exact(Prices({4.99, 0.99, 1.99, 0.99}));
    const IAPQuasiTierSet few(Prices({0.99, 1.99, 4.99}));
    const IAPQuasiTierSet many(Prices({0.99, 1.99, 4.99, 9.99, 19.99, 49.99, 99.99}));
    const IAPQuasiTierSet halves(Prices({0.99, 1.49, 1.99}));
    struct Case {
        const IAPTierSet& set;
        double price, best;
    };
    // The exact set gives the next tier strictly above the price, so 1.99 leads to 4.99, and
    // beyond its last tier the price itself. The other sets can also name prices missing from
    // their lists: 3.2 becomes 3.99 and 120 becomes 129.99.
    const Case cases[] = {{exact, 1.5, 1.99},  {exact, 1.99, 4.99}, {exact, 5, 5},       {few, 3.2, 3.99},
                          {few, 4.8, 4.99},    {few, 0.5, 1.99},    {few, -1, -1},       {many, 12.3, 19.99},
                          {many, 120, 129.99}, {halves, 1.2, 1.29}, {halves, 1.49, 1.49}};
    for (const Case& tried : cases)
        EXPECT_EQ(tried.set.GetBestTier(Decimal::From(tried.price)), Decimal::From(tried.best)) << tried.price;
}

class PriceTexts : public GameFoldersTest {};

TEST_F(PriceTexts, FollowTheCurrency) {
    EXPECT_EQ(IAPTierUtils::FormatPriceForCurrency(Decimal::From(1234.5), "USD"), "$1,234.50");
    EXPECT_EQ(IAPTierUtils::FormatPriceForCurrency(Decimal::From(480), "JPY"), "¥480");
    // A currency without a known symbol leaves the bare number.
    EXPECT_EQ(IAPTierUtils::FormatPriceForCurrency(Decimal::From(4.99), "XYZ"), "4.99");
}

TEST(SpendingTiers, LookAtTheOldestDaysThatAreKept) {
    PurchaseHistory history;
    // Three days, the oldest first. Two days therefore cover 1, 3, 9 and 2, but not the 20.
    history.purchases = {{Prices({1, 3, 9})}, {Prices({2})}, {Prices({20, 5})}};
    const auto value = [&](const char* algorithm, int purchases, int days) {
        const AlgorithmSettingsModel focus{purchases, days};
        return SpendingUtils::TierValue(algorithm, {{"Highest", focus}, {"Average", focus}, {"Hybrid", focus}}, history)
            ->ToDouble();
    };
    EXPECT_EQ(value("Highest", 10, 2), 9);
    EXPECT_EQ(value("Highest", 2, 1), 3) << "the first purchases of a day";
    EXPECT_EQ(value("Highest", 1, 2), 2) << "the later day first";
    // The later day comes first, so the three purchases are 2, 1 and 3, with an average of 2.
    EXPECT_EQ(value("Average", 3, 2), 2);
    // No purchases to look at gives zero instead of a division by zero.
    EXPECT_EQ(value("Average", 0, 2), 0);
    EXPECT_EQ(value("Hybrid", 3, 2), 2) << "the last purchase wasn't the highest";
    history.purchases.back().purchaseCosts.push_back(Decimal(20));
    // Now the last purchase is also the highest, so Hybrid gives that price instead of the
    // average.
    EXPECT_EQ(value("Hybrid", 10, 3), 20);
    // An unknown algorithm has no value at all, while a known one without settings or history
    // gives zero.
    EXPECT_FALSE(SpendingUtils::TierValue("Luck", {}, history));
    EXPECT_EQ(SpendingUtils::TierValue("Hybrid", {}, {}), Decimal());
}

}  // namespace
}  // namespace Velmora
