#pragma once

#include <optional>

#include "engine/base/describe.h"
#include "services/accounts/sign_in/facebook_sdk.h"
#include "services/accounts/sign_in/practice_sign_in_popup.h"

namespace Velmora {

// How the practice sign-in behaves, so that whoever makes or tests the game can see how it copes with a real one.
struct PracticeSignInSettings {
    static constexpr const char* k_path = "Settings/PracticeSignIn";

    enum class Answer { Usual, Refused, WithoutToken, Never };

    Answer answer = Answer::Usual;

    DESCRIBE_NESTED_ENUM(Answer, Usual, Refused, WithoutToken, Never)
    DESCRIBE(PracticeSignInSettings, (), answer)
};

// Stands in for a social network as long as there is none: whoever gives the same name is the same person, on every
// device. Nothing leaves the game but for the backend that the player is linked at.
class PracticeSignIn : public IFacebookSdk {
public:
    PracticeSignIn();

    PracticeSignInSettings settings;

    bool IsInitialised() const override { return true; }
    void Init(std::function<void()> onComplete) override { onComplete(); }
    bool IsLoggedIn() const override { return m_token.has_value(); }
    const AccessToken* CurrentAccessToken() const override { return m_token ? &*m_token : nullptr; }
    void LogInWithReadPermissions(const std::vector<std::string>& permissions,
                                  std::function<void(const LoginAnswer&)> onAnswer) override;
    void LogOut() override { m_token.reset(); }
    bool IsAskingPlayer() const override { return m_question; }

private:
    LoginAnswer SignInAs(const std::string& name);

    std::optional<AccessToken> m_token;
    engine::Ref<PracticeSignInPopup> m_question;
};

}  // namespace Velmora
