/*
 * Writes the short label for a quantity of an item, with the id alone deciding its form: a length
 * of time for ids that contain "unlimited", otherwise a prefix and a localised number.
 */
#include "economy/inventory/item_information_utils.h"

#include <algorithm>

namespace Velmora {

using Core::Localisation::LocalisationManager;

std::string ItemInformationUtils::GetLocalisedItemQuantity(const ItemInformation& item,
                                                           const LocalisationManager& localisation) {
    // Only this copy is lowered, and only A to Z. GetLabelPrefix() compares exactly and so gets
    // the id unchanged.
    std::string lower = item.ItemID;
    std::transform(lower.begin(), lower.end(), lower.begin(),
                   [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; });
    if (lower.find("unlimited") != std::string::npos)
        return ConvertItemQuantityToLocalisedTime(item.Quantity, localisation);
    return GetLabelPrefix(item.ItemID) + localisation.NumbersLocalisationManager.FormatDoubleToString(item.Quantity);
}

std::string ItemInformationUtils::GetLabelPrefix(std::string_view itemId) {
    const bool isAddedToOthers = itemId == ItemBankTypes::k_rewardableExtraMove || itemId == ItemBankTypes::k_lives;
    return isAddedToOthers ? k_livesPrefix : k_defaultPrefix;
}

// 9000 seconds give 2 hours and 150 % 60 = 30 minutes; 90000 give 25 hours. A part that is zero is
// left out together with its space, and leftover seconds are dropped.
std::string ItemInformationUtils::ConvertItemQuantityToLocalisedTime(int seconds,
                                                                     const LocalisationManager& localisation) {
    // Days count as hours: a whole day would read as nothing otherwise.
    const int hours = seconds / 3600, minutes = seconds / 60 % 60;
    const auto& texts = localisation.TextLocalisationManager;
    std::string text;
    if (hours >= 1) text += fmt::format("{} {}", hours, texts.LookupString(hours > 1 ? "U[HOURS]" : "U[HOUR]"));
    if (hours >= 1 && minutes >= 1) text += ' ';
    if (minutes >= 1) text += fmt::format("{} {}", minutes, texts.LookupString("U[MINUTES_SHORT]"));
    return text;
}

}  // namespace Velmora
