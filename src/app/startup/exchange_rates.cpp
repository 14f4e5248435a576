/*
 * Binds the currency conversion service at start, giving it the address from the settings and
 * FetchDocument as its means to download the rates.
 */
#include "app/startup/exchange_rates.h"

#include "backend/transport/http_request_service.h"
#include "core/utils/log_utils.h"
#include "economy/settings/currency_conversion_service.h"
#include "engine/base/resources.h"

namespace Velmora {

namespace {

constexpr std::uint32_t k_timeoutSeconds = 5;

struct ExchangeRateSettings {
    std::string address;  // "https://rates.example/latest.json"
    DESCRIBE(ExchangeRateSettings, (), address)
};

// The url is taken by value because the coroutine may outlive the caller's string. An exception is
// logged and not passed on; the caller then gets an empty optional.
engine::Task<std::optional<std::string>> FetchDocument(std::string url) {
    std::optional<std::string> document;
    try {
        HttpRequestBuilder request(std::move(url), k_timeoutSeconds);
        request.Get();
        // The callback writes into a local of this coroutine, so the request has to be awaited
        // before the document is returned.
        const engine::Task<> sending = HttpRequestService::Send(
            request, [&document](const HttpResponse& response) { document = response.Body; }, nullptr);
        co_await sending;
    } catch (const std::exception& error) { LogUtils::ExceptionLog(error, "asking for the exchange rates"); }
    co_return document;
}

}  // namespace

void BindExchangeRates(engine::Container& container) {
    container
        .Single<CurrencyConversionService>([](engine::Container&) {
            const auto settings = engine::Resources::Record<ExchangeRateSettings>("Settings/ExchangeRates");
            return std::make_unique<CurrencyConversionService>(settings->address, FetchDocument);
        })
        .AtStart();
}

}  // namespace Velmora
