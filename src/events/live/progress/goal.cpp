/*
 * Turns the goals in an event's data into checks against the player's progress. A GoalRule looks
 * up its comparator, formula and source of progress once, when it is made, and IsSatisfied then
 * only calls them. Goal joins its rules and records completion in the save, so goals can be made
 * anew without losing what was reached.
 */
#include "events/live/progress/goal.h"

#include <algorithm>

#include "events/live/data/event_proxies.h"
#include "events/live/event_log.h"
#include "events/live/kzr_event.h"

namespace Velmora {

namespace {

using Compare = bool (*)(int progress, int target);

// Equality is a single "="; "==" is unknown like other names and gives null, with which the rule
// never holds.
Compare FindComparator(std::string_view name) {
    if (name == "<") return [](int progress, int target) { return progress < target; };
    if (name == "<=") return [](int progress, int target) { return progress <= target; };
    if (name == "=") return [](int progress, int target) { return progress == target; };
    if (name == ">=") return [](int progress, int target) { return progress >= target; };
    if (name == ">") return [](int progress, int target) { return progress > target; };
    return nullptr;
}

}  // namespace

GoalRule::GoalRule(KZREvent& event, const ComponentGoalsModel::RuleModel& data)
    : m_event(&event),
      m_type(data.type),
      m_comparator(data.comparator),
      m_formulaType(data.formulaType),
      m_compare(FindComparator(data.comparator)) {
    const bool isConstant = m_formulaType == RuleFunctions::k_constantFunctionType;
    // A constant goes under the formula type instead of its own id: a single value of 5 becomes
    // {"constant-type": 5}, and the fallback formula below returns 5.
    for (const auto& value : data.values) m_parameters.emplace(isConstant ? m_formulaType : value.id, value.value);

    const RuleFunctions& functions = event.Progress().Functions();
    // These are copies, so functions registered after this point don't reach the rule.
    if (const auto* progress = functions.progressEvaluators.Find(m_formulaType)) m_progress = *progress;
    if (const auto* formula = functions.formulas.Find(m_formulaType)) m_formula = *formula;
    else if (isConstant && data.values.size() == 1)
        m_formula = [](const RuleFunctions::Parameters& values) { return values.begin()->second; };

    if (!m_compare)
        EventLog().ErrorFormat("[EventService] Unsupported comparator {} in event '{}'", m_comparator, event.Id());
    if (!m_formula) {
        EventLog().ErrorFormat("[EventService] Unsupported rule formula type {} with {} values in event '{}'",
                               m_formulaType, data.values.size(), event.Id());
    }
}

std::optional<int> GoalRule::TryGetProgress() const {
    const auto own = m_progress ? m_progress() : std::nullopt;
    // The type's own source goes first; when there is none, or it can't tell, the count of
    // collected items of m_type is used.
    if (own) return own;
    const auto* items = m_event->GetComponentProxyByType<ComponentProxyCollectableItems>();
    return items ? items->TryGetCollectedItemValue(m_type) : std::nullopt;
}

bool GoalRule::IsSatisfied() const {
    if (!m_compare) return false;
    const auto target = TryGetRuleValue();
    const auto progress = target ? TryGetProgress() : std::nullopt;
    // A missing target or missing progress counts as not satisfied. With ">=" and a target of 5,
    // progress of 4 fails and 5 holds.
    return progress && m_compare(*progress, *target);
}

Goal::Goal(KZREvent& event, const ComponentGoalsModel& data) : m_event(&event), m_id(data.rel) {
    for (const auto& rule : data.data.rules) m_rules.emplace_back(event, rule);
}

bool Goal::IsCompleted() const {
    return m_event->GetSavedDataOfType<SavedDataCompletedGoal>().CompletedGoals.contains(m_id);
}

// A goal without rules is satisfied at once.
bool Goal::AreAllRulesSatisfied() const { return std::ranges::all_of(m_rules, &GoalRule::IsSatisfied); }

void Goal::Complete() const {
    // insert reports whether the id is new, so a goal gives its news only once per save.
    // NoteProgress comes last, when both the goal and its news are recorded.
    if (!m_event->GetSavedDataOfType<SavedDataCompletedGoal>().CompletedGoals.insert(m_id).second) return;
    EventLog().Info("[EventGoal.Complete] - " + m_id);
    m_event->Inbox().AddNotification(m_id, Notification::k_goalComplete);
    m_event->NoteProgress();
}

}  // namespace Velmora
