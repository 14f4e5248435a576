#pragma once

#include <optional>
#include <string>

#include "core/utils/date_time.h"
#include "engine/base/preferences.h"

namespace Velmora {

// Who is logged in at the backend.
class IBackendIdentity {
public:
    virtual ~IBackendIdentity() = default;
    virtual std::string Id() const = 0;  // empty before a login
};

// Small settings that each player of this device has for themselves: the backend's player id stands before every key.
// What was set before the first login holds for each of them until they change it. Changes are written at once.
class PlayerPrefsUtils {
public:
    explicit PlayerPrefsUtils(engine::Preferences& preferences, const IBackendIdentity* identity = nullptr)
        : m_preferences(preferences), m_identity(identity) {}

    void SetPlayerInt(const std::string& key, int value);
    std::optional<int> TryGetPlayerInt(const std::string& key) const;
    void SetPlayerBool(const std::string& key, bool value) { SetPlayerInt(key, value ? 1 : 0); }
    std::optional<bool> TryGetPlayerBool(const std::string& key) const;
    void SetPlayerTimeOffset(const std::string& key, TimeSpan value);
    std::optional<TimeSpan> TryGetPlayerTimeOffset(const std::string& key) const;

    // Deletes everything that is stored, for all players.
    void ResetKZRPlayerPrefs();

private:
    std::string KeyOf(const std::string& key) const { return (m_identity ? m_identity->Id() : "") + key; }
    std::string StoredKeyOf(const std::string& key) const;

    engine::Preferences& m_preferences;
    const IBackendIdentity* m_identity;
};

}  // namespace Velmora
