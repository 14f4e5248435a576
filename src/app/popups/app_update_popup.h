#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"

namespace Velmora {

// Tells that there is a newer version of the game, which the player should take or must take.
class AppUpdatePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/AppUpdatePopup";

    void Setup(bool isForced);
    AppUpdatePopup& SetPrimaryButtonAction(std::function<void()> action);
    AppUpdatePopup& SetSecondaryButtonAction(std::function<void()> action);

    bool IsClosableByUser() const override { return false; }
    void OnPrimaryButtonPressed();
    void OnSecondaryButtonPressed();

private:
    engine::Ref<engine::Object> m_forcedUpdateRoot;
    engine::Ref<engine::Object> m_softUpdateRoot;
    std::function<void()> m_primaryAction;
    std::function<void()> m_secondaryAction;

    DESCRIBE(AppUpdatePopup, (AbstractPopupController), m_forcedUpdateRoot, m_softUpdateRoot, OnPrimaryButtonPressed,
             OnSecondaryButtonPressed)
};

}  // namespace Velmora
