/*
 * Describes the data of each common kind of event component as a record that ComponentFactory can
 * fill from JSON. A record has its kind's name, under which it is looked up, and a DataModel for
 * what stands under "data". DESCRIBE lists the members to be read, so a new field must be added
 * there too. Names are hyphenated in the JSON, and nothing may be missing unless a record sets its
 * own rules. Declaring a record here doesn't make it known: its kind must also be registered.
 */
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "events/live/data/event_component.h"

// The kinds of event data that every type of event may have. Each refers to others by their "rel".

namespace Velmora {

// --- what is collected, and what for

struct ComponentCollectableItemsModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "collectable-item-v1";
    struct DataModel : EventComponentData {
        // Not the component's own type: that one is "collectable-item-v1" for all of these, while
        // this differs from item to item.
        std::string type;  // the item's id
        // Written as "item-group-rel" and "view-rel" in the JSON.
        std::string itemGroupRel, viewRel;
        DESCRIBE(DataModel, (), type, itemGroupRel, viewRel)
    } data;
    DESCRIBE(ComponentCollectableItemsModel, (EventComponent), data)
};

struct ComponentGoalsModel : EventComponent {
    // The whole string is the key, version included, so a piece marked "goal-v2" isn't read with
    // this record. A changed layout needs a new name.
    static constexpr const char* k_typeAndVersion = "goal-v3";
    // Doesn't derive from EventComponentData, so it inherits neither the hyphenated names nor the
    // rule that everything is required. Its names are single words and read the same either way; a
    // longer one would not be hyphenated.
    struct FormulaValuesModel {
        std::string label, id;
        int value = 0;
        DESCRIBE(FormulaValuesModel, (), label, id, value)
    };
    // "The collected items of this type" compared with what the formula makes of the values.
    struct RuleModel : EventComponentData {
        std::string collectableItemRel, type, comparator, formulaType;
        std::vector<FormulaValuesModel> values;
        DESCRIBE(RuleModel, (), collectableItemRel, type, comparator, formulaType, values)
    };
    struct DataModel : EventComponentData {
        // Hides the inherited rules, which is why "*" is repeated. The optional name is given as
        // the JSON spells it, not as goalType; when it is left out, goalType stays empty.
        static constexpr WireRules k_wire{.required = "*", .optional = "goal-type"};
        std::string goalType;
        std::vector<RuleModel> rules;
        DESCRIBE(DataModel, (), goalType, rules)
    } data;
    DESCRIBE(ComponentGoalsModel, (EventComponent), data)
};

struct ComponentRewardsModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "reward-v2";
    struct RulesModel : EventComponentData {
        // A rule without "goal-rel" is valid and leaves goalRel empty, so readers must expect a
        // rule that names no goal.
        static constexpr WireRules k_wire{.required = "*", .optional = "goal-rel"};
        std::string comparator, goalRel;
        DESCRIBE(RulesModel, (), comparator, goalRel)
    };
    struct CreditsModel : EventComponentData {
        std::string currency, creditType;
        // Has to be in the JSON like the rest; the 0 is only the value before reading.
        int quantity = 0;
        DESCRIBE(CreditsModel, (), currency, creditType, quantity)
    };
    struct DataModel : EventComponentData {
        std::vector<RulesModel> rules;
        std::vector<CreditsModel> credits;
        std::string type, rewardViewRel;
        DESCRIBE(DataModel, (), rules, credits, type, rewardViewRel)
    } data;
    DESCRIBE(ComponentRewardsModel, (EventComponent), data)
};

// --- whom the event is for

struct ComponentCriterionModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "criterion-v1";
    struct DataModel : EventComponentData {
        // Both are text, whatever the type, so a number has to be converted by whoever evaluates
        // the criterion.
        std::string type, value;
        DESCRIBE(DataModel, (), type, value)
    } data;
    DESCRIBE(ComponentCriterionModel, (EventComponent), data)
};

struct ComponentLevelGroupsModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "level-group-v1";
    struct DataModel : EventComponentData {
        std::vector<int> levels;
        DESCRIBE(DataModel, (), levels)
    } data;
    DESCRIBE(ComponentLevelGroupsModel, (EventComponent), data)
};

// --- what only types of events read, if they care

struct ComponentDistributionsModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "distribution-v2";
    struct DataModel : EventComponentData {
        // Null is allowed for this one name and leaves the optional empty, which readers can tell
        // from a limit of 0. It isn't listed as optional, unlike "goal-type" in a goal.
        static constexpr WireRules k_wire{.required = "*", .nullable = "max-items-per-level"};
        float chance = 0;
        std::optional<int> maxItemsPerLevel;
        std::string levelGroupRel, distributionViewRel;
        DESCRIBE(DataModel, (), chance, maxItemsPerLevel, levelGroupRel, distributionViewRel)
    } data;
    DESCRIBE(ComponentDistributionsModel, (EventComponent), data)
};

struct ComponentGameTasksModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "task-v1";
    struct DataModel : EventComponentData {
        // The task's value is text, while the reward's value below is a whole number.
        std::string taskId, taskValue;
        int rewardValue = 0;
        DESCRIBE(DataModel, (), taskId, taskValue, rewardValue)
    } data;
    DESCRIBE(ComponentGameTasksModel, (EventComponent), data)
};

struct ComponentItemDistributionsModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "item-distribution-v1";
    struct DataModel : EventComponentData {
        std::vector<std::string> distributions;
        std::string itemGroupRel;
        DESCRIBE(DataModel, (), distributions, itemGroupRel)
    } data;
    DESCRIBE(ComponentItemDistributionsModel, (EventComponent), data)
};

struct ComponentItemGroupsModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "item-group-v1";
    struct DataModel : EventComponentData {
        std::string viewRel;
        std::vector<std::string> gameplayItems;
        DESCRIBE(DataModel, (), viewRel, gameplayItems)
    } data;
    DESCRIBE(ComponentItemGroupsModel, (EventComponent), data)
};

struct ComponentLevelCriteriaGroupsModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "level-criteria-group-v1";
    struct DataModel : EventComponentData {
        std::vector<std::string> levelCriteriaRels;
        DESCRIBE(DataModel, (), levelCriteriaRels)
    } data;
    DESCRIBE(ComponentLevelCriteriaGroupsModel, (EventComponent), data)
};

struct ComponentLevelCriterionModel : EventComponent {
    // Same shape as "criterion-v1", but a kind of its own: the factory keeps one reading function
    // for each name, and an event can hold both.
    static constexpr const char* k_typeAndVersion = "level-criterion-v1";
    struct DataModel : EventComponentData {
        std::string type, value;
        DESCRIBE(DataModel, (), type, value)
    } data;
    DESCRIBE(ComponentLevelCriterionModel, (EventComponent), data)
};

struct ComponentTiersModel : EventComponent {
    static constexpr const char* k_typeAndVersion = "tier-v1";
    struct DataModel : EventComponentData {
        // All four must be written, even for a tier that has no neighbour on one side. The first
        // two differ in number: "tier-up-rankings" but "tier-down-ranking".
        std::string tierUpRankings, tierDownRanking, previousTier, nextTier;
        DESCRIBE(DataModel, (), tierUpRankings, tierDownRanking, previousTier, nextTier)
    } data;
    DESCRIBE(ComponentTiersModel, (EventComponent), data)
};

}  // namespace Velmora
