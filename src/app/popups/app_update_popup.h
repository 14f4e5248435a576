#pragma once

#include <functional>

#include "core/popups/abstract_popup_controller.h"

namespace Velmora {

// Tells that there is a newer version of the game, which the player should take or must take.
class AppUpdatePopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/Popups/AppUpdatePopup";

    // Where the game has no page, the player is told to look where he got it.
    void Setup(bool isForced);
    AppUpdatePopup& SetPrimaryButtonAction(std::function<void()> action);
    AppUpdatePopup& SetSecondaryButtonAction(std::function<void()> action);

    bool IsClosableByUser() const override { return false; }
    void OnPrimaryButtonPressed();
    void OnSecondaryButtonPressed();
    void OnQuitPressed();

private:
    engine::Ref<engine::Object> m_forcedUpdateRoot, m_softUpdateRoot;
    engine::Ref<engine::Object> m_forcedWithoutPageRoot, m_softWithoutPageRoot;
    std::function<void()> m_primaryAction;
    std::function<void()> m_secondaryAction;

    DESCRIBE(AppUpdatePopup, (AbstractPopupController), m_forcedUpdateRoot, m_softUpdateRoot, m_forcedWithoutPageRoot,
             m_softWithoutPageRoot, OnPrimaryButtonPressed, OnSecondaryButtonPressed, OnQuitPressed)
};

}  // namespace Velmora
