#pragma once

#include <memory>
#include <string>
#include <vector>

#include "backend/transport/back_off.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "content/event_service_assets_monitor_service.h"
#include "events/live/assets_manager.h"
#include "events/live/event_factory.h"
#include "events/live/kzr_event.h"
#include "events/live/saved/events_player_state.h"

namespace Velmora {

class GameManagerService;
class TimeService;

// Makes live events of what the operators' catalogue lists, keeps them in step with it, and tells the backend when one
// is over for the player. Events come and go: refer to them with engine::Ref, or by their ids.
class EventService : public Content::IEventAssets, public engine::Tracked {
public:
    EventService(GameManagerService& gameManagerService, ContentEngineService& contentEngineService,
                 TimeService& timeService, DLCService& dlcService);

    // The player has got on in an event, which ought to be saved.
    engine::Event<> ProgressedEvent;
    // The catalogue has no such event any more. It may come back, and goes on then.
    engine::Event<const std::string& /* event id */> DroppedEvent;
    // All events have taken a step of their course.
    engine::Event<> UpdatedEvent;

    // Takes the newest catalogue. A new event appears once all its files are here.
    void RefreshEventsFromContentEngine() override;
    // One step of every event's course.
    void UpdateEvents();

    // None when there is no such event.
    KZREvent* GetEventById(const std::string& eventId) const;
    // In the order of their coming.
    std::vector<KZREvent*> GetAllEvents() const;
    std::vector<KZREvent*> GetEventsInStateCategory(EventStateCategory category) const;
    // Of exactly this class; none when all are over.
    template <class T>
    T* GetEarliestEventByType() const {
        KZREvent* earliest = nullptr;
        for (KZREvent* event : GetAllEvents()) {
            if (typeid(*event) != typeid(T) || event->IsInCategory(EventStateCategory::Terminated)) continue;
            if (!earliest || event->StartTime() < earliest->StartTime()) earliest = event;
        }
        return static_cast<T*>(earliest);
    }

    // For every event that is on and collects such items.
    void CollectItemById(const std::string& itemId, unsigned amount) const;
    // Files the player's scores, given by their kind, under the names that the leaderboards of events have for them.
    void UpdateLeaderboardScores(engine::OrderedMap<std::string, int>& scoresToSend,
                                 const engine::OrderedMap<std::string, int>& scoresByType) const;

    EventsPlayerState& PlayerState() { return m_eventsPlayerState; }
    GameManagerService& Backend() const { return m_gameManagerService; }
    DateTime UtcNow() const;
    engine::Path GetAssetPath(const std::string& eventId, const std::string& rel) const {
        return m_assetsManager.GetAssetPath(eventId, rel);
    }

    // --- for the watch over downloads
    void Update(const std::vector<std::string>& eventIds) override;
    bool AllAssetsInstalledForEvent(const std::string& eventId) const override {
        return m_assetsManager.AllAssetsInstalledForEvent(eventId);
    }

private:
    // An event that can't be reported is tried again later and later.
    static constexpr std::int64_t k_shortestDelay = 10, k_longestDelay = 3600;  // seconds

    void HeedChanges();
    void TellWhatIsGone(const std::vector<std::string>& knownIds) const;
    void RefreshEvents();
    bool ShouldTerminate(const KZREvent& event) const;
    engine::Task<> TerminateEvent(engine::Ref<KZREvent> event);

    GameManagerService& m_gameManagerService;
    ContentEngineService& m_contentEngineService;
    TimeService& m_timeService;
    EventsPlayerState m_eventsPlayerState;
    AssetsManager m_assetsManager;
    engine::OrderedMap<std::string, std::shared_ptr<KZREvent>> m_eventsById;
    std::string m_contentUserId;  // whose catalogue the events came from
    int m_saveGeneration = 0;     // the save that they have gone by
    bool m_isCatalogNew = true, m_isRefreshDue = false;
    std::set<std::string> m_reportsUnderWay;  // by event id
    BackOffTracker<std::string> m_failedReports =
        BackOffTracker<std::string>::CreateBackOffTrackerFullJitter(k_shortestDelay, k_longestDelay);
};

}  // namespace Velmora
