/*
 * Turns keys, numbers and durations into texts by way of the localisation manager. The manager is
 * fetched anew for each call and never kept, and without one the callers get the key, a plain
 * format, an empty result or no effect. Numbered values are filled in right after the lookup,
 * named ones in a separate step on the looked-up text.
 */
#include "ui/text/localisation_utils.h"

#include <array>

#include "content/packs/permutation_names.h"
#include "core/utils/text_format.h"
#include "engine/base/log.h"
#include "engine/scene/scene.h"
#include "ui/text/text_formatting.h"

namespace Velmora {

namespace {

// Code should fill a text right; when a translation doesn't fit, the player still reads the rest of it.
std::string Fill(const std::string& text, const LocalisationUtils::Values& values, const std::string& key) {
    const LocalisationUtils::Manager* manager = LocalisationUtils::LocalisationManager();
    // Without values the text skips the formatter, so braces meant for a later step with named
    // values stay in it.
    if (values.empty() || !manager) return text;
    try {
        return FormatText(text, values, manager->CurrentLanguage()->Culture.Numbers);
    } catch (const engine::DataError& error) {
        engine::Log::Error("The text {} doesn't fit its values: {}", key, error.what());
        return text;
    }
}

std::string ShortUnit(char unit, std::int64_t count, bool isPadded = false) {
    // The unit's letter ends the key, so each unit has a text of its own. Padding sets a least
    // width of two: 4 becomes "04", 12 stays "12".
    const std::string key = fmt::format("I[CUSTOM_DATE_FORMAT_FOR_SPECIAL_OFFER_ICONS_{}]", unit);
    return LocalisationUtils::GetLocalisedTextFromKey(key, {fmt::format("{:0{}}", count, isPadded ? 2 : 1)});
}

}  // namespace

LocalisationUtils::Manager* LocalisationUtils::LocalisationManager() {
    return engine::Scenes::Kept().GetContainer().Find<Manager>();
}

const std::string& LocalisationUtils::CommonLocalisationKey(CommonKey key) {
    // The order must match CommonKey, whose values are the indices. A new enumerator without an
    // entry here makes at() throw.
    static const std::array<std::string, 4> keys{"T[CHAPTER_NUMBER]", "NO_KEY_SET", "{0}%", "I[MISSING_COST]"};
    return keys.at(static_cast<std::size_t>(key));
}

std::string LocalisationUtils::LanguageNameKey(const std::string& languageCode) {
    static const std::map<std::string, std::string> keys{
        {"en", "B[ENGLISH]"}, {"fr", "B[FRENCH]"}, {"it", "B[ITALIAN]"}, {"de", "B[GERMAN]"}, {"es", "B[SPANISH]"}};
    const auto found = keys.find(languageCode);
    return found == keys.end() ? std::string() : found->second;
}

std::string LocalisationUtils::CreateLocalisationKey(std::string_view prefix, std::string_view key) {
    std::string made = fmt::format("{}[{}]", prefix, key);
    for (char& c : made) {
        // Changes ASCII letters and spaces only; digits, brackets and the bytes of other UTF-8
        // characters pass through. The prefix is changed too: "i" and "spring fair 2" give
        // "I[SPRING_FAIR_2]".
        if (c >= 'a' && c <= 'z') c += 'A' - 'a';
        else if (c == ' ') c = '_';
    }
    return made;
}

std::string LocalisationUtils::GetLocalisedTextFromKey(const std::string& key, const Values& values) {
    const Manager* manager = LocalisationManager();
    return manager ? Fill(manager->TextLocalisationManager.LookupString(key), values, key) : key;
}

bool LocalisationUtils::TryGetLocalisedTextFromKey(const std::string& key, std::string& text, const Values& values) {
    Manager* manager = LocalisationManager();
    if (!manager) {
        text = key;
        return false;
    }
    bool isFound = true;
    auto& missing = manager->TextLocalisationManager.OnMissingKey;
    // The lookup returns a text either way, so a miss is noticed through the event, with a handler
    // that lives for this one lookup. The flag's address serves as owner, so RemoveAll takes off
    // just this handler, and it must do so before the flag goes out of scope.
    missing.Add(&isFound, [&isFound](auto&&...) { isFound = false; });
    text = GetLocalisedTextFromKey(key, values);
    missing.RemoveAll(&isFound);
    return isFound;
}

std::string LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(const std::string& key, const std::string& name,
                                                                      const std::string& value) {
    return LocalisationTextFormattingUtils::InsertTextWithNamedParameter(GetLocalisedTextFromKey(key), name, value);
}

std::string LocalisationUtils::GetLocalisedTextWithNamedParamsFromKey(const std::string& key,
                                                                      const NamedValues& values) {
    std::string text = GetLocalisedTextFromKey(key);
    for (const auto& [name, value] : values) {
        text = LocalisationTextFormattingUtils::InsertTextWithNamedParameter(std::move(text), name, value);
    }
    return text;
}

void LocalisationUtils::PopulateLocalisedText(const std::string& text, UI::LocalisedText& field, const Values& values) {
    // The text is passed a second time in place of a key, to name it in the log if the values
    // don't fit.
    if (field.IsDynamic()) field.SetText(Fill(text, values, text));
    else field.SetKey(text);
}

void LocalisationUtils::PopulateDynamicTextField(const std::string& key, UI::LocalisedText& field) {
    // The text is already looked up here, so the field has to be dynamic: a static one would take
    // the finished text for a key.
    PopulateLocalisedText(GetLocalisedTextFromKey(key), field);
}

std::string LocalisationUtils::GetLocalisedDouble(double value) {
    const Manager* manager = LocalisationManager();
    return manager ? manager->NumbersLocalisationManager.FormatDoubleToString(value) : FormatNumber(value, "N0");
}

std::string LocalisationUtils::GetLocalisedTimeFormat(TimeSpan duration, TimeFormatType format,
                                                      std::function<std::string(TimeSpan)> customFormatter) {
    Manager* manager = LocalisationManager();
    if (!manager) return FormatTimeSpan(duration);
    auto& times = manager->TimeLocalisationManager;
    // The formatter is stored in the manager rather than passed along, so it must be set before
    // the call below. It stays there afterwards, and a later custom call replaces it, even with an
    // empty one.
    if (format == TimeFormatType::Custom) times.CustomTimeSpanDel = std::move(customFormatter);
    return times.LocaliseTimeSpan(duration, format);
}

std::string LocalisationUtils::GetLocalisedMonospacedTimeFormat(TimeSpan duration, TimeFormatType format,
                                                                float emWidth) {
    return LocalisationTextFormattingUtils::GetMonospacedMarkupText(GetLocalisedTimeFormat(duration, format), emWidth);
}

std::string LocalisationUtils::CustomTimeSpanLocalisationDelegate(TimeSpan duration) {
    const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(duration).count();
    // Whole units, cut off and not rounded: 273907 seconds are 3 days, 4 hours and 5 minutes, of
    // which the days and hours are shown.
    const auto days = seconds / 86400, hours = seconds / 3600 % 24, minutes = seconds / 60 % 60;
    // Ten days give 1 week and 3 days. The days aren't padded, as they never pass 6 here, and
    // exactly seven days show a 0 for them.
    if (days >= 7) return ShortUnit('W', days / 7) + ' ' + ShortUnit('D', days % 7);
    if (days >= 1) return ShortUnit('D', days) + ' ' + ShortUnit('H', hours, true);
    if (hours >= 1) return ShortUnit('H', hours) + ' ' + ShortUnit('M', minutes, true);
    if (minutes >= 1) return ShortUnit('M', minutes) + ' ' + ShortUnit('S', seconds % 60, true);
    // Less than a minute shows one unit alone. Negative durations end here as well, because they
    // fail each test above, and show their full count of seconds.
    return ShortUnit('S', seconds);
}

std::string LocalisationUtils::GetCurrentLocaleCode() {
    const Manager* manager = LocalisationManager();
    return manager ? manager->CurrentLanguage()->LanguageCode : std::string();
}

void LocalisationUtils::ChangeLanguage(const std::string& languageCode) {
    Manager* manager = LocalisationManager();
    if (!manager) return;
    // The switch comes first, since saving takes no code and so relies on the manager's current
    // language.
    manager->SetCurrentLanguage(manager->GetLanguageWithCode(languageCode));
    manager->SavePersistedLanguage();
}

void LocalisationUtils::ResetLanguageSettings() {
    // Sets no other language here; it only has the remembered choice deleted.
    if (Manager* manager = LocalisationManager()) manager->DeletePersistedLanguage();
}

std::vector<std::string> LocalisationUtils::GetAvailableLanguageOptionCodes() {
    std::vector<std::string> codes;
    const Manager* manager = LocalisationManager();
    if (!manager) return codes;
    for (const auto& language : manager->LanguagesProvider().AllLanguages()) codes.push_back(language->LanguageCode);
    return codes;
}

LocalisationUtils::NamedValues LocalisationUtils::GetLanguagesToCodes() {
    using Content::LocaleUtils;
    NamedValues languages;
    for (const std::string& code : GetAvailableLanguageOptionCodes()) {
        const auto locale = LocaleUtils::GetContentLocaleForLocalisationManagerSupportedLanguage(code);
        // Codes that lead to the same locale share one entry, and the last of them stays.
        languages[std::string(engine::EnumName(locale))] = code;
    }
    return languages;
}

}  // namespace Velmora
