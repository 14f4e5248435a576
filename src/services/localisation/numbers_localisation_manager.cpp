/*
 * Writes a number in the given culture, shortened by the largest unit that it reaches.
 */
#include "services/localisation/numbers_localisation_manager.h"

namespace Velmora::Core::Localisation {

std::string NumbersLocalisationManager::FormatNumber(double value, const CultureInfo& culture) const {
    const std::pair<double, const char*> abbreviations[] = {{1e9, "number.abbreviations.billions"},
                                                            {1e6, "number.abbreviations.millions"},
                                                            {1e3, "number.abbreviations.thousands"}};
    // The units must run from largest to smallest, as the first match returns: 12000 misses 1e9
    // and 1e6, meets 1e3, and 12 goes into the text for thousands.
    for (const auto& [unit, key] : abbreviations) {
        if (value >= unit) {
            return m_texts.LookupString(key, {Velmora::FormatNumber(value / unit, Format, culture.Numbers)});
        }
    }
    return Velmora::FormatNumber(value, Format, culture.Numbers);
}

}  // namespace Velmora::Core::Localisation
