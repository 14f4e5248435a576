/*
 * Passes the requests of one social network on to the social service and keeps the network's flag
 * in the stored auth data in step with their outcome. The request goes first and the flag follows
 * only on success, so a failed call leaves what was known before. Relink only asks and sets no
 * flag here.
 */
#include "backend/social/gm_link_connector.h"

#include "backend/client/game_manager_service.h"
#include "backend/client/relinking_players.h"

namespace Velmora {

// The reference points into auth itself, so callers can write the flag through it. Whatever is
// neither AppleID nor Facebook ends at the limited Facebook flag.
bool& GmLinkConnector::LinkOf(AuthData& auth) const {
    if (m_network == SocialNetwork::AppleID) return auth.AppleLinked;
    return m_network == SocialNetwork::Facebook ? auth.FacebookLinked : auth.FacebookLimitedLinked;
}

bool GmLinkConnector::LoadLinking() const { return LinkOf(m_gameManagerService.Auth()); }

void GmLinkConnector::SaveLinking(bool linked) {
    // exchange stores the new value and returns the old one, so CommitAuth runs only when the flag
    // has changed.
    if (std::exchange(LinkOf(m_gameManagerService.Auth()), linked) == linked) return;
    m_gameManagerService.CommitAuth();
}

engine::Task<ResponseType> GmLinkConnector::Remember(engine::Task<GmResponse> operation, bool linked) {
    const GmResponse result = co_await operation;
    // After a link or unlink NoteLink has normally set the flag already, and SaveLinking then
    // finds nothing to commit.
    if (result.response == ResponseType::Success) SaveLinking(linked);
    co_return result.response;
}

engine::Task<ResponseType> GmLinkConnector::Link(SocialAuth auth) {
    return Remember(m_gameManagerService.SocialService->LinkSocial(std::move(auth), m_network), true);
}

engine::Task<ResponseType> GmLinkConnector::Unlink() {
    return Remember(m_gameManagerService.SocialService->UnlinkSocial(m_network), false);
}

engine::Task<ResponseType> GmLinkConnector::SwitchPlayerWithLocalState(GetRelinkingPlayersResult player,
                                                                       SocialAuth auth) {
    return Remember(
        m_gameManagerService.SocialService->SwitchPlayerWithLocalState(std::move(player), std::move(auth), m_network),
        true);
}

engine::Task<ResponseType> GmLinkConnector::SwitchPlayerWithRemoteState(GetRelinkingPlayersResult player) {
    const auto switching = m_gameManagerService.SocialService->SwitchPlayerWithRemoteState(std::move(player));
    const ResponseType result = co_await switching;
    if (result == ResponseType::Success) {
        SaveLinking(true);
        // He came by this account.
        m_gameManagerService.SocialService->NoteLink(m_network, true);
    }
    co_return result;
}

engine::Task<ConnectWithSocialResultType> GmLinkConnector::SwitchToSocialPlayer(SocialAuth auth) {
    // The callback runs only after a real switch. When the account already leads to the current
    // player, the flag stays as it is.
    const auto connecting = m_gameManagerService.SocialService->ConnectWithSocial(std::move(auth), m_network,
                                                                                  [this] { SaveLinking(true); });
    const GMSocialService::ConnectWithSocialResult result = co_await connecting;
    co_return result.resultType;
}

engine::Task<GetRelinkingPlayersResult> GmLinkConnector::Relink(SocialAuth auth) {
    return m_gameManagerService.SocialService->GetRelinkingPlayers(std::move(auth), m_network);
}

}  // namespace Velmora
