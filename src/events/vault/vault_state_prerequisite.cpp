/*
 * Answers the prerequisite by looking for one vault's key, or for the presence of some key, in
 * those of the controller's lists that are switched on.
 */
#include "events/vault/vault_state_prerequisite.h"

#include "events/vault/vault_event_controller.h"

namespace Velmora {

bool VaultStatePrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* vaults = context.Resolve<VaultEventController>();
    // Without a controller the answer is false, even with Negate set.
    if (!vaults) return false;
    const auto isIn = [this](const VaultEventController::Keys& keys) {
        return VaultID.empty() ? !keys.empty() : std::ranges::find(keys, VaultID) != keys.end();
    };
    const bool found = (CheckPending && isIn(vaults->GetPending())) || (CheckActive && isIn(vaults->GetActive())) ||
                       (CheckExpiring && isIn(vaults->GetExpiring()));
    return found != Negate;
}

}  // namespace Velmora
