/*
 * Runs the login to the backend and, where it fails, repeats it with growing pauses. A finished
 * attempt and a returning net lead to the same two ways: SendWhatWaits for a player who is logged
 * in, Reconnect for one who isn't. Flags see to it that one attempt, one retry loop and one
 * sending run at a time, so these methods may be called again at any moment.
 */
#include "backend/client/game_manager_bridge.h"

#include <algorithm>

#include "backend/client/game_manager_service.h"
#include "backend/inventory/gm_inventory_service.h"
#include "backend/services/consent/gm_consent_service.h"
#include "backend/services/progress/gm_player_state_service.h"
#include "backend/social/gm_social_service.h"
#include "core/utils/log_utils.h"

namespace Velmora {

GameManagerBridge::GameManagerBridge(GameManagerService& gameManagerService)
    : m_gameManagerService(gameManagerService) {
    m_gameManagerService.PlayerStateService->OnInStep.Add(
        this, [this] { m_gameManagerService.InventoryService->SendPending(); });
}

engine::Task<> GameManagerBridge::ConnectGameManagerService() {
    // A second caller comes back at once, before the running attempt has ended. Who needs the end
    // of it calls WaitForGameManagerServiceConnection.
    if (m_connectionState == GameManagerConnectionState::Connecting) co_return;
    m_connectionState = GameManagerConnectionState::Connecting;
    try {
        const auto connecting = m_gameManagerService.Connect();
        const ResponseType result = co_await connecting;
        if (result == ResponseType::NetworkError || result == ResponseType::SessionUnrecoverable) {
            LogUtils::ErrorLog(
                fmt::format("Failed to connect to GameManager. ResponseType {0}", engine::EnumName(result)));
        }
        InitConsent().Forget();
    } catch (const std::exception& error) { LogUtils::ExceptionLog(error, "connecting to the backend"); }
    // Without a backend the game goes on all the same.
    m_connectionState = GameManagerConnectionState::Connected;
    if (IsLoggedIn()) SendWhatWaits().Forget();
    else if (Routes::HasBackend()) Reconnect(k_shortestPause).Forget();
}

engine::Task<> GameManagerBridge::Reconnect(double pause) {
    // Each failed attempt in the loop below calls Reconnect again from ConnectGameManagerService.
    // The flag turns that call away, or the loops would multiply.
    if (std::exchange(m_isReconnecting, true)) co_return;
    while (!IsLoggedIn()) {
        co_await engine::RealSeconds(pause);
        const engine::Task<> connecting = ConnectGameManagerService();
        co_await connecting;
        // From 5 the pauses grow to 10, 20, 40 and then stay at 60. A start with 0, after the net
        // has come back, tries at once and goes on with 5.
        pause = std::clamp(2 * pause, k_shortestPause, k_longestPause);
    }
    m_isReconnecting = false;
}

engine::Task<> GameManagerBridge::WaitForGameManagerServiceConnection() {
    if (m_connectionState == GameManagerConnectionState::NotRequested) {
        const engine::Task<> connecting = ConnectGameManagerService();
        co_await connecting;
    }
    const auto connected = engine::Until([this] { return m_connectionState == GameManagerConnectionState::Connected; });
    co_await connected;
}

void GameManagerBridge::OnConnectionStatusChanged(bool isConnected) {
    if (!isConnected) return;
    if (IsLoggedIn()) SendWhatWaits().Forget();
    else Reconnect(0).Forget();
}

engine::Task<> GameManagerBridge::SendWhatWaits() {
    if (std::exchange(m_isSending, true)) co_return;
    // Has to be made before the wait, as the bridge may be destroyed during it. No member may be
    // touched after the wait until IsAlive has been asked.
    const engine::LifeWatch life(this);
    const double pause = m_nextSending - engine::Time::RealNow();
    // After a sending at 100, a call at 110 waits 20 seconds. Calls during that time return above,
    // since this one sends for them too.
    if (pause > 0) co_await engine::RealSeconds(pause);
    if (!life.IsAlive()) co_return;
    m_isSending = false;
    m_nextSending = engine::Time::RealNow() + k_sendingPause;
    m_gameManagerService.InventoryService->SendPending();
    OnConnected.Raise();
}

bool GameManagerBridge::IsLoggedIn() const {
    return m_gameManagerService.Authenticated() && !m_gameManagerService.IsOffline();
}

bool GameManagerBridge::IsFacebookLinked() const {
    const GMSocialService& social = *m_gameManagerService.SocialService;
    return IsLoggedIn() && (social.IsSocialNetworkLinked(SocialNetwork::Facebook) ||
                            social.IsSocialNetworkLinked(SocialNetwork::FacebookLimited));
}

bool GameManagerBridge::IsAppleIDLinked() const {
    return IsLoggedIn() && m_gameManagerService.SocialService->IsSocialNetworkLinked(SocialNetwork::AppleID);
}

engine::Task<> GameManagerBridge::InitConsent() {
    GMConsentService& consent = *m_gameManagerService.ConsentService;
    return consent.Initialised() ? consent.Update(false, nullptr) : consent.Initialise();
}

bool GameManagerBridge::IsFirstTimePlayer() const { return !m_gameManagerService.Auth().HasSession(); }

}  // namespace Velmora
