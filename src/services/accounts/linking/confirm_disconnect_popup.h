/*
 * Declares a question with two answers, each of them an action that the opener stores before the
 * player can press. The opener learns the answer only through these actions, for the popup keeps
 * no result.
 */
#pragma once

#include <functional>

#include "backend/client/game_manager_bridge.h"
#include "core/popups/abstract_popup_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// Tells the player what ends when he disconnects an account, and asks whether he wants that.
class ConfirmDisconnectPopup : public AbstractPopupController {
public:
    static constexpr const char* PopupPath = "Prefabs/UI/SettingsPopUps/ConfirmDisconnectPopUp";

    // Hands the popup back so that calls can be chained. Setting an action again replaces the one
    // before.
    ConfirmDisconnectPopup& SetPrimaryButtonAction(std::function<void()> action);
    ConfirmDisconnectPopup& SetCloseButtonAction(std::function<void()> action);

    void PrimaryButtonCallback() { Press(m_primaryAction); }
    void OnCloseButtonPressed() override { Press(m_closeAction); }

protected:
    void OnAwake() override;

private:
    void Press(const std::function<void()>& action);

    engine::Ref<UI::LocalisedText> DescriptionTextTop, DescriptionTextBottom;
    // Either may stay empty.
    std::function<void()> m_primaryAction, m_closeAction;
    engine::Inject<GameManagerBridge> m_gmBridge;
    DESCRIBE(ConfirmDisconnectPopup, (AbstractPopupController), DescriptionTextTop, DescriptionTextBottom,
             PrimaryButtonCallback)
};

}  // namespace Velmora
