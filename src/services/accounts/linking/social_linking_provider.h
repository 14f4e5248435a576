#pragma once

#include <memory>
#include <optional>

#include "backend/client/relinking_players.h"
#include "backend/social/gm_link_connector.h"
#include "services/accounts/linking/social_linking_results.h"
#include "services/accounts/sign_in/social_logger.h"

namespace Velmora {

struct RelinkingPlayerResult {
    LinkingResult LinkResult;
    // What the backend knows of the account; none when it wasn't asked.
    std::optional<GetRelinkingPlayersResult> RelinkResult = {};
};

// Joins the two halves of linking one social network: signing in there, and telling the backend whose account it is.
class SocialLinkingProvider : public engine::Tracked {
public:
    SocialLinkingProvider(GameManagerService& gameManagerService, std::unique_ptr<ISocialLogger> logger,
                          SocialNetwork network)
        : m_gameManagerService(gameManagerService),
          m_connector(gameManagerService, network),
          m_logger(std::move(logger)),
          m_network(network) {}

    SocialNetwork Network() const { return m_network; }
    bool IsLinked() const;
    engine::Task<> Initialize() { return m_logger->Init(); }
    // Links the account, unless it belongs to another player: then the result has what both have, and one of the two
    // switches is next.
    engine::Task<RelinkingPlayerResult> RelinkPlayer();
    engine::Task<ResponseType> SwitchWithRemoteRelinkingState();
    engine::Task<ResponseType> SwitchWithLocalRelinkingState();
    engine::Task<ResponseType> Unlink();
    void Logout() { m_logger->Logout(); }

private:
    // Who went to another program for it and came back without an answer has changed his mind.
    engine::Task<LoginResult> SignIn();
    engine::Task<LinkingResult> Link();

    GameManagerService& m_gameManagerService;
    GmLinkConnector m_connector;
    const std::unique_ptr<ISocialLogger> m_logger;
    const SocialNetwork m_network;
    std::optional<GetRelinkingPlayersResult> m_lastRelinkingPlayersResult;
};

}  // namespace Velmora
