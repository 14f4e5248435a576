/*
 * Looks up cultures in a table from the resources and writes times by a pattern. Both lookups go
 * through FindWhere, which returns a copy of the first match. FormatDateTime cuts the pattern into
 * tokens, and PartOf turns each into text.
 */
#include "services/localisation/culture_info.h"

#include <algorithm>
#include <vector>

#include "engine/base/resources.h"

namespace Velmora::Core::Localisation {

namespace {

struct CultureTable {
    std::vector<CultureInfo> Cultures;

    DESCRIBE(CultureTable, (), Cultures)
};

std::string PartOf(const DateTime& time, std::string_view token) {
    // The length of the token is the least width: day 7 is "7" for d and "07" for dd. Longer
    // numbers aren't cut.
    const auto number = [&token](int value) { return fmt::format("{:0{}}", value, token.size()); };
    switch (token[0]) {
        case 'd': return number(time.Day());
        case 'M': return number(time.Month());
        case 'y': return number(time.Year());
        case 'H': return number(time.Hour());
        // Maps 0 to 23 onto 12, 1 to 11 and again: 0 gives 11 % 12 + 1 = 12, and 13 gives 24 % 12
        // + 1 = 1.
        case 'h': return number((time.Hour() + 11) % 12 + 1);
        case 'm': return number(time.Minute());
        case 's': return number(time.Second());
        case 't': return time.Hour() < 12 ? "AM" : "PM";
        default: return std::string(token);
    }
}

std::optional<CultureInfo> FindWhere(std::string CultureInfo::*field, const std::string& value) {
    const auto table = engine::Resources::Record<CultureTable>("Database/Cultures");
    const auto found = std::ranges::find(table->Cultures, value, field);
    return found == table->Cultures.end() ? std::nullopt : std::optional(*found);
}

}  // namespace

std::optional<CultureInfo> CultureInfo::Find(const std::string& name) { return FindWhere(&CultureInfo::Name, name); }

std::optional<CultureInfo> CultureInfo::FindForCurrency(const std::string& currencyCode) {
    return FindWhere(&CultureInfo::Currency, currencyCode);
}

std::string CultureInfo::FormatDateTime(const DateTime& time, std::string_view pattern) const {
    if (pattern.empty()) pattern = DateTimePattern;
    std::string text;
    while (!pattern.empty()) {
        // A token is a run of one letter.
        const auto length = std::min(pattern.find_first_not_of(pattern[0]), pattern.size());
        // "dd/MM/yyyy" falls into dd, /, MM, / and yyyy, so 7 March 2024 becomes "07/03/2024".
        text += PartOf(time, pattern.substr(0, length));
        pattern.remove_prefix(length);
    }
    return text;
}

}  // namespace Velmora::Core::Localisation
