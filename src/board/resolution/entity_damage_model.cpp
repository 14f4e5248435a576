/*
 * Keeps two records between resets: which entity was hurt in which cell, and how much health it
 * has left. Health is copied from the model at the first question and counted down here, so
 * several hits add up before the model shows them.
 */
#include "board/resolution/entity_damage_model.h"

namespace Velmora::Grid {

// Looks up without making entries; an unknown entity or cell reads as not yet hurt.
EntityDamageModel::DamageTracker EntityDamageModel::Find(NumericID id, GridIndex index) const {
    const auto entity = m_damageTracker.find(id);
    if (entity == m_damageTracker.end()) return {};
    const auto cell = entity->second.find(index);
    return cell == entity->second.end() ? DamageTracker{} : cell->second;
}

// Only the origin is marked, so a larger entity can still be hurt in its other cells.
void EntityDamageModel::MarkEntitiesDamaged(const GridEntityList& entities) {
    for (const GridEntity* entity : entities) MarkEntityDamaged(entity->ID(), entity->Origin());
}

void EntityDamageModel::MarkEntitiesMultiDamaged(const GridEntityList& entities) {
    for (const GridEntity* entity : entities) MarkEntityMultiDamaged(entity->ID(), entity->Origin());
}

std::optional<std::int32_t> EntityDamageModel::TryGetEntityHealth(const GridEntityModel& entityModel, NumericID id) {
    if (const auto tracked = m_healthTracker.find(id); tracked != m_healthTracker.end()) return tracked->second;
    const auto health = entityModel.TryGetProperty<std::int32_t>(GridEntityPropertyType::Health, id);
    if (health) m_healthTracker[id] = *health;
    return health;
}

std::int32_t EntityDamageModel::GetEntityHealth(const GridEntityModel& entityModel, NumericID id) {
    if (const auto health = TryGetEntityHealth(entityModel, id)) return *health;
    return m_healthTracker[id] = 0;
}

std::int32_t EntityDamageModel::DecrementEntityHealth(const GridEntityModel& entityModel, NumericID id) {
    const auto health = TryGetEntityHealth(entityModel, id);
    // There is no floor: a health of 1 gives 0, then -1.
    return health ? m_healthTracker[id] = *health - 1 : 0;
}

// An overridden value also counts for entities without a Health property, since the tracker is
// asked first.
void EntityDamageModel::OverrideEntityHealths(const GridEntityList& entities, std::int32_t value) {
    for (const GridEntity* entity : entities) OverrideEntityHealth(entity->ID(), value);
}

// From here on health comes from the model again, so it must already show the damage.
void EntityDamageModel::OnDamageRulesReset() {
    m_damageTracker.clear();
    m_healthTracker.clear();
}

}  // namespace Velmora::Grid
