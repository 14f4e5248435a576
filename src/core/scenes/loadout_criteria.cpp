/*
 * Decides whether a loadout's criterion holds by comparing the file's value with one fetched from
 * the game. GetDataRetrievalDelegate turns a selector into a function, which IsMet calls each time
 * it is asked. Compare reduces both values to a sign, and the operator is then applied to that
 * sign. Kinds that don't match and unknown selectors end in exceptions.
 */
#include "core/scenes/loadout_criteria.h"

#include <stdexcept>

#include <fmt/format.h>

#include "core/utils/log_utils.h"

namespace Velmora {

namespace {

template <class T>
int Order(const T& lhs, const T& rhs) {
    // Needs only the operator <; the last comparison yields 1 or 0, so equal values give 0.
    return lhs < rhs ? -1 : rhs < lhs;
}

// Below 0 when the first comes first, above 0 when the second does.
int Compare(const engine::JsonValue& lhs, const engine::JsonValue& rhs) {
    // Null against 5 becomes Order(false, true), which is -1; two nulls are equal.
    if (lhs.is_null() || rhs.is_null()) return Order(!lhs.is_null(), !rhs.is_null());
    if (lhs.is_boolean() && rhs.is_boolean()) return Order(lhs.get<bool>(), rhs.get<bool>());
    // Whole numbers are compared as such, since a double can't hold every 64-bit value exactly.
    if (lhs.is_number_integer() && rhs.is_number_integer())
        return Order(lhs.get<std::int64_t>(), rhs.get<std::int64_t>());
    if (lhs.is_number() && rhs.is_number()) return Order(lhs.get<double>(), rhs.get<double>());
    if (lhs.is_string() && rhs.is_string())
        return Order(lhs.get_ref<const std::string&>(), rhs.get_ref<const std::string&>());
    throw std::invalid_argument(
        fmt::format("can't compare {} with {}", engine::FormatJson(lhs), engine::FormatJson(rhs)));
}

}  // namespace

bool CompareValueLoadoutCriteria::IsMet() const {
    using enum ComparisonOperatorType;
    const Value value = m_getProperty();
    // Null has no size to compare; without this line "LessThan null" would hold for every game
    // value but null.
    if (m_value.is_null() && m_comparisonType != Equal && m_comparisonType != NotEqual) return false;
    // The file's value goes first: "GreaterThan 10" with 7 in the game gives 1 and holds.
    const int order = Compare(m_value, value);
    switch (m_comparisonType) {
        case Equal: return order == 0;
        case NotEqual: return order != 0;
        case GreaterThan: return order > 0;
        case GreaterThanOrEqual: return order >= 0;
        case LessThan: return order < 0;
        case LessThanOrEqual: return order <= 0;
    }
    throw std::out_of_range(fmt::format("there is no comparison {}", static_cast<int>(m_comparisonType)));
}

CompareValueLoadoutCriteria::GetPropertyToCompare LevelLoadingDataRetrievalService::GetDataRetrievalDelegate(
    const RawCompareValueLoadoutCriteria& criteria) const {
    if (criteria.selector == "DifficultyOverrideType") {
        const auto& parameters = m_transitionService.SceneParameters;
        const auto difficulty =
            parameters ? parameters->TryGetParameterOfType<std::string>("DifficultyOverrideKey") : std::nullopt;
        // The difficulty is captured now, so later changes to the parameters don't reach this
        // function. A missing one becomes null.
        return [value = difficulty ? engine::JsonValue(*difficulty) : engine::JsonValue()] { return value; };
    }
    // Files may name the level; it counts as 0 for everybody.
    if (criteria.selector == "CurrentLevel") return [] { return engine::JsonValue(0); };
    LogUtils::ErrorLog(
        "An invalid selector category has been parsed in the LevelLoadingDataRetrievalService. Check the level data "
        "json.");
    throw std::out_of_range(fmt::format("there is no selector \"{}\"", criteria.selector));
}

}  // namespace Velmora
