#pragma once

#include <cstdint>
#include <optional>
#include <unordered_map>

#include "board/model/grid_entity_model.h"

namespace Velmora::Grid {

// Remembers who was hurt where, so that one hit hurts once, and how much health everyone has left before the board
// itself shows it. A hit on several cells at once counts apart from ordinary ones. Forgets everything at each new hit.
class EntityDamageModel {
public:
    bool IsEntityAllowedToReceiveDamage(NumericID id, GridIndex index) const { return !Find(id, index).damaged; }
    bool IsEntityAllowedToReceiveMultiDamage(NumericID id, GridIndex index) const {
        return !Find(id, index).multiDamaged;
    }
    void MarkEntityDamaged(NumericID id, GridIndex index) { m_damageTracker[id][index].damaged = true; }
    void MarkEntityMultiDamaged(NumericID id, GridIndex index) { m_damageTracker[id][index].multiDamaged = true; }
    // At their origins.
    void MarkEntitiesDamaged(const GridEntityList& entities);
    void MarkEntitiesMultiDamaged(const GridEntityList& entities);

    // The health that is left; from the first question on, that of the Health property or 0.
    std::int32_t GetEntityHealth(const GridEntityModel& entityModel, NumericID id);
    // None for an entity without health.
    std::optional<std::int32_t> TryGetEntityHealth(const GridEntityModel& entityModel, NumericID id);
    // Gives out what is left, which may be below 0; always 0 for an entity without health.
    std::int32_t DecrementEntityHealth(const GridEntityModel& entityModel, NumericID id);
    void OverrideEntityHealth(NumericID id, std::int32_t value) { m_healthTracker[id] = value; }
    void OverrideEntityHealths(const GridEntityList& entities, std::int32_t value);

    void OnDamageRulesReset();
    void OnValidPlayerInput() { OnDamageRulesReset(); }

private:
    struct DamageTracker {
        bool damaged = false;
        bool multiDamaged = false;
    };
    DamageTracker Find(NumericID id, GridIndex index) const;

    std::unordered_map<NumericID, std::unordered_map<GridIndex, DamageTracker>> m_damageTracker;
    std::unordered_map<NumericID, std::int32_t> m_healthTracker;
};

}  // namespace Velmora::Grid
