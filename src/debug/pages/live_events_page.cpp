/*
 * Lists the live events by state and, for the one chosen, shows a description and the rows that
 * act on its items, rewards, notifications and giveaway. Populate builds the rows from what the
 * services say at that moment; what must outlast a rebuild (category, chosen id, typed name,
 * running tasks) is kept in the page. Buttons that alter which rows there should be act first and
 * rebuild after, while texts given as functions can follow a change without a rebuild.
 */
#include "debug/framework/debug_menu_items.h"
#include "events/live/boards/giveaway_module.h"
#include "events/live/data/event_proxies.h"
#include "events/live/debug/event_report.h"
#include "events/live/event_service.h"

namespace Velmora {

namespace {

// Every live event with all that the game knows of it. The player's part in the chosen one can be played from here.
class LiveEventsPage : public DebugPage {
public:
    explicit LiveEventsPage(EventService& events) : m_events(events) {}

    void Populate(DebugMenuItems& items) override {
        // Turns an action into one that rebuilds the menu after it. The action is copied into the
        // result, but items is held by reference and has to outlive the buttons. Rebuild comes
        // last because the rows are made from what the action has changed.
        const auto change = [&items](auto action) {
            return [&items, action] {
                action();
                items.Rebuild();
            };
        };
        items.BeginRow();
        items.AddText("Live events");
        // The wrapper takes only actions without arguments, so the index is captured in a new one,
        // which is wrapped and called on the spot.
        items.AddDropDown({"All", "Loading", "Announcement", "Active", "Ending", "Terminated"}, m_category,
                          [change, this](int category) { change([=, this] { m_category = category; })(); });
        items.AddButton("Take the newest", change([this] { m_events.RefreshEventsFromContentEngine(); }));
        items.AddButton("Let them go on", change([this] { m_events.UpdateEvents(); }));
        items.BeginGrid();
        for (const KZREvent* event : Listed())
            items.AddButton(EventReport::Label(*event), change([this, id = event->Id()] { m_chosen = id; }));
        // Looked up by id at each build, so an event that has left simply shows nothing below the
        // list. The chosen one stays open even when the category no longer lists it.
        if (KZREvent* event = m_events.GetEventById(m_chosen)) ShowEvent(items, *event, change);
    }

private:
    std::vector<KZREvent*> Listed() const {
        if (m_category == 0) return m_events.GetAllEvents();
        // "All" stands before the categories, so the drop-down is one ahead of the enum: "Active"
        // is entry 3 and is cast from 2. The labels must keep the order of the enum.
        return m_events.GetEventsInStateCategory(static_cast<EventStateCategory>(m_category - 1));
    }

    // The event may be gone at any later moment.
    template <class Change>
    void ShowEvent(DebugMenuItems& items, KZREvent& event, Change change) {
        // Texts and buttons live longer than this call, so they hold this Ref and test it before
        // use. The plain reference serves only while the rows are built.
        const engine::Ref<KZREvent> shown(&event);
        items.AddLongText([this, shown] { return shown ? Describe(*shown) : "It is gone"; });
        for (const auto& item : EventReport::CollectableItems(event)) {
            items.BeginRow();
            items.AddText(item.text);
            for (const unsigned amount : {1u, 10u}) {
                items.AddButton(fmt::format("+{}", amount), change([shown, id = item.id, amount] {
                                    if (!shown) return;
                                    shown->GetComponentProxyByType<ComponentProxyCollectableItems>()->CollectItemById(
                                        id, amount);
                                }));
            }
        }
        for (const Reward& reward : event.Progress().Rewards()) {
            items.BeginRow();
            items.AddText(EventReport::Text(reward) + (reward.IsClaimed() ? " (claimed)" : ""));
            if (!reward.IsClaimable()) continue;
            // Keeps the id and not the reward: the list is walked again when the button is
            // pressed, as it may have changed since the rows were made.
            items.AddButton("Claim", change([shown, id = reward.Id()] {
                                if (!shown) return;
                                for (const Reward& one : shown->Progress().Rewards()) {
                                    if (one.Id() == id) one.Claim();
                                }
                            }));
        }
        for (const Notification& notification : event.Inbox().GetPendingNotifications()) {
            items.BeginRow();
            items.AddText(EventReport::Text(notification));
            items.AddButton("Seen", change([shown, id = notification.Id] {
                                if (shown) shown->Inbox().ConsumeNotification(id);
                            }));
        }
        for (const Notification& notification : event.Inbox().GetConsumedNotifications())
            items.AddLongText([text = EventReport::Text(notification) + " (seen)"] { return text; });
        // ShowGiveaway relies on this test: its buttons use the module without asking again
        // whether there is one.
        if (event.GetModule<GiveawayModule>()) ShowGiveaway(items, shown);
    }

    // What the backend answers stands beside the buttons.
    void ShowGiveaway(DebugMenuItems& items, engine::Ref<KZREvent> shown) {
        items.BeginRow();
        items.AddInput("Full name", [this](const std::string& name) { m_fullName = name; });
        items.AddInput("E-mail", [this](const std::string& email) { m_email = email; });
        items.AddToggle(
            "Consent", [this] { return m_hasConsent; }, [this](bool given) { m_hasConsent = given; });
        items.BeginRow();
        // Needs no rebuild: the text beside it reads the task itself. Asking again replaces the
        // task, so only the latest answer is shown.
        items.AddButton("Is registered?", [this, shown] {
            if (shown) m_asking = shown->GetModule<GiveawayModule>()->IsRegistered();
        });
        items.AddText([this] { return Answer(m_asking); });
        items.AddButton("Register", [this, shown] {
            if (shown) m_registering = shown->GetModule<GiveawayModule>()->Register(m_fullName, m_email, m_hasConsent);
        });
        items.AddText([this] { return Answer(m_registering); });
    }
    // "-" stands both for nothing asked yet and for an answer still on its way. The result is read
    // only once the task is valid and done.
    template <class Status>
    static std::string Answer(const engine::Task<Status>& asked) {
        return asked.IsValid() && asked.IsDone() ? std::string(engine::EnumName(asked.Result())) : "-";
    }

    std::string Describe(KZREvent& event) const {
        // The time is taken at each call, so the timer moves on while the page is open.
        std::string text = event.Id() + "\n" + EventReport::Timer(&event, m_events.UtcNow());
        for (const auto& lines : {EventReport::Overview(event, m_events.UtcNow()), EventReport::Criteria(event),
                                  EventReport::LevelGroups(event), EventReport::Goals(event)}) {
            for (const std::string& line : lines) text += "\n" + line;
        }
        return text;
    }

    EventService& m_events;
    int m_category = 0;  // 0: all
    std::string m_chosen;
    std::string m_fullName, m_email;
    bool m_hasConsent = false;
    // Kept in the page and not in the buttons, so that an answer can still arrive after the rows
    // have been rebuilt.
    engine::Task<GiveawayRegisteredStatus> m_asking;
    engine::Task<GiveawayStatus> m_registering;
};
REGISTER_DEBUG_PAGE(LiveEventsPage);

}  // namespace

}  // namespace Velmora
