#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "events/live/data/event_components.h"

namespace Velmora {

class KZREvent;

// What rules may compare, beside collected items and fixed numbers. A type of event adds formulas and sources of its
// own in RegisterRuleFunctions; both go by the "formula-type" of a rule.
struct RuleFunctions {
    using Parameters = engine::OrderedMap<std::string, int>;
    // The number to reach, and how far the player is. None when there is no telling.
    using RuleFormula = std::function<std::optional<int>(const Parameters&)>;
    using RuleProgress = std::function<std::optional<int>()>;

    static constexpr const char* k_constantFunctionType = "constant-type";

    engine::OrderedMap<std::string, RuleFormula> formulas;
    engine::OrderedMap<std::string, RuleProgress> progressEvaluators;
};

// "The player has collected at least five shells."
class GoalRule {
public:
    // A rule that makes no sense is logged, and never holds.
    GoalRule(KZREvent& event, const ComponentGoalsModel::RuleModel& data);

    const std::string& Type() const { return m_type; }  // the item that is collected
    const std::string& Comparator() const { return m_comparator; }
    const std::string& FormulaType() const { return m_formulaType; }
    std::optional<int> TryGetRuleValue() const { return m_formula ? m_formula(m_parameters) : std::nullopt; }
    std::optional<int> TryGetProgress() const;
    bool IsSatisfied() const;

private:
    KZREvent* m_event;
    std::string m_type, m_comparator, m_formulaType;
    RuleFunctions::Parameters m_parameters;
    RuleFunctions::RuleFormula m_formula;
    RuleFunctions::RuleProgress m_progress;
    bool (*m_compare)(int progress, int target) = nullptr;
};

// What the player may reach in an event; once reached, it stays so.
class Goal {
public:
    Goal(KZREvent& event, const ComponentGoalsModel& data);

    const std::string& Id() const { return m_id; }
    const std::vector<GoalRule>& Rules() const { return m_rules; }
    bool IsCompleted() const;
    bool AreAllRulesSatisfied() const;
    void Complete() const;

private:
    KZREvent* m_event;
    std::string m_id;
    std::vector<GoalRule> m_rules;
};

}  // namespace Velmora
