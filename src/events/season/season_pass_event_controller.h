#pragma once

#include <set>

#include "content/content_gate.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "engine/base/signal_bus.h"
#include "events/live/game/kzr_event_controller.h"
#include "events/season/data/season_pass_event_data.h"
#include "events/season/season_pass_introducer.h"
#include "progression/unlock_sources.h"
#include "world/model/world_content.h"
#include "world/story/task_progress_listener.h"

namespace Velmora {

// Knows all seasons of this player, those before included: builds each from its files, takes it through its course by
// what he has reached, and answers the rest of the game. Lives as long as the game runs.
class SeasonPassEventController : public KZREventController<SeasonPassEvent>,
                                  public ISeasonPassEventDelegate,
                                  public ISeasonPassEvents {
public:
    SeasonPassEventController(KZREventService& events, EventNotifier& eventNotifier, const SeasonPassServices& services,
                              SeasonPassIntroducer& introducer, IWorldContent& content, ContentEngineService& catalogue,
                              const TaskProgressListener& tasks, engine::SignalBus& signalBus);

    // A season has come into its state.
    engine::Event<SeasonPassEventData&> StateChangedEvent;

    // In the order in which they were met.
    std::vector<SeasonPassEventData*> GetEvents() const;
    // None when no season is in one of these states.
    SeasonPassEventData* FindEventWithState(const std::set<SeasonPassEventState>& states) const;
    SeasonPassEventData* GetActiveEvent() const { return FindEventWithState({SeasonPassEventState::Active}); }
    SeasonPassEventData* TryGetEventData(const std::string& eventId) const;

    // Looks now what there is and how it stands; by themselves seasons do so a little after the player has come home.
    void Refresh();
    void UpdateAnalyticsUserProperties() const;

    // --- ISeasonPassEvents
    bool HasEvent(const std::string& instanceID) const override;
    bool IsTierRewardCollected(const std::string& instanceID, int tierIndex, bool isFreeReward) const override;

    // --- what the events ask
    bool IsInitialized() const override { return KZREventController::IsInitialized(); }
    void OnStateChanged(const std::string& eventId, SeasonPassEventState state) override;
    bool HasLoaded(const std::string& eventId) override;
    bool CanEnterLocked(const std::string& eventId) override;
    bool CanBecomeActive(const std::string& eventId) override;
    bool CanBecomeLockedPending(const std::string& eventId) override;
    bool CanComplete(const std::string& eventId) override;
    bool CanArchive(const std::string& eventId) override;
    bool HasStarted(const std::string& eventId) override;
    bool HasEnded(const std::string& eventId) override;

protected:
    void ParseAllEventData() override;
    void ParseEventData(SeasonPassEvent& event) override;
    void OnEventDropped(const std::string& eventId) override;

private:
    SeasonPassEventData* FindSeason(const std::string& theme) const;
    // Has it fetched otherwise.
    bool IsOnDevice(const char* need, const std::string& what) const;
    void ParseArchivedEvents();
    bool ReadFiles(SeasonPassEventData& season) const;
    bool HasWonAndDone(int level, const std::string& task) const;
    void MarkAsSeenActive(SeasonPassEventData& season);
    void Archive(SeasonPassEventData& season);

    KZREventService& m_events;
    const SeasonPassServices& m_services;
    SeasonPassIntroducer& m_introducer;
    IWorldContent& m_content;
    ContentEngineService& m_catalogue;
    const TaskProgressListener& m_tasks;
    engine::SignalBus& m_signalBus;
    engine::Inject<Content::IContentGate> m_gate;
    std::vector<std::shared_ptr<SeasonPassEventData>> m_seasons;
};

}  // namespace Velmora
