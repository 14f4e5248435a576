/*
 * Renders the data of live events as plain text. The functions keep nothing between calls, and the
 * current time is handed in, so lines made together agree with each other. Criteria, level groups
 * and items come from the event's proxies; where a proxy or a value is missing, the result is a
 * fallback text or an empty list.
 */
#include "events/live/debug/event_report.h"

#include "events/live/data/event_proxies.h"

namespace Velmora {

namespace {

// Times that have passed give a span of zero, not a negative one: an event that began an hour ago
// has nothing remaining till its start.
std::string Left(DateTime until, DateTime now) { return FormatTimeSpan(std::max(until - now, TimeSpan::zero())); }

}  // namespace

// Without a slash in the id, rfind gives npos, and npos + 1 wraps round to 0, so the whole id is
// kept. "a/b/regatta" and "regatta" both become "regatta".
std::string EventReport::Label(const KZREvent& event) {
    const FSMState* state = event.CurrentState();
    // Those from a backend are called by their addresses.
    const std::string name = event.Id().substr(event.Id().rfind('/') + 1);
    return fmt::format("{} ({})", name, state ? state->Id : "no state");
}

EventReport::Lines EventReport::Overview(const KZREvent& event, DateTime now) {
    const FSMState* state = event.CurrentState();
    const AnalyticsModelEvent& analytics = event.AnalyticsData();
    // An event may have no state yet, so both lines about it need their own fallback.
    return {"Start time: " + event.StartTime().ToText(),
            "End time: " + event.EndTime().ToText(),
            "Current time: " + now.ToText(),
            "Remaining till start: " + Left(event.StartTime(), now),
            "Remaining till end: " + Left(event.EndTime(), now),
            fmt::format("State category: {}", state ? engine::EnumName(state->Category) : "none"),
            "State: " + (state ? state->Id : "none"),
            "Package Id: " + analytics.package_id,
            "Segment Id: " + analytics.segmentId,
            "Experiment Id: " + analytics.experimentId,
            fmt::format("Iteration: {}", analytics.iteration),
            "Event Name: " + analytics.eventName,
            "Experiment Label: " + analytics.experimentLabel};
}

std::string EventReport::Timer(const KZREvent* event, DateTime now) {
    if (!event || !event->CurrentState()) return "Timer not set";
    // The state's category picks the text, not the clock. An event that is still Active after its
    // end time shows a zero span until its state changes.
    switch (event->CurrentState()->Category) {
        case EventStateCategory::Loading: return "Loading...";
        case EventStateCategory::Announcement: return "Starts In: " + Left(event->StartTime(), now);
        case EventStateCategory::Active: return "Ends In: " + Left(event->EndTime(), now);
        // Whatever isn't loading, announced or active counts as over here, a category added later
        // included.
        default: return "Ended";
    }
}

EventReport::Lines EventReport::Criteria(KZREvent& event) {
    const auto* criteria = event.GetComponentProxyByType<ComponentProxyCriteria>();
    // Captures the proxy, which may be null; then each criterion reads "N/A". The unit is added to
    // a real value only: "Event Duration: 3600 secs", but "Event Duration: N/A".
    const auto line = [criteria](const char* name, ComponentProxyCriteria::CriterionType type, const char* unit = "") {
        const auto value = criteria ? criteria->TryGetIntegerValue(type) : std::nullopt;
        return fmt::format("{}: {}", name, value ? std::to_string(*value) + unit : "N/A");
    };
    using enum ComponentProxyCriteria::CriterionType;
    return {line("Visibility Level", VisibilityLevel), line("Required Level", RequiredLevel),
            line("Random Seed", RandomSeed), line("Event Duration", EventDuration, " secs")};
}

EventReport::Lines EventReport::LevelGroups(KZREvent& event) {
    const auto* groups = event.GetComponentProxyByType<ComponentProxyLevelGroups>();
    if (!groups) return {"Level Groups: N/A"};
    Lines lines;
    for (const std::string& id : groups->LevelGroupIds()) {
        lines.push_back("Group Id: " + id);
        // The ids come from the same map that is searched here, so the pointer isn't null and may
        // be dereferenced.
        lines.push_back("Levels: " + engine::ToJson(*groups->TryGetLevelGroupById(id)).dump());
    }
    return lines;
}

std::vector<EventReport::Item> EventReport::CollectableItems(KZREvent& event) {
    std::vector<Item> rows;
    const auto* items = event.GetComponentProxyByType<ComponentProxyCollectableItems>();
    if (!items) return rows;
    // These ids are the proxy's own, so a value is there, and an item not collected yet is listed
    // with 0.
    for (const std::string& id : items->CollectableItemsIds())
        rows.push_back({id, fmt::format("Id: {} - Amount: {}", id, items->TryGetCollectedItemValue(id).value_or(0))});
    return rows;
}

EventReport::Lines EventReport::Goals(const KZREvent& event) {
    Lines lines;
    for (const Goal& goal : event.Progress().Goals()) {
        lines.push_back(fmt::format("Goal: '{}' - {}", goal.Id(), goal.IsCompleted() ? "(Complete)" : "(Incomplete)"));
        for (const GoalRule& rule : goal.Rules()) {
            // A rule may have no number to compare with; it is still listed.
            const auto target = rule.TryGetRuleValue();
            lines.push_back(fmt::format(
                "Rule: '{0}' - CollectableItem: '{1}' - Comparer: '{2}' - Value: '{3}' - IsSatisfied: '{4}'",
                rule.FormulaType(), rule.Type(), rule.Comparator(), target ? std::to_string(*target) : "N/A",
                rule.IsSatisfied()));
        }
    }
    return lines;
}

std::string EventReport::Text(const Reward& reward) {
    std::string credits;
    // Each credit leaves a space behind it, which is why the format below has none before its
    // dash: "Credits: coins : 50 - RewardViewRel".
    for (const auto& credit : reward.Credits()) credits += fmt::format("{} : {} ", credit.currency, credit.quantity);
    return fmt::format("Id: {} - Type: {} - Credits: {}- RewardViewRel: {}", reward.Id(), reward.Type(), credits,
                       reward.RewardViewRel());
}

std::string EventReport::Text(const Notification& notification) {
    return fmt::format("Id: {} - Type: {}", notification.Id, notification.Type);
}

}  // namespace Velmora
