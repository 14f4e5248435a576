#pragma once

#include <functional>
#include <string>
#include <vector>

namespace Velmora {

// What the network's own library does for the game. Everything happens on the main thread.
class IFacebookSdk {
public:
    struct AccessToken {
        std::string UserId, TokenString;
    };
    struct LoginAnswer {
        std::string Error;  // empty when nothing went wrong
        bool Cancelled = false;
        bool HasAccessToken = false;
        bool HasAuthenticationToken = false;  // says who it is, and opens nothing
    };

    virtual ~IFacebookSdk() = default;
    virtual bool IsInitialised() const = 0;
    virtual void Init(std::function<void()> onComplete) = 0;
    virtual bool IsLoggedIn() const = 0;
    // None when nobody is signed in.
    virtual const AccessToken* CurrentAccessToken() const = 0;
    virtual void LogInWithReadPermissions(const std::vector<std::string>& permissions,
                                          std::function<void(const LoginAnswer&)> onAnswer) = 0;
    virtual void LogOut() = 0;
    // Inside the game, rather than in a program of the network's.
    virtual bool IsAskingPlayer() const = 0;
};

}  // namespace Velmora
