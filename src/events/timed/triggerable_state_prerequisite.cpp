/*
 * Answers a condition by searching for one item's key in those of the controller's three lists
 * that the flags select.
 */
#include "events/timed/triggerable_state_prerequisite.h"

#include "events/timed/triggerable_event_controller.h"

namespace Velmora {

bool TriggerableStatePrerequisite::IsMet(const PrerequisiteEvaluationService& context) {
    const auto* items = context.Resolve<TriggerableEventController>();
    // Negate doesn't reach this case: without a controller or a key, even a negated condition is
    // not met.
    if (!items || TriggerableID.empty()) return false;
    const auto isAmong = [this](const TriggerableEventController::Keys& keys) {
        return std::ranges::find(keys, TriggerableID) != keys.end();
    };
    const bool isFound = (CheckPending && isAmong(items->PendingItems())) ||
                         (CheckActive && isAmong(items->ActiveItems())) ||
                         (CheckExpiring && isAmong(items->ExpiringItems()));
    return isFound != Negate;
}

}  // namespace Velmora
