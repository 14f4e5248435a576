#include "services/accounts/linking/linked_account_conflict_resolution_popup.h"

namespace Velmora {

REGISTER_COMPONENT(LinkedAccountConflictResolutionPopup);

void LinkedAccountConflictResolutionPopup::Setup(const SaveConflict& conflict) {
    MultipleDeviceConflictResolutionPopup::Setup(conflict);
    SetPrimaryButtonAction([this, canLoad = conflict.canLoadTheirs] {
        m_result = canLoad ? RelinkingResult::RemoteStateChosen : RelinkingResult::Cancelled;
    });
    SetSecondaryButtonAction([this] { m_result = RelinkingResult::LocalStateChosen; });
}

}  // namespace Velmora
