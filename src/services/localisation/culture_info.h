#pragma once

#include <optional>
#include <string>

#include "core/utils/date_time.h"
#include "core/utils/text_format.h"

namespace Velmora::Core::Localisation {

// How a language region writes numbers, dates and prices. The known ones stand in resources/Database/Cultures.json.
struct CultureInfo {
    std::string Name;      // "en-GB"
    std::string Language;  // "en"
    NumberSymbols Numbers;
    // Made of d, dd, M, MM, yyyy, H, HH, h, mm, ss and tt for the half of the day; everything else stands as it is.
    std::string DateTimePattern;
    std::string Currency;      // "GBP"
    std::string PricePattern;  // "£{0:N2}"

    // None when the culture is not known.
    static std::optional<CultureInfo> Find(const std::string& name);
    // The first one that pays with this currency.
    static std::optional<CultureInfo> FindForCurrency(const std::string& currencyCode);

    std::string FormatDateTime(const DateTime& time, std::string_view pattern = {}) const;

    DESCRIBE(CultureInfo, (), Name, Language, Numbers, DateTimePattern, Currency, PricePattern)
};

}  // namespace Velmora::Core::Localisation
