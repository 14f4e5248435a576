/*
 * Holds the outcome of comparing this device's player with the one behind a social account. Each
 * kind of data stands there as a local and a remote copy, and the queries tell whether a switch
 * can be offered and why the remote state is lacking. SwitchPlayerWithRemoteState takes the remote
 * half from here.
 */
#pragma once

#include <optional>
#include <string>

#include "backend/client/auth_data.h"
#include "backend/inventory/gm_inventory_service.h"
#include "backend/models/session_models.h"
#include "backend/services/consent/gm_consent_service.h"
#include "backend/services/progress/gm_player_profile_service.h"
#include "backend/services/progress/gm_player_state_service.h"

namespace Velmora {

enum class ConnectWithSocialResultType { CurrentOrNewLinkCreated, SwitchedAccounts, Error };

// This device's player beside the one that a social account belongs to, with everything that both have, so that the
// player can choose between them.
struct GetRelinkingPlayersResult {
    static GetRelinkingPlayersResult Offline(const AuthData& localAuth) { return Error(localAuth, "Offline"); }
    // Only the identity, type and message are filled in. remotePlayerState stays empty, so
    // WasPlayerStateError is false for such a result; ask IsRelinkUnacceptable instead.
    static GetRelinkingPlayersResult Error(const AuthData& localAuth, std::string message) {
        GetRelinkingPlayersResult result;
        result.localAuth = localAuth;
        result.resultType = ConnectWithSocialResultType::Error;
        result.errorMessage = std::move(message);
        return result;
    }

    bool IsRelinkUnacceptable() const { return resultType == ConnectWithSocialResultType::Error || playerChanging; }
    // False as well when no remote state was gathered at all.
    bool WasPlayerStateError() const { return remotePlayerState && remotePlayerState->wasError; }
    bool WasStateNotFound() const { return WasPlayerStateError() && remotePlayerState->statusCode == 404; }
    // Every failure but 404 counts: status 500 gives true here, while 404 gives false and makes
    // WasStateNotFound true.
    bool WasServerErrorOnGetState() const { return WasPlayerStateError() && !WasStateNotFound(); }

    AuthData localAuth;
    LoginModel remoteAuth;
    ConnectWithSocialResultType resultType = ConnectWithSocialResultType::CurrentOrNewLinkCreated;
    bool playerChanging = false;
    std::string errorMessage;

    engine::JsonValue localPlayerState;
    std::optional<GetRemotePlayerStateResult> remotePlayerState;
    InventoryState localInventoryState;
    RemoteInventory remoteInventory;
    engine::JsonValue localPlayerProfile;
    GetPlayerProfileResponse remotePlayerProfile;
    ConsentMap localConsent;
    GetRemoteConsentListResult remoteConsent;
};

}  // namespace Velmora
