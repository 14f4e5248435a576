/*
 * Runs a currency converter against a scripted answer instead of a network, stepping game time by
 * hand so that requests and retries can be counted. Start builds a service whose request function
 * adds to m_requests and returns the given answer, and Pass lets it run for some seconds. The
 * services of one test share the table file, so a later one can serve rates it did not fetch
 * itself.
 */
#include "economy/settings/currency_conversion_service.h"

#include <gtest/gtest.h>

#include "engine/base/frame_time.h"
#include "support/game_folders.h"

namespace Velmora {
namespace {

class CurrencyConversion : public GameFoldersTest {
protected:
    CurrencyConversionService Start(std::optional<std::string> answer) {
        return CurrencyConversionService("https://rates.example/latest.json",
                                         [this, answer](std::string) -> engine::Task<std::optional<std::string>> {
                                             ++m_requests;
                                             co_return answer;
                                         });
    }
    static void Pass(CurrencyConversionService& service, int seconds) {
        for (int i = 0; i < seconds * 10; ++i) {
            engine::Time::Advance(0.1);
            service.Update();
        }
    }
    const engine::Path m_file = Persistent("QDL_CurrencyTable.json");
    int m_requests = 0;
};

constexpr const char* k_rates =
    R"({"timestamp": 1, "base": "USD", "rates": {"USD": 1, "EUR": 0.8, "GBP": 0.5, "XXX": 0, "ABC": 0.85}})";

TEST_F(CurrencyConversion, GoesThroughDollars) {
    auto service = Start(k_rates);
    EXPECT_EQ(service.GetRateForConversion("EUR", "EUR"), 1);
    EXPECT_EQ(service.ConvertCurrency("EUR", 10, "USD"), std::nullopt);
    Pass(service, 1);
    // 10 / 0.8 is 12.5 dollars, and 12.5 * 0.5 is 6.25 pounds.
    EXPECT_DOUBLE_EQ(service.ConvertCurrency("EUR", 10, "USD")->Value, 12.5);
    EXPECT_DOUBLE_EQ(service.ConvertCurrency("EUR", 10, "GBP")->Value, 6.25);
    EXPECT_DOUBLE_EQ(service.ConvertCurrency("USD", 10, "EUR")->Value, 8);
    EXPECT_EQ(service.GetRateForConversion("ABC", "USD"), 1 / 0.85);
    // A rate of 0 counts as no rate, since going through dollars would divide by it.
    EXPECT_EQ(service.GetRateForConversion("XXX", "USD"), std::nullopt);
}

TEST_F(CurrencyConversion, KeepsTheLastGoodTable) {
    auto first = Start(k_rates);
    Pass(first, 1);
    EXPECT_EQ(m_requests, 1);
    auto fresh = Start("never asked for");
    Pass(fresh, 1);
    EXPECT_EQ(m_requests, 1);
    EXPECT_TRUE(fresh.HasRetrievedTable());

    // A file written moments ago spared the second service its request. At 25 hours old it makes
    // the next ones ask again, while its rates still serve.
    std::filesystem::last_write_time(m_file, std::filesystem::file_time_type::clock::now() - std::chrono::hours(25));
    engine::LogCapture log;
    for (const auto& answer : {std::optional<std::string>("<html>502</html>"), std::optional<std::string>("{}"),
                               std::optional<std::string>()}) {
        m_requests = 0;
        auto service = Start(answer);
        Pass(service, 299);
        EXPECT_EQ(m_requests, 1);
        EXPECT_DOUBLE_EQ(service.ConvertCurrency("EUR", 10, "USD")->Value, 12.5);
        EXPECT_EQ(engine::Files::Read(m_file), k_rates);
        // After a failed answer the next request waits about five minutes: none more in the first
        // 299 seconds, a second one by 302.
        Pass(service, 3);
        EXPECT_EQ(m_requests, 2);
    }
}

}  // namespace
}  // namespace Velmora
