/*
 * Keeps a table of what each currency is worth in dollars and converts through it. Update counts
 * down and starts a refresh, which loads the stored file while it is fresh and otherwise tries the
 * network first. The outcome sets the next countdown. A table is replaced only by one that was
 * read successfully, so conversions go on with the old one in the meantime.
 */
#include "economy/settings/currency_conversion_service.h"

#include <charconv>
#include <cmath>

#include "core/persistence/files/file_system.h"
#include "core/persistence/json/json.h"
#include "core/utils/log_utils.h"
#include "engine/base/frame_time.h"

namespace Velmora {

namespace {

constexpr double k_retrieveThreshold = 24 * 3600;
constexpr double k_cooldownAfterStart = 60;
constexpr double k_cooldownAfterFailure = 300;

struct ExchangeRateObject {
    engine::OrderedMap<std::string, float> rates;  // how many units one dollar buys
    DESCRIBE(ExchangeRateObject, (), rates)
};

// Through its shortest text, so that a rate of 0.85 is exactly that and not the nearest 32-bit number.
double AsWritten(float rate) {
    const std::string text = fmt::format("{:.7g}", rate);
    double value = 0;
    std::from_chars(text.data(), text.data() + text.size(), value);
    return value;
}

engine::Path TableFile() {
    return FileSystem::GetPath(StorageType::Permanent, CurrencyConversionService::GetConversionFilename());
}

}  // namespace

std::optional<double> CurrencyConversionService::GetRateForConversion(std::string_view originalType,
                                                                      std::string_view destinationType) const {
    // Holds for any code, even before a table is loaded.
    if (originalType == destinationType) return 1;
    const double* original = m_currencyToUSD.Find(originalType);
    if (!original) return std::nullopt;
    if (destinationType == CurrencyCode_USD) return *original;
    const double* destination = m_currencyToUSD.Find(destinationType);
    // With 0.8 euros and 0.5 pounds to the dollar, the table holds 1.25 and 2, so one euro gives
    // 1.25 / 2 = 0.625 pounds.
    return destination ? std::optional(*original / *destination) : std::nullopt;
}

std::optional<CurrencyConversionService::Converted> CurrencyConversionService::ConvertCurrency(
    std::string_view originalType, double originalValue, std::string_view destinationType) const {
    const auto rate = GetRateForConversion(originalType, destinationType);
    return rate ? std::optional(Converted{*rate * originalValue, *rate}) : std::nullopt;
}

void CurrencyConversionService::Update() {
    m_retrieveCooldown -= engine::Time::UnscaledDelta();
    if (m_retrieveCooldown >= 0) return;
    // Set before the refresh starts, because a refresh that finishes sets its own, usually longer,
    // wait. While one is still running, this only spaces out the checks.
    m_retrieveCooldown = k_cooldownAfterStart;
    if (!m_isRefreshInProgress) Refresh().Forget();
}

void CurrencyConversionService::OnApplicationDidEnterForeground() {
    // The countdown follows frame time, the file's age the system clock, so the shorter wait wins.
    // At 0 the next Update that moves time forward starts a refresh.
    m_retrieveCooldown = m_hasRetrievedTable ? std::min(m_retrieveCooldown, SecondsUntilStale().value_or(0)) : 0;
}

std::optional<double> CurrencyConversionService::SecondsUntilStale() const {
    std::error_code error;
    const auto written = std::filesystem::last_write_time(TableFile(), error);
    if (error) return std::nullopt;
    const double age = std::chrono::duration<double>(std::filesystem::file_time_type::clock::now() - written).count();
    // A file from the future was written before the clock was set back; nobody knows its age.
    return age >= 0 && age < k_retrieveThreshold ? std::optional(k_retrieveThreshold - age) : std::nullopt;
}

engine::Task<> CurrencyConversionService::Refresh() {
    const engine::Ref self(this);
    m_isRefreshInProgress = true;
    auto freshFor = SecondsUntilStale();
    bool isLoaded = false;
    if (!freshFor && m_fetch && !m_currencyConversionURL.empty()) {
        const auto fetching = m_fetch(m_currencyConversionURL);
        const auto answer = co_await fetching;
        // The service may have been destroyed during the wait, so no member may be touched before
        // this check.
        if (!self) co_return;
        // Only a whole table may take the place of the old one: what comes may be some server's page about an error.
        isLoaded = answer && LoadTable(*answer, m_currencyConversionURL);
        // If writing fails, the new table is used all the same, but freshFor stays empty and the
        // next attempt comes after 300 seconds.
        if (isLoaded && engine::Files::Write(TableFile(), *answer)) freshFor = k_retrieveThreshold;
    }
    // Serves two cases: a file still fresh, for which nothing was fetched, and an old one when the
    // network gave no usable table.
    if (!isLoaded) {
        const auto stored = engine::Files::Read(TableFile());
        isLoaded = stored && LoadTable(*stored, TableFile().string());
    }
    m_isRefreshInProgress = false;
    // A file 20 hours old that loads leaves 4 hours, or 14400 seconds. A stale table is used too,
    // but with the short wait.
    m_retrieveCooldown = isLoaded && freshFor ? *freshFor : k_cooldownAfterFailure;
}

bool CurrencyConversionService::LoadTable(const std::string& text, const std::string& source) {
    try {
        engine::OrderedMap<std::string, double> table;
        for (const auto& [code, rate] : Json::Deserialize<ExchangeRateObject>(text, source).rates) {
            // Rates that are zero, negative or not finite are left out, so the division here and
            // the one between two currencies never meet a zero.
            if (std::isfinite(rate) && rate > 0) table[code] = 1 / AsWritten(rate);
        }
        if (table.empty()) throw engine::DataError(source + ": expected a table of \"rates\"");
        // Filled aside and moved in only now, so a document that fails above leaves the current
        // rates untouched.
        m_currencyToUSD = std::move(table);
        m_hasRetrievedTable = true;
        return true;
    } catch (const engine::DataError& error) {
        LogUtils::WarningLog(error.what());
        return false;
    }
}

}  // namespace Velmora
