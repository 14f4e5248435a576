#pragma once

#include <string>
#include <vector>

#include "engine/base/event.h"
#include "services/localisation/languages.h"
#include "services/localisation/numbers_localisation_manager.h"
#include "services/localisation/text_localisation_manager.h"
#include "services/localisation/time_localisation_manager.h"

namespace Velmora::Core::Localisation {

// Dates as the current language writes them.
struct DateLocalisationManager {
    CultureInfo CurrentCultureInfo;
    std::string Format;  // empty for the language's usual form

    std::string LocaliseDateTime(const DateTime& time) const { return CurrentCultureInfo.FormatDateTime(time, Format); }
};

// Knows the current language and remembers the player's choice. Everything that shows texts, numbers, durations or
// dates asks the four managers in here and listens to LocaleChanged. Main thread only.
class LocalisationManager {
public:
    // Begins with the language that the player chose, else with the one that fits the system best.
    explicit LocalisationManager(
        BuiltInLanguagesProvider languagesProvider = KZRLanguageProvider(),
        const std::vector<DeviceLocaleRepresentation>& preferredLocales = GetPreferredLocales());
    LocalisationManager(const LocalisationManager&) = delete;
    LocalisationManager& operator=(const LocalisationManager&) = delete;

    Localisation::TextLocalisationManager TextLocalisationManager;
    Localisation::DateLocalisationManager DateLocalisationManager;
    Localisation::TimeLocalisationManager TimeLocalisationManager;
    Localisation::NumbersLocalisationManager NumbersLocalisationManager{TextLocalisationManager};

    engine::Event<> LocaleChanged;

    const Language& CurrentLanguage() const { return m_currentLanguage; }
    // Loads the language's tables, also when it is the current one. No language is ignored, with a warning.
    void SetCurrentLanguage(const Language& language);
    Language GetLanguageWithCode(const std::string& code) const {
        return m_languagesProvider.GetLanguageWithCode(code);
    }
    const BuiltInLanguagesProvider& LanguagesProvider() const { return m_languagesProvider; }

    // The next start begins with the current language, or again with the one that fits the system.
    void SavePersistedLanguage();
    void DeletePersistedLanguage();

private:
    BuiltInLanguagesProvider m_languagesProvider;
    Language m_currentLanguage;
};

}  // namespace Velmora::Core::Localisation
