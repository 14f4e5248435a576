/*
 * Leads each event from the catalogue to its end and pays out what the player earns on the way.
 * ParseEventData wraps a catalogue event in an Instance and makes this controller its delegate.
 * From then on the Can... methods and HasEnded answer whether it may move on, and OnStateChanged
 * acts on each change. What has to outlast a restart, such as whether the conclusion was given,
 * lies in the event's saved data, and several steps here depend on the order in which those flags
 * are read and written.
 */
#include "events/token_shop/token_and_shop_event_controller.h"

#include "analytics/signals/event_signals.h"
#include "core/utils/log_utils.h"
#include "ui/text/localisation_utils.h"

namespace Velmora {

using State = TokenAndShopEventState;

TokenAndShopEventController::TokenAndShopEventController(
    KZREventService& eventService, EventNotifier& eventNotifier, EventCurrencyService& currencies,
    UnlockableService& unlockables, const TaskProgressListener& tasks, const UI::RewardNames& names,
    TutorialProgressDataStore& tutorials, PlayerProvider& playerProvider, ContentEngineService& catalogue,
    const ServerSyncedTimeService& clock, KZREventGMCKProvider& skins, engine::SignalBus& signalBus)
    : KZREventController(eventService, eventNotifier),
      m_notices(eventNotifier),
      m_currencies(currencies),
      m_unlockables(unlockables),
      m_tasks(tasks),
      m_names(names),
      m_tutorials(tutorials),
      m_playerProvider(playerProvider),
      m_catalogue(catalogue),
      m_clock(clock),
      m_skins(skins),
      m_signalBus(signalBus) {
    // The texts are fixed when they are loaded, so a change of language has to load them again. An
    // instance whose event is gone ignores this and keeps what it has.
    LocalisationUtils::SubscribeLocaleChangedEvent(this, [this] {
        for (const auto& event : m_eventData) event->LoadTexts(m_names);
    });
    // Called from this body, since in the base's constructor virtual calls wouldn't reach the
    // parsing overrides of this class yet, nor would its members exist.
    Begin();
}

// --- which are there

TokenAndShopEventInstance* TokenAndShopEventController::GetEvent(std::initializer_list<State> states) const {
    // The order is that of parsing, not that of the states asked for: with {Ended, Active}, an
    // active event that was parsed earlier comes before an ended one.
    const auto found = std::ranges::find_if(m_eventData, [&states](const auto& event) {
        return event->IsThere() && std::ranges::find(states, event->State()) != states.end();
    });
    return found == m_eventData.end() ? nullptr : found->get();
}

TokenAndShopEventInstance* TokenAndShopEventController::FindByInstanceID(const std::string& instanceID) const {
    // Compares the theme, which is what InstanceID returns. If two events share a theme, the one
    // parsed first is found.
    const auto found = std::ranges::find_if(m_eventData, [&instanceID](const auto& event) {
        return event->IsThere() && event->InstanceID() == instanceID;
    });
    return found == m_eventData.end() ? nullptr : found->get();
}

TokenAndShopEventInstance* TokenAndShopEventController::FindByID(const std::string& eventId) const {
    // An instance whose event has been dropped is no longer found, though it stays in the list
    // until the next parsing.
    const auto found = std::ranges::find_if(
        m_eventData, [&eventId](const auto& event) { return event->IsThere() && event->ID() == eventId; });
    return found == m_eventData.end() ? nullptr : found->get();
}

bool TokenAndShopEventController::AreContentDependenciesFulfilled(const Instance& event) const {
    // For an event "spring" the gate is asked for "TokenAndShopEvent_spring".
    return Content::IsThereOrFetched(m_gate.Find(), std::string(k_contentKind) + "_" + event.ID());
}

std::optional<std::string> TokenAndShopEventController::GetEditModeAdvice(const std::string& instanceID) const {
    const Instance* event = FindByInstanceID(instanceID);
    // No advice for an unknown name or for an event in another state, so that edit mode speaks
    // only of a shop that is open.
    if (!event || event->State() != State::Active) return std::nullopt;
    return event->Texts().GetLocalisation("l-shop-event-edit-mode-advice");
}

// --- reading them

void TokenAndShopEventController::ParseAllEventData() {
    // Dropped instances are kept until now so that OnEventDropped could still hand them to
    // listeners. This destroys them, and plain pointers to them are invalid afterwards.
    std::erase_if(m_eventData, [](const auto& event) { return !event->IsThere(); });
    KZREventController::ParseAllEventData();
}

void TokenAndShopEventController::ParseEventData(TokenAndShopEvent& event) {
    // Parsing comes round again for the same events, and one that is known keeps its instance.
    // Without the second test a finished event, whose instance OnStateChanged has erased, would
    // get a new one.
    if (FindByID(event.Id()) || event.IsInCategory(EventStateCategory::Terminated)) return;
    const auto* content = event.GetComponentProxyByType<TokenAndShopEventComponentProxy>();
    // Who hasn't got so far doesn't hear of it.
    if (!content || !IsTaskComplete(content->GetVisibilityTask())) return;
    // Reading numbers and prizes throws on unusable data. Caught here, that costs only this event,
    // and the others are still parsed.
    try {
        auto instance = std::make_unique<Instance>(event, *content, m_unlockables, m_currencies,
                                                   m_skins.GetGMCKForEvent(event.Id()));
        instance->LoadTexts(m_names);
        // Comes before the event can be found, because whoever finds it may ask for its tokens at
        // once.
        RegisterEventCurrency(*instance);
        m_eventData.push_back(std::move(instance));
        // Last, because as a delegate this controller looks events up in m_eventData, and would
        // answer false for one that isn't in there yet.
        event.SetEventDelegate(this);
    } catch (const std::exception& exception) {
        LogUtils::ExceptionLog(exception, "The event " + event.Id() + " can't be shown");
    }
}

void TokenAndShopEventController::OnEventDropped(const std::string& eventId) {
    // FindByID would miss it, since it skips instances whose event is gone. Listeners may
    // therefore get an instance for which IsThere() is false.
    const auto dropped = std::ranges::find_if(m_eventData, [&](const auto& event) { return event->ID() == eventId; });
    if (dropped != m_eventData.end()) StateChangedEvent.Raise(**dropped);
}

// An event without such a task is open to everybody.
bool TokenAndShopEventController::IsTaskComplete(const std::string& taskID) const {
    return taskID.empty() || m_tasks.GetCompletedTasks().contains(taskID);
}

void TokenAndShopEventController::RegisterEventCurrency(const Instance& event) {
    // The pictures go by the theme and the tokens by the event's ID, so two events with one theme
    // look alike but are counted apart.
    const std::string folder = "EVENTS/" + event.InstanceID() + "/";
    m_currencies.RegisterEventCurrency(
        {.ID = event.ID(),
         .DisplayName = event.InstanceID(),
         .IconPaths = {{ItemIconType::DropShadow, folder + "event-token-icon-shadow.sprite"},
                       {ItemIconType::ThickOutline, folder + "event-token-icon-outline.sprite"}},
         .DefaultIconType = ItemIconType::DropShadow});
}

// --- their course

bool TokenAndShopEventController::HasEnded(const std::string& eventId) {
    const Instance* event = FindByID(eventId);
    // The moment of EndTime itself counts as ended. An event that isn't known has not ended, and
    // the methods below also answer false for it.
    return event && m_clock.UtcNow() >= event->EndTime();
}

bool TokenAndShopEventController::CanShowHype(const std::string& eventId) {
    const Instance* event = FindByID(eventId);
    // The order matters: asking for the content also starts fetching it, which shouldn't happen
    // before StartTime.
    return event && m_clock.UtcNow() >= event->StartTime() && AreContentDependenciesFulfilled(*event);
}

bool TokenAndShopEventController::CanBecomeActive(const std::string& eventId) {
    const Instance* event = FindByID(eventId);
    // Here too the content comes last, so that this check fetches nothing for a player who hasn't
    // done the task.
    return event && IsTaskComplete(event->MinimumParticipationTask()) && AreContentDependenciesFulfilled(*event);
}

bool TokenAndShopEventController::CanComplete(const std::string& eventId) {
    const Instance* event = FindByID(eventId);
    // Complete means that every item is owned, however many tokens are left. A shop without items
    // never gets there, as its progress stays 0.
    return event && event->IsComplete();
}

bool TokenAndShopEventController::CanTerminate(const std::string& eventId) {
    const Instance* event = FindByID(eventId);
    // The flag is set by GiveConclusionReward, or by OnStateChanged for a player who never saw the
    // event active. Until then the event stays, so that the reward can still be given.
    return event && event->SaveData().HasShownConclusionCeremony;
}

void TokenAndShopEventController::OnStateChanged(const std::string& eventId, State state) {
    Instance* event = FindByID(eventId);
    if (!event) return;
    // The saved data is changed before StateChangedEvent is raised, so listeners already see the
    // new flags.
    if (state == State::Active) OnEnterActiveState(*event);
    if (state == State::Ended) m_catalogue.LeaveEvent(eventId);
    // Who never took part has nothing to conclude.
    if (state == State::Ended && !event->SaveData().HasPlayerSeenActiveEvent)
        event->ChangeSaveData([](auto& saved) { saved.HasShownConclusionCeremony = true; });
    // Has to come before the erasing below, because listeners get a reference to the instance.
    StateChangedEvent.Raise(*event);
    if (state == State::Terminated) {
        // Destroys the instance. From here on event must not be used, which is why the currency is
        // removed by eventId.
        std::erase_if(m_eventData, [event](const auto& known) { return known.get() == event; });
        m_currencies.RemoveEventCurrency(eventId);
    }
    UpdateAnalyticsUserProperties();
}

void TokenAndShopEventController::OnEnterActiveState(Instance& event) {
    // Who has bought everything comes through here at each start, on the way to the end that he knows.
    if (event.IsComplete()) return;
    // Read before the flags are changed below; afterwards it would always be false. It is true on
    // the first visit and when an event returns after its conclusion, but false when the game is
    // merely started again.
    const bool isNew = !event.SaveData().HasPlayerSeenActiveEvent || event.SaveData().HasShownConclusionCeremony;
    // Also one that he knows: its end may have been lost with the catalogue.
    m_catalogue.EnterEvent(event.ID());
    // It was over already, by a clock that was ahead or until the operators brought it back: its tokens are paid for.
    if (event.SaveData().HasShownConclusionCeremony) m_currencies.GetEventCurrencyHandler(event.ID()).SetQuantity(0);
    // Clearing HasShownConclusionCeremony lets the event be concluded once more and keeps
    // CanTerminate false until then. HasComeBack is only ever added to, so later starts, which
    // find the other flag cleared, don't lose it.
    event.ChangeSaveData([](auto& saved) {
        saved.HasPlayerSeenActiveEvent = true;
        saved.HasComeBack |= std::exchange(saved.HasShownConclusionCeremony, false);
    });
    // Goes out only for a new or returned event, while the notice after it goes out each time an
    // unfinished event enters this state.
    if (isNew) m_signalBus.Fire(EventStartedSignal{event.ID()});
    m_notices.NotifyListeners({"OnEventStarted", {{"EventID", event.ID()}}});
    // Each event has the lesson to itself.
    if (!event.SaveData().HasSeenTutorial) m_tutorials.GetTutorialProgressModel().MarkTutorialIncomplete(k_tutorialID);
}

// --- what the player gets

std::vector<ItemInformation> TokenAndShopEventController::GiveProgressRewards(Instance& event) {
    // Taking the rewards already marks them as given in the save, so a second call before any
    // further progress gives nothing.
    const auto given = m_playerProvider.Player().AddRewards(event.TakeDueProgressRewards(), false);
    if (!given.empty()) TellOfReward(event, given, "Progression");
    UpdateAnalyticsUserProperties();
    return given;
}

std::vector<ItemInformation> TokenAndShopEventController::GiveConclusionReward(Instance& event) {
    // A second call gives nothing, unless the event has become active again in between and cleared
    // the flag.
    if (event.SaveData().HasShownConclusionCeremony) return {};
    // Set before anything can return early, so that an event that gives nothing can terminate as
    // well.
    event.ChangeSaveData([](auto& saved) { saved.HasShownConclusionCeremony = true; });
    // Even no tokens are worth a little something, but only once.
    if (event.SaveData().HasComeBack && event.Tokens() == 0) return {};
    const ShopConclusionRewardTier* tier = event.TryGetTokenRewardTier(event.Tokens());
    // Happens only when the data has no tiers at all, since any number of tokens beyond the last
    // one still gets that one.
    if (!tier) {
        LogUtils::ErrorLog(fmt::format("{} has nothing to give for {} tokens", event.ID(), event.Tokens()));
        return {};
    }
    const auto given = m_playerProvider.Player().AddRewards(tier->Rewards, false);
    TellOfReward(event, given, "Conclusion");
    return given;
}

void TokenAndShopEventController::TellOfReward(const Instance& event, const std::vector<ItemInformation>& rewards,
                                               const char* type) const {
    m_signalBus.Fire(EventRewardClaimedSignal{.EventIdentifier = AnalyticsEventIdentifiers::k_tokenAndShop,
                                              .RewardsCollected = rewards,
                                              .EventItemsInTier = 1,
                                              .RewardType = type,
                                              .TokenShopProgress = event.CurrentProgress()});
}

void TokenAndShopEventController::TellOfPurchase(const Instance& event, const std::string& choiceID) const {
    // Sends nothing for a choice that this shop doesn't sell.
    const TokenAndShopEventPurchasableItem* item = event.FindItem(choiceID);
    if (!item) return;
    m_signalBus.Fire(EventRewardClaimedSignal{.EventIdentifier = AnalyticsEventIdentifiers::k_tokenAndShop,
                                              .RewardsCollected = {{item->UnlockableID, 1}},
                                              .EventItemsInTier = 1,
                                              .RewardType = "Currency",
                                              .TokenShopProgress = event.CurrentProgress(),
                                              .Purchase = choiceID,
                                              .EventTokensSpent = item->Cost});
}

void TokenAndShopEventController::UpdateAnalyticsUserProperties() const {
    // Without an active event nothing is sent. With several, the tokens of the one parsed first
    // are sent.
    if (const Instance* event = GetActiveEvent()) m_signalBus.Fire(TokenAndShopEventAnalyticSignal{event->Tokens()});
}

}  // namespace Velmora
