/*
 * Holds the live events and drives them. UpdateEvents first brings the set of events in line with
 * the catalogue and the loaded save, then lets each event take its step, and then reports finished
 * ones to the backend. Changes of catalogue or save merely leave a mark, a flag or a generation
 * number, which the next step acts on. Reports run as coroutines that may outlast both the event
 * and this service.
 */
#include "events/live/event_service.h"

#include "backend/client/game_manager_service.h"
#include "backend/services/content/gm_content_engine_service.h"
#include "backend/time/time_service.h"
#include "core/utils/log_utils.h"
#include "events/live/boards/league_leaderboard_module.h"
#include "events/live/data/event_proxies.h"
#include "events/live/event_log.h"

namespace Velmora {

EventService::EventService(GameManagerService& gameManagerService, ContentEngineService& contentEngineService,
                           TimeService& timeService, DLCService& dlcService)
    : m_gameManagerService(gameManagerService),
      m_contentEngineService(contentEngineService),
      m_timeService(timeService),
      m_assetsManager(dlcService) {
    gameManagerService.PlayerStateService->RegisterDataProvider(m_eventsPlayerState);
    contentEngineService.SetEventsAcceptHeader(EventFactory::GetEventAcceptHeaders());
    contentEngineService.OnDataUpdated().Add(this, [this](const ContentCatalogModel&) { m_isCatalogNew = true; });
}

DateTime EventService::UtcNow() const { return m_timeService.UtcNow(); }

// --- which events there are

void EventService::RefreshEventsFromContentEngine() {
    m_contentEngineService.UpdateContentDataAndNotify();
    // Forces a pass through RefreshEvents even if the catalogue is unchanged, as files may have
    // arrived that an event was waiting for.
    m_isRefreshDue = true;
    UpdateEvents();
}

// Somebody else may have let a fresh catalogue count, and another save may have been loaded.
void EventService::HeedChanges() {
    const bool isOtherSave = m_saveGeneration != m_eventsPlayerState.Generation();
    m_saveGeneration = m_eventsPlayerState.Generation();
    // The exchange stands first so that it runs, and clears the flag, whatever the other two
    // conditions say.
    if (!std::exchange(m_isRefreshDue, false) && !isOtherSave && !m_isCatalogNew) return;
    // Noted before anything is cleared, as TellWhatIsGone compares these ids with the events that
    // exist after the refresh. One that was merely made anew isn't reported as dropped.
    std::vector<std::string> known;
    for (const auto& [id, event] : m_eventsById) known.push_back(id);
    // Where an event is in its course depends on the save; it begins anew.
    if (isOtherSave) m_eventsById.clear();
    RefreshEvents();
    TellWhatIsGone(known);
}

void EventService::TellWhatIsGone(const std::vector<std::string>& knownIds) const {
    for (const std::string& id : knownIds) {
        if (!GetEventById(id)) LogUtils::Tell("that event " + id + " is gone", [&] { DroppedEvent.Raise(id); });
    }
}

void EventService::RefreshEvents() {
    const ContentCatalogModel& catalog = m_contentEngineService.ContentData();
    // Another user's events go even when the new catalogue isn't remote and the method returns
    // below without making others.
    if (catalog.UserId != m_contentUserId) m_eventsById.clear();
    m_contentUserId = catalog.UserId;
    const bool isCatalogNew = std::exchange(m_isCatalogNew, false);
    if (catalog.DataSource != ContentCatalogModel::Source::Remote) return;

    const auto& entries = catalog.EventCatalog.Catalog;
    if (isCatalogNew) m_assetsManager.Update(catalog.EventCatalog);
    // GetAllEvents returns a list of its own, so erasing from the map doesn't disturb the loop.
    // The id is copied because the original may die with the event.
    for (const KZREvent* event : GetAllEvents()) {
        if (!entries.contains(event->Id())) m_eventsById.erase(std::string(event->Id()));
    }
    for (const auto& [id, entry] : entries) {
        KZREvent* known = GetEventById(id);
        // An event that can't take its new data is removed. From here on, known merely says that
        // there was one, so it isn't made again in this pass.
        if (known && isCatalogNew && !known->UpdateData(entry)) m_eventsById.erase(id);
        if (known || !m_assetsManager.AllAssetsInstalledForEvent(id)) continue;
        LogUtils::Tell("making event " + id, [&] {
            const auto event = EventFactory::CreateEvent(*this, entry);
            if (!event) return;
            // Entered in the map after Initialise: until then GetEventById doesn't find it, and if
            // Initialise throws it isn't added.
            event->Initialise();
            m_eventsById.emplace(id, event);
        });
    }
    // The catalogue decides here, not m_eventsById, so an event still waiting for its files counts
    // as referenced.
    m_eventsPlayerState.PurgeUnreferencedData([&entries](const std::string& id) { return entries.contains(id); });
}

void EventService::Update(const std::vector<std::string>&) {
    // The ids are ignored; the assets manager gets the whole catalogue.
    m_assetsManager.Update(m_contentEngineService.ContentData().EventCatalog);
}

// --- their course

void EventService::UpdateEvents() {
    HeedChanges();
    // What happens in one event may make others come and go.
    std::vector<std::shared_ptr<KZREvent>> events;
    // Shared pointers keep an event alive through this step even if another one causes it to be
    // erased.
    for (const auto& [id, event] : m_eventsById) events.push_back(event);
    for (const auto& event : events) {
        // Caught per event, so that one failing doesn't keep the others from their step.
        try {
            event->Update();
        } catch (const std::exception& exception) { LogUtils::ExceptionLog(exception, "event " + event->Id()); }
    }
    // A loop of its own after the updates, so an event that has just reached Terminated can be
    // reported in the same step.
    for (const auto& event : events) {
        if (ShouldTerminate(*event)) TerminateEvent(event.get()).Forget();
    }
    UpdatedEvent.Raise();
}

bool EventService::ShouldTerminate(const KZREvent& event) const {
    // Four conditions: the event is over, no report is under way, none has been accepted before
    // (TerminationTime is still k_min), and the back-off allows another try.
    return event.IsInCategory(EventStateCategory::Terminated) && !m_reportsUnderWay.contains(event.Id()) &&
           event.GetSavedDataOfType<SavedDataEvent>().TerminationTime == DateTime::k_min &&
           m_failedReports.CanMakeAttempt(event.Id(), UtcNow());
}

engine::Task<> EventService::TerminateEvent(engine::Ref<KZREvent> event) {
    const engine::Ref<EventService> self(this);
    // Copied before the wait, since the event may be gone when the answer comes.
    const std::string id = event->Id(), address = event->PlayerData().PlayerDataUrl;
    // Entered before the wait, so that further steps don't send a second report meanwhile.
    m_reportsUnderWay.insert(id);
    // Nobody waits for the end of an event that ships with the game.
    bool isTaken = address.empty();
    try {
        if (!isTaken) {
            const auto telling =
                m_gameManagerService.ContentEngineService->PutEventTerminated(UtcNow(), event->HasCompleted(), address);
            isTaken = co_await telling;
        }
    } catch (const std::exception& exception) { LogUtils::ExceptionLog(exception, "telling the end of event " + id); }
    // Has to come before any use of a member: the service itself may have been destroyed during
    // the wait.
    if (!self) co_return;
    // Taken out after success and failure alike; otherwise a refused report could not be tried
    // again.
    m_reportsUnderWay.erase(id);
    EventLog().VerboseFormat("[EventService] The end of event '{}' was {}", id, isTaken ? "taken" : "refused");
    if (!isTaken) m_failedReports.TrackAttemptFailed(id, UtcNow());
    // If the event has gone meanwhile, no time is stored, so should it return in a terminated
    // state it is reported once more.
    if (!isTaken || !event) co_return;
    // This stored time is what stops ShouldTerminate from asking again, also after a restart once
    // it is saved.
    event->GetSavedDataOfType<SavedDataEvent>().TerminationTime = UtcNow();
    event->NoteProgress();
}

// --- questions

KZREvent* EventService::GetEventById(const std::string& eventId) const {
    const auto* event = m_eventsById.Find(eventId);
    return event ? event->get() : nullptr;
}

std::vector<KZREvent*> EventService::GetAllEvents() const {
    std::vector<KZREvent*> events;
    for (const auto& [id, event] : m_eventsById) events.push_back(event.get());
    return events;
}

std::vector<KZREvent*> EventService::GetEventsInStateCategory(EventStateCategory category) const {
    std::vector<KZREvent*> events = GetAllEvents();
    std::erase_if(events, [category](const KZREvent* event) { return !event->IsInCategory(category); });
    return events;
}

void EventService::CollectItemById(const std::string& itemId, unsigned amount) const {
    for (KZREvent* event : GetEventsInStateCategory(EventStateCategory::Active)) {
        if (const auto* items = event->GetComponentProxyByType<ComponentProxyCollectableItems>())
            items->CollectItemById(itemId, amount);
    }
}

void EventService::UpdateLeaderboardScores(engine::OrderedMap<std::string, int>& scoresToSend,
                                           const engine::OrderedMap<std::string, int>& scoresByType) const {
    for (const KZREvent* event : GetEventsInStateCategory(EventStateCategory::Active)) {
        const auto* leaderboard = event->GetModule<LeagueLeaderboardModule>();
        // With a score of 40 for "stars", a leaderboard whose ScoreType is "stars" gets 40 under
        // its PlayerScoreId. A kind without a score adds no entry, so it isn't sent as 0.
        const int* score = leaderboard ? scoresByType.Find(leaderboard->ScoreType) : nullptr;
        if (score) scoresToSend[leaderboard->PlayerScoreId()] = *score;
    }
}

}  // namespace Velmora
