#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "board/model/grid_entity.h"
#include "board/model/shared_text.h"
#include "board/rules/rule_types.h"
#include "engine/base/json_mapping.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Grid {

class GridEntityModel;
class GridResolver;
class IGridAction;

// Finds a text resource by its name; none when there is none. The game gives its built-in resources, tests their own.
using TextResourceLoader = std::function<std::optional<std::string>(std::string_view name)>;

// A record of a type that is named beside it: an action with its settings, an objective with its quota.
template <class Type>
struct RawDataWithType {
    Type type{};
    engine::JsonValue data;

    DESCRIBE(RawDataWithType, (), type, data)
};

// A template that a spreading entity may spawn, and how it looks.
struct RawRuleVariations {
    SharedText templateID;
    std::int32_t variation = 0;

    DESCRIBE(RawRuleVariations, (), templateID, variation)
};

// How an entity spreads over the board, or which spreading it stops.
struct RawSpreadInfo {
    SharedText spreadType;
    std::vector<SharedText> blockedSpreadTypes;
    bool isLinked = false;
    std::vector<RawRuleVariations> variations;
    engine::OrderedMap<std::string, std::int32_t> templateIDPriority;
    std::vector<std::string> targetRules;

    DESCRIBE(RawSpreadInfo, (), spreadType, blockedSpreadTypes, isLinked, variations, templateIDPriority, targetRules)
};

// One rule as the library file has it.
struct RawGridEntityRuleData {
    GridEntityRuleID id = GridEntityRuleID::ApplyMultiDamage;
    GridEntityRulePredicateType predicate = GridEntityRulePredicateType::IfNotRemoved;
    GridEntityActionType action = GridEntityActionType::None;
    std::int32_t priority = 0;
    std::vector<RawDataWithType<GridEntityActionType>> actions;
    std::shared_ptr<RawSpreadInfo> spreadInfo;
    std::shared_ptr<PredicateParams> predicateParams;

    DESCRIBE(RawGridEntityRuleData, (), id, predicate, action, priority, actions, spreadInfo, predicateParams)
};

struct RawGridEntityDefinition {
    SharedText id;
    std::optional<std::vector<RawGridEntityRuleData>> rules;

    DESCRIBE(RawGridEntityDefinition, (), id, rules)
};

// Decides whether a rule's actions run for an entity.
using GridActionRulePredicate = bool (*)(const GridEntity& self, GridResolver& resolver, const PredicateParams* params);

// One thing that a template's entities can do.
struct GridEntityRule {
    GridEntityRuleID id{};
    GridActionRulePredicate predicate = nullptr;
    std::shared_ptr<const PredicateParams> predicateParams;
    std::vector<std::shared_ptr<IGridAction>> actions;
    // Orders the entities that switch off others' rules.
    std::int32_t priority = 0;
    std::shared_ptr<const RawSpreadInfo> spreadInfo;
};

// Everything that a template's entities can do, in the order of the file.
class GridEntityRuleDefinition {
public:
    GridEntityRuleDefinition() = default;
    explicit GridEntityRuleDefinition(std::vector<GridEntityRule> rules);

    const std::vector<GridEntityRule>& Rules() const { return m_rules; }
    // The first rule with this id, or none.
    const GridEntityRule* GetRuleByID(GridEntityRuleID id) const;
    bool HasRule(GridEntityRuleID id) const { return m_ruleIDs.test(static_cast<std::size_t>(id)); }
    std::vector<const GridEntityRule*> GetRulesByID(GridEntityRuleID id) const;
    const RuleSet& RuleIDs() const { return m_ruleIDs; }

private:
    std::vector<GridEntityRule> m_rules;
    RuleSet m_ruleIDs;
};

// The rules of all templates. The match scene has one library for all its boards.
class GridEntityLibrary {
public:
    using DefinitionTable = engine::OrderedMap<SharedText, GridEntityRuleDefinition>;

    const DefinitionTable& Definitions() const { return m_gridEntityDefinitions; }
    void SetGridEntityDefinitions(DefinitionTable definitions);
    // None, with an error in the log, for a template that the library doesn't have.
    const GridEntityRuleDefinition* GetGridEntityDefinition(SharedText templateID) const;

private:
    DefinitionTable m_gridEntityDefinitions;
    // By the number of the template's text; every step of a board looks up every entity.
    std::vector<const GridEntityRuleDefinition*> m_definitionsByNumber;
};

// Who carries which rule: asked by code that also runs in the level editor.
class IGridRuleContainer {
public:
    virtual ~IGridRuleContainer() = default;
    virtual bool GridEntityHasRule(const GridEntity& entity, GridEntityRuleID ruleID) const = 0;

    // In the order given, each entity once.
    GridEntityList GetEntitiesWithRule(GridEntityRuleID ruleID, const GridEntityList& entities) const;
    GridEntityList GetEntitiesWithRule(GridEntityRuleID ruleID, const GridEntityModel& entityModel) const;
    // The first in the cell's order, or none.
    const GridEntity* GetGridEntityAtIndexWithRule(const GridEntityModel& entityModel, GridIndex index,
                                                   GridEntityRuleID ruleID) const;

protected:
    // Spares a walk over the board when it is known that nobody does.
    virtual bool MayAnyoneHaveRule(GridEntityRuleID) const { return true; }
};

// The level editor's view of the rules: what templates can do, without predicates and actions.
class EditorGridRuleContainer final : public IGridRuleContainer {
public:
    explicit EditorGridRuleContainer(const TextResourceLoader& resources);

    bool GridEntityHasRule(const GridEntity& entity, GridEntityRuleID ruleID) const override;
    bool DoesGridEntityTemplateHaveRule(SharedText templateID, GridEntityRuleID ruleID) const;
    const GridEntityLibrary& Library() const { return m_gridEntityLibrary; }

private:
    GridEntityLibrary m_gridEntityLibrary;
};

// Reads the text resource "GridEntityLibrary". Throws when it is missing or broken: no board works without rules.
GridEntityLibrary::DefinitionTable LoadGridEntityDefinitions(
    const TextResourceLoader& resources, const std::function<GridEntityRule(const RawGridEntityRuleData&)>& buildRule);

// Fills the library with all rules, their tests and actions. Throws like the above, and leaves the library as it was.
void BuildGridEntityRules(const TextResourceLoader& resources, GridEntityLibrary& library);

}  // namespace Velmora::Grid

namespace Velmora::MatchThree {
using MatchGameGridEntityLibrary = Grid::GridEntityLibrary;
}  // namespace Velmora::MatchThree
