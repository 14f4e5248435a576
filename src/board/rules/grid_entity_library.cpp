/*
 * Loads the rules of each entity template from the GridEntityLibrary text resource and answers
 * which entities carry a given rule. LoadGridEntityDefinitions reads and checks the data, but
 * leaves the making of each rule to a function from its caller. BuildGridEntityRules passes one
 * that adds predicates and actions, while the editor's container passes one that leaves them out.
 * The finished table goes to GridEntityLibrary, which finds definitions by the number of the
 * template ID. The container's searches over entities all rest on GridEntityHasRule.
 */
#include "board/rules/grid_entity_library.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/model/grid_entity_model.h"
#include "board/rules/actions/grid_action_factory.h"
#include "board/rules/grid_action_predicates.h"
#include "core/utils/log_utils.h"

namespace Velmora::Grid {

GridEntityRuleDefinition::GridEntityRuleDefinition(std::vector<GridEntityRule> rules) : m_rules(std::move(rules)) {
    // The loop reads the member because the parameter has already been moved from. A template may
    // have several rules with the same ID; they share one mark in the set.
    for (const GridEntityRule& rule : m_rules) m_ruleIDs.set(static_cast<std::size_t>(rule.id));
}

// With several rules of this ID the first in data order wins; GetRulesByID gives them all. Both
// return pointers into m_rules, valid only while this definition stays in place.
const GridEntityRule* GridEntityRuleDefinition::GetRuleByID(GridEntityRuleID id) const {
    const auto found =
        std::find_if(m_rules.begin(), m_rules.end(), [id](const GridEntityRule& rule) { return rule.id == id; });
    return found == m_rules.end() ? nullptr : &*found;
}

std::vector<const GridEntityRule*> GridEntityRuleDefinition::GetRulesByID(GridEntityRuleID id) const {
    std::vector<const GridEntityRule*> rules;
    for (const GridEntityRule& rule : m_rules) {
        if (rule.id == id) rules.push_back(&rule);
    }
    return rules;
}

void GridEntityLibrary::SetGridEntityDefinitions(DefinitionTable definitions) {
    m_gridEntityDefinitions = std::move(definitions);
    // The index holds pointers into the member table, so it has to be rebuilt after the table is
    // replaced; the old pointers mean nothing by then.
    m_definitionsByNumber.clear();
    for (const auto& [templateID, definition] : m_gridEntityDefinitions) {
        // Numbers needn't arrive in order or without gaps. With three slots, number 7 grows the
        // index to eight, and the slots not filled by a template stay null.
        if (templateID.Number() >= m_definitionsByNumber.size()) m_definitionsByNumber.resize(templateID.Number() + 1);
        m_definitionsByNumber[templateID.Number()] = &definition;
    }
}

const GridEntityRuleDefinition* GridEntityLibrary::GetGridEntityDefinition(SharedText templateID) const {
    const std::uint32_t number = templateID.Number();
    // A number can lie past the end or fall into a gap, as with a text that names no template.
    // Both cases are logged and give null.
    if (number < m_definitionsByNumber.size() && m_definitionsByNumber[number]) return m_definitionsByNumber[number];
    LogUtils::ErrorLog(fmt::format("Failed to retrieve definition for entity with template ID {}", templateID));
    return nullptr;
}

GridEntityList IGridRuleContainer::GetEntitiesWithRule(GridEntityRuleID ruleID, const GridEntityList& entities) const {
    GridEntityList carriers;
    for (const GridEntity* entity : entities) {
        if (!GridEntityHasRule(*entity, ruleID)) continue;
        // The list passed in may name an entity more than once, so equal ones are kept only at
        // their first place: A, B, A becomes A, B. The overload that takes the model doesn't do
        // this.
        const bool isKnown =
            std::any_of(carriers.begin(), carriers.end(), [entity](const auto* other) { return *other == *entity; });
        if (!isKnown) carriers.push_back(entity);
    }
    return carriers;
}

GridEntityList IGridRuleContainer::GetEntitiesWithRule(GridEntityRuleID ruleID,
                                                       const GridEntityModel& entityModel) const {
    GridEntityList carriers;
    // When no one can have the rule, the walk over the whole board is skipped.
    if (!MayAnyoneHaveRule(ruleID)) return carriers;
    for (const GridEntity* entity : entityModel.GridEntities()) {
        if (GridEntityHasRule(*entity, ruleID)) carriers.push_back(entity);
    }
    return carriers;
}

const GridEntity* IGridRuleContainer::GetGridEntityAtIndexWithRule(const GridEntityModel& entityModel, GridIndex index,
                                                                   GridEntityRuleID ruleID) const {
    if (!MayAnyoneHaveRule(ruleID)) return nullptr;
    // If several entities on the cell carry the rule, the first in the model's order is returned.
    for (const GridEntity* entity : entityModel.EntitiesAt(index)) {
        if (GridEntityHasRule(*entity, ruleID)) return entity;
    }
    return nullptr;
}

EditorGridRuleContainer::EditorGridRuleContainer(const TextResourceLoader& resources) {
    m_gridEntityLibrary.SetGridEntityDefinitions(
        LoadGridEntityDefinitions(resources, [](const RawGridEntityRuleData& raw) {
            // The predicate stays null and the actions empty, so these rules can be asked about
            // but must not be run.
            return GridEntityRule{raw.id, nullptr, raw.predicateParams, {}, raw.priority, raw.spreadInfo};
        }));
}

bool EditorGridRuleContainer::GridEntityHasRule(const GridEntity& entity, GridEntityRuleID ruleID) const {
    return DoesGridEntityTemplateHaveRule(entity.GridEntityTemplateID(), ruleID);
}

bool EditorGridRuleContainer::DoesGridEntityTemplateHaveRule(SharedText templateID, GridEntityRuleID ruleID) const {
    const GridEntityRuleDefinition* definition = m_gridEntityLibrary.GetGridEntityDefinition(templateID);
    // An unknown template counts as having no rules, after the library has logged it.
    return definition && definition->HasRule(ruleID);
}

// Any fault in the data throws, so a caller gets either the complete table or none.
GridEntityLibrary::DefinitionTable LoadGridEntityDefinitions(
    const TextResourceLoader& resources, const std::function<GridEntityRule(const RawGridEntityRuleData&)>& buildRule) {
    constexpr const char* k_resource = "GridEntityLibrary";
    const auto text = resources(k_resource);
    if (!text) throw engine::DataError(fmt::format("{}: the text resource is missing", k_resource));

    GridEntityLibrary::DefinitionTable definitions;
    for (const auto& raw :
         engine::FromJson<std::vector<RawGridEntityDefinition>>(engine::ParseJson(*text, k_resource), k_resource)) {
        // The list has to be present but may be empty, which gives a template without rules.
        if (!raw.rules) throw engine::DataError(fmt::format("{}: \"{}\" lacks its \"rules\"", k_resource, raw.id));
        std::vector<GridEntityRule> rules;
        for (const RawGridEntityRuleData& rule : *raw.rules) {
            try {
                rules.push_back(buildRule(rule));
            } catch (const std::exception& exception) {
                // The function that builds a rule doesn't know the template, so its error is
                // thrown again with the template and the rule named.
                throw engine::DataError(fmt::format("{}: \"{}\", rule {}: {}", k_resource, raw.id,
                                                    engine::EnumName(rule.id), exception.what()));
            }
        }
        // A second entry with the same ID isn't inserted and is reported, so neither entry
        // silently wins.
        if (!definitions.emplace(raw.id, GridEntityRuleDefinition(std::move(rules))).second) {
            throw engine::DataError(fmt::format("{}: there are two templates \"{}\"", k_resource, raw.id));
        }
    }
    return definitions;
}

void BuildGridEntityRules(const TextResourceLoader& resources, GridEntityLibrary& library) {
    const auto buildRule = [](const RawGridEntityRuleData& raw) {
        GridEntityRule rule{raw.id,        FindRulePredicate(raw.predicate), raw.predicateParams, {}, raw.priority,
                            raw.spreadInfo};
        const auto addAction = [&](const RawDataWithType<GridEntityActionType>& entry) {
            // An action that can't be created is left out with a warning, and the rule itself
            // stays. None is skipped without a word.
            if (auto action = CreateGridAction(entry)) rule.actions.push_back(std::move(action));
            else if (entry.type != GridEntityActionType::None)
                LogUtils::WarningLog(fmt::format("GridEntityLibrary: the action {} of a rule {} does nothing",
                                                 engine::EnumName(entry.type), engine::EnumName(raw.id)));
        };
        // A single action takes precedence: if it is set, the list isn't read at all. It is passed
        // on with null for its data, so only entries of the list can bring their own.
        if (raw.action != GridEntityActionType::None) addAction({raw.action, nullptr});
        else std::for_each(raw.actions.begin(), raw.actions.end(), addAction);
        return rule;
    };
    // Loading finishes before the library is touched, so if it throws, the library keeps its
    // former definitions.
    library.SetGridEntityDefinitions(LoadGridEntityDefinitions(resources, buildRule));
}

}  // namespace Velmora::Grid
