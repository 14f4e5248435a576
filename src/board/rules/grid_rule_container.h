#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <set>
#include <string>
#include <unordered_set>
#include <vector>

#include "board/resolution/entity_charge_model.h"
#include "board/resolution/entity_damage_model.h"
#include "board/rules/area_pattern_data.h"
#include "board/rules/boost_data.h"
#include "board/rules/grid_entity_library.h"
#include "board/rules/special_tokens.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Grid {

class ConveyorModel;
class GravityModel;
class GravitySolver;
class GridPatternData;
class GridPatternMovesData;
class PatternMatchSolver;
class SpawnerConfigurationSetController;

using SpawnerConfigurationSetControllers =
    engine::OrderedMap<SharedText, std::shared_ptr<SpawnerConfigurationSetController>>;

// What the boards of a scene share.
struct GridRuleServices {
    const AreaPatternData& areaPatternData;
    GridEntityLibrary& gridEntityLibrary;
    const GridPatternData& matchPatternData;
    const GridPatternMovesData& lookAheadMatchPatternMovesData;
    const MatchThree::SpecialTokenCombinationData& specialTokenCombinationData;
    const MatchThree::SpecialTokenSpawnData& specialTokenSpawnData;
    const MatchThree::InGameBoostActions& inGameBoostActions;
    MatchThree::InGameBoostData& inGameBoostData;
};

// The rules of one board in play: who carries which rule at this step, and the models that the rules work on.
// An entity carries a rule when its template lists it and no rule of this step has switched it off.
class GridRuleContainer final : public IGridRuleContainer {
public:
    GridRuleContainer(const GridRuleServices& services, std::shared_ptr<Grid::GravityModel> gravityModel,
                      SpawnerConfigurationSetControllers spawnerConfigurationSetControllers);
    ~GridRuleContainer() override;

    const Grid::AreaPatternData& AreaPatternData() const { return m_services.areaPatternData; }
    const Grid::GridEntityLibrary& GridEntityLibrary() const { return m_services.gridEntityLibrary; }
    const GridPatternData& MatchPatternData() const { return m_services.matchPatternData; }
    const GridPatternMovesData& LookAheadMatchPatternMovesData() const {
        return m_services.lookAheadMatchPatternMovesData;
    }
    const MatchThree::SpecialTokenCombinationData& SpecialTokenCombinationData() const {
        return m_services.specialTokenCombinationData;
    }
    const MatchThree::SpecialTokenSpawnData& SpecialTokenSpawnData() const { return m_services.specialTokenSpawnData; }
    MatchThree::InGameBoostData& CurrentBoostData() const { return m_services.inGameBoostData; }

    Grid::EntityDamageModel& EntityDamageModel() { return m_entityDamageModel; }
    MatchThree::EntityChargeModel& EntityChargeModel() { return m_entityChargeModel; }
    Grid::GravityModel& GravityModel() const { return *m_gravityModel; }
    Grid::ConveyorModel& ConveyorModel() const { return *m_conveyorModel; }
    // None before the first step.
    Grid::GravitySolver* GravitySolver() const { return m_gravitySolver.get(); }
    // That of the last match step, or none.
    Grid::PatternMatchSolver* PatternMatchSolver() const { return m_patternMatchSolver.get(); }
    void SetPatternMatchSolver(std::shared_ptr<Grid::PatternMatchSolver> solver) {
        m_patternMatchSolver = std::move(solver);
    }

    // The board's spawner sets by name. Spawners use the first.
    const Grid::SpawnerConfigurationSetControllers& SpawnerConfigurationSetControllers() const {
        return m_spawnerConfigurationSetControllers;
    }
    void SetSpawnerConfigurationSetControllers(Grid::SpawnerConfigurationSetControllers controllers);
    // How many colours the spawners can produce.
    int GetNumberDistributedColouredTokens() const;

    // The entities that the player has tapped, in that order; a swap by taps reads the last two.
    std::vector<NumericID>& SelectedEntityIDs() { return m_selectedEntityIDs; }
    // Set while a free swap waits for its second tap.
    bool HasSelectionEntities = false;

    // Only marks the floor, so that gaps can be filled before the first step.
    void InitializeBoardTileRules(const GridEntityModel& entityModel);
    // Makes the index of who carries which rule anew, and lets those who switch off rules do so.
    void GenerateIndexedEntitiesByRule(GridResolver& resolver, const GridEntityModel& entityModel);
    // Prepares for the resolver's new step.
    void OnStageAdvance(GridResolver& resolver);
    void AddIndexEntityToRule(NumericID id, GridEntityRuleID ruleID);
    void RemoveIndexedEntitiesWithRules(const GridEntityList& entities, const std::vector<GridEntityRuleID>& rules);

    bool GridEntityHasRule(const GridEntity& entity, GridEntityRuleID ruleID) const override {
        return NumericIDHasRule(entity.ID(), ruleID);
    }
    bool NumericIDHasRule(NumericID id, GridEntityRuleID ruleID) const {
        const std::size_t position = id.Value() - m_firstID;
        return position < m_rulesByID.size() && m_rulesByID[position].test(static_cast<std::size_t>(ruleID));
    }
    bool AnyEntitiesWithRule(GridEntityRuleID ruleID) const;
    // By the template alone: also for entities that are not on the board.
    bool GridEntityHasRuleNonCached(const GridEntity& entity, GridEntityRuleID rule) const {
        return GridTemplateIDHasRuleNonCached(entity.GridEntityTemplateID(), rule);
    }
    bool GridTemplateIDHasRuleNonCached(SharedText templateID, GridEntityRuleID rule) const;

    bool EntityIsBeingRemoved(const GridResolver& resolver, NumericID id) const;
    void InvokeEntityContainers(GridResolver& resolver, const GridEntityModel& entityModel);

    // Groups that lose health together do so once for each step.
    bool IsSharedStateProcessed(SharedText type) const { return m_sharedStatesProcessed.contains(type); }
    void SetSharedStateProcessed(SharedText type) { m_sharedStatesProcessed.insert(type); }
    void ResetSharedStateProcessed() { m_sharedStatesProcessed.clear(); }

    // An empty id deselects. Either way the tapped entities are forgotten.
    void SelectBoost(std::string boostIdentifier);
    void MarkBoostAsUnlimited(const std::string& boostIdentifier) { m_unlimitedBoosts.insert(boostIdentifier); }
    bool IsBoostUnlimited(const std::string& boostID) const { return m_unlimitedBoosts.contains(boostID); }
    // None for a boost that has no action on the board.
    const IGridAction* GetGridActionForBoost(const std::string& inGameBoostID) const;

private:
    bool MayAnyoneHaveRule(GridEntityRuleID ruleID) const override {
        return m_everCarried.test(static_cast<std::size_t>(ruleID));
    }
    void ClearIndex();
    RuleSet& RulesOf(NumericID id);

    GridRuleServices m_services;
    std::shared_ptr<Grid::GravityModel> m_gravityModel;
    std::unique_ptr<Grid::ConveyorModel> m_conveyorModel;
    Grid::SpawnerConfigurationSetControllers m_spawnerConfigurationSetControllers;
    Grid::EntityDamageModel m_entityDamageModel;
    MatchThree::EntityChargeModel m_entityChargeModel;
    std::unique_ptr<Grid::GravitySolver> m_gravitySolver;
    std::shared_ptr<Grid::PatternMatchSolver> m_patternMatchSolver;

    std::vector<NumericID> m_selectedEntityIDs;
    std::set<std::string> m_unlimitedBoosts;
    std::unordered_set<SharedText> m_sharedStatesProcessed;

    // The rules of each indexed entity, from the lowest id on.
    std::vector<RuleSet> m_rulesByID;
    std::vector<NumericID> m_indexedIDs;
    std::uint32_t m_firstID = 0;
    RuleSet m_everCarried;  // by anyone since the index was made
};

}  // namespace Velmora::Grid
