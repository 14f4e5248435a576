#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "engine/base/json_value.h"
#include "services/localisation/languages.h"

namespace Velmora::Core::Localisation {

// Texts by their keys, in the current language; where it has a gap, in the base language.
class TextLocalisationManager {
public:
    using Values = std::vector<engine::JsonValue>;

    // A key that neither language has, and the current language's code.
    engine::Event<const std::string&, const std::string&> OnMissingKey;

    // A table that can't be read is reported, and the one before stays.
    void LoadAssets(const Language& current, const Language& base);

    // The text with the values in their places. A missing key or a text that does not fit the values gives the key.
    std::string LookupString(const std::string& key, const Values& values = {}) const;

    // "2" becomes "2nd" in English; other languages write places as plain numbers.
    std::string FormatRelativePosition(const std::string& input) const;

private:
    Language m_currentLanguage;
    StringTable m_localisationStrings;
    StringTable m_baseStrings;
};

}  // namespace Velmora::Core::Localisation
