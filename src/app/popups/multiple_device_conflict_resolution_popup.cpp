/*
 * Shows the coins and level of two saves side by side and runs the action that belongs to the
 * player's choice. Setup fills in both sides and decides whether the other save can be taken or
 * the way to the store is offered instead. The actions come through setters that return the popup
 * for chaining.
 */
#include "app/popups/multiple_device_conflict_resolution_popup.h"

#include "core/persistence/conflicts/conflict_resolution_interfaces.h"
#include "engine/scene/object.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

REGISTER_COMPONENT(MultipleDeviceConflictResolutionPopup);

void MultipleDeviceConflictResolutionPopup::Setup(const SaveConflict& conflict) {
    // One function for both sides, so that cloud and local figures are formatted alike.
    const auto show = [](UI::LocalisedText& coins, UI::LocalisedText& level, int coinCount, int levelNumber) {
        coins.SetText(LocalisationUtils::GetLocalisedDouble(coinCount));
        level.Populate("T[LEVEL_NUMBER]", {{{LocalisationUtils::k_m3LevelNumber, std::to_string(levelNumber)}}});
    };
    show(*m_cloudCoins, *m_cloudLevel, conflict.theirsCoins, conflict.theirsLevel);
    show(*m_localCoins, *m_localLevel, conflict.mineCoins, conflict.mineLevel);
    // If the cloud save can't be loaded, its figures still show, but the store button and the
    // explanation take the place of the generic button.
    m_genericButton->SetActive(conflict.canLoadTheirs);
    m_goToAppStoreButton->SetActive(!conflict.canLoadTheirs);
    m_updateRequiredInfo->SetActive(!conflict.canLoadTheirs);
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

void MultipleDeviceConflictResolutionPopup::Choose(std::function<void()>& action) {
    // One choice only: the other progress is given up by it.
    if (IsDismissing()) return;
    PlaySound("ui_select");
    // Closing begins before the action runs, so that a further press is stopped by the check
    // above. An empty action just closes the popup.
    Dismiss();
    if (action) action();
}

}  // namespace Velmora
