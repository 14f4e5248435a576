/*
 * Makes one button the way into linking and unlinking. On creation it gives the shared flow the
 * popup manager of its scene, and it redraws itself when links become known or an action ends. A
 * press opens the popup with all choices or goes straight to Facebook, and what the flow reports
 * comes back through Then.
 */
#include "services/accounts/linking/account_button.h"

#include "analytics/signals/player_signals.h"

namespace Velmora {

REGISTER_COMPONENT(AccountButton);

void AccountButton::OnCreated() {
    if (m_flow->IsKillswitchEngaged()) return GetObject().SetActive(false);
    // Away from the title the game counts as initialised, and SwitchAccount then has it begin
    // again instead of loading the other progress in place.
    m_flow->Setup(*m_popupManager, !m_isOnTitle).Forget();
    m_gameManagerService->SocialService->OnLinksKnown.Add(this, &AccountButton::Refresh);
    Refresh();
}

void AccountButton::Refresh() {
    const bool isRegistered = m_flow->HasAnyAccount();
    GetObject().SetActive(!(m_isOnTitle && isRegistered) || m_flow->AllowDummySIWAflow);
    m_text->Populate(isRegistered ? "T[SIGN_IN_OPTIONS_TITLE]" : "B[SIGN_IN]");
    if (!m_reason) return;
    m_reason->GetObject().SetActive(!isRegistered);
    const int coins = m_flow->CoinReward();
    m_reason->Populate(coins > 0 ? "I[SIGN_IN_REWARD_SHORT]" : "I[SIGN_IN_REASON]", {coins});
}

SocialLinkingFlow::Action AccountButton::Then(void (AccountButton::*next)()) {
    // Holds a Ref and not the bare pointer: the flow may answer after the button was destroyed,
    // and then nothing happens.
    return [self = engine::Ref(this), next] {
        if (self) (self.Get()->*next)();
    };
}

void AccountButton::OnPressed() {
    using Self = AccountButton;
    const auto refresh = Then(&Self::Refresh);
    if (m_flow->AllowDummySIWAflow) LaunchSignInPopup();
    else if (m_flow->HasAnyAccount()) m_flow->UnlinkFromFacebook({refresh, refresh, refresh});
    else m_flow->LinkToFacebook({Then(&Self::OnSocialServiceLinkedEvent), refresh, refresh});
}

// Who changes his mind chooses again.
void AccountButton::LaunchSignInPopup() {
    using Self = AccountButton;
    const auto refresh = Then(&Self::Refresh), chooseAgain = Then(&Self::LaunchSignInPopup);
    const SocialLinkingFlow::Actions linking{Then(&Self::OnSocialServiceLinkedEvent), refresh, chooseAgain};
    const SocialLinkingFlow::Actions unlinking{refresh, refresh, chooseAgain};
    SocialLinkingFlow* flow = m_flow.Find();
    // Apple comes as link, unlink, but Facebook as unlink, link. All five arguments have one type,
    // so the compiler wouldn't notice a swap.
    flow->LaunchSignInPopup([=] { flow->LinkToApple(linking); }, [=] { flow->UnlinkFromApple(unlinking); },
                            [=] { flow->UnlinkFromFacebook(unlinking); }, [=] { flow->LinkToFacebook(linking); },
                            refresh);
}

void AccountButton::OnSocialServiceLinkedEvent() {
    m_signalBus->Fire(SignedUpSignal{m_isOnTitle ? "login_scene" : "settings_menu"});
    SocialLogInRewardController* rewards = m_rewards.Find();
    if (rewards && rewards->ShouldGiveRewards(true)) rewards->EnqueueRewardsPopup();
    Refresh();
}

}  // namespace Velmora
