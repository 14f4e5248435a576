#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/base/ordered_map.h"
#include "services/localisation/localisation_manager.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Texts that many screens need.
enum class CommonKey { ChapterInfo, Empty, Percent, MissingCost };

// The one door through which the game's code turns keys, numbers and durations into texts of the player's language.
// A text that code fills in after looking it up has doubled braces in the tables ("{{0}} left", "{{LEVEL}}"): looking
// it up makes single ones of them. Main thread only.
class LocalisationUtils {
public:
    using Manager = Core::Localisation::LocalisationManager;
    using TimeFormatType = Core::Localisation::TimeFormatType;
    using Values = Core::Localisation::TextLocalisationManager::Values;
    using NamedValues = engine::OrderedMap<std::string, std::string>;

    // The names of values in texts.
    static constexpr const char* k_m3LevelNumber = "LEVEL";
    static constexpr const char* k_chapterNumber = "CHAPTER";
    static constexpr const char* k_episodeNumber = "EPISODE";
    static constexpr const char* k_episodeName = "EPISODE_NAME";
    static constexpr const char* k_time = "TIME";
    static constexpr const char* k_versionTextKey = "VERSION";
    static constexpr const char* k_crossFeatureDestTextKey = "CROSS_FEATURE_DESTINATION";
    static constexpr const char* k_levelNumberInsert = "LEVEL_NUMBER";
    static constexpr const char* k_taskTitleInsert = "TASK_TITLE";

    // None outside a running game; keys stand for their texts then.
    static Manager* LocalisationManager();

    static const std::string& CommonLocalisationKey(CommonKey key);
    // The key of a language's own name; empty for languages that have none yet.
    static std::string LanguageNameKey(const std::string& languageCode);
    // "T[CHAPTER_ONE]" from "t" and "chapter one".
    static std::string CreateLocalisationKey(std::string_view prefix, std::string_view key);

    // A missing text shows its key.
    static std::string GetLocalisedTextFromKey(const std::string& key, const Values& values = {});
    // Whether there is a text; it is the key otherwise.
    static bool TryGetLocalisedTextFromKey(const std::string& key, std::string& text, const Values& values = {});
    static std::string GetLocalisedTextWithNamedParamsFromKey(const std::string& key, const std::string& name,
                                                              const std::string& value);
    // One after the other: a value may hold the name of a later one.
    static std::string GetLocalisedTextWithNamedParamsFromKey(const std::string& key, const NamedValues& values);

    // A dynamic field shows the text with its values and keeps it; a static one takes the text for its key.
    static void PopulateLocalisedText(const std::string& text, UI::LocalisedText& field, const Values& values = {});
    static void PopulateDynamicTextField(const std::string& key, UI::LocalisedText& field);

    static std::string GetLocalisedDouble(double value);
    // TimeFormatType::Custom needs the formatter; the others pay no heed to it.
    static std::string GetLocalisedTimeFormat(TimeSpan duration, TimeFormatType format,
                                              std::function<std::string(TimeSpan)> customFormatter = {});
    static std::string GetLocalisedMonospacedTimeFormat(TimeSpan duration, TimeFormatType format, float emWidth);
    // The game's short form, with its two largest units: "3d 04h".
    static std::string CustomTimeSpanLocalisationDelegate(TimeSpan duration);

    static std::string GetCurrentLocaleCode();
    // Changes every text at once and remembers the choice.
    static void ChangeLanguage(const std::string& languageCode);
    // The next start takes the language that fits the device.
    static void ResetLanguageSettings();
    static std::vector<std::string> GetAvailableLanguageOptionCodes();
    // For menus of developers: "German" to "de".
    static NamedValues GetLanguagesToCodes();

    // Falls silent with its owner.
    template <class Owner, class Handler>
    static void SubscribeLocaleChangedEvent(Owner* owner, Handler handler) {
        if (Manager* manager = LocalisationManager()) manager->LocaleChanged.Add(owner, handler);
    }
    static void UnSubscribeLocaleChangedEvent(const void* owner) {
        if (Manager* manager = LocalisationManager()) manager->LocaleChanged.RemoveAll(owner);
    }
};

}  // namespace Velmora
