#pragma once

#include <string>
#include <string_view>

#include "economy/inventory/item_information.h"
#include "services/localisation/localisation_manager.h"

namespace Velmora {

// The labels of rewards and prices: "x500", "+1", "2 hours 30 min".
class ItemInformationUtils {
public:
    static constexpr const char* k_livesPrefix = "+";
    static constexpr const char* k_defaultPrefix = "x";

    static std::string GetLocalisedItemQuantity(const ItemInformation& item,
                                                const Core::Localisation::LocalisationManager& localisation);
    static std::string GetLabelPrefix(std::string_view itemId);
    // In hours and minutes; empty below a minute.
    static std::string ConvertItemQuantityToLocalisedTime(int seconds,
                                                          const Core::Localisation::LocalisationManager& localisation);
};

}  // namespace Velmora
