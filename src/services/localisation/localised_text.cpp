/*
 * Keeps a text on the screen in step with the manager's language, and picks fonts by language
 * code. Start shows the text once and then listens to LocaleChanged, which runs SetLanguage and
 * through it Localise.
 */
#include "services/localisation/localised_text.h"

#include <algorithm>

#include "engine/base/log.h"

namespace Velmora::Core::Localisation {

void LocalisedTextSource::Start(LocalisationManager* manager, const std::string& name) {
    m_manager = manager;
    m_name = name;
    if (!manager) return engine::Log::Error("No localisation manager set");
    SetLanguage();
    manager->LocaleChanged.Add(this, &LocalisedTextSource::SetLanguage);
}

void LocalisedTextSource::SetLanguage() {
    if (LocalisedKey.empty()) return engine::Log::Error("No localisation key found on Text Component on '{}'", m_name);
    // A dynamic text without values is left as it is; a static one passes on its empty values.
    if (!Dynamic || m_cachedProperties) Localise(m_cachedProperties);
}

void LocalisedTextSource::Localise(const std::optional<TextLocalisationManager::Values>& properties) {
    if (LocalisedKey.empty()) return engine::Log::Error("Attempted to Localise component with no key");
    // Stored before the manager is checked, so values that arrive before Start are shown once
    // Start runs. A call without values clears the stored ones.
    if (Dynamic) m_cachedProperties = properties;
    if (!m_manager) return;
    const auto values = properties.value_or(TextLocalisationManager::Values());
    m_show(m_manager->TextLocalisationManager.LookupString(LocalisedKey, values));
}

const std::string& LocalisedTextFontGroup::GetFontForLanguage(const std::string& code) const {
    const auto found = std::ranges::find(fontOverrides, code, &LanguageFontPair::LanguageIdentifier);
    return found == fontOverrides.end() ? baseFont : found->Font;
}

}  // namespace Velmora::Core::Localisation
