#pragma once

#include <string>

#include "core/persistence/settings/game_settings_data_model.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

struct SingleSpecialOfferSettingsModel {
    std::string purchaseableIdentifier;
    int percentageDiscount = 0;
    std::string originalPriceIdentifier;  // the same at its full price, for who wants to compare
    DESCRIBE(SingleSpecialOfferSettingsModel, (), purchaseableIdentifier, percentageDiscount, originalPriceIdentifier)
};

// What is sold in each offer. When it is on stands with all other timed items.
struct SpecialOffersSettingsModel : SettingsModel<SpecialOffersSettingsModel> {
    static constexpr const char* k_typeAndVersion = "kz.special-offer-settings-model.v7";

    engine::OrderedMap<std::string, SingleSpecialOfferSettingsModel> SpecialOfferData;
    DESCRIBE(SpecialOffersSettingsModel, (GameSettingsDataModel), SpecialOfferData)
};

}  // namespace Velmora
