/*
 * Makes an offer's view data complete in place, so that code reading it later finds a usable text
 * in each field of k_fallback. View data that isn't an object is replaced by an empty one first.
 */
#include "store/purchase/packs/offer_look.h"

#include <set>

#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

constexpr const char* k_picture = "PackImage_SpecialOffer_1";
constexpr std::pair<const char*, const char*> k_fallback[] = {
    {"HubIconAssetPath", "icons/parcel"},
    {"imageVisualPrefabPath", k_picture},
    {"BundleNameLocalisationKey", "T[PLACEHOLDER_SPECIAL_OFFER_NAME]"},
};

}  // namespace

void OfferLook::Complete(RealCurrencyPurchaseableModel& offer) {
    static std::set<std::string> s_told;
    engine::JsonValue& look = offer.viewData.data;
    if (!look.is_object()) look = engine::JsonValue::object();
    bool isWhole = true;
    for (const auto& [field, fallback] : k_fallback) {
        engine::JsonValue& value = look[field];
        // A missing field comes out of the lookup as null, so it is replaced just like a number or
        // an empty text.
        if (value.is_string() && !value.get_ref<const std::string&>().empty()) continue;
        value = fallback;
        isWhole = false;
    }
    look["standInPrefabPath"] = k_picture;
    if (!isWhole && s_told.insert(offer.purchaseableIdentifier).second)
        LogUtils::WarningLog(
            fmt::format("[SpecialOffer] {0} has invalid view data", offer.storeIDs.IdFor(k_currentStore)));
}

}  // namespace Velmora
