#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"
#include "services/accounts/save_card.h"

namespace Velmora {

// Shows the progress of this device beside that of another one, when the player has gone on with both: he picks one.
class MultipleDeviceConflictResolutionPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/MultipleDeviceConflictResolutionPopup";

    void Setup(const SaveConflict& conflict);
    // Takes the other device's progress, or leads to the newer game that it needs.
    MultipleDeviceConflictResolutionPopup& SetPrimaryButtonAction(std::function<void()> action);
    // Keeps this device's progress.
    MultipleDeviceConflictResolutionPopup& SetSecondaryButtonAction(std::function<void()> action);
    // Leaves both as they are. Only offered while the other one needs a newer game.
    MultipleDeviceConflictResolutionPopup& SetLaterButtonAction(std::function<void()> action);

    bool IsClosableByUser() const override { return false; }
    void PrimaryButtonCallback() { Choose(m_primaryAction); }
    void SecondaryButtonCallback() { Choose(m_secondaryAction); }
    void LaterButtonCallback() { Choose(m_laterAction); }

private:
    void Choose(std::function<void()>& action);

    engine::Ref<SaveCard> m_mine, m_theirs;
    engine::Ref<engine::Object> m_genericButton;  // takes the other device's progress
    engine::Ref<engine::Object> m_goToAppStoreButton, m_updateRequiredInfo;
    engine::Ref<engine::Object> m_laterButton;  // may be missing where the popup can be closed
    std::function<void()> m_primaryAction, m_secondaryAction, m_laterAction;

    DESCRIBE(MultipleDeviceConflictResolutionPopup, (AbstractPopupController), m_mine, m_theirs, m_genericButton,
             m_goToAppStoreButton, m_updateRequiredInfo, m_laterButton, PrimaryButtonCallback, SecondaryButtonCallback,
             LaterButtonCallback)
};

}  // namespace Velmora
