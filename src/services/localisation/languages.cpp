/*
 * Finds out which languages the game can be shown in and recommends one. BuiltInLanguagesProvider
 * makes a definition for each chosen language whose culture is known, and offers it only when
 * IsWhole could read its tables. GetPreferredLocales takes the player's wishes from the
 * environment; GetRecommendedLanguage goes through such a list in order and ends with English. The
 * texts that IsWhole reads are kept for the next GetLocalisationStrings, so they needn't be read
 * twice.
 */
#include "services/localisation/languages.h"

#include <algorithm>
#include <cctype>
#include <cstdlib>
#include <stdexcept>
#include <utility>

#include "engine/base/log.h"
#include "engine/base/resources.h"

namespace Velmora::Core::Localisation {

namespace {

constexpr const char* k_english = "en";
constexpr const char* k_englishName = "English";

struct BuiltInLanguage {
    const char* name;
    const char* code;                   // also in the names of its tables
    std::vector<const char*> cultures;  // the first known one counts
};
// The order counts: AllLanguages keeps it, and the last search in BestFor takes the first match.
// The codes must be written just as in the names of the tables, be it with a hyphen or an
// underscore.
const BuiltInLanguage k_builtInLanguages[] = {
    {k_englishName, k_english, {"en-US"}},
    {"French", "fr", {"fr-FR"}},
    {"Italian", "it", {"it-IT"}},
    {"German", "de", {"de-DE"}},
    {"Spanish", "es", {"es-ES"}},
    {"LatinAmericanSpanish", "es-419", {"es-419", "es-MX", "es"}},
    {"PortugueseBrazilian", "pt_BR", {"pt-BR"}},
    {"Russian", "ru", {"ru-RU"}},
    {"Korean", "ko", {"ko-KR"}},
    {"Japanese", "ja", {"ja-JP"}},
    {"ChineseSimplified", "zh_Hans", {"zh-Hans"}},
    {"ChineseTraditional", "zh_Hant", {"zh-Hant"}},
};

std::string TextPath(const std::string& code) { return "Database/mtf_" + code; }
std::string TimePath(const std::string& code) { return "Database/TimeLocalisation/mtf_time_" + code; }

StringTable LoadStrings(const std::string& path) {
    const auto text = engine::Resources::Text(path);
    // IsWhole relies on this error to tell that a language can't be used.
    if (!text) throw engine::DataError(path + ": the table of texts is missing");
    return engine::FromJson<StringTable>(engine::ParseJson(*text, path), path);
}

std::string InCase(std::string text, int (*convert)(int)) {
    // The letter goes through unsigned char, since toupper and tolower are undefined for negative
    // values.
    std::ranges::transform(text, text.begin(),
                           [convert](unsigned char letter) { return static_cast<char>(convert(letter)); });
    return text;
}

}  // namespace

// Each part of the game may have a table of its own in a folder beside: "Database/Story/mtf_en". A broken one is named
// in the log, and its texts are missing.
StringTable LanguageDefinition::ReadStrings() const {
    const std::string path = TextPath(LanguageCode);
    // Keeps the slash, as in "/mtf_en", so that only whole file names match: "mtf_time_en" in the
    // folder of times doesn't.
    const std::string name = path.substr(path.rfind('/'));
    // Outside the try below: an error in the main table goes to the caller, while one in a table
    // beside it costs only the texts of that table.
    StringTable strings = LoadStrings(path);
    for (const std::string& other : engine::Resources::List("Database")) {
        if (other == path || !other.ends_with(name)) continue;
        try {
            for (auto& [key, text] : LoadStrings(other)) {
                // emplace keeps the text that is there already, so the main table wins over the
                // others.
                if (!strings.emplace(key, std::move(text)).second)
                    engine::Log::Error("{}: the text {} stands in another table too", other, key);
            }
        } catch (const engine::DataError& error) { engine::Log::Exception("A table of texts can't be used", error); }
    }
    return strings;
}
StringTable LanguageDefinition::GetLocalisationStrings() const {
    // Hands over the kept texts and leaves none behind; a further call reads the files again.
    return m_readStrings.empty() ? ReadStrings() : std::exchange(m_readStrings, {});
}
StringTable LanguageDefinition::GetTimeSpanFormatStrings() const { return LoadStrings(TimePath(LanguageCode)); }

bool LanguageDefinition::IsWhole() const {
    // The first answer holds for the life of this object.
    if (m_isWhole) return *m_isWhole;
    try {
        // Called only to see whether it throws; the strings are dropped.
        GetTimeSpanFormatStrings();
        m_readStrings = ReadStrings();
        m_isWhole = true;
    } catch (const engine::DataError& error) {
        engine::Log::Info("Could not load {} language: {}", m_name, error.what());
        m_isWhole = false;
    }
    return *m_isWhole;
}

// LANGUAGE lists several, as in "fr_CA:en"; the others name one, as in "fr_CA.UTF-8".
std::vector<DeviceLocaleRepresentation> GetPreferredLocales() {
    std::vector<DeviceLocaleRepresentation> locales;
    for (const char* variable : {"LANGUAGE", "LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* const value = std::getenv(variable);
        std::string_view list = value ? value : "";
        while (!list.empty()) {
            std::string_view name = list.substr(0, list.find(':'));
            // Takes the colon along, and the min keeps the last name in range: "fr_CA:en" loses 6
            // characters and leaves "en", which then loses 2 and not 3.
            list.remove_prefix(std::min(name.size() + 1, list.size()));
            name = name.substr(0, name.find_first_of(".@"));
            // Without an underscore this is the end of the name, so the country stays empty:
            // "fr_CA" gives fr and CA, "en" only en.
            const auto country = std::min(name.find('_'), name.size());
            const std::string_view language = name.substr(0, country);
            // C and POSIX are the plain locales of the system and name no language.
            if (language.empty() || language == "C" || language == "POSIX") continue;
            locales.push_back(
                {std::string(language), std::string(name.substr(std::min(country + 1, name.size()))), ""});
        }
    }
    return locales;
}

BuiltInLanguagesProvider::BuiltInLanguagesProvider(const std::vector<std::string>& codes) {
    for (const BuiltInLanguage& language : k_builtInLanguages) {
        // An empty list of codes means all languages.
        if (!codes.empty() && std::ranges::find(codes, language.code) == codes.end()) continue;
        std::optional<CultureInfo> culture;
        // Once one is found the others aren't looked up: es-419 tries es-419, then es-MX, then es.
        for (const char* name : language.cultures) culture = culture ? culture : CultureInfo::Find(name);
        if (culture)
            m_languages.push_back(std::make_shared<LanguageDefinition>(language.name, language.code, *culture));
        else
            engine::Log::Info("Could not load {} language: the culture {} is not known", language.name,
                              language.cultures[0]);
    }
}

std::vector<Language> BuiltInLanguagesProvider::AllLanguages() const {
    std::vector<Language> whole;
    for (const Language& language : m_languages) {
        // The first call may be slow, as it reads the tables of each language that hasn't been
        // tested yet.
        if (language->IsWhole()) whole.push_back(language);
    }
    return whole;
}

Language BuiltInLanguagesProvider::GetLanguageWithCode(const std::string& code) const {
    const auto found =
        std::ranges::find(m_languages, code, [](const Language& language) { return language->LanguageCode; });
    // Null also for a language that is known but whose tables can't be used.
    return found == m_languages.end() || !(*found)->IsWhole() ? nullptr : *found;
}

const Language& BuiltInLanguagesProvider::BaseLanguage() const {
    for (const Language& language : m_languages) {
        // The reference points into m_languages, where FollowEnglishRegion may put another
        // definition.
        if (language->LanguageCode == k_english && language->IsWhole()) return language;
    }
    throw std::runtime_error(
        fmt::format("The game has no texts: {} or {} is missing or broken", TextPath(k_english), TimePath(k_english)));
}

Language BuiltInLanguagesProvider::GetRecommendedLanguage(
    const std::vector<DeviceLocaleRepresentation>& preferredLocales) {
    // Must come before the search, so that English carries the player's region whether BestFor or
    // BaseLanguage finds it.
    FollowEnglishRegion(preferredLocales);
    for (const DeviceLocaleRepresentation& locale : preferredLocales) {
        if (const Language best = BestFor(locale)) return best;
    }
    return BaseLanguage();
}

void BuiltInLanguagesProvider::FollowEnglishRegion(const std::vector<DeviceLocaleRepresentation>& preferredLocales) {
    for (const DeviceLocaleRepresentation& locale : preferredLocales) {
        if (locale.LanguageCode != k_english || locale.CountryCode.empty()) continue;
        const std::string name = "en-" + InCase(locale.CountryCode, std::toupper);
        const auto culture = CultureInfo::Find(name);
        if (!culture) {
            engine::Log::Warning("Could not create a language definition for locale {}", name);
            // An unknown region doesn't end the search; the first English locale with a known
            // culture decides.
            continue;
        }
        for (Language& language : m_languages) {
            // Puts a new definition in place of the old one. It knows nothing of earlier tests, so
            // IsWhole reads the tables again.
            if (language->LanguageCode == k_english)
                language = std::make_shared<LanguageDefinition>(k_englishName, k_english, *culture);
        }
        return;
    }
}

Language BuiltInLanguagesProvider::BestFor(const DeviceLocaleRepresentation& locale) const {
    const std::string country = InCase(locale.CountryCode, std::tolower),
                      script = InCase(locale.ScriptCode, std::tolower);
    // Languages that come in two kinds, the better one first.
    std::vector<const char*> wanted;
    if (locale.LanguageCode == "es") {
        // es_MX tries es-419 and then es; es_ES tries only es.
        if (country == "us" || country == "mx" || country == "419") wanted.push_back("es-419");
        wanted.push_back("es");
    } else if (locale.LanguageCode == "zh") {
        // Both are tested because GetPreferredLocales leaves the script empty: "zh_Hant" arrives
        // with Hant as its country.
        if (country == "tw" || country == "hant" || script == "hant") wanted.push_back("zh_Hant");
        wanted.push_back("zh_Hans");
    }
    for (const char* code : wanted) {
        // If the better kind can't be used, the other is tried.
        if (const Language language = GetLanguageWithCode(code)) return language;
    }
    for (const Language& language : m_languages) {
        // Compares the language of the culture, not LanguageCode, which may hold a region too, as
        // in pt_BR.
        if (language->Culture.Language == locale.LanguageCode && language->IsWhole()) return language;
    }
    // Null sends GetRecommendedLanguage on to the next locale.
    return nullptr;
}

}  // namespace Velmora::Core::Localisation
