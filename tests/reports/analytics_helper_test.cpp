/*
 * Drives the analytics helper, service, statistics and receipt reader, and checks what a recording
 * listener was told. Tests usually call CountOnly with the event names to let through, then make
 * calls on the helper and read the result through Names and Last. Time stands still until a test
 * moves now, so days and seconds can be checked exactly. Last gives values as text, so numbers and
 * flags are compared with strings such as "3" and "False".
 */
#include <gmock/gmock.h>

#include "analytics/reports/purchase_details.h"
#include "engine/base/log.h"
#include "told_events.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;
using testing::ElementsAre;

// The launch is logged before the service has been set up, so it has to wait: an Update alone
// sends nothing, and it arrives only once CountOnly has run. The typed player name is left out on
// the way while music_status gets through.
TEST_F(ToldEvents, WaitForTheServiceAndLeaveTypedNamesAtHome) {
    helper.LogFirstLaunch();
    helper.SetUserProperties({{{"player_name", "Ada"}, {"music_status", true}}});
    helper.Update();
    EXPECT_TRUE(events.empty());
    CountOnly({"first_launch"});
    helper.Update();
    EXPECT_THAT(Names(), ElementsAre("first_launch"));
    EXPECT_EQ(Last("session_time"), "0");
    EXPECT_EQ(user.Find("player_name"), nullptr);
    EXPECT_EQ(user.at("music_status"), true);
    // Logged a second time, the first launch adds no event.
    helper.LogFirstLaunch();
    EXPECT_EQ(events.size(), 1u);
}

// Attempts are counted on through lost, quit and won games alike. The replay flag doesn't mean
// that the level was won before: Harbour's first win, at attempt 3, already says "True", while
// Pier's win at its first attempt says "False".
TEST_F(ToldEvents, CountLevelsAndTellWhatWasPlayedBefore) {
    using Outcome = MatchThree::MatchThreeSessionModel::Outcome;
    CountOnly({"level_account"});
    MatchThree::MatchThreeSessionModel session{.LevelName = "Harbour", .BoostsUsed = {{"Hammer", 2}}};
    struct Attempt {
        Outcome outcome;
        const char *attempts, *replay;
    };
    for (const auto& [outcome, attempts, replay] : {Attempt{Outcome::Lost, "1", "False"},
                                                    {Outcome::Quit, "2", "False"},
                                                    {Outcome::Won, "3", "True"},  // it has cost him enough
                                                    {Outcome::Won, "4", "True"}}) {
        session.Result = outcome;
        helper.LogMatch3({session, 0});
        EXPECT_EQ(Last("attempts"), attempts);
        EXPECT_EQ(Last("replay"), replay) << attempts;
    }
    // The boost's name becomes part of the property name in lower case, with the number used as
    // its value.
    EXPECT_EQ(Last("boost_used.hammer"), "2");
    EXPECT_EQ(Last("objective_percentage_completed"), "unknown");
    session = {.LevelName = "Pier", .Result = Outcome::Won};
    helper.LogMatch3({session, 0});
    EXPECT_EQ(Last("replay"), "False");
}

// A purchase in a level belongs to it, also when only the till knows of it.
TEST_F(ToldEvents, SayInWhichLevelSomethingWasSpent) {
    CountOnly({"currency_spent"});
    // The spending below names no level, so level_id and mode can come only from what was kept of
    // this call.
    helper.OnMatchLevel({3, "eoc_league"});
    helper.LogCurrencySpent({.SpentCurrencyId = "Coin", .SpentQuantity = 300, .PurchasedItemId = "Hammer"});
    EXPECT_EQ(Last("level_id"), "3");
    EXPECT_EQ(Last("mode"), "eoc_league");
}

// The same purchase is logged three times. IAP_Repeat comes with the second one only, not with
// each one after the first.
TEST_F(ToldEvents, CountPurchasesOnce) {
    CountOnly({"revenue", "IAP_Made", "IAP_Repeat"});
    RevenueSignal signal{
        .ProductStoreId = "com.coins",
        .ProductGameId = "coins",
        .CurrencyCode = "XYZ",
        .Price = 4.99,
        .Receipt = R"({"Store": "GooglePlay", "Payload": "{\"json\": \"{}\", \"signature\": \"abc\"}"})",
        .Status = RevenueSignal::EndStatus::Complete,
        .Payouts = {{"Coin", 100}, {"Coin", 50}, {"Hammer", 1}}};
    for (int i = 0; i < 3; ++i) helper.LogRevenue(signal);
    EXPECT_THAT(Names(),
                ElementsAre("revenue", "IAP_Made", "revenue", "IAP_Made", "IAP_Repeat", "revenue", "IAP_Made"));
    // This refers into the events vector, which may move when it grows, so it must not be used
    // after the next LogRevenue. The failed purchase below is read through events again.
    const EventProperties& told = events.front().Properties;
    // Two payouts of the same item are added up under one name: 100 + 50 = 150.
    EXPECT_EQ(ToText(told.at("coin_added")), "150");
    EXPECT_EQ(ToText(told.at("hammer_added")), "1");
    EXPECT_EQ(ToText(told.at("error_code")), "none");
    // The fixture's currency service is given no rates, so the price stays in its own currency.
    EXPECT_EQ(ToText(told.at("currency_converted")), "False");
    // The signature lies in a JSON text that is itself a string inside the receipt, so two rounds
    // of parsing are needed to reach it.
    EXPECT_EQ(events.front().IapDetails->receiptSignature, "abc");
    EXPECT_EQ(events.front().IapDetails->currency, "XYZ");

    const engine::LogCapture log;
    // Without a status the purchase counts as failed, and the reason supplies the error code. It
    // carries no purchase details and leaves the count at 3.
    signal.Status.reset();
    signal.FailReason = PurchaseFailureReason::UserCancelled;
    helper.LogRevenue(signal);
    EXPECT_EQ(Last("error_code"), "5");
    EXPECT_EQ(Last("currency_added"), "none");
    EXPECT_FALSE(events.back().IapDetails);
    EXPECT_EQ(statistics.GetIAPCount(), 3);
}

// Each receipt is broken in a different place and must give an empty text and its own complaint.
// The word "secret" stands in for the contents, so finding it in the log would mean that a receipt
// was quoted.
TEST(ReceiptTest, NamesWhatIsWrongWithoutQuotingIt) {
    const std::pair<const char*, const char*> cases[] = {
        {"", "no receipt"},
        {"secret", "Could not parse"},
        {R"({"Store": "GooglePlay"})", "payload"},
        {R"({"Store": "GooglePlay", "Payload": "secret"})", "payload"},
        {R"({"Store": "GooglePlay", "Payload": "{\"json\": \"secret\"}"})", "Signature not found"},
        {R"({"Store": "Barrow", "Payload": "secret"})", "Unknown store"}};
    for (const auto& [receipt, complaint] : cases) {
        const engine::LogCapture log;
        EXPECT_EQ(ReadReceipt(receipt).text, "");
        EXPECT_TRUE(log.Has(complaint)) << receipt;
        EXPECT_FALSE(log.Has("secret"));
    }
    // This store's payload is handed on as it is and needn't be JSON.
    EXPECT_EQ(ReadReceipt(R"({"Store": "AppleAppStore", "Payload": "whole"})").text, "whole");
}

// Nothing is told on day 0. On day 3 the player is told as retained for day 1 as well, though
// nothing was logged that day, but the check-in is for day 3 alone. The second round of the loop
// adds nothing.
TEST_F(ToldEvents, TellOnceThatThePlayerCameBack) {
    CountOnly({"D1_Retained", "D3_Retained", "D7_Retained", "D3_Checkin"});
    sessions.OnAppLaunched();
    helper.LogRetention({0, 0});
    EXPECT_TRUE(events.empty());
    now += std::chrono::days(3);
    for (int i = 0; i < 2; ++i) helper.LogRetention({3, 3});
    EXPECT_THAT(Names(), ElementsAre("D1_Retained", "D3_Retained", "D3_Checkin"));
}

TEST_F(ToldEvents, CountPlayTimeOnceHoweverTheGameEnds) {
    statistics.StartPlayTime();
    now += 100s;
    statistics.StopPlayTime();
    now += 1h;  // somewhere else
    // A stop without a start must not add the hour that has passed since the last one.
    statistics.StopPlayTime();
    EXPECT_EQ(statistics.GetTimePlayedSeconds(), 100);
    statistics.StartPlayTime();
    now += 20s;
    // The stretch that is still running counts too: 100 + 20, without a stop.
    EXPECT_EQ(statistics.GetTimePlayedSeconds(), 120);
}

// Each of the first three names is held back for another reason: a sampling rate of 0, the
// provider's blacklist, and absence from the settings. Only level_account passes all three.
TEST_F(ToldEvents, GoOnlyWhereTheSettingsSay) {
    AnalyticsSettingsModel settings = Settings({"level_account", "popup_shown"});
    settings.providers.front().eventsBlacklist = {"popup_shown"};
    settings.events.push_back({.eventName = "rare", .samplingRate = 0});
    service.Setup(settings, true);
    EXPECT_FALSE(isOut);
    // Kept to compare after the opt-out: the player's draw for sampling must outlast it.
    const double assignment = storage.Read<double>("user_sampling_assignment");
    for (const char* name : {"rare", "popup_shown", "never_heard_of", "level_account"}) service.LogEvent(name, {});
    EXPECT_THAT(Names(), ElementsAre("level_account"));
    EXPECT_EQ(Last("sampling_rate"), "100");

    service.Setup(settings, false);
    EXPECT_TRUE(isOut);
    EXPECT_EQ(storage.Read<double>("user_sampling_assignment"), assignment);
    service.Setup(settings, true);
    // If isOut were still true here, the check after switching analytics off would pass without
    // proving anything.
    ASSERT_FALSE(isOut);
    settings.isAnalyticsEnabled = false;
    service.Setup(settings, true);
    EXPECT_TRUE(isOut) << "what still waits there stays here, too";
    EXPECT_FALSE(service.LogEvent("level_account", {}));
}

}  // namespace
}  // namespace Velmora
