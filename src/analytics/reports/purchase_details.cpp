/*
 * Turns a revenue signal into purchase details, with the receipt unpacked into the signed text and
 * its signature. ReadReceipt works in layers: an outer object names the store and holds the
 * payload, and for Google Play the payload is itself JSON text that is parsed again. Each refusal
 * logs its reason and gives an empty receipt, yet the details are still filled in from the rest of
 * the signal.
 */
#include "analytics/reports/purchase_details.h"

#include "core/utils/log_utils.h"
#include "economy/settings/currency_conversion_service.h"

namespace Velmora {

namespace {

// None for anything but an object. What can't be read isn't quoted: it may hold half a receipt.
std::optional<engine::JsonValue> ReadObject(const std::string& text) {
    // The last argument turns exceptions off, so broken text gives a discarded value, which isn't
    // an object.
    engine::JsonValue value = engine::JsonValue::parse(text, nullptr, false);
    return value.is_object() ? std::optional(std::move(value)) : std::nullopt;
}

std::string TextAt(const engine::JsonValue& object, const char* key) {
    const auto found = object.find(key);
    return found != object.end() && found->is_string() ? found->get<std::string>() : "";
}

SignedReceipt Refused(std::string_view why) {
    LogUtils::ErrorLog(why);
    return {};
}

}  // namespace

SignedReceipt ReadReceipt(const std::string& receipt) {
    if (receipt.empty()) return Refused("Product has no receipt");
    const auto whole = ReadObject(receipt);
    if (!whole) return Refused("Could not parse receipt");
    const std::string store = TextAt(*whole, "Store"), payload = TextAt(*whole, "Payload");
    if (payload.empty()) return Refused("[GameIAPService || PurchaseCompleted] Receipt is missing it's payload.");
    if (store == "AppleAppStore" || store == "MacAppStore") return {payload, ""};
    if (store != "GooglePlay") return Refused("Unknown store");
    const auto content = ReadObject(payload);
    if (!content) return Refused("[GameIAPService || PurchaseCompleted] Receipt is missing it's payload.");
    if (TextAt(*content, "signature").empty()) return Refused("Signature not found");
    return {TextAt(*content, "json"), TextAt(*content, "signature")};
}

// Price and currency switch together: 4.99 EUR with a dollar price of 5.40 is told as 5.40 in
// dollars, never as 5.40 EUR.
IAPDetails PurchaseDetailsOf(const RevenueSignal& signal, const std::optional<DollarPrice>& dollars) {
    const std::string currency = dollars ? CurrencyConversionService::CurrencyCode_USD : signal.CurrencyCode;
    SignedReceipt receipt = ReadReceipt(signal.Receipt);
    return {.productId = signal.ProductGameId,
            .quantity = 1,
            .price = dollars ? dollars->value : signal.Price,
            .receipt = std::move(receipt.text),
            .receiptSignature = std::move(receipt.signature),
            .revenueType = currency,
            .currency = currency,
            .transactionId = signal.TransactionId};
}

}  // namespace Velmora
