#pragma once

#include <string>

#include "services/localisation/text_localisation_manager.h"

namespace Velmora::Core::Localisation {

// Numbers as the current language writes them.
class NumbersLocalisationManager {
public:
    explicit NumbersLocalisationManager(const TextLocalisationManager& texts) : m_texts(texts) {}

    CultureInfo CurrentCultureInfo;
    bool Abbreviate = false;
    std::string Format = "N0";

    std::string FormatDoubleToString(double value) const {
        return Abbreviate ? FormatNumber(value, CurrentCultureInfo)
                          : Velmora::FormatNumber(value, Format, CurrentCultureInfo.Numbers);
    }
    // Thousands, millions and billions in short: "12K".
    std::string FormatNumber(double value, const CultureInfo& culture) const;

private:
    const TextLocalisationManager& m_texts;
};

}  // namespace Velmora::Core::Localisation
