#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/scenes/transition_service.h"
#include "engine/base/json_mapping.h"

// Level files may offer several loadouts, each with criteria; the first one whose criteria all hold is played.
namespace Velmora {

enum class ComparisonOperatorType : std::int32_t {
    Equal,
    GreaterThan,
    GreaterThanOrEqual,
    LessThan,
    LessThanOrEqual,
    NotEqual
};
DESCRIBE_ENUM(ComparisonOperatorType, Equal, GreaterThan, GreaterThanOrEqual, LessThan, LessThanOrEqual, NotEqual)

enum class LoadoutCriteriaType : std::int32_t { CompareValue };
DESCRIBE_ENUM(LoadoutCriteriaType, CompareValue)

struct RawCompareValueLoadoutCriteria {
    ComparisonOperatorType comparisonType{};
    std::string selector;  // which value of the game
    std::string property;
    engine::JsonValue value;

    DESCRIBE(RawCompareValueLoadoutCriteria, (), comparisonType, selector, property, value)
};

class ILoadoutCriteria {
public:
    virtual ~ILoadoutCriteria() = default;
    virtual bool IsMet() const = 0;
};

// Compares the file's value with one of the game, in this order: "GreaterThan 10" holds while the game's is below 10.
class CompareValueLoadoutCriteria final : public ILoadoutCriteria {
public:
    // A number, a text, true or false, or null for no value, which comes before all others.
    using Value = engine::JsonValue;
    using GetPropertyToCompare = std::function<Value()>;

    CompareValueLoadoutCriteria(ComparisonOperatorType comparisonType, Value value, GetPropertyToCompare getProperty)
        : m_comparisonType(comparisonType), m_value(std::move(value)), m_getProperty(std::move(getProperty)) {}
    // Throws when the two values are of different kinds.
    bool IsMet() const override;

private:
    ComparisonOperatorType m_comparisonType;
    Value m_value;
    GetPropertyToCompare m_getProperty;
};

// Supplies the game's values that criteria ask for.
class LevelLoadingDataRetrievalService {
public:
    explicit LevelLoadingDataRetrievalService(TransitionService& transitionService)
        : m_transitionService(transitionService) {}
    // Throws for an unknown selector.
    CompareValueLoadoutCriteria::GetPropertyToCompare GetDataRetrievalDelegate(
        const RawCompareValueLoadoutCriteria& criteria) const;

private:
    TransitionService& m_transitionService;
};

}  // namespace Velmora
