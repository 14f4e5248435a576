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

    bool IsClosableByUser() const override { return false; }
    void PrimaryButtonCallback() { Choose(m_primaryAction); }
    void SecondaryButtonCallback() { Choose(m_secondaryAction); }

private:
    void Choose(std::function<void()>& action);

    engine::Ref<SaveCard> m_mine, m_theirs;
    engine::Ref<engine::Object> m_genericButton;  // takes the other device's progress
    engine::Ref<engine::Object> m_goToAppStoreButton, m_updateRequiredInfo;
    std::function<void()> m_primaryAction, m_secondaryAction;

    DESCRIBE(MultipleDeviceConflictResolutionPopup, (AbstractPopupController), m_mine, m_theirs, m_genericButton,
             m_goToAppStoreButton, m_updateRequiredInfo, PrimaryButtonCallback, SecondaryButtonCallback)
};

}  // namespace Velmora
