/*
 * Stores small settings under the player's id followed by the key, and saves after each change.
 * Reading falls back to the bare key through StoredKeyOf; writing goes to the player's own key, so
 * a shared value stays for the others.
 */
#include "core/persistence/player_prefs_utils.h"

namespace Velmora {

std::string PlayerPrefsUtils::StoredKeyOf(const std::string& key) const {
    std::string own = KeyOf(key);
    // For id "p7" and key "music", "p7music" is used if it exists, else "music".
    return m_preferences.Has(own) ? own : key;
}

void PlayerPrefsUtils::SetPlayerInt(const std::string& key, int value) {
    m_preferences.SetInt(KeyOf(key), value);
    m_preferences.Save();
}

std::optional<int> PlayerPrefsUtils::TryGetPlayerInt(const std::string& key) const {
    const std::string stored = StoredKeyOf(key);
    // The fallback key may be missing as well; this check tells a stored 0 from no value.
    if (!m_preferences.Has(stored)) return std::nullopt;
    return m_preferences.GetInt(stored);
}

std::optional<bool> PlayerPrefsUtils::TryGetPlayerBool(const std::string& key) const {
    const auto value = TryGetPlayerInt(key);
    return value ? std::optional(*value != 0) : std::nullopt;
}

void PlayerPrefsUtils::SetPlayerTimeOffset(const std::string& key, TimeSpan value) {
    m_preferences.SetText(KeyOf(key), FormatTimeSpan(value));
    m_preferences.Save();
}

std::optional<TimeSpan> PlayerPrefsUtils::TryGetPlayerTimeOffset(const std::string& key) const {
    return ParseTimeSpan(m_preferences.GetText(StoredKeyOf(key)));
}

void PlayerPrefsUtils::ResetKZRPlayerPrefs() {
    m_preferences.DeleteAll();
    m_preferences.Save();
}

}  // namespace Velmora
