#pragma once

#include <functional>
#include <memory>
#include <string>

#include "backend/client/auth_data.h"
#include "backend/social/social_link_repository.h"

namespace Velmora {

enum class ConnectWithSocialResultType;
struct GetRelinkingPlayersResult;

// What proves to a social network who somebody is.
struct SocialAuth {
    std::string Id, Token;
};

// How linking ended, and why.
struct GmResponse {
    ResponseType response = ResponseType::Success;
    std::string message;
};

// Ties the player to his accounts at social networks, so that he finds his progress on another device. When an account
// belongs to another player already, it gathers what both have; the game lets somebody choose, and then one goes on.
class GMSocialService : public SessionService, public engine::Tracked {
public:
    GMSocialService(GameManagerService* gameManagerService, TimeService* timeService, RouteDispatcher* routeDispatcher,
                    DataStore* dataStore)
        : SessionService(gameManagerService, timeService, routeDispatcher, dataStore) {}

    struct ConnectWithSocialResult {
        ConnectWithSocialResultType resultType;
        std::string errorMessage;
    };
    // Goes on as whoever the account belongs to, without a question.
    engine::Task<ConnectWithSocialResult> ConnectWithSocial(SocialAuth auth, SocialNetwork network,
                                                            std::function<void()> onPlayerSwitched);
    engine::Task<GetRelinkingPlayersResult> GetRelinkingPlayers(SocialAuth auth, SocialNetwork network);
    // This device's player takes over the account, or makes way for the account's. When the backend can't do the first
    // at once, it is asked again as long as the game runs: nobody could find the account's old progress meanwhile, and
    // the player has given it up.
    engine::Task<GmResponse> SwitchPlayerWithLocalState(GetRelinkingPlayersResult player, SocialAuth auth,
                                                        SocialNetwork network);
    engine::Task<ResponseType> SwitchPlayerWithRemoteState(GetRelinkingPlayersResult player);
    // Till the result is let go of: who signs in again may choose otherwise.
    [[nodiscard]] std::shared_ptr<void> LetTakeoverRest();

    engine::Task<GmResponse> LinkSocial(SocialAuth auth, SocialNetwork network);
    engine::Task<GmResponse> UnlinkSocial(SocialNetwork network);
    // False when the backend doesn't tell; then the last good list goes on to hold.
    engine::Task<bool> GetSocialLinks();
    // Asks until it does.
    engine::Task<> LearnSocialLinks();
    // The backend has just made or cut this link of the player's.
    void NoteLink(SocialNetwork network, bool isLinked);
    // The backend has told, or there was a change. This device remembers it, too: see GmLinkConnector.
    engine::Event<> OnLinksKnown;
    bool IsSocialLinkAvailable(SocialNetwork network) const { return m_links.IsSocialLinkAvailable(network); }
    bool IsSocialNetworkLinked(SocialNetwork network) const {
        return m_linksBelongTo == PlayerId() && m_links.IsSocialNetworkLinked(network);
    }

private:
    engine::Task<DataResponse<LoginModel>> SocialLogin(SocialAuth auth, SocialNetwork network);
    engine::Task<ResponseLinks> PutLink(std::string playerUrl, SocialAuth auth, SocialNetwork network,
                                        std::shared_ptr<GMCAuthenticator> signedBy = nullptr);
    engine::Task<ResponseLinks> Unlink(std::string playerUrl, SocialNetwork network,
                                       std::shared_ptr<GMCAuthenticator> signedBy = nullptr);
    engine::Task<> GetChangingPlayerData(GetRelinkingPlayersResult& result);
    struct Takeover;
    enum class TakeoverResult { Done, Refused, MayWorkLater };
    engine::Task<TakeoverResult> TryTakeover(std::shared_ptr<Takeover> takeover);
    engine::Task<> FinishTakeover(std::shared_ptr<Takeover> takeover);

    SocialLinkRepository m_links;
    std::string m_linksBelongTo;             // whose accounts they are
    int m_attempts = 0;                      // to learn them; only the latest goes on
    int m_takeovers = 0;                     // the same for accounts that are taken over
    engine::Task<TakeoverResult> m_attempt;  // to take one over, the latest
    std::weak_ptr<void> m_takeoverRests;
};

}  // namespace Velmora
