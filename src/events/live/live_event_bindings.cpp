/*
 * Binds the live event services in the container and ties them to the rest of the game. Catalogue
 * updates pass their event ids to the downloads monitor, progress in events leads to a request to
 * write the save, and tutorials get a narrow view of states and texts. Two kinds of start-up step
 * drive it: one refreshes the events from the content engine, the others start them for the loaded
 * save.
 */
#include "backend/client/game_manager_service.h"
#include "backend/time/time_service.h"
#include "core/utils/startup_work.h"
#include "engine/scene/scene.h"
#include "events/event_adverts.h"
#include "events/event_currency_service.h"
#include "events/live/game/kzr_event_service.h"
#include "events/live/texts/kzr_event_gmck_provider.h"
#include "story/tutorials/tutorial_events.h"

namespace Velmora {

namespace {

// What tutorials may ask of live events.
class TutorialEvents : public Tutorial::ITutorialEvents {
public:
    explicit TutorialEvents(KZREventService& events) : m_events(events) {}

    std::optional<std::string> GetState(const std::string& eventType) const override {
        const KZREvent* event = Find([&eventType](const KZREvent& one) { return one.EventType() == eventType; });
        // Empty both when there is no event of this type and when the one found has no current
        // state yet.
        if (!event || !event->CurrentState()) return {};
        return event->CurrentState()->Id;
    }
    std::string GetTokenAndShopText(const std::string& textID) const override {
        const KZREvent* event = Find([](const KZREvent& one) {
            // Texts come only from an event in its active phase; at other times the answer is an
            // empty string.
            return one.EventType() == "TokenAndShopEvent" && one.IsInCategory(EventStateCategory::Active);
        });
        return event ? event->GetLocalisedText(textID) : "";
    }

private:
    template <class Fits>
    const KZREvent* Find(Fits fits) const {
        const auto events = m_events.GetAllEventsByType();
        const auto found = std::ranges::find_if(events, [&fits](const KZREvent* event) { return fits(*event); });
        // The first match wins when several events fit, in the order in which the event service
        // lists them.
        return found == events.end() ? nullptr : *found;
    }

    KZREventService& m_events;
};

// Events appear as soon as their downloads are complete.
std::unique_ptr<Content::EventServiceAssetsMonitorService> WatchDownloads(engine::Container& container) {
    auto& events = container.Get<EventService>();
    auto monitor = std::make_unique<Content::EventServiceAssetsMonitorService>(events);
    container.Get<ContentEngineService>().OnDataUpdated().Add(
        &events, [watching = monitor.get()](const ContentCatalogModel& catalog) {
            std::vector<std::string> ids;
            for (const auto& [id, event] : catalog.EventCatalog.Catalog) ids.push_back(id);
            watching->OnContentEngineDataUpdated(std::move(ids));
        });
    return monitor;
}

// Takes what the player does in events into his save.
struct EventSaver : engine::Tracked {
    EventSaver(EventService& events, const KZREventService& game, GameDataModelProvider& models) {
        events.ProgressedEvent.Add(this, [&game, &models] {
            // Before that there is no save to write to.
            if (game.IsReady()) models.RequestWriteProgressSaveDataToExternal("Live events");
        });
    }
};

void BindLiveEvents(engine::Container& container) {
    container.Single<EventCurrencyService>();
    container.Single<EventAdvertProvider>();
    container.Single<EventService>().As<Content::IEventAssets>();
    container.Single<KZREventService>();
    container.Single<KZREventGMCKProvider>();
    container.Single<TutorialEvents>().As<Tutorial::ITutorialEvents>();
    container.Single<Content::EventServiceAssetsMonitorService>(WatchDownloads).AtStart();
    container.Single<EventSaver>().AtStart();

    auto& work = container.Get<StartupWork>();
    work.CallAt("EventService", [&container] { container.Get<EventService>().RefreshEventsFromContentEngine(); });
    // Both steps may find the same save, and then the second call does nothing. If the generation
    // went from 3 to 4 in between, the events start again for the new save.
    for (const char* step : {"InitSystemsPostPlayerSaveLoadedPreSocial", "InitSystemsPostPlayerSaveLoaded"})
        work.CallAt(step, [&container] { container.Get<KZREventService>().Initialize(); });
}

}  // namespace

REGISTER_INSTALLER(Project, BindLiveEvents);

}  // namespace Velmora
