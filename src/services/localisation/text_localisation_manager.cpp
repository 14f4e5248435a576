#include "services/localisation/text_localisation_manager.h"

#include <charconv>
#include <cstdlib>

#include "engine/base/log.h"

namespace Velmora::Core::Localisation {

void TextLocalisationManager::LoadAssets(const Language& current, const Language& base) {
    m_currentLanguage = current;
    try {
        m_baseStrings = base->GetLocalisationStrings();
        m_localisationStrings = current == base ? m_baseStrings : current->GetLocalisationStrings();
    } catch (const std::exception& error) {
        engine::Log::Exception("[LocalisationManager] Failed to load localisation strings", error);
    }
}

std::string TextLocalisationManager::LookupString(const std::string& key, const Values& values) const {
    auto text = m_localisationStrings.find(key);
    if (text == m_localisationStrings.end()) {
        text = m_baseStrings.find(key);
        if (text == m_baseStrings.end()) {
            OnMissingKey(key, m_currentLanguage ? m_currentLanguage->LanguageCode : "");
            return key;
        }
    }
    try {
        return FormatText(text->second, values, m_currentLanguage->Culture.Numbers);
    } catch (const engine::DataError& error) {
        engine::Log::Error("The indexes of a format string do not match the number or arguments for key {1} ex was {0}",
                           error.what(), key);
        return key;
    }
}

std::string TextLocalisationManager::FormatRelativePosition(const std::string& input) const {
    int number = 0;
    const auto [end, error] = std::from_chars(input.data(), input.data() + input.size(), number);
    const bool isNumber = error == std::errc{} && end == input.data() + input.size();
    if (!isNumber || !m_currentLanguage || m_currentLanguage->Culture.Language != "en") return input;
    const bool isTeen = number % 100 >= 11 && number % 100 <= 18;
    const int last = isTeen ? 0 : number % 10;
    const char* const suffix = last == 1 ? "st" : last == 2 ? "nd" : last == 3 ? "rd" : "th";
    return input + LookupString(std::string("rank.suffix.") + suffix);
}

}  // namespace Velmora::Core::Localisation
