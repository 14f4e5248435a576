/*
 * Decides whether a gate is locked, in a fixed order: an unknown gate throws even if its state is
 * forced, then a forced state wins, and only then do conditions count.
 */
#include "progression/locking_gate_service.h"

#include <stdexcept>

namespace Velmora {

bool LockingGateService::IsLocked(const std::string& gateID) const {
    const auto settings = m_remoteSettings.GetDataModelCopy<LockingGateSettingsModel>();
    const auto* gate = settings ? settings->LockingGates.Find(gateID) : nullptr;
    if (!gate) throw std::invalid_argument("Could not find Locking Gate ID " + gateID);
    if (const auto isForced = IsForcedLocked ? IsForcedLocked(gateID) : std::nullopt) return *isForced;
    if (gate->Prerequisites.empty()) return false;
    // Met conditions lock: with one of two met, AnySatisfied locks and AllSatisfied does not.
    return gate->IsLockedIf == LockingGateSettingsModel::SatisfiedOperation::AnySatisfied
               ? m_prerequisites.IsAnyPrerequisiteMet(gate->Prerequisites)
               : m_prerequisites.AreAllPrerequisitesMet(gate->Prerequisites);
}

}  // namespace Velmora
