#pragma once

#include "content/content_gate.h"
#include "content/dlc/catalog/content_engine_service.h"
#include "content/packs/content_pack_manager.h"
#include "engine/base/signal_bus.h"
#include "events/live/game/kzr_event_controller.h"
#include "events/season/data/season_pass_event_data.h"
#include "events/season/season_pass_introducer.h"
#include "progression/unlock_sources.h"
#include "world/model/world_content.h"
#include "world/story/task_progress_listener.h"

namespace Velmora {

// Knows all seasons of this player, those before included: builds each from its files, takes it through its course by
// what he has reached, and answers the rest of the game. He sees one after the other, whatever the catalogue lists.
// Lives as long as the game runs.
class SeasonPassEventController : public KZREventController<SeasonPassEvent>,
                                  public ISeasonPassEventDelegate,
                                  public ISeasonPassEvents {
public:
    SeasonPassEventController(KZREventService& events, EventNotifier& eventNotifier, const SeasonPassServices& services,
                              SeasonPassIntroducer& introducer, IWorldContent& content, ContentEngineService& catalogue,
                              const TaskProgressListener& tasks, engine::SignalBus& signalBus,
                              Content::ContentPackManager& packs);

    // A season has come into its state.
    engine::Event<SeasonPassEventData&> StateChangedEvent;

    // In the order in which they were met.
    std::vector<SeasonPassEventData*> GetEvents() const;
    // The season that the player is in, until he has taken leave of it; then the one that he can enter next. The others
    // stay unseen meanwhile. None while the files of his season are still on their way.
    SeasonPassEventData* Current() const { return m_current; }
    // The same while it is played.
    SeasonPassEventData* GetActiveEvent() const {
        return m_current && m_current->EventState == SeasonPassEventState::Active ? m_current.Get() : nullptr;
    }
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
    // Lower comes first.
    std::pair<int, std::int64_t> TurnOf(const SeasonPassEventData& season);
    // The player is in a season that comes before this one, and whose files are still on their way.
    bool IsEarlierOneAwaited(const SeasonPassEventData& season);
    void ChooseCurrent();
    // Has it fetched otherwise.
    bool IsOnDevice(const char* need, const std::string& what) const;
    void ParseSavedEvents();
    std::shared_ptr<SeasonPassEventData> MakeSeason(const std::string& id, const std::string& theme);
    bool ReadFiles(SeasonPassEventData& season) const;
    void OnEventsUpdated();
    void GoOnWithoutCatalogue(SeasonPassEventData& season);
    std::string FindText(const std::string& key, bool isInTables) const;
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
    engine::Ref<SeasonPassEventData> m_current;
    bool m_hasContentChanged = false;
};

}  // namespace Velmora
