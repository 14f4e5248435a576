/*
 * Looks texts up by key and fills in their values. LoadAssets fills two tables, and LookupString
 * searches the current language's before the base language's, after which EventTexts may replace
 * the result. FormatRelativePosition takes its suffixes from the same lookup.
 */
#include "services/localisation/text_localisation_manager.h"

#include <charconv>
#include <cstdlib>

#include "engine/base/log.h"
#include "services/localisation/event_texts.h"

namespace Velmora::Core::Localisation {

void TextLocalisationManager::LoadAssets(const Language& current, const Language& base) {
    m_currentLanguage = current;
    try {
        // The base is read first: if it throws, neither table changes; if the current language
        // throws, the new base is kept beside the old current table.
        m_baseStrings = base->GetLocalisationStrings();
        m_localisationStrings = current == base ? m_baseStrings : current->GetLocalisationStrings();
    } catch (const std::exception& error) {
        engine::Log::Exception("[LocalisationManager] Failed to load localisation strings", error);
    }
}

std::string TextLocalisationManager::LookupString(const std::string& key, const Values& values) const {
    const auto findInTables = [this](const std::string& name) -> const std::string* {
        for (const StringTable* table : {&m_localisationStrings, &m_baseStrings}) {
            const auto found = table->find(name);
            if (found != table->end()) return &found->second;
        }
        return nullptr;
    };
    const std::string* text = findInTables(key);
    // What EventTexts returns is tried as a key first, and serves as the text itself when no table
    // has it. It must live until the formatting below, since text may point to it.
    const std::string own = EventTexts::Find(key, text != nullptr);
    if (!own.empty()) {
        text = findInTables(own);
        if (!text) text = &own;
    }
    if (!text) {
        OnMissingKey(key, m_currentLanguage ? m_currentLanguage->LanguageCode : "");
        return key;
    }
    try {
        return FormatText(*text, values, m_currentLanguage->Culture.Numbers);
    } catch (const engine::DataError& error) {
        engine::Log::Error("The indexes of a format string do not match the number or arguments for key {1} ex was {0}",
                           error.what(), key);
        return key;
    }
}

std::string TextLocalisationManager::FormatRelativePosition(const std::string& input) const {
    int number = 0;
    const auto [end, error] = std::from_chars(input.data(), input.data() + input.size(), number);
    // The whole input has to be a number that fits an int; "12a" or an empty input comes back
    // unchanged.
    const bool isNumber = error == std::errc{} && end == input.data() + input.size();
    if (!isNumber || !m_currentLanguage || m_currentLanguage->Culture.Language != "en") return input;
    // 11, 12 and 13 take "th" despite their last digit: 112 leaves 12 and gets "th", while 22
    // leaves 2 and gets "nd".
    const bool isTeen = number % 100 >= 11 && number % 100 <= 18;
    const int last = isTeen ? 0 : number % 10;
    const char* const suffix = last == 1 ? "st" : last == 2 ? "nd" : last == 3 ? "rd" : "th";
    return input + LookupString(std::string("rank.suffix.") + suffix);
}

}  // namespace Velmora::Core::Localisation
