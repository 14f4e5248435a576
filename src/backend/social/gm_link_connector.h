#pragma once

#include "backend/social/gm_social_service.h"

namespace Velmora {

class GameManagerService;

// The way of one social network to the backend. This device remembers whether the player is linked there, so that the
// game can say so without a connection.
class GmLinkConnector {
public:
    GmLinkConnector(GameManagerService& gameManagerService, SocialNetwork network)
        : m_gameManagerService(gameManagerService), m_network(network) {}

    engine::Task<ResponseType> Link(SocialAuth auth);
    engine::Task<ResponseType> Unlink();
    engine::Task<ConnectWithSocialResultType> SwitchToSocialPlayer(SocialAuth auth);
    engine::Task<GetRelinkingPlayersResult> Relink(SocialAuth auth);
    engine::Task<ResponseType> SwitchPlayerWithLocalState(GetRelinkingPlayersResult player, SocialAuth auth);
    engine::Task<ResponseType> SwitchPlayerWithRemoteState(GetRelinkingPlayersResult player);

    bool LoadLinking() const;
    void SaveLinking(bool linked);

private:
    engine::Task<ResponseType> Remember(engine::Task<GmResponse> operation, bool linked);
    bool& LinkOf(AuthData& auth) const;

    GameManagerService& m_gameManagerService;
    const SocialNetwork m_network;
};

}  // namespace Velmora
