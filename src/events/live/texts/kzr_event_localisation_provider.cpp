/*
 * Keeps one event's texts by key in a ParameterProvider, so that the store can also insert them
 * into one another. Adding never overwrites; replacing, renaming and copying are built on Add and
 * Remove. Reading looks a text up and then fills its placeholders.
 */
#include "events/live/texts/kzr_event_localisation_provider.h"

#include "core/utils/log_utils.h"
#include "events/live/kzr_event.h"

namespace Velmora {

void KZREventLocalisationProvider::Init(const KZREvent& event, const std::vector<std::string>& keys) {
    m_localisations.Clear();
    for (const std::string& key : keys) Add(key, event.GetLocalisedText(key));
}

void KZREventLocalisationProvider::Init(const engine::OrderedMap<std::string, std::string>& texts) {
    m_localisations.Clear();
    for (const auto& [key, text] : texts) Add(key, text);
}

bool KZREventLocalisationProvider::Add(const std::string& key, const std::string& text) {
    const bool isNew = m_localisations.TryAddStringParameter(key, text);
    if (!isNew) LogUtils::ErrorLog(fmt::format("There is a text {} already; can't add \"{}\"", key, text));
    return isNew;
}

void KZREventLocalisationProvider::AddOrReplace(const std::string& key, const std::string& text) {
    // Add refuses a key that is taken, so the old text has to go first.
    Remove(key);
    Add(key, text);
}

bool KZREventLocalisationProvider::ReplaceKey(const std::string& oldKey, const std::string& newKey) {
    // Copies before it removes: if the old key is missing or the new one is taken, the old text
    // stays.
    if (!DuplicateValue(oldKey, newKey)) return false;
    Remove(oldKey);
    return true;
}

bool KZREventLocalisationProvider::DuplicateValue(const std::string& key, const std::string& newKey) {
    const std::string* text = m_localisations.TryGetStringParameter(key);
    // Passes a copy, because the pointer leads into the store that Add changes.
    if (text) return Add(newKey, std::string(*text));
    LogUtils::ErrorLog(fmt::format("There is no text {} to be called {} as well", key, newKey));
    return false;
}

std::string KZREventLocalisationProvider::GetLocalisation(const std::string& key, const ParameterProvider* tokens,
                                                          bool warnIfMissing, bool warnIfEmpty) const {
    const std::string* text = m_localisations.TryGetStringParameter(key);
    if (!text) return warnIfMissing ? "MISSING: " + key : "";
    if (text->empty()) return warnIfEmpty ? "EMPTY: " + key : "";
    // A token's value may itself hold a name such as {Grand Prize}, which the second pass then
    // fills.
    return m_localisations.InsertParameters(tokens ? tokens->InsertParameters(*text) : *text);
}

}  // namespace Velmora
