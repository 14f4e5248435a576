#include "app/startup/exchange_rates.h"

#include "economy/settings/currency_conversion_service.h"
#include "engine/base/resources.h"
#include "engine/net/web_request.h"

namespace Velmora {

namespace {

struct ExchangeRateSettings {
    std::string address;  // "https://rates.example/latest.json"
    DESCRIBE(ExchangeRateSettings, (), address)
};

engine::Task<std::optional<std::string>> FetchDocument(std::string url) {
    const auto sending = engine::Web::Send({.url = std::move(url)});
    const engine::WebAnswer answer = co_await sending;
    if (answer.hasNetworkError || answer.hasHttpError) co_return std::nullopt;
    co_return answer.body;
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
