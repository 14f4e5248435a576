/*
 * Tests localisation from the choice of a language to the text on the screen. A
 * LocalisationManager gets a language provider and the device's locales, restores or picks a
 * language, and offers separate managers for texts, numbers, dates and durations, which must
 * follow when the language is switched. Tests that need other tables write them with AddLanguage
 * before they build the provider that is to find them. Two tests guard the game's own tables
 * instead: one searches the French files, the other compares the languages with the base language.
 */
#include "services/localisation/localisation_manager.h"

#include <regex>
#include <sstream>

#include "engine/base/log.h"
#include "services/localisation/localised_text.h"
#include "support/game_folders.h"

namespace Velmora::Core::Localisation {
namespace {

using namespace std::chrono_literals;

class Localisation : public GameFoldersTest {
protected:
    // Adds a language's tables to the built-in ones.
    void AddLanguage(const std::string& code, const std::string& texts, const std::string& times = "{}") {
        // A table for a language that exists already, such as "fr", replaces the built-in one as a
        // whole. Keys it lacks then come from the base language, which the test on gaps relies on.
        engine::Files::Write(m_root / "resources/Database" / ("mtf_" + code + ".json"), texts);
        engine::Files::Write(m_root / "resources/Database/TimeLocalisation" / ("mtf_time_" + code + ".json"), times);
        engine::Resources::AddRoot(m_root / "resources");
    }
    static std::string Recommended(const std::vector<DeviceLocaleRepresentation>& locales,
                                   BuiltInLanguagesProvider provider = KZRLanguageProvider()) {
        return provider.GetRecommendedLanguage(locales)->LanguageCode;
    }
};

TEST_F(Localisation, FollowsTheChosenLanguageAcrossStarts) {
    {
        // No choice has been saved yet, so the device's locale decides.
        LocalisationManager manager(KZRLanguageProvider(), {{"de", "AT", ""}});
        EXPECT_EQ(manager.CurrentLanguage()->LanguageCode, "de");
        int changes = 0;
        manager.LocaleChanged.Add(this, [&changes] { ++changes; });
        manager.SetCurrentLanguage(manager.GetLanguageWithCode("fr"));
        EXPECT_EQ(manager.TextLocalisationManager.LookupString("B[KEEP_PLAYING]"), "Continuer");
        engine::LogCapture log;
        manager.SetCurrentLanguage(manager.GetLanguageWithCode("ja"));
        EXPECT_EQ(manager.CurrentLanguage()->LanguageCode, "fr") << "an unknown language changes nothing";
        // Two calls, one change: the refused language must not call the listeners.
        EXPECT_EQ(changes, 1);
        // Ends what the first manager passes on. The next one is told that the device speaks
        // German, so it can know of "fr" from the saved choice alone.
        manager.SavePersistedLanguage();
    }
    LocalisationManager next(KZRLanguageProvider(), {{"de", "", ""}});
    EXPECT_EQ(next.CurrentLanguage()->LanguageCode, "fr");
    // Deletes the saved choice but leaves the running manager in French; a manager built
    // afterwards goes by the device again.
    next.DeletePersistedLanguage();
    EXPECT_EQ(next.CurrentLanguage()->LanguageCode, "fr");
    EXPECT_EQ(LocalisationManager(KZRLanguageProvider(), {{"de", "", ""}}).CurrentLanguage()->LanguageCode, "de");
}

// French sets a space before these marks. An ordinary one would let a line begin with the mark.
TEST_F(Localisation, KeepsFrenchMarksOnTheLineOfTheirWord) {
    // Looks for an ordinary space between a word and a mark, or after an opening «. A no-break
    // space doesn't match. A quote before the space is excluded, so that JSON written as "key" :
    // "text" isn't taken for French.
    const std::regex looseMark("[^\\s\"] [:;!?]|[^\\s\"] »|« ");
    int files = 0;
    for (const auto& file : engine::Files::ListBelow("assets/resources/Database")) {
        // The ending fits both kinds of table, mtf_fr.json and mtf_time_fr.json.
        if (!file.string().ends_with("_fr.json")) continue;
        ++files;
        std::istringstream lines(engine::Files::Read(file).value());
        for (std::string line; std::getline(lines, line);) {
            if (line.starts_with("//")) continue;
            EXPECT_FALSE(std::regex_search(line, looseMark)) << file << ": " << line;
        }
    }
    // Without this the test would pass on a wrong folder, where it finds nothing to check.
    EXPECT_GT(files, 0);
}

TEST_F(Localisation, PicksTheLanguageThatFitsTheSystem) {
    // The locales are in order of preference, so French wins over English. A device whose
    // languages aren't on offer, or that names none, gets English.
    EXPECT_EQ(Recommended({{"fr", "CA", ""}, {"en", "GB", ""}}), "fr");
    EXPECT_EQ(Recommended({{"pt", "BR", ""}}), "en");
    EXPECT_EQ(Recommended({{"es", "MX", ""}}), "es");
    EXPECT_EQ(Recommended({}), "en");
    for (const char* code : {"es-419", "zh_Hans", "zh_Hant"}) AddLanguage(code, "{}");
    // Built after the three tables have been added, so that it can find them.
    const BuiltInLanguagesProvider all;
    // Mexico got "es" above, while there was no es-419. Now it moves there, but Argentina stays
    // with "es".
    EXPECT_EQ(Recommended({{"es", "MX", ""}}, all), "es-419");
    EXPECT_EQ(Recommended({{"es", "AR", ""}}, all), "es");
    // A script in the locale settles which Chinese is meant; without one, the country does.
    EXPECT_EQ(Recommended({{"zh", "", "Hant"}}, all), "zh_Hant");
    EXPECT_EQ(Recommended({{"zh", "CN", ""}}, all), "zh_Hans");

    LocalisationManager manager(KZRLanguageProvider(), {{"fr", "CA", ""}, {"en", "gb", ""}});
    // French is in use here, yet the base language takes its culture from the device's English
    // locale, and the lower-case "gb" is put right.
    EXPECT_EQ(manager.LanguagesProvider().BaseLanguage()->Culture.Name, "en-GB");
    engine::LogCapture log;
    // There is no country XX, so English keeps its usual culture and the log tells why.
    EXPECT_EQ(LocalisationManager(KZRLanguageProvider(), {{"en", "XX", ""}}).CurrentLanguage()->Culture.Name, "en-US");
    EXPECT_TRUE(log.Has("Could not create a language definition for locale en-XX"));
}

TEST_F(Localisation, ReadsTheSystemsLocales) {
    const char* const before = std::getenv("LANGUAGE");
    // Copied at once, because the text behind the pointer from getenv may change with setenv.
    // Later on it matters only whether the pointer was null.
    const std::string kept = before ? before : "";
    ::setenv("LANGUAGE", "fr_CA:de:C:en_GB.UTF-8@euro", 1);
    const auto locales = GetPreferredLocales();
    // The environment belongs to the whole process, so it is put back before the checks: a failing
    // ASSERT leaves the test and would skip it.
    before ? ::setenv("LANGUAGE", kept.c_str(), 1) : ::unsetenv("LANGUAGE");
    // Other sources may add locales after these three. "C" names no language and is dropped, and
    // "en_GB.UTF-8@euro" loses its encoding and modifier.
    ASSERT_GE(locales.size(), 3u);
    EXPECT_EQ(locales[0].LanguageCode + locales[0].CountryCode, "frCA");
    EXPECT_EQ(locales[1].LanguageCode + locales[1].CountryCode, "de");
    EXPECT_EQ(locales[2].LanguageCode + locales[2].CountryCode, "enGB");
}

TEST_F(Localisation, GapsShowTheBaseLanguageOrTheKey) {
    AddLanguage("fr", R"({"two": "{0} et {1}", "broken": "{0", "braces": "{{0}}"})");
    LocalisationManager manager(KZRLanguageProvider(), {{"fr", "", ""}});
    auto& texts = manager.TextLocalisationManager;
    std::string missing;
    texts.OnMissingKey.Add(
        this, [&missing](const std::string& key, const std::string& language) { missing += key + language; });
    // The number inside a text follows the language too, so 1.5 gets a French comma.
    EXPECT_EQ(texts.LookupString("two", {1.5, "x"}), "1,5 et x");
    EXPECT_EQ(texts.LookupString("braces"), "{0}");
    // The added French table has neither this key nor B[YES], so both come in English.
    EXPECT_EQ(texts.LookupString("T[LEVEL_NUMBER]", {{{"LEVEL", 12}}}), "Level 12");
    // Without values the text isn't formatted, and the placeholder stays visible.
    EXPECT_EQ(texts.LookupString("T[LEVEL_NUMBER]"), "Level {LEVEL}");
    EXPECT_EQ(texts.LookupString("B[YES]"), "Yes");
    // Falling back to English isn't reported as missing; that takes a key which the base language
    // lacks as well.
    EXPECT_EQ(missing, "");
    EXPECT_EQ(texts.LookupString("nowhere"), "nowhere");
    EXPECT_EQ(missing, "nowherefr");
    engine::LogCapture log;
    // The text wants two values and gets one, so it can't be formatted. The key is shown in its
    // place, as it is for the unclosed brace in the next line.
    EXPECT_EQ(texts.LookupString("two", {1}), "two");
    EXPECT_EQ(texts.LookupString("broken", {1}), "broken");
    EXPECT_TRUE(log.Has("for key broken"));
}

TEST_F(Localisation, ALanguageWithBrokenTablesIsNotOffered) {
    AddLanguage("fr", R"({"a": )");
    // Valid JSON, but with a list where a text belongs. The French table above is cut off and
    // can't be parsed at all; both languages drop out of the five.
    AddLanguage("de", R"({"a": ["no text"]})");
    const KZRLanguageProvider provider;
    EXPECT_EQ(provider.AllLanguages().size(), 3u);
    EXPECT_EQ(provider.GetLanguageWithCode("fr"), nullptr);
    engine::Resources::Forget();
    engine::LogCapture log;
    // Without its tables even the base language is gone. There is nothing left to fall back on, so
    // this throws, unlike the null for French above.
    EXPECT_THROW(KZRLanguageProvider().BaseLanguage(), std::runtime_error);
}

TEST_F(Localisation, WritesNumbersPlacesAndDates) {
    LocalisationManager manager(KZRLanguageProvider(), {});
    auto& numbers = manager.NumbersLocalisationManager;
    EXPECT_EQ(numbers.FormatDoubleToString(1234567), "1,234,567");
    EXPECT_EQ(manager.DateLocalisationManager.LocaliseDateTime(DateTime(2031, 5, 7, 15, 4, 5)), "5/7/2031 3:04:05 PM");
    // The size is judged before rounding: 999.6 is below a thousand and becomes "1,000" and not
    // "1K", while 1500 is 1.5 thousand and is rounded to "2K".
    const std::pair<double, const char*> abbreviated[] = {{999.6, "1,000"}, {1500, "2K"}, {1e6, "1M"}, {2.4e9, "2B"}};
    for (const auto& [value, text] : abbreviated)
        EXPECT_EQ(numbers.FormatNumber(value, numbers.CurrentCultureInfo), text);
    // The last digit isn't enough: 22 gives "22nd", but 112 gives "112th". A negative number gets
    // "th", and what is no number comes back unchanged.
    const std::pair<const char*, const char*> places[] = {{"1", "1st"},     {"22", "22nd"}, {"3", "3rd"},
                                                          {"112", "112th"}, {"-1", "-1th"}, {"x", "x"}};
    for (const auto& [number, place] : places)
        EXPECT_EQ(manager.TextLocalisationManager.FormatRelativePosition(number), place);

    manager.SetCurrentLanguage(manager.GetLanguageWithCode("fr"));
    // The reference taken above stays good across the switch. French groups its digits with a
    // no-break space, so a number can't be torn apart at the end of a line.
    EXPECT_EQ(numbers.FormatDoubleToString(1234567), "1\u00a0234\u00a0567");
    // The suffixes exist in the English table alone, so French shows the bare number.
    EXPECT_EQ(manager.TextLocalisationManager.FormatRelativePosition("1"), "1");
    EXPECT_EQ(manager.DateLocalisationManager.LocaliseDateTime(DateTime(2031, 5, 7, 15, 4, 5)), "07/05/2031 15:04:05");
}

TEST_F(Localisation, WritesDurations) {
    LocalisationManager manager(KZRLanguageProvider(), {});
    auto& times = manager.TimeLocalisationManager;
    // Default shows two neighbouring units and leaves out a zero: 2h 0m 30s is "2h", but 59m 1s
    // keeps both. LongVariable keeps its zeros. In the minute and hour formats the leading unit
    // runs on, so 90 minutes are "90:00" and 26 hours aren't turned into a day.
    const std::tuple<TimeSpan, TimeFormatType, const char*> cases[] = {
        {24h, TimeFormatType::LongVariable, "1d 0h 0m"},
        {2h + 30s, TimeFormatType::Default, "2h"},
        {2h + 5min, TimeFormatType::Default, "2h 5m"},
        {59min, TimeFormatType::Default, "59m"},
        {59min + 1s, TimeFormatType::Default, "59m 1s"},
        {0s, TimeFormatType::Default, "0s"},
        {90min, TimeFormatType::CompactVariable, "1:30:00"},
        {65s, TimeFormatType::CompactVariable, "1:05"},
        {90min, TimeFormatType::CompactMinuteSecond, "90:00"},
        {90min, TimeFormatType::LongMinuteSecond, "90:00"},
        {26h + 5s, TimeFormatType::LongHourMinuteSecond, "26:00:05"}};
    for (const auto& [duration, format, text] : cases) EXPECT_EQ(times.LocaliseTimeSpan(duration, format), text);
    // Custom has no format of its own and throws until a function has been set for it.
    EXPECT_THROW(times.LocaliseTimeSpan(1s, TimeFormatType::Custom), std::invalid_argument);
    times.CustomTimeSpanDel = [](TimeSpan) { return std::string("soon"); };
    EXPECT_EQ(times.LocaliseTimeSpan(1s, TimeFormatType::Custom), "soon");
}

TEST_F(Localisation, TextsOnScreenFollowTheLanguage) {
    AddLanguage("fr", R"({"count": "{0} coquillages", "B[YES]": "Oui"})");
    AddLanguage("de", R"({"count": "{0} Muscheln", "B[YES]": "Ja"})");
    LocalisationManager manager(KZRLanguageProvider(), {{"fr", "", ""}});
    std::string shown = "template";
    const auto show = [&shown](const std::string& text) { shown = text; };
    {
        // Lives in this block alone. If it still followed the language afterwards, the switch to
        // French further down would write "Oui" into shown.
        LocalisedTextSource fixed(show);
        fixed.LocalisedKey = "B[YES]";
        fixed.Start(&manager, "Popup/Yes");
        EXPECT_EQ(shown, "Oui");
        manager.SetCurrentLanguage(manager.GetLanguageWithCode("de"));
        EXPECT_EQ(shown, "Ja");
    }
    LocalisedTextSource counter(show);
    // A dynamic text shows nothing at Start, because its values aren't known yet. After Localise
    // it remembers them, so the next change of language puts the same 3 into the German text.
    counter.Dynamic = true;
    counter.LocalisedKey = "count";
    counter.Start(&manager, "Counter");
    manager.SetCurrentLanguage(manager.GetLanguageWithCode("fr"));
    EXPECT_EQ(shown, "Ja") << "it waits for its values, and the first text is gone";
    counter.Localise({{3}});
    manager.SetCurrentLanguage(manager.GetLanguageWithCode("de"));
    EXPECT_EQ(shown, "3 Muscheln");

    engine::LogCapture log;
    // No LocalisedKey is set, so the log names the place on the screen where one has to be added.
    LocalisedTextSource(show).Start(&manager, "Popup/Title");
    EXPECT_TRUE(log.Has("No localisation key found on Text Component on 'Popup/Title'"));
}

// What a placeholder list of a text is: "{0}{1}", doubled ones included.
std::string Placeholders(const std::string& text) {
    std::vector<std::string> found;
    // Goes from one '{' to the next '}' and on from there. A brace that is never closed takes the
    // rest of the text and ends the loop.
    for (std::size_t at = 0; (at = text.find('{', at)) != std::string::npos;) {
        const auto end = text.find('}', at);
        // Stops at a ':' inside the braces, so the format behind it may differ between languages.
        // The closing brace is left out: "{1} of {0:N0}" gives "{1" and "{0", and after sorting
        // "{0{1".
        found.push_back(text.substr(at, text.find(':', at) < end ? text.find(':', at) - at : end - at));
        at = end;
    }
    // Sorted because another language may need the values in another order.
    std::ranges::sort(found);
    return fmt::format("{}", fmt::join(found, ""));
}

// A translation that drops a value or a key is noticed here, and not by a player.
TEST_F(Localisation, AllLanguagesHaveTheSameTextsWithTheSameValues) {
    const KZRLanguageProvider provider;
    // A language with broken tables is dropped by the provider, so the loop below would never see
    // it; the count reveals it.
    ASSERT_EQ(provider.AllLanguages().size(), 5u);
    const auto compare = [](const StringTable& base, const StringTable& table, const std::string& language) {
        for (const auto& [key, text] : base) {
            if (key.starts_with("rank.suffix.")) continue;  // English only
            const auto translated = table.find(key);
            // ASSERT returns from this function object, not from the test: the first missing key
            // ends the comparison of one table, and the others are still checked. It also keeps
            // the next lines from using an end iterator.
            ASSERT_NE(translated, table.end()) << language << " lacks " << key;
            EXPECT_EQ(Placeholders(translated->second), Placeholders(text)) << language << " " << key;
            // Matching placeholders don't prove that the text can be formatted, so it is tried
            // with real values.
            EXPECT_NO_THROW(FormatText(translated->second, {1, 2, 3})) << language << " " << key;
        }
        // The other direction: a key that was renamed or removed in English must not linger in a
        // translation.
        for (const auto& [key, text] : table)
            EXPECT_TRUE(base.contains(key)) << language << " has a text that English lacks: " << key;
    };
    for (const Language& language : provider.AllLanguages()) {
        compare(provider.BaseLanguage()->GetLocalisationStrings(), language->GetLocalisationStrings(),
                language->LanguageCode);
        compare(provider.BaseLanguage()->GetTimeSpanFormatStrings(), language->GetTimeSpanFormatStrings(),
                language->LanguageCode);
    }
}

}  // namespace
}  // namespace Velmora::Core::Localisation
