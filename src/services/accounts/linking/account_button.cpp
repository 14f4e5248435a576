#include "services/accounts/linking/account_button.h"

#include "analytics/signals/player_signals.h"

namespace Velmora {

REGISTER_COMPONENT(AccountButton);

void AccountButton::OnCreated() {
    GetObject().SetActive(false);
    if (!m_flow->IsKillswitchEngaged()) AppearWhenReady().Forget();
}

engine::Task<> AccountButton::AppearWhenReady() {
    const engine::Ref<AccountButton> self(this);
    const auto settingUp = m_flow->Setup(*m_popupManager, !m_isOnTitle);
    co_await settingUp;
    if (self) Refresh();
}

void AccountButton::Refresh() {
    const bool isRegistered = IsRegistered();
    GetObject().SetActive(!(m_isOnTitle && isRegistered) || m_flow->AllowDummySIWAflow);
    m_text->Populate(isRegistered ? "T[SIGN_IN_OPTIONS_TITLE]" : "B[SIGN_IN]");
    if (!m_reason) return;
    m_reason->GetObject().SetActive(!isRegistered);
    m_reason->Populate("I[SIGN_IN_REWARD_SHORT]", {m_flow->CoinReward()});
}

SocialLinkingFlow::Action AccountButton::Then(void (AccountButton::*next)()) {
    return [self = engine::Ref(this), next] {
        if (self) (self.Get()->*next)();
    };
}

void AccountButton::OnPressed() {
    using Self = AccountButton;
    const auto refresh = Then(&Self::Refresh);
    if (m_flow->AllowDummySIWAflow) LaunchSignInPopup();
    else if (IsRegistered()) m_flow->UnlinkFromFacebook(refresh, refresh, refresh);
    else m_flow->LinkToFacebook(Then(&Self::OnSocialServiceLinkedEvent), refresh, refresh);
}

// Who changes his mind chooses again.
void AccountButton::LaunchSignInPopup() {
    using Self = AccountButton;
    const auto linked = Then(&Self::OnSocialServiceLinkedEvent), refresh = Then(&Self::Refresh),
               chooseAgain = Then(&Self::LaunchSignInPopup);
    m_flow->LaunchSignInPopup([=, flow = &*m_flow] { flow->LinkToApple(linked, refresh, chooseAgain); },
                              [=, flow = &*m_flow] { flow->UnlinkFromApple(refresh, refresh, chooseAgain); },
                              [=, flow = &*m_flow] { flow->UnlinkFromFacebook(refresh, refresh, chooseAgain); },
                              [=, flow = &*m_flow] { flow->LinkToFacebook(linked, refresh, chooseAgain); }, refresh);
}

void AccountButton::OnSocialServiceLinkedEvent() {
    m_signalBus->Fire(SignedUpSignal{m_isOnTitle ? "login_scene" : "settings_menu"});
    SocialLogInRewardController* rewards = m_rewards.Find();
    if (rewards && rewards->ShouldGiveRewards(true)) rewards->EnqueueRewardsPopup();
    Refresh();
}

}  // namespace Velmora
