/*
 * Checks how a season pass turns tokens into tiers, which gifts are locked, open or collected, and
 * how its times withstand a wrong clock. The fixture joins two JSON texts into a season of four
 * tiers: one gives tokens, boxes and special things, the other the items of both rows. Tests then
 * set tokens, mark gifts, buy the pass or change rules and saved times, and ask the season again.
 */
#include "events/season/data/season_pass_event_data.h"

#include <gmock/gmock.h>

#include "economy/unlockables/unlockable_service.h"
#include "ui/game_with_player.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using enum TierRewardState;

// Tokens are given per step, not in total: 0, 5, 10 and 10 add up to 0, 5, 15 and 25. Two premium
// gifts share the series "lamps", which matters when missed gifts are offered.
constexpr const char* k_tiers = R"({"Tiers": [
    {"TokensNeeded": 0},
    {"TokensNeeded": 5, "PremiumRewards": {"IsGiftbox": true, "Series": "lamps"}},
    {"TokensNeeded": 10, "PremiumRewards": {"WBUnlockableID": "WorldBuilder.Collections.Vash.SKY.SKY_DRAGON"}},
    {"TokensNeeded": 10, "FreeRewards": {"HOGMasteryID": "HARBOUR"}, "PremiumRewards": {"Series": "lamps"}}
]})";
// These tiers have no IDs and are matched with the ones above by their place.
constexpr const char* k_terms = R"({"TokensForLevel": 5, "Tiers": [
    {"FreeRewards": [{"ItemID": "Coin", "Quantity": 10}], "PremiumRewards": [{"ItemID": "Coin", "Quantity": 20}]},
    {"FreeRewards": [{"ItemID": "Coin", "Quantity": 30}, {"ItemID": "Life", "Quantity": 1}],
     "PremiumRewards": [{"ItemID": "Coin", "Quantity": 40}]},
    {"FreeRewards": [], "PremiumRewards": []},
    {"FreeRewards": [], "PremiumRewards": [{"ItemID": "Coin", "Quantity": 80}]}
]})";

// A small season of four tiers, in the middle of which a player stands.
struct SeasonPassEventDataTest : GameWithPlayer {
    SeasonPassEventDataTest() {
        project.Single<EventCurrencyService>();
        project.Single<SeasonPassServices>();
        season = std::make_unique<SeasonPassEventData>("vash", "VASH", project.Get<SeasonPassServices>());
        // The terms must be there before BuildTiers, which takes the items of each tier from them.
        season->Terms = engine::FromJson<SeasonPassRawGMCData>(engine::ParseJson(k_terms, "terms"), "terms");
        season->BuildTiers(engine::FromJson<SeasonPassRawLocalData>(engine::ParseJson(k_tiers, "tiers"), "tiers"));
        project.Get<EventCurrencyService>().RegisterEventCurrency({.ID = "vash"});
    }
    void TearDown() override {
        // The season uses services of the project, so it goes before the base class takes the
        // project down.
        season.reset();
        GameWithPlayer::TearDown();
    }
    // The tier must exist, as the result isn't checked before it is followed.
    const SeasonPassTierReward& Free(int tier) const { return *season->TryGetTierReward(tier, TierRewardType::Free); }
    const SeasonPassTierReward& Premium(int tier) const {
        return *season->TryGetTierReward(tier, TierRewardType::Premium);
    }
    // Sets up a library that holds nothing but the pass, with empty prerequisites, so that it can
    // be awarded at once.
    void BuyPass() {
        const std::string id = season->PremiumPassUnlockableID();
        project.Get<UnlockableDataManager>().Tree().BuildFromLibrary({std::make_shared<Unlockable>(
            Unlockable{id, std::make_shared<PrerequisiteList>(), std::make_shared<PrerequisiteList>()})});
        project.Get<UnlockableService>().AwardUnlockable(id);
    }
    std::vector<TierRewardState> FreeStates() const {
        std::vector<TierRewardState> states;
        for (int tier = 0; tier < 4; ++tier) states.push_back(season->StateOf(Free(tier)));
        return states;
    }
    std::unique_ptr<SeasonPassEventData> season;
};

TEST_F(SeasonPassEventDataTest, TokensLeadFromTierToTier) {
    // At 14 tokens the player is still in tier 1, since tier 2 begins at 5 + 10 = 15. More than
    // the last total of 25 leaves him in tier 3.
    for (const auto& [tokens, tier] : {std::pair{0, 0}, {4, 0}, {5, 1}, {14, 1}, {15, 2}, {25, 3}, {1000, 3}})
        EXPECT_EQ(season->CalculateTierFromTokens(tokens), tier) << tokens;
    EXPECT_EQ(season->GetNextAvailableTier(3), 3) << "behind the last there is none";
    EXPECT_TRUE(season->IsLastTier(3));
}

TEST_F(SeasonPassEventDataTest, GiftsOpenWithTheirTier) {
    EXPECT_THAT(FreeStates(), ElementsAre(Unlocked, Locked, Locked, Locked));
    // 15 tokens reach tiers 0 to 2, and a gift already collected stays so.
    season->Tokens().SetQuantity(15);
    season->MarkAsCollected(Free(1));
    EXPECT_THAT(FreeStates(), ElementsAre(Unlocked, Collected, Unlocked, Locked));
    EXPECT_EQ(season->StateOf(Premium(0)), Locked) << "without the pass";
    BuyPass();
    EXPECT_EQ(season->StateOf(Premium(0)), Unlocked);
    // The pass alone isn't enough: tier 3 needs 25 tokens.
    EXPECT_EQ(season->StateOf(Premium(3)), Locked);
}

// 25 tokens reach all four tiers, so whatever is locked here is locked by a rule. In sequence,
// tier 1 waits until tier 0 is collected and tier 3 waits for tier 2, while tier 2 is exempt.
TEST_F(SeasonPassEventDataTest, GiftsMayAskForMoreThanTheirTier) {
    season->Tokens().SetQuantity(25);
    season->UnlockRules.UnlockFreeTiersSequentially = true;
    season->UnlockRules.FreeTiersExemptFromSequentialUnlock = {2};
    EXPECT_THAT(FreeStates(), ElementsAre(Unlocked, Locked, Unlocked, Locked));
    season->MarkAsCollected(Free(0));
    EXPECT_THAT(FreeStates(), ElementsAre(Collected, Unlocked, Unlocked, Locked));
    // An extra prerequisite that isn't met locks a tier even when it is exempt from the sequence.
    season->UnlockRules.AdditionalFreeTierPrerequisites = {{2, {{.type = "Never"}}}};
    EXPECT_EQ(season->StateOf(Free(2)), Locked);
}

TEST_F(SeasonPassEventDataTest, IsCompleteWhenBothRowsAreCollected) {
    for (int tier = 0; tier < 4; ++tier) season->MarkAsCollected(Free(tier));
    EXPECT_FALSE(season->HasCollectedAllRewards());
    // The pass was never bought here, yet the premium row has to be collected too.
    for (int tier = 0; tier < 4; ++tier) season->MarkAsCollected(Premium(tier));
    EXPECT_TRUE(season->HasCollectedAllRewards());
}

// While a season runs, its list may change: nobody gets a gift twice, or loses one.
TEST_F(SeasonPassEventDataTest, KnowsItsGiftsWhereverTheyStand) {
    // Collected while the tiers have no IDs, so these gifts are known by their places, 0 and 1.
    for (int tier = 0; tier < 2; ++tier) season->MarkAsCollected(Free(tier));
    season->Tokens().SetQuantity(1000);
    season->Terms.Tiers.insert(season->Terms.Tiers.begin() + 1, {.ID = "new", .FreeRewards = {{"Coin", 7}}});
    // The old tiers get their former places as IDs: what now stands at 2 was at 1 and becomes "1".
    // That is how the marks made above still find their gifts.
    for (int tier : {0, 2, 3, 4}) season->Terms.Tiers[std::size_t(tier)].ID = std::to_string(std::max(0, tier - 1));
    season->BuildTiers({.Tiers = {{.ID = "0"}, {.ID = "new"}, {.ID = "1"}, {.ID = "2"}, {.ID = "3"}}});
    const auto isCollected = [this](int tier) { return season->StateOf(Free(tier)) == Collected; };
    // Old tiers 0 and 1, now at places 0 and 2, are collected. The new tier between them is not.
    EXPECT_TRUE(isCollected(0) && !isCollected(1) && isCollected(2) && !isCollected(3));
    EXPECT_EQ(Free(1).ItemRewards.front().Quantity, 7);
    EXPECT_EQ(Free(2).ItemRewards.front().Quantity, 30) << "what lies in a tier moves with it";
    // Four marks now face two tiers with two gifts each, so merely counting them would call the
    // season complete. One of the marks belongs to the dropped tier "1", and the free gift of "2"
    // is still open.
    season->BuildTiers({.Tiers = {{.ID = "0"}, {.ID = "2"}}});
    for (int tier = 0; tier < 2; ++tier) season->MarkAsCollected(Premium(tier));
    EXPECT_FALSE(season->HasCollectedAllRewards()) << "a gift of a tier that has gone doesn't count";
}

TEST_F(SeasonPassEventDataTest, ForgivesAClockThatWasAhead) {
    using namespace std::chrono_literals;
    const DateTime now = DateTime::UtcNow();
    SeasonPassEventProgress& progress = season->SaveData();
    progress.HasBeenActivated = true;
    // Begun a day ago for three days, the season has two left, so being archived can only come
    // from a clock that was ahead.
    progress.Begin(now - 24h, 72h);
    progress.IsArchived = progress.CanTerminate = true;
    season->BringBackFromTheFuture();
    EXPECT_FALSE(progress.IsArchived || progress.CanTerminate) << "it was over too early";
    // The start lies ten days ahead. Bringing it back must leave no more than the season's 72
    // hours; the 73rd allows for the time that passes during the test.
    progress.IndividualStartTime = now + 240h;
    progress.IndividualEndTime = now + 312h;
    season->BringBackFromTheFuture();
    EXPECT_LE(season->EndTime() - now, TimeSpan(73h));
    progress.IsArchived = true;
    // This season is really over, so it stays archived.
    progress.IndividualEndTime = now - 1h;
    season->BringBackFromTheFuture();
    EXPECT_TRUE(progress.IsArchived);
}

// A clock that is behind for a while takes nothing from the season that was entered before.
TEST_F(SeasonPassEventDataTest, KeepsItsTimesWhileTheClockIsBehind) {
    using namespace std::chrono_literals;
    auto& clock = project.Get<ServerSyncedTimeService>();
    const DateTime entry = clock.UtcNow();
    SeasonPassEventProgress& progress = season->SaveData();
    progress.HasBeenActivated = true;
    progress.Begin(entry, 28 * 24h);
    // Each call sets the clock that many days off the true time, not off the previous call, and
    // then gives the days left, rounded. Below zero means that the season is over.
    const auto daysLeftOn = [&](int day) {
        clock.SetOffset(day * 24h);
        season->BringBackFromTheFuture();
        return static_cast<int>(std::round(TotalSeconds(season->TimeLeft()) / 86400));
    };
    // 33 days before the entry the season still shows its full 28 days. It runs on from that
    // moment, so ten days later, at -23, 18 are left.
    EXPECT_EQ(daysLeftOn(-33), 28);
    EXPECT_EQ(daysLeftOn(-23), 18);
    // Past the entry the saved times count again: 28 - 1 = 27.
    EXPECT_EQ(daysLeftOn(1), 27);
    EXPECT_EQ(daysLeftOn(-1), 28) << "the last time doesn't count any more";

    EXPECT_EQ(daysLeftOn(-33), 28);
    // 30 days after the clock first showed -33, the 28 days are used up.
    EXPECT_LT(daysLeftOn(-3), 0);
    progress.CanTerminate = true;
    // By the saved times 27 days would be left, but a season that may terminate isn't opened
    // again.
    EXPECT_LT(daysLeftOn(1), 0) << "it has said goodbye";
    EXPECT_TRUE(progress.CanTerminate);
}

// With boxes closed, the coins are 20 + 80 = 100 and the box counts as one thing. Opened, it adds
// its 40 coins: 140.
TEST_F(SeasonPassEventDataTest, SumsUpWhatThePassBrings) {
    const auto boxes = season->GetTotalEventRewards(TierRewardType::Premium, false);
    EXPECT_EQ(*boxes.Find("Coin"), 100);
    EXPECT_EQ(*boxes.Find(SeasonPassEventData::k_itemGiftBox), 1);
    EXPECT_EQ(*season->GetTotalEventRewards(TierRewardType::Premium, true).Find("Coin"), 140);
}

TEST_F(SeasonPassEventDataTest, OffersWhatThePassWouldHaveBroughtByNow) {
    // 25 tokens bring the player to tier 3, so tiers 0 to 2 lie behind him.
    season->Tokens().SetQuantity(25);
    auto missed = season->GetAllUnclaimedPremiumPassRewards();
    ASSERT_EQ(missed.size(), 3u) << "the tier he is at is still before him";
    SeasonPassEventUtils::SortRewardListForMidEventPurchasePopup(missed);
    const auto ids = [](const auto& rewards) {
        std::vector<std::string> result;
        for (const SeasonPassTierReward& reward : rewards) result.push_back(reward.ID());
        return result;
    };
    EXPECT_THAT(ids(missed), ElementsAre("Premium_2", "Premium_0", "Premium_1")) << "things, coins, boxes";

    // A fifth tier with the same total of 25 moves him on to tier 4, and tier 3 now counts as
    // missed. It shares its series with tier 1, whose gift therefore drops out.
    season->Tiers.push_back({.Index = 4, .TotalTokensNeeded = 25});
    EXPECT_THAT(ids(season->GetAllUnclaimedPremiumPassRewards()), ElementsAre("Premium_0", "Premium_2", "Premium_3"))
        << "of a series only the latest";
}

TEST_F(SeasonPassEventDataTest, NamesWhatItsTiersNeed) {
    season->BaseDependencies.HOGLevels = {"HARBOUR", "ATTIC"};
    const auto needed = season->GetContentDependencyData(2, 4);
    // HARBOUR stands in the base list and in tier 3 but is named once.
    EXPECT_THAT(needed.HOGLevels, ElementsAre("HARBOUR", "ATTIC"));
    // The third and fourth parts of the unlockable's ID give the name and the entry: Vash and SKY.
    EXPECT_THAT(*needed.WorldBuilderCollections.Find("Vash"), ElementsAre("SKY"));
}

// When several things are in one gift, the WorldBuilder item decides the look, then the HOG
// mastery, then the box, and last the number of items. A box without items has no look of its own.
TEST(SeasonPassTierReward, LooksLikeWhatIsInIt) {
    using enum TierRewardViewType;
    const ItemInformation coins{"Coin", 1};
    const struct {
        SeasonPassTierReward reward;
        TierRewardViewType type;
    } k_cases[] = {
        {{}, NoRewards},
        {{.IsGiftbox = true}, NoRewards},
        {{.ItemRewards = {coins}}, SingleBasicReward},
        {{.ItemRewards = {coins, coins}}, DoubleBasicReward},
        {{.ItemRewards = {coins}, .IsGiftbox = true}, FreeRewardChest},
        {{.TierType = TierRewardType::Premium, .ItemRewards = {coins}, .IsGiftbox = true}, PremiumRewardChest},
        {{.ItemRewards = {coins}, .IsGiftbox = true, .HOGMasteryID = "HARBOUR"}, HOGUnlocked},
        {{.HOGMasteryID = "HARBOUR", .WBUnlockableID = "WorldBuilder.Collections.Vash.SKY.SKY_DRAGON"},
         WorldBuilderItem},
    };
    for (const auto& [reward, type] : k_cases) EXPECT_EQ(reward.ViewType(), type) << reward.ToString(Locked);

    engine::LogCapture log;
    // Three plain items fit no view, which gives NoRewards too, but with a complaint in the log.
    EXPECT_EQ(SeasonPassTierReward({.ItemRewards = {coins, coins, coins}}).ViewType(), NoRewards);
    EXPECT_TRUE(log.Has("Could not derive TierRewardViewType"));
}

}  // namespace
}  // namespace Velmora
