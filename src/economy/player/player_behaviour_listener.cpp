/*
 * Logs coins spent and boosts used as dated entries in the player's saved data. The inventory's
 * quantity event and the notifier's events both end in AddPlayerBehaviourTransaction, which moves
 * the writing to the main thread and then asks for a save.
 */
#include "economy/player/player_behaviour_listener.h"

#include <any>

#include "economy/player/player_models.h"
#include "engine/base/main_thread.h"

namespace Velmora {

PlayerBehaviourListener::PlayerBehaviourListener(EventNotifier& eventNotifier, GameDataModelProvider& dataModelProvider,
                                                 ServerSyncedTimeService& timeService, PlayerProvider& playerProvider)
    : m_dataModelProvider(dataModelProvider), m_timeService(timeService) {
    playerProvider.Player().Inventory().OnItemQuantityChangedEvent.Add(this,
                                                                       &PlayerBehaviourListener::OnItemQuantityChanged);
    eventNotifier.AddListener(this, &PlayerBehaviourListener::OnEvent);
}

void PlayerBehaviourListener::OnEvent(const EventNotifierArgs& args) {
    const auto* boostId = args.EventID == "onBoostUsed" ? args.Parameters.Find("BoostID") : nullptr;
    if (!boostId) return;
    const auto* text = std::any_cast<std::string>(boostId);
    // A BoostID that isn't a std::string is logged too, with empty data.
    AddPlayerBehaviourTransaction(k_onBoostUsed, text ? *text : std::string{});
}

void PlayerBehaviourListener::OnItemQuantityChanged(const std::string& itemId, int change) {
    if (itemId == ItemBankTypes::k_coin && change < 0) {
        // Widened before the sign is turned, since the lowest int has no positive counterpart; a
        // change of -30 is logged as "30".
        AddPlayerBehaviourTransaction(k_onCoinsSpent, fmt::format("{}", -std::int64_t{change}));
    }
}

void PlayerBehaviourListener::AddPlayerBehaviourTransaction(std::string type, std::string data) {
    // The listener may be gone when this runs, hence the check. The entry gets the time of that
    // moment, not of the event.
    engine::MainThread::Post([self = engine::Ref(this), type = std::move(type), data = std::move(data)] {
        if (!self) return;
        auto& log = self->m_dataModelProvider.GetOrRegisterForCurrentPlayer<PlayerBehaviourDataModel>();
        log.AddTransaction(self->m_timeService.UtcNow(), type, data);
        self->m_dataModelProvider.RequestWriteProgressSaveDataToExternal("Game Data Model Provider");
    });
}

}  // namespace Velmora
