/*
 * Plays the part of the network's library by asking for a name in a popup and making an access
 * token from it, with the settings choosing how the attempt ends.
 */
#include "services/accounts/sign_in/practice_sign_in.h"

#include "core/popups/top_popups.h"
#include "engine/base/resources.h"

namespace Velmora {

PracticeSignIn::PracticeSignIn()
    : settings(*engine::Resources::Record<PracticeSignInSettings>(PracticeSignInSettings::k_path)) {}

void PracticeSignIn::LogInWithReadPermissions(const std::vector<std::string>& /*permissions*/,
                                              std::function<void(const LoginAnswer&)> onAnswer) {
    // The callback is dropped unanswered, so a Login that awaits it stays suspended.
    if (settings.answer == PracticeSignInSettings::Answer::Never) return;
    PopupManager* popups = TopPopups();
    m_question = popups ? popups->Push<PracticeSignInPopup>() : nullptr;
    if (!m_question) return onAnswer({.Error = "There is nowhere to ask"});
    m_question->Setup([this, onAnswer = std::move(onAnswer)](const std::string& name) { onAnswer(SignInAs(name)); });
}

IFacebookSdk::LoginAnswer PracticeSignIn::SignInAs(const std::string& name) {
    using Answer = PracticeSignInSettings::Answer;
    if (name.empty()) return {.Cancelled = true};
    if (settings.answer == Answer::Refused) return {.Error = "The practice sign-in refuses everybody"};
    // Leaves m_token as it was: after a first attempt the login succeeds, yet IsLoggedIn stays
    // false.
    if (settings.answer == Answer::WithoutToken) return {.HasAuthenticationToken = true};
    // The name "Ann" gives the user id "Ann" and the token "practice Ann".
    m_token = AccessToken{name, "practice " + name};
    return {.HasAccessToken = true};
}

}  // namespace Velmora
