/*
 * Stands between the live events, which call the overrides as their delegate, and the rest of the
 * game, which finds events here and has rewards given. The controller owns an Instance for each
 * event it could read; what the finders return is borrowed and may be null. StateChangedEvent
 * tells others when to look again. Callers pass an Instance back in to have something given, and
 * what was given already is kept in that event's saved data.
 */
#pragma once

#include <initializer_list>
#include <memory>

#include "content/content_gate.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "core/persistence/clock/server_synced_time_service.h"
#include "economy/player/player.h"
#include "engine/base/signal_bus.h"
#include "events/live/game/kzr_event_controller.h"
#include "events/token_shop/token_and_shop_event_instance.h"
#include "progression/unlock_sources.h"
#include "story/tutorials/tutorial_progress_data_store.h"
#include "ui/items/reward_names.h"
#include "world/story/task_progress_listener.h"

namespace Velmora {

// Runs the token-and-shop events: tells each how far the player has come, and everybody else which are on.
class TokenAndShopEventController : public KZREventController<TokenAndShopEvent>,
                                    public ITokenAndShopEventDelegate,
                                    public ITokenAndShopEvents {
public:
    using Instance = TokenAndShopEventInstance;
    // One lesson serves all these events. Whether it is still due is kept for each event in
    // HasSeenTutorial, and entering the active state marks it incomplete again where it is.
    static constexpr const char* k_tutorialID = "Tutorial_TokenAndShopEvent";
    // First part of the name under which the gate knows an event's pictures; "_" and the event's
    // ID follow. The two have to agree, or the content is never found.
    static constexpr const char* k_contentKind = "TokenAndShopEvent";

    TokenAndShopEventController(KZREventService& eventService, EventNotifier& eventNotifier,
                                EventCurrencyService& currencies, UnlockableService& unlockables,
                                const TaskProgressListener& tasks, const UI::RewardNames& names,
                                TutorialProgressDataStore& tutorials, PlayerProvider& playerProvider,
                                ContentEngineService& catalogue, const ServerSyncedTimeService& clock,
                                KZREventGMCKProvider& skins, engine::SignalBus& signalBus);

    // Also when the event is gone.
    engine::Event<Instance&> StateChangedEvent;

    // The first in one of these states, or none.
    Instance* GetEvent(std::initializer_list<TokenAndShopEventState> states) const;
    // Ask again rather than keep the pointer: it dies when the event terminates or is cleaned up
    // in parsing.
    Instance* GetActiveEvent() const { return GetEvent({TokenAndShopEventState::Active}); }
    // By the theme, as the game's own data names events.
    Instance* FindByInstanceID(const std::string& instanceID) const;
    // By the ID that the catalogue gives, which is also that of the event's currency.
    Instance* FindByID(const std::string& eventId) const;
    // Whether its pictures are on the device. They are fetched when they aren't.
    bool AreContentDependenciesFulfilled(const Instance& event) const;

    // --- what the player gets; within the joint write of what he gets it for
    std::vector<ItemInformation> GiveProgressRewards(Instance& event);
    // Counts the event as concluded even when the result is empty.
    std::vector<ItemInformation> GiveConclusionReward(Instance& event);
    // For the accounts: he has just bought it.
    void TellOfPurchase(const Instance& event, const std::string& choiceID) const;

    // --- for edit mode
    std::optional<std::string> GetEditModeAdvice(const std::string& instanceID) const override;

    // --- for the events
    bool IsInitialized() const override { return KZREventController::IsInitialized(); }
    // These questions change nothing in the event and can be asked again and again, though two of
    // them may start fetching its pictures.
    bool HasEnded(const std::string& eventId) override;
    bool CanShowHype(const std::string& eventId) override;
    bool CanBecomeActive(const std::string& eventId) override;
    bool CanComplete(const std::string& eventId) override;
    bool CanTerminate(const std::string& eventId) override;
    // With Terminated the instance is destroyed before this returns.
    void OnStateChanged(const std::string& eventId, TokenAndShopEventState state) override;

protected:
    // Removes the instances whose events are gone, then lets the base go through the events.
    void ParseAllEventData() override;
    // Leaves out, without an error, an event whose visibility task isn't done yet; a later parsing
    // can still add it.
    void ParseEventData(TokenAndShopEvent& event) override;
    // Only tells the listeners; the instance itself goes at the next parsing.
    void OnEventDropped(const std::string& eventId) override;

private:
    bool IsTaskComplete(const std::string& taskID) const;
    void RegisterEventCurrency(const Instance& event);
    void OnEnterActiveState(Instance& event);
    void UpdateAnalyticsUserProperties() const;
    void TellOfReward(const Instance& event, const std::vector<ItemInformation>& rewards, const char* type) const;

    EventNotifier& m_notices;
    EventCurrencyService& m_currencies;
    UnlockableService& m_unlockables;
    const TaskProgressListener& m_tasks;
    const UI::RewardNames& m_names;
    TutorialProgressDataStore& m_tutorials;
    PlayerProvider& m_playerProvider;
    ContentEngineService& m_catalogue;
    const ServerSyncedTimeService& m_clock;
    KZREventGMCKProvider& m_skins;
    engine::SignalBus& m_signalBus;
    // Asked for the gate at each use, not once in the constructor.
    engine::Inject<Content::IContentGate> m_gate;
    // In the order of parsing, which decides which event is found first. Held by pointer so that
    // an instance keeps its address when the list grows or loses others.
    std::vector<std::unique_ptr<Instance>> m_eventData;
};

}  // namespace Velmora
