#pragma once

#include <cstdint>
#include <optional>

#include "core/persistence/datastores/data_store_manager.h"

namespace Velmora {

struct PlayerProfileData {
    bool SavedWhileOffline = false;
    engine::JsonValue Data;
    std::uint64_t UpdatedAt = 0;  // Unix seconds; 0 when nobody knows
    bool DeleteRequested = false;

    bool operator==(const PlayerProfileData&) const = default;
    DESCRIBE(PlayerProfileData, (), SavedWhileOffline, Data, UpdatedAt, DeleteRequested)
};

// This device's copy of the player's public profile.
class PlayerProfileDataStore : public DataStoreBase {
public:
    static constexpr const char* k_typeName = "Velmora.GameManager.PlayerProfile.PlayerProfileDataStore";

    // None until the first save.
    const std::optional<PlayerProfileData>& PlayerProfile() const { return m_playerProfile; }
    void SetPlayerProfile(PlayerProfileData profile) {
        SetField(m_playerProfile, std::optional(std::move(profile)), "PlayerProfile");
    }

private:
    std::optional<PlayerProfileData> m_playerProfile;

    DESCRIBE(PlayerProfileDataStore, (), m_playerProfile)
};

}  // namespace Velmora
