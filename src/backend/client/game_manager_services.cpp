// All services of the backend client in one place: how they are made, and what they do when the player changes.

#include "backend/client/game_manager_service.h"
#include "backend/client/gm_client_settings_service.h"
#include "backend/client/gm_player_devices_service.h"
#include "backend/client/gm_player_service.h"
#include "backend/client/relinking_players.h"
#include "backend/inventory/gm_game_dlc_service.h"
#include "backend/models/inventory_models.h"
#include "backend/services/clans/gm_chat_service.h"
#include "backend/services/clans/gm_clan_service.h"
#include "backend/services/clans/gm_clans_leaderboards_service.h"
#include "backend/services/community/gm_gift_service.h"
#include "backend/services/community/gm_giveaway_service.h"
#include "backend/services/community/gm_leaderboard_service.h"
#include "backend/services/community/gm_leagues_service.h"
#include "backend/services/community/gm_moderation_service.h"
#include "backend/services/community/gm_promo_code_service.h"
#include "backend/services/content/gm_content_engine_service.h"
#include "backend/social/gm_social_service.h"
#include "backend/time/time_service.h"
#include "backend/transport/backend_log.h"
#include "backend/transport/connectivity_service.h"
#include "engine/base/storage/joint_write.h"

namespace Velmora {

// The new services receive pointers to this object and its members, not copies, so the root has to
// outlive whatever uses them.
void GameManagerService::CreateServices(const Records& records) {
    // Service is deduced from the member passed in, so one call picks both the type to build and
    // the place to keep it. Whatever follows the member goes to the constructor after the four
    // common arguments.
    const auto create = [&]<class Service>(std::shared_ptr<Service>& service, auto&&... more) {
        service = std::make_shared<Service>(this, &m_timeService, &m_routeDispatcher, &m_dataStore, more...);
    };
    create(PlayerService);
    create(PlayerDevicesService);
    create(ClientSettingsService);
    create(SocialService);
    create(InventoryService);
    create(GameDLCService);
    create(ContentEngineService);
    // Records leaves consents null by default, but here it is dereferenced, so the root must be
    // given real consent records.
    ConsentService =
        std::make_shared<GMConsentService>(this, &m_timeService, &m_routeDispatcher, &m_dataStore, *records.consents);
    create(PlayerStateService, records.playerState);
    PlayerProfileService = std::make_shared<GMPlayerProfileService>(this, &m_timeService, &m_routeDispatcher);
    create(LeaderboardService);
    create(LeaguesService);
    create(GiftService);
    create(GiveawayService);
    create(PromoCodeService);
    create(ModerationService);
    create(ClanService);
    create(ClansLeaderboardsService);
    // Chat is built from the authenticator alone, so m_gmAuth has to be set before this method
    // runs.
    ChatService = std::make_shared<GMChatService>(m_gmAuth);
}

// Sorts the links by their rel. An inventory link only has its address registered for later
// requests, a social link starts a request at once, and anything else is merely logged.
void GameManagerService::FollowLinks(const std::vector<GenericLink>& links) {
    for (const GenericLink& link : links) {
        if (link.rel == "inventory") {
            RegisterRoute(RouteKeys::GetInventoryDefinitions, link.href, InventoryDefinitionModel::k_contentType);
        } else if (link.rel == "social-networks") {
            // Nobody has to wait for them, least of all a player whose game is starting.
            SocialService->LearnSocialLinks().Forget();
        } else BackendLog().Info(link.ToString());
    }
}

engine::Task<ResponseType> GameManagerService::SwitchPlayer(LoginModel login) {
    // Nobody was asked: what only this device has must reach the backend before it is forgotten here.
    const auto saving = PlayerStateService->Save();
    // A failed save stops the switch only while something is still due. When nothing is left to
    // send, the failure costs the player nothing and the switch goes on.
    if (!co_await saving && PlayerStateService->IsDue()) co_return ResponseType::NetworkError;
    const auto sendingGoods = InventoryService->FinishPending();
    // Both early returns come before ChangeIdentity, so the old identity stays in place and
    // OnSwitchedPlayer isn't raised.
    if (!co_await sendingGoods) co_return ResponseType::NetworkError;
    const auto changing = ChangeIdentity(std::move(login));
    const ResponseType result = co_await changing;
    if (result == ResponseType::Success) {
        // The new identity is committed before any service switches. Inventory and consent are
        // then awaited one after the other, so the profile and the state follow only when both are
        // through.
        CommitAuth();
        const engine::Task<> switchingInventory = InventoryService->SwitchPlayer();
        co_await switchingInventory;
        const engine::Task<> switchingConsent = ConsentService->SwitchPlayer();
        co_await switchingConsent;
        PlayerProfileService->SwitchPlayer();
        // Last: until OnSwitchedPlayer the game may still save what it holds.
        PlayerStateService->SwitchPlayer();
    }
    // Raised after a failed change too, with false, so that whoever paused for the switch learns
    // that it is over.
    OnSwitchedPlayer.Raise(result == ResponseType::Success);
    co_return result;
}

engine::Task<ResponseType> GameManagerService::SwitchPlayerWithRemoteState(GetRelinkingPlayersResult player) {
    const auto saving = PlayerStateService->Save();
    // The result is dropped on purpose: unlike in SwitchPlayer, the other player has been chosen
    // knowingly, so a failed upload doesn't hold up the switch.
    co_await saving;
    const auto changing = ChangeIdentity(player.remoteAuth);
    const ResponseType result = co_await changing;
    if (result == ResponseType::Success) {
        // Lives until the end of the block and so spans the identity and all four services.
        // Nothing in the block is awaited, so no other coroutine gets a turn while only some of
        // them have switched.
        const engine::JointWrite together;
        CommitAuth();
        InventoryService->SwitchPlayerWithRemoteState(player.remoteInventory);
        ConsentService->SwitchPlayerWithRemoteState(player.remoteConsent);
        PlayerProfileService->SwitchPlayerWithRemoteState(player.remotePlayerProfile);
        // When no remote state was gathered, a default-constructed result is handed over instead,
        // so the state service switches in any case.
        PlayerStateService->SwitchPlayerWithRemoteState(
            player.remotePlayerState.value_or(GetRemotePlayerStateResult()));
    }
    OnSwitchedPlayer.Raise(result == ResponseType::Success);
    co_return result;
}

void GameManagerService::ResetServices() {
    InventoryService->Reset();
    ConsentService->Reset();
    PlayerStateService->Reset();
    PlayerProfileService->Reset();
}

}  // namespace Velmora
