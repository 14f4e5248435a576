#pragma once

#include "backend/social/gm_social_service.h"
#include "engine/base/task.h"

namespace Velmora {

enum class LoginResult { Success, TokenExpired, Cancelled, UnknownError };

// How the player signs in to one social network, and what proves afterwards who he is there.
class ISocialLogger {
public:
    virtual ~ISocialLogger() = default;
    // Once, before anything else.
    virtual engine::Task<> Init() = 0;
    virtual bool IsLoggedIn() const = 0;
    // Empty while nobody is signed in.
    virtual SocialAuth Auth() const = 0;
    // Somebody has signed in, and still there is nothing to prove it with.
    virtual bool IsTokenUnavailable() const = 0;
    virtual engine::Task<LoginResult> Login() = 0;
    virtual void Logout() = 0;
    // It asks inside the game. Else the player has gone to another program for it.
    virtual bool IsAskingPlayer() const = 0;
};

}  // namespace Velmora
