#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "core/persistence/datastores/data_store_manager.h"
#include "engine/base/event.h"
#include "engine/base/preferences.h"

namespace Velmora {

enum class ConsentType { Unset, Given, Denied, Expired };
DESCRIBE_ENUM(ConsentType, Unset, Given, Denied, Expired)

// What the player is asked about.
struct ConsentCategory {
    static constexpr const char* TARGETED_SALES = "targeted-sales";
    static constexpr const char* TERMS_OF_SERVICE = "terms-of-service";
    static constexpr const char* TARGETED_ADS = "targeted-ads";
    static constexpr const char* PUSH_NOTIFICATIONS = "push-notifications";
    static constexpr std::array ALL{TARGETED_SALES, TERMS_OF_SERVICE, TARGETED_ADS, PUSH_NOTIFICATIONS};
};

// One answer of the player.
struct ConsentTypeData {
    static constexpr const char* k_noVersion = "unset";

    std::uint64_t ConsentTimestamp = 0;  // Unix seconds; 0 when it never got a time
    Velmora::ConsentType ConsentType = Velmora::ConsentType::Unset;
    std::string ConsentVersion = k_noVersion;  // of the text that was agreed to
    bool SavedOffline = false;                 // the backend hasn't heard of it

    bool operator==(const ConsentTypeData&) const = default;
    DESCRIBE(ConsentTypeData, (), ConsentTimestamp, ConsentType, ConsentVersion, SavedOffline)
};
using ConsentMap = engine::OrderedMap<std::string, ConsentTypeData>;

class ConsentDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.GameManager.PlayerConsent.ConsentDataStore";

    // None until somebody answered or the backend was asked.
    const std::optional<ConsentMap>& PlayerConsents() const { return m_playerConsents; }
    void SetPlayerConsents(ConsentMap consents) {
        SetField(m_playerConsents, std::optional(std::move(consents)), "PlayerConsents");
    }

private:
    std::optional<ConsentMap> m_playerConsents;

    DESCRIBE(ConsentDataStore, (), m_playerConsents)
};

// The player's answers on this device. Whoever asks the player notes them here; the backend's service hears of it.
class ConsentRecords {
public:
    // Takes over the answers that used to lie there.
    explicit ConsentRecords(engine::Preferences& preferences);

    // Notes an answer, and tells of it.
    void Answer(const std::string& category, ConsentType answer);
    engine::Event<const std::string&> OnAnswered;  // the category
    void Note(const std::string& category, ConsentType answer);

    const std::optional<ConsentMap>& Consents() const;
    // Unset when nothing is known.
    ConsentTypeData Get(const std::string& category) const;
    // Saves what the function changes; the answers begin with their defaults.
    void Change(const std::function<void(ConsentMap&)>& change);
    void Delete();

    // World time in Unix seconds; none means the device's own.
    void SetClock(std::function<std::uint64_t()> now) { m_now = std::move(now); }

private:
    std::uint64_t Now() const;

    mutable DataStoreManager m_stores;
    std::function<std::uint64_t()> m_now;
};

}  // namespace Velmora
