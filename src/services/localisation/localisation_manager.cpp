/*
 * Picks the language at start, passes it to the managers for texts, dates, durations and numbers,
 * and keeps the player's choice in a data store. The constructor and later changes both go through
 * SetCurrentLanguage, which renews the managers first and raises LocaleChanged last. Changing the
 * language does not store it; that takes a separate call to SavePersistedLanguage.
 */
#include "services/localisation/localisation_manager.h"

#include "core/persistence/datastores/data_store_manager.h"
#include "engine/base/log.h"

namespace Velmora::Core::Localisation {

namespace {

// The code of the language that the player chose; empty without a choice.
class LanguageDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.Core.Localisation.LocalisationManager+LanguageDataStore";

    const std::string& Language() const { return m_language; }
    void SetLanguage(std::string code) { SetField(m_language, std::move(code), "Language"); }

private:
    std::string m_language;

    DESCRIBE(LanguageDataStore, (), m_language)
};

std::string StoredCode() {
    DataStoreManager stores;
    return stores.RegisterPlayerStorage<LanguageDataStore>().Language();
}

void StoreCode(const std::string& code) {
    DataStoreManager stores;
    stores.RegisterPlayerStorage<LanguageDataStore>().SetLanguage(code);
    stores.Commit<LanguageDataStore>();
}

}  // namespace

LocalisationManager::LocalisationManager(BuiltInLanguagesProvider languagesProvider,
                                         const std::vector<DeviceLocaleRepresentation>& preferredLocales)
    : m_languagesProvider(std::move(languagesProvider)) {
    // Needed even when a stored choice wins, because this call also makes English follow the
    // region of the player's system.
    const Language recommended = m_languagesProvider.GetRecommendedLanguage(preferredLocales);
    const Language chosen = m_languagesProvider.GetLanguageWithCode(StoredCode());
    // A stored code that no offered language has gives null here, and the recommendation takes
    // over.
    SetCurrentLanguage(chosen ? chosen : recommended);
}

void LocalisationManager::SetCurrentLanguage(const Language& language) {
    if (!language) {
        engine::Log::Warning("[LocalisationManager] There is no such language; {} stays",
                             m_currentLanguage->LanguageCode);
        return;
    }
    m_currentLanguage = language;
    TextLocalisationManager.LoadAssets(language, m_languagesProvider.BaseLanguage());
    DateLocalisationManager.CurrentCultureInfo = language->Culture;
    TimeLocalisationManager.LoadAssets(language);
    // The numbers manager holds a reference to the text manager, so its abbreviations already come
    // from the tables loaded above.
    NumbersLocalisationManager.CurrentCultureInfo = language->Culture;
    // Comes last, so that listeners who ask for texts again find the managers changed.
    LocaleChanged();
}

void LocalisationManager::SavePersistedLanguage() { StoreCode(m_currentLanguage->LanguageCode); }
void LocalisationManager::DeletePersistedLanguage() { StoreCode(""); }

}  // namespace Velmora::Core::Localisation
