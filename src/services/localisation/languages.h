#pragma once

#include <memory>
#include <optional>
#include <string>
#include <unordered_map>
#include <vector>

#include "services/localisation/culture_info.h"

namespace Velmora::Core::Localisation {

// Keys to the texts of one language.
using StringTable = std::unordered_map<std::string, std::string>;

// One language: its code names its tables, its culture says how numbers and dates are written.
class LanguageDefinition {
public:
    LanguageDefinition(std::string name, std::string code, CultureInfo culture)
        : LanguageCode(std::move(code)), Culture(std::move(culture)), m_name(std::move(name)) {}

    const std::string LanguageCode;
    const CultureInfo Culture;

    // Whether it has both tables. They are read the first time that somebody asks.
    bool IsWhole() const;
    // Both throw engine::DataError when the table is missing or broken.
    StringTable GetLocalisationStrings() const;
    StringTable GetTimeSpanFormatStrings() const;

private:
    StringTable ReadStrings() const;

    std::string m_name;
    mutable std::optional<bool> m_isWhole;
    mutable StringTable m_readStrings;  // until somebody takes them
};
using Language = std::shared_ptr<const LanguageDefinition>;

// A language that the player's system asks for, as "fr" and "CA"; country and script may be empty.
struct DeviceLocaleRepresentation {
    std::string LanguageCode;
    std::string CountryCode;
    std::string ScriptCode;
};

// The locales that the system is set to, in order of preference.
std::vector<DeviceLocaleRepresentation> GetPreferredLocales();

// The languages that have texts, and which of them fits the player best.
class BuiltInLanguagesProvider {
public:
    // Offers only the given codes; all languages there are when none is given.
    explicit BuiltInLanguagesProvider(const std::vector<std::string>& codes = {});

    std::vector<Language> AllLanguages() const;
    // English, which fills the gaps of the others. Throws when its tables are missing: the game has no texts then.
    const Language& BaseLanguage() const;
    // None when no language has exactly this code.
    Language GetLanguageWithCode(const std::string& code) const;
    // From now on English follows the region of the preferred locales, whichever language is recommended.
    Language GetRecommendedLanguage(const std::vector<DeviceLocaleRepresentation>& preferredLocales);

private:
    void FollowEnglishRegion(const std::vector<DeviceLocaleRepresentation>& preferredLocales);
    Language BestFor(const DeviceLocaleRepresentation& locale) const;

    std::vector<Language> m_languages;  // some may turn out to be broken when they are read
};

// The languages that the game is sold in.
struct KZRLanguageProvider : BuiltInLanguagesProvider {
    KZRLanguageProvider() : BuiltInLanguagesProvider({"en", "fr", "it", "de", "es"}) {}
};

}  // namespace Velmora::Core::Localisation
