#pragma once

#include <string>

#include "core/persistence/clock/server_synced_time_service.h"
#include "core/utils/event_notifier.h"
#include "economy/player/player.h"

namespace Velmora {

// Writes down when the player spends coins or uses a boost; offers and help depend on it later.
class PlayerBehaviourListener : public engine::Tracked {
public:
    static constexpr const char* k_onCoinsSpent = "OnCoinsSpent";
    static constexpr const char* k_onBoostUsed = "OnBoostUsed";

    PlayerBehaviourListener(EventNotifier& eventNotifier, GameDataModelProvider& dataModelProvider,
                            ServerSyncedTimeService& timeService, PlayerProvider& playerProvider);

private:
    void OnEvent(const EventNotifierArgs& args);
    void OnItemQuantityChanged(const std::string& itemId, int change);
    // Callable from any thread.
    void AddPlayerBehaviourTransaction(std::string type, std::string data);

    GameDataModelProvider& m_dataModelProvider;
    ServerSyncedTimeService& m_timeService;
};

}  // namespace Velmora
