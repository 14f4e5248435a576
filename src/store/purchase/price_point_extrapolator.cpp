/*
 * Answers which prices a store would use in a currency, and keeps one tier set per currency code.
 * MakeTierSet tries its sources from exact to rough: the platform's own file for the currency, a
 * set learnt from the prices of the game's products, the fallback files, and last three built-in
 * prices.
 */
#include "store/purchase/price_point_extrapolator.h"

#include <algorithm>

#include "content/packs/content_utils.h"
#include "content/packs/permutation_names.h"
#include "core/utils/log_utils.h"

namespace Velmora {

const IAPTierSet& KZRIAPPricePointExtrapolator::GetTierSetForCurrencyCode(const std::string& currencyCode) {
    // The first call for a code settles its set. A call made before the products have prices
    // therefore keeps the fallback, even when prices come later.
    auto& tierSet = m_tierSets[currencyCode];
    if (!tierSet) tierSet = MakeTierSet(currencyCode);
    return *tierSet;
}

std::unique_ptr<IAPTierSet> KZRIAPPricePointExtrapolator::MakeTierSet(const std::string& currencyCode) {
    const std::string platform(engine::EnumName(Content::PlatformUtils::NativePlatform));
    if (!currencyCode.empty()) {
        const std::string name = platform + "_" + Content::ContentUtils::ToUpper(currencyCode);
        if (auto exact = TryGetPricePoints(name)) return std::make_unique<IAPTierSet>(*exact);
    }
    std::vector<Decimal> known;
    for (const auto& product : m_purchases.ProductInformation())
        known.push_back(m_purchases.GetProductPrice(product.storeProductID));
    // Prices that are all zero teach nothing, so they leave the choice to the fallback files.
    if (std::ranges::any_of(known, [](Decimal price) { return price != Decimal(); }))
        return std::make_unique<IAPQuasiTierSet>(known);
    for (const std::string& name : {platform + "_Fallback", std::string("Fallback")}) {
        if (auto exact = TryGetPricePoints(name)) return std::make_unique<IAPTierSet>(*exact);
    }
    return std::make_unique<IAPQuasiTierSet>(
        std::vector{Decimal::From(0.99), Decimal::From(1.99), Decimal::From(2.99)});
}

std::optional<std::vector<Decimal>> KZRIAPPricePointExtrapolator::TryGetPricePoints(const std::string& name) {
    const std::string path = "DATA/IAPTiers/" + name + ".json";
    const auto text = m_content.LoadAllText(path);
    if (!text) return std::nullopt;
    try {
        return engine::FromJson<std::vector<Decimal>>(engine::ParseJson(*text, path), path);
    } catch (const engine::DataError& error) {
        // A broken file is logged and then treated like a missing one, so the caller moves on to
        // its next source.
        LogUtils::ErrorLog(error.what());
        return std::nullopt;
    }
}

}  // namespace Velmora
