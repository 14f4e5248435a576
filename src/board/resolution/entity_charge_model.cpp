/*
 * Tracks charges on top of the entity model: a tracked value wins over the Charge property until
 * the tracker is cleared. Charging and consuming write only to the tracker, never to the model.
 */
#include "board/resolution/entity_charge_model.h"

#include <algorithm>

namespace Velmora::MatchThree {

using Grid::GridEntityModel;
using Grid::GridEntityPropertyType;

namespace {

std::int32_t MaxCharge(const GridEntityModel& entityModel, NumericID id) {
    return entityModel.GetProperty<std::int32_t>(GridEntityPropertyType::MaxCharge, id);
}

}  // namespace

std::int32_t EntityChargeModel::CurrentCharge(const GridEntityModel& entityModel, NumericID id) const {
    const auto tracked = m_chargeTracker.find(id);
    if (tracked != m_chargeTracker.end()) return tracked->second;
    return entityModel.GetProperty<std::int32_t>(GridEntityPropertyType::Charge, id);
}

std::int32_t EntityChargeModel::ChargeEntity(const GridEntityModel& entityModel, NumericID id) {
    if (!m_chargeTracker.contains(id) && !CanCharge(entityModel, id)) return -1;
    // With MaxCharge 3 and a charge of 2 this gives 3, and 3 again the next time. The right side
    // is evaluated before the tracker makes its entry; otherwise a first charge would start from 0
    // instead of the property.
    return m_chargeTracker[id] = std::min(MaxCharge(entityModel, id), CurrentCharge(entityModel, id) + 1);
}

std::int32_t EntityChargeModel::GetEntityCharge(const GridEntityModel& entityModel, NumericID id) {
    return m_chargeTracker[id] = CurrentCharge(entityModel, id);
}

bool EntityChargeModel::CanCharge(const GridEntityModel& entityModel, NumericID id) const {
    return entityModel.PropertyModel().HasEntry(GridEntityPropertyType::Charge, id);
}

bool EntityChargeModel::IsEntityCharged(const GridEntityModel& entityModel, NumericID id) const {
    return CurrentCharge(entityModel, id) >= MaxCharge(entityModel, id);
}

bool EntityChargeModel::TryConsumeEntityCharge(const GridEntityModel& entityModel, NumericID id) {
    if (!IsEntityCharged(entityModel, id)) return false;
    // The 0 is stored and not erased, because without an entry the old Charge property would count
    // again.
    m_chargeTracker[id] = 0;
    return true;
}

}  // namespace Velmora::MatchThree
