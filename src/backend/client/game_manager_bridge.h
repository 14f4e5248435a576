#pragma once

#include "engine/base/event.h"
#include "engine/base/task.h"

namespace Velmora {

class GameManagerService;

// Connects the game to its backend: while it starts, and again whenever there is a chance. The game never waits for a
// backend that can't be had; it goes on offline.
class GameManagerBridge : public engine::Tracked {
public:
    explicit GameManagerBridge(GameManagerService& gameManagerService);

    // The player is known to the backend now, and what waits can be sent. Also when the net was only gone for a while.
    engine::Event<> OnConnected;

    engine::Task<> ConnectGameManagerService();
    // Connects unless that has happened, and waits for it.
    engine::Task<> WaitForGameManagerServiceConnection();
    void OnConnectionStatusChanged(bool isConnected);

    // No complete login is stored on this device.
    bool IsFirstTimePlayer() const;
    // Both are false as long as nobody can say.
    bool IsFacebookLinked() const;
    bool IsAppleIDLinked() const;

private:
    enum class GameManagerConnectionState { NotRequested, Connecting, Connected };
    static constexpr double k_shortestPause = 5, k_longestPause = 60, k_sendingPause = 30;  // seconds

    bool IsLoggedIn() const;
    // Not too often: a bad net comes and goes.
    engine::Task<> SendWhatWaits();
    engine::Task<> InitConsent();
    // Until it works, ever more seldom.
    engine::Task<> Reconnect(double pause);

    GameManagerService& m_gameManagerService;
    GameManagerConnectionState m_connectionState = GameManagerConnectionState::NotRequested;
    bool m_isReconnecting = false;
    bool m_isSending = false;
    double m_nextSending = 0;  // real time
};

}  // namespace Velmora
