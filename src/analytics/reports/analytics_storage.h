#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "analytics/analytics_models.h"
#include "core/persistence/serialization/game_data_model_provider.h"

namespace Velmora {

// Counters and notes about the current player, in his save.
class AnalyticsStorage {
public:
    explicit AnalyticsStorage(GameDataModelProvider& gameData) : m_gameData(gameData) {}

    // None when there is nothing under the key, or something of another kind.
    template <class T>
    std::optional<T> TryRead(const std::string& key) const {
        const engine::JsonValue* value = Data().Find(key);
        if (!value || !IsOf<T>(*value)) return std::nullopt;
        return value->get<T>();
    }
    // As it is for a new player otherwise.
    template <class T = std::int64_t>
    T Read(const std::string& key) const {
        return TryRead<T>(key).value_or(T{});
    }
    template <class T>
    void Write(const std::string& key, T value) {
        Keep(key, std::move(value));
        m_gameData.RequestWriteProgressSaveDataToExternal("Analytics");
    }
    // For who is asked because a save is being made.
    template <class T>
    void Keep(const std::string& key, T value) {
        Data()[key] = std::move(value);
    }
    // Gives the new sum.
    std::int64_t Increase(const std::string& key, std::int64_t amount = 1) {
        const std::int64_t sum = Read(key) + amount;
        Write(key, sum);
        return sum;
    }
    // For what happens once: false when it has happened before.
    bool WriteOnce(const std::string& key) {
        if (Read<bool>(key)) return false;
        Write(key, true);
        return true;
    }

private:
    template <class T>
    static bool IsOf(const engine::JsonValue& value) {
        if constexpr (std::is_same_v<T, bool>) return value.is_boolean();
        else if constexpr (std::is_integral_v<T>) return value.is_number_integer();
        else if constexpr (std::is_floating_point_v<T>) return value.is_number();
        else return value.is_string();
    }
    engine::OrderedMap<std::string, engine::JsonValue>& Data() const {
        return m_gameData.GetOrRegisterForCurrentPlayer<AnalyticsDataModel>().Data;
    }

    GameDataModelProvider& m_gameData;
};

}  // namespace Velmora
