/*
 * Turns the two buttons of the device conflict popup into a RelinkingResult, which
 * SocialLinkingFlow reads as the popup begins to close.
 */
#include "services/accounts/linking/linked_account_conflict_resolution_popup.h"

#include "core/services/app_store_utils.h"

namespace Velmora {

REGISTER_COMPONENT(LinkedAccountConflictResolutionPopup);

void LinkedAccountConflictResolutionPopup::Setup(const SaveConflict& conflict) {
    MultipleDeviceConflictResolutionPopup::Setup(conflict);
    SetPrimaryButtonAction([this, canLoad = conflict.canLoadTheirs] {
        if (!canLoad) AppStoreUtils::OpenAppStore();
        // If theirs can't be loaded, the store opens instead and the linking counts as cancelled.
        m_result = canLoad ? RelinkingResult::RemoteStateChosen : RelinkingResult::Cancelled;
    });
    SetSecondaryButtonAction([this] { m_result = RelinkingResult::LocalStateChosen; });
}

}  // namespace Velmora
