#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "core/utils/date_time.h"
#include "engine/base/container.h"
#include "engine/base/ordered_map.h"
#include "engine/base/task.h"

namespace Velmora {

// Converts prices between real currencies, so that purchases can be compared. The table of rates is fetched once a day
// at most and kept on the device; the last one serves while there is no connection.
class CurrencyConversionService : public engine::Tracked, public engine::IUpdatable {
public:
    static constexpr const char* CurrencyCode_USD = "USD";

    // Gives a document from the network, or none.
    using Fetch = std::function<engine::Task<std::optional<std::string>>(std::string url)>;

    // Without an address it lives on the table that it has.
    CurrencyConversionService(std::string currencyConversionUrl, Fetch fetch)
        : m_currencyConversionURL(std::move(currencyConversionUrl)), m_fetch(std::move(fetch)) {}

    struct Converted {
        double Value;
        double Rate;
    };
    // None when a currency is not in the table.
    std::optional<Converted> ConvertCurrency(std::string_view originalType, double originalValue,
                                             std::string_view destinationType) const;
    std::optional<double> GetRateForConversion(std::string_view originalType, std::string_view destinationType) const;
    bool HasRetrievedTable() const { return m_hasRetrievedTable; }
    static std::string GetConversionFilename() { return "QDL_CurrencyTable.json"; }

    void Update() override;
    void OnApplicationDidEnterForeground();

private:
    engine::Task<> Refresh();
    // None when the file is missing or too old.
    std::optional<double> SecondsUntilStale() const;
    bool LoadTable(const std::string& text, const std::string& source);

    std::string m_currencyConversionURL;
    Fetch m_fetch;
    engine::OrderedMap<std::string, double> m_currencyToUSD;  // what one unit is worth in dollars
    bool m_hasRetrievedTable = false;
    bool m_isRefreshInProgress = false;
    double m_retrieveCooldown = 0;  // seconds until the next attempt
};

}  // namespace Velmora
