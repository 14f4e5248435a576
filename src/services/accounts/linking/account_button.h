#pragma once

#include "backend/client/game_manager_service.h"
#include "core/popups/popup_manager.h"
#include "engine/base/signal_bus.h"
#include "services/accounts/linking/social_linking_flow.h"
#include "services/accounts/reward/social_log_in_reward_controller.h"
#include "ui/text/localised_text.h"

namespace Velmora {

// The way to the player's accounts, on the title and in the settings. Nobody sees it while accounts are switched off.
// Without a line it stays, and says what this device knows: a player who misses it may fear for his progress.
class AccountButton : public engine::Component {
public:
    void OnPressed();

protected:
    void OnCreated() override;

private:
    void Refresh();
    void LaunchSignInPopup();
    void OnSocialServiceLinkedEvent();
    // Unless the button has gone by then.
    SocialLinkingFlow::Action Then(void (AccountButton::*next)());

    bool m_isOnTitle = false;  // who has an account there already only wants to play
    engine::Ref<UI::LocalisedText> m_text;
    engine::Ref<UI::LocalisedText> m_reason;  // why one should; may be missing
    engine::Inject<SocialLinkingFlow> m_flow;
    engine::Inject<PopupManager> m_popupManager;
    engine::Inject<GameManagerService> m_gameManagerService;
    engine::Inject<engine::SignalBus> m_signalBus;
    engine::Inject<SocialLogInRewardController> m_rewards;  // only at home
    DESCRIBE(AccountButton, (engine::Component), m_isOnTitle, m_text, m_reason, OnPressed)
};

}  // namespace Velmora
