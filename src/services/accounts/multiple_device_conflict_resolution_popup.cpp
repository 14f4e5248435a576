/*
 * Fills one card for each side of a save conflict and shows the buttons that fit, depending on
 * whether the other side's progress can be loaded by this game. Every button ends in Choose, which
 * runs the action stored for it and closes the popup.
 */
#include "services/accounts/multiple_device_conflict_resolution_popup.h"

#include "core/services/app_store_utils.h"
#include "engine/scene/object.h"

namespace Velmora {

REGISTER_COMPONENT(MultipleDeviceConflictResolutionPopup);

void MultipleDeviceConflictResolutionPopup::Setup(const SaveConflict& conflict) {
    m_mine->Show(conflict.mine);
    SaveConflict::Side theirs = conflict.theirs;
    // Zero makes SaveCard hide its time label. The change is made on a copy, as the conflict
    // itself is const.
    if (!conflict.canLoadTheirs) theirs.time = 0;  // where it would stand is said why
    m_theirs->Show(theirs);
    m_genericButton->SetActive(conflict.canLoadTheirs);
    m_goToAppStoreButton->SetActive(!conflict.canLoadTheirs && AppStoreUtils::HasPage());
    m_updateRequiredInfo->SetActive(!conflict.canLoadTheirs);
    if (m_laterButton) m_laterButton->SetActive(!conflict.canLoadTheirs);
}

MultipleDeviceConflictResolutionPopup& MultipleDeviceConflictResolutionPopup::SetPrimaryButtonAction(
    std::function<void()> action) {
    m_primaryAction = std::move(action);
    return *this;
}

MultipleDeviceConflictResolutionPopup& MultipleDeviceConflictResolutionPopup::SetSecondaryButtonAction(
    std::function<void()> action) {
    m_secondaryAction = std::move(action);
    return *this;
}

MultipleDeviceConflictResolutionPopup& MultipleDeviceConflictResolutionPopup::SetLaterButtonAction(
    std::function<void()> action) {
    m_laterAction = std::move(action);
    return *this;
}

void MultipleDeviceConflictResolutionPopup::Choose(std::function<void()>& action) {
    // One choice only: the other progress is given up by it.
    if (IsDismissing()) return;
    PlaySound("ui_select");
    // Runs before the popup starts to close. Without an action the press only closes it.
    if (action) action();
    Dismiss();
}

}  // namespace Velmora
