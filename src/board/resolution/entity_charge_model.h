#pragma once

#include <cstdint>
#include <unordered_map>

#include "board/model/grid_entity_model.h"

namespace Velmora::MatchThree {

// Keeps the charge that entities have reached before the board itself shows it, so that several charges add up and a
// charger that went off reads as empty at once. Forgets everything at each new hit.
class EntityChargeModel {
public:
    // Adds one, up to the entity's MaxCharge. -1 for an entity that has no charge.
    std::int32_t ChargeEntity(const Grid::GridEntityModel& entityModel, NumericID id);
    std::int32_t GetEntityCharge(const Grid::GridEntityModel& entityModel, NumericID id);
    bool CanCharge(const Grid::GridEntityModel& entityModel, NumericID id) const;
    // Always, for an entity without MaxCharge.
    bool IsEntityCharged(const Grid::GridEntityModel& entityModel, NumericID id) const;
    // Empties a full charger; false for any other.
    bool TryConsumeEntityCharge(const Grid::GridEntityModel& entityModel, NumericID id);

    void OnChargeRulesReset() { m_chargeTracker.clear(); }
    void OnValidPlayerInput() { OnChargeRulesReset(); }

private:
    std::int32_t CurrentCharge(const Grid::GridEntityModel& entityModel, NumericID id) const;

    std::unordered_map<NumericID, std::int32_t> m_chargeTracker;
};

}  // namespace Velmora::MatchThree
