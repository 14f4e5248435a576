/*
 * Keeps, for one board, an index of which entity carries which rule at the current step, and
 * prepares the models that depend on the step. OnStageAdvance makes the index anew from the
 * templates' rule sets; entities with DisablesRules then run their actions, and questions such as
 * AnyEntitiesWithRule read what is left. The NonCached methods ask the library by template
 * instead, so they don't see that a rule was switched off. Before the first step,
 * InitializeBoardTileRules fills the index with the board tiles alone.
 */
#include "board/rules/grid_rule_container.h"

#include <algorithm>

#include "board/resolution/grid_resolver.h"
#include "board/rules/match_tokens.h"
#include "board/rules/rule_runner.h"
#include "board/solvers/conveyor_model.h"
#include "board/solvers/gravity_model.h"
#include "board/solvers/gravity_solver.h"
#include "board/solvers/pattern_matcher.h"
#include "board/solvers/spawner_configuration_set_controller.h"

namespace Velmora::Grid {

// The services are copied as a bundle of references, so the objects behind them must outlive this
// container. The gravity model must not be null: OnStageAdvance and GravityModel() dereference it
// unchecked.
GridRuleContainer::GridRuleContainer(const GridRuleServices& services, std::shared_ptr<Grid::GravityModel> gravityModel,
                                     Grid::SpawnerConfigurationSetControllers spawnerConfigurationSetControllers)
    : m_services(services),
      m_gravityModel(std::move(gravityModel)),
      m_conveyorModel(std::make_unique<Grid::ConveyorModel>()),
      m_spawnerConfigurationSetControllers(std::move(spawnerConfigurationSetControllers)) {}

// Defined here because the header only declares ConveyorModel and GravitySolver, and their
// unique_ptr members need the complete types to delete them.
GridRuleContainer::~GridRuleContainer() = default;

// The new controllers get their StartNewStage with the next OnStageAdvance, not here.
void GridRuleContainer::SetSpawnerConfigurationSetControllers(Grid::SpawnerConfigurationSetControllers controllers) {
    m_spawnerConfigurationSetControllers = std::move(controllers);
}

// Counts distinct colours over all spawner sets, whichever property holds them. Items with red,
// blue and red again give 2.
int GridRuleContainer::GetNumberDistributedColouredTokens() const {
    std::set<std::string> colours;
    for (const auto& [name, spawnerSet] : m_spawnerConfigurationSetControllers) {
        for (const auto& [id, distributionSet] : spawnerSet->GridEntityDistributionSetControllers()) {
            for (const auto& item : distributionSet->ItemModels()) {
                for (const GridEntityData& entity : item->entities) {
                    for (const GridEntityPropertyData& property : entity.Properties()) {
                        if (MatchThree::MatchTokenUtils::IsKnownTokenColour(property.stringValue))
                            colours.insert(property.stringValue);
                    }
                }
            }
        }
    }
    return static_cast<int>(colours.size());
}

// Empties the sets of the listed ids but keeps the storage and m_firstID for the next step. This
// relies on every id with a rule being in m_indexedIDs; one left out would carry its old rules
// into the new index.
void GridRuleContainer::ClearIndex() {
    for (const NumericID id : m_indexedIDs) RulesOf(id).reset();
    m_indexedIDs.clear();
    m_everCarried.reset();
}

// Makes room for the id when needed, so the reference holds only until the next call that grows
// the vector. Merely reading should go through NumericIDHasRule, which doesn't grow it.
RuleSet& GridRuleContainer::RulesOf(NumericID id) {
    if (m_rulesByID.empty()) m_firstID = id.Value();
    // Ids may come in any order. If the first was 10 and now 7 comes, three empty sets go in
    // front, m_firstID becomes 7, and the set of 10 moves to position 3.
    if (id.Value() < m_firstID) {
        m_rulesByID.insert(m_rulesByID.begin(), m_firstID - id.Value(), RuleSet());
        m_firstID = id.Value();
    }
    const std::size_t position = id.Value() - m_firstID;
    if (position >= m_rulesByID.size()) m_rulesByID.resize(position + 1);
    return m_rulesByID[position];
}

void GridRuleContainer::InitializeBoardTileRules(const GridEntityModel& entityModel) {
    ClearIndex();
    for (const GridEntity* entity : entityModel.GridEntities()) {
        // The index has just been emptied, so the question must go to the template.
        if (GridEntityHasRuleNonCached(*entity, GridEntityRuleID::IsBoardTile)) {
            AddIndexEntityToRule(entity->ID(), GridEntityRuleID::IsBoardTile);
        }
    }
}

void GridRuleContainer::GenerateIndexedEntitiesByRule(GridResolver& resolver, const GridEntityModel& entityModel) {
    ClearIndex();
    for (const GridEntity* entity : entityModel.GridEntities()) {
        const GridEntityRuleDefinition* definition =
            GridEntityLibrary().GetGridEntityDefinition(entity->GridEntityTemplateID());
        if (!definition) continue;  // reported by the library; such an entity just stands there
        RulesOf(entity->ID()) = definition->RuleIDs();
        m_indexedIDs.push_back(entity->ID());
        m_everCarried |= definition->RuleIDs();
    }

    // The disablers start only when the index is complete, since rules that were indexed after
    // their actions would come back on.
    GridEntityList disablers = GetEntitiesWithRule(GridEntityRuleID::DisablesRules, entityModel);
    // Neither pointer is checked: at this point the index holds only rules that came from a
    // definition, so each disabler's template has one with this rule.
    const auto priority = [this](const GridEntity* entity) {
        const auto* definition = GridEntityLibrary().GetGridEntityDefinition(entity->GridEntityTemplateID());
        return definition->GetRuleByID(GridEntityRuleID::DisablesRules)->priority;
    };
    // Lower priorities act first; the stable sort keeps the model's order among equals.
    std::stable_sort(disablers.begin(), disablers.end(),
                     [&](const auto* a, const auto* b) { return priority(a) < priority(b); });
    for (const GridEntity* entity : disablers) {
        GridRuleUtils::TryInvokeActionsForRule(resolver, *entity, GridEntityRuleID::DisablesRules);
    }
}

void GridRuleContainer::OnStageAdvance(GridResolver& resolver) {
    // Made at the first step because the layout comes from the resolver, then kept for later
    // steps.
    if (!m_gravitySolver)
        m_gravitySolver = std::make_unique<Grid::GravitySolver>(*m_gravityModel, resolver.LayoutProvider());
    // Must come before the index is made: that runs the disablers' actions, and a later reset
    // would wipe any shared state they mark as processed.
    ResetSharedStateProcessed();
    for (const auto& [name, spawnerSet] : m_spawnerConfigurationSetControllers) spawnerSet->StartNewStage();
    GenerateIndexedEntitiesByRule(resolver, resolver.CurrentModel());
}

void GridRuleContainer::AddIndexEntityToRule(NumericID id, GridEntityRuleID ruleID) {
    RuleSet& rules = RulesOf(id);
    // An empty set may mean that the id isn't listed yet. An entity that lost all its rules can
    // thus be listed twice, which merely repeats work in ClearIndex and AnyEntitiesWithRule.
    if (rules.none()) m_indexedIDs.push_back(id);
    rules.set(static_cast<std::size_t>(ruleID));
    m_everCarried.set(static_cast<std::size_t>(ruleID));
}

// Leaves m_everCarried as it is, so that flag means "perhaps someone", not "someone".
void GridRuleContainer::RemoveIndexedEntitiesWithRules(const GridEntityList& entities,
                                                       const std::vector<GridEntityRuleID>& rules) {
    for (const GridEntity* entity : entities) {
        for (const GridEntityRuleID rule : rules) {
            // The test first keeps RulesOf from making room for ids that were never indexed.
            if (NumericIDHasRule(entity->ID(), rule)) RulesOf(entity->ID()).reset(static_cast<std::size_t>(rule));
        }
    }
}

// The flag can rule out a search but not replace it, as the last carrier may have lost the rule
// since.
bool GridRuleContainer::AnyEntitiesWithRule(GridEntityRuleID ruleID) const {
    return MayAnyoneHaveRule(ruleID) && std::any_of(m_indexedIDs.begin(), m_indexedIDs.end(),
                                                    [&](NumericID id) { return NumericIDHasRule(id, ruleID); });
}

// A template that the library doesn't have counts as having no rules.
bool GridRuleContainer::GridTemplateIDHasRuleNonCached(SharedText templateID, GridEntityRuleID rule) const {
    const GridEntityRuleDefinition* definition = GridEntityLibrary().GetGridEntityDefinition(templateID);
    return definition && definition->HasRule(rule);
}

// Looks at the removals of the current stage only, and compares ids rather than pointers.
bool GridRuleContainer::EntityIsBeingRemoved(const GridResolver& resolver, NumericID id) const {
    const auto& removed = resolver.CurrentResolutionStage().RemovedEntities();
    return std::any_of(removed.begin(), removed.end(), [id](const auto& record) { return record->entity->ID() == id; });
}

void GridRuleContainer::InvokeEntityContainers(GridResolver& resolver, const GridEntityModel& entityModel) {
    for (const GridEntity* entity : GetEntitiesWithRule(GridEntityRuleID::EntityContainer, entityModel)) {
        // Tested inside the loop because the list was made beforehand, and the action of one
        // container may remove another that is still to come.
        if (EntityIsBeingRemoved(resolver, entity->ID())) continue;
        GridRuleUtils::TryInvokeActionsForRule(resolver, *entity, GridEntityRuleID::EntityContainer);
    }
}

// The tapped entities belong to this board, but the boost data is shared, so the selection changes
// for all boards with the same services.
void GridRuleContainer::SelectBoost(std::string boostIdentifier) {
    m_selectedEntityIDs.clear();
    CurrentBoostData().SelectedBoostID = std::move(boostIdentifier);
}

const IGridAction* GridRuleContainer::GetGridActionForBoost(const std::string& inGameBoostID) const {
    return m_services.inGameBoostActions.Find(inGameBoostID);
}

}  // namespace Velmora::Grid
