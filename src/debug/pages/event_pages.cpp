/*
 * Builds debug pages for what depends on time or on remote content, and lets a tester move through
 * it. Rows are laid out in Populate, while most of their texts are lambdas that ask the services
 * again, so a state can change without new rows. Buttons lead into a controller or into
 * DebugClock. After a move of the clock the page of triggerable events also has its controller
 * initialise again, whereas the catalogue page leaves it at the move. The settings page supplies
 * the groups for EntriesPage, and the pack page just reads.
 */
#include "content/gates/kzr_content_debug_system.h"
#include "content/gates/kzr_download_slot_manager.h"
#include "debug/framework/debug_clock.h"
#include "debug/pages/entries_page.h"
#include "debug/pages/missing_conditions.h"
#include "events/timed/triggerable_event_controller.h"

namespace Velmora {

namespace {

// Everything that is on for a while: whether it is, and until when. The clock can be moved to where something happens.
class TriggerablesPage : public DebugPage {
public:
    TriggerablesPage(TriggerableEventController& events, const KZRPrerequisitesService& prerequisites,
                     DebugClock& clock)
        : m_events(events), m_prerequisites(prerequisites), m_clock(clock) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddText([this] { return "Current Time is " + m_clock.Now().ToText(); });
        items.AddButton("Look at all anew", [this] { m_events.Initialise(); });
        // The keys are those of the remote data at this moment, so an event that arrives later
        // gets its row with the next Populate.
        for (const auto& [key, event] : m_events.DataManager().TriggeringRemoteData().TriggerableEventData)
            AddEvent(items, key);
    }

private:
    void AddEvent(DebugMenuItems& items, const std::string& key) {
        items.BeginRow();
        // The key is copied into the lambdas, since the reference belongs to the loop over the
        // remote data and the row lives longer than that loop.
        items.AddText([this, key] {
            return fmt::format("{} ({}): {}", key, engine::EnumName(m_events.GetItemType(key)), StateOf(key));
        });
        items.AddButton("Start", [this, key] { m_events.TryActivateItem(key, m_events.GetItemType(key)); });
        items.AddButton("To its next turn", [this, key] { GoToNextTurn(key); });
        items.AddButton("End", [this, key] {
            // Asked at the press and not when the row is built, as the event may have ended in the
            // meantime.
            if (m_events.IsItemActive(key)) m_events.RequestClosureOfActiveItem(key);
        });
    }

    // The order of the tests decides: on, then pending, then resting, and what is left counts as
    // hindered. An event that is on is thus shown as on even if its saved state also holds a rest
    // time.
    std::string StateOf(const std::string& key) const {
        if (m_events.IsItemActive(key)) {
            const auto end = m_events.GetExpiryTime(key);
            return end ? "on until " + end->ToText() : "on";
        }
        if (std::ranges::find(m_events.PendingItems(), key) != m_events.PendingItems().end()) return "may start";
        const auto* saved = m_events.DataManager().TryGetSavedState(key);
        // A rest until 12:00 still counts at 11:59 but no longer at 12:00 sharp, because the
        // comparison is strict.
        const bool isResting = saved && saved->CooledDownTime && *saved->CooledDownTime > m_clock.Now();
        if (isResting) return "rests until " + saved->CooledDownTime->ToText();
        return "can't start, since " + Hindrance(key, saved);
    }

    // Gives the first reason that applies, from the switch over the one-time rule to the
    // conditions. It relies on StateOf having ruled out that the event is on, pending or resting.
    std::string Hindrance(const std::string& key, const TriggerableEventProgressInfo* saved) const {
        if (m_events.DataManager().IsKillswitchActive(key)) return "it is switched off";
        const auto& validity = *m_events.DataManager().GetValidationData(key);
        if (validity.OneTimeEvent && saved && saved->Expired) return "it comes only once";
        std::string missing = MissingConditions(m_prerequisites, validity.GlobalPrerequisites);
        // The global conditions come first and those of the instances follow. If "A" is missing
        // globally and "B" for an instance, the text reads "A; B".
        for (const auto& instance : validity.TriggerableInstances)
            missing +=
                (missing.empty() ? "" : "; ") + MissingConditions(m_prerequisites, instance.TriggeringPrerequisites);
        // No condition is unmet here, although StateOf found the event neither on nor pending. The
        // button in the top row is then the thing to try.
        return missing.empty() ? "nobody has looked at it anew" : "this lacks: " + missing;
    }

    // A minute before it ends, or to the end of its rest.
    void GoToNextTurn(const std::string& key) {
        using namespace std::chrono_literals;
        // The active state is tested before the saved rest, so the end of a running event goes
        // first. An active event without an expiry time leaves next empty, and the press does
        // nothing.
        const auto* saved = m_events.DataManager().TryGetSavedState(key);
        std::optional<DateTime> next;
        if (m_events.IsItemActive(key)) {
            if (const auto end = m_events.GetExpiryTime(key)) next = *end - 1min;
        } else if (saved && saved->CooledDownTime) {
            next = *saved->CooledDownTime;
        }
        // The clock is moved forward only. With an end at 12:00 the target is 11:59, so a press at
        // 11:59:30 changes nothing.
        if (!next || *next <= m_clock.Now()) return;
        m_clock.GoTo(*next);
        // Has to follow the move, so that the controller judges its events by the new time.
        m_events.Initialise();
    }

    TriggerableEventController& m_events;
    const KZRPrerequisitesService& m_prerequisites;
    DebugClock& m_clock;
};
REGISTER_DEBUG_PAGE(TriggerablesPage);

// The settings as they hold now.
class RemoteSettingsPage : public EntriesPage {
public:
    explicit RemoteSettingsPage(RemoteSettingsService& settings) : m_settings(settings) {}

    void Populate(DebugMenuItems& items) override {
        items.BeginRow();
        items.AddButton("Take the newest", [this] { m_settings.RefreshSettingsFromContentEngine(); });
        EntriesPage::Populate(items);
    }

protected:
    // Called once for the names when the page is built and again for the text when a name is
    // pressed. After a refresh the next press therefore shows the new value.
    Groups Read() const override { return {{"Settings", DownloadReport::Settings(m_settings)}}; }

private:
    RemoteSettingsService& m_settings;
};
REGISTER_DEBUG_PAGE(RemoteSettingsPage);

// When the events of the catalogue begin and end. The clock can be moved before, into and behind each.
class EventCatalogPage : public DebugPage {
public:
    EventCatalogPage(const ContentEngineService& contentEngine, DebugClock& clock)
        : m_contentEngine(contentEngine), m_clock(clock) {}

    void Populate(DebugMenuItems& items) override {
        for (const auto& [id, event] : m_contentEngine.ContentData().EventCatalog.Catalog) {
            // An event is left out if either text yields no date, since the row and its three
            // buttons need both.
            const auto start = DateTime::FromText(event.StartAt), end = DateTime::FromText(event.EndAt);
            if (start && end) AddEvent(items, id, *start, *end);
        }
    }

private:
    void AddEvent(DebugMenuItems& items, const std::string& id, const DateTime& start, const DateTime& end) {
        using namespace std::chrono_literals;
        items.BeginRow();
        items.AddText([=, this] {
            const DateTime now = m_clock.Now();
            // The start belongs to the event and the end doesn't. From 10:00 to 12:00 it is "on"
            // at 10:00 and "over" at 12:00.
            const char* state = now < start ? "to come" : now < end ? "on" : "over";
            return fmt::format("{}: {} ({} - {})", id, state, start.ToText(), end.ToText());
        });
        // The minute keeps the clock off the borders themselves. For an event from 10:00 to 12:00
        // the three buttons go to 9:59, 10:01 and 12:01.
        items.AddButton("Before", [=, this] { m_clock.GoTo(start - 1min); });
        items.AddButton("During", [=, this] { m_clock.GoTo(start + 1min); });
        items.AddButton("After", [=, this] { m_clock.GoTo(end + 1min); });
    }

    const ContentEngineService& m_contentEngine;
    DebugClock& m_clock;
};
REGISTER_DEBUG_PAGE(EventCatalogPage);

// Which packs of a small package come next, and whether they come in time.
class PacksPage : public DebugPage {
public:
    PacksPage(Content::KZRDownloadSlotManager* slots, Content::DependencyPriorityManager* priorities,
              Content::KZRContentDownloader* downloader, Content::KZRContentDebugSystem* trackers)
        : m_slots(slots), m_priorities(priorities), m_downloader(downloader), m_trackers(trackers) {}

    void Populate(DebugMenuItems& items) override {
        // A null slot manager stands for a package without slots. Returning here keeps the other
        // three pointers untouched in that case.
        if (!m_slots) return items.AddLongText([] { return std::string("All packs are in the package."); });
        for (std::size_t i = 0; i < m_slots->Slots().size(); ++i)
            items.AddLongText([this, i] {
                // Looked up by index each time, so the row shows the pack that is in the slot now
                // and not the one from when the page was built.
                const auto& slot = m_slots->Slots()[i];
                return fmt::format("Slot for {} and above: {}", slot.MinPriority,
                                   slot.Pack.empty() ? "free" : slot.Pack);
            });
        for (std::size_t i = 0; i < m_trackers->Trackers().size(); ++i)
            items.AddLongText([this, i] { return m_trackers->Trackers()[i].CreateReportString(DateTime::UtcNow()); });
        // The order is that of this moment. A row keeps the pack's name, so a later change of
        // priorities alters its number but not its place.
        for (const Content::PackDependency& pack : m_priorities->PrioritizedPacks())
            items.AddLongText([this, name = pack.Name()] {
                const Content::AvailabilityStatus status = m_downloader->GetPackAvailability(name);
                // Progress runs as a fraction, so 0.5 is shown as 50%.
                return fmt::format("{}: priority {:.2f}, {} {:.0f}%", name, m_priorities->GetPackPriority(name),
                                   engine::EnumName(status.State), status.Progress * 100);
            });
    }

private:
    Content::KZRDownloadSlotManager* m_slots;
    Content::DependencyPriorityManager* m_priorities;
    Content::KZRContentDownloader* m_downloader;
    Content::KZRContentDebugSystem* m_trackers;
};
REGISTER_DEBUG_PAGE(PacksPage);

}  // namespace

}  // namespace Velmora
