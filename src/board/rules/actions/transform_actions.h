#pragma once

#include <optional>
#include <string>
#include <vector>

#include "board/rules/actions/action_targets.h"
#include "board/rules/actions/grid_action.h"
#include "board/rules/damage.h"
#include "board/rules/transform_behavior.h"

// Create entities, change them into others, and let spreading ones grow or go.
namespace Velmora::MatchThree {

using ReplaceEntityAnimation = Grid::EntityTransformedData::ReplaceEntityAnimation;

// A charged creator empties itself and turns tokens into its own.
class GridActionCreatorSpawning final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionCreatorSpawning, ())
};

// Puts an entity on each of those that this step transforms as a group, by the template that they had.
class GridActionSpawnEntityForTransformCollectionEntity final : public Grid::IGridAction {
public:
    struct TemplateIDPair {
        Grid::SharedText transformedCollectionEntityTemplateIDToReplace;
        Grid::SharedText spawnedEntityTemplateID;

        DESCRIBE(TemplateIDPair, (), transformedCollectionEntityTemplateIDToReplace, spawnedEntityTemplateID)
    };
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::vector<TemplateIDPair> transformedCollectionEntityTemplateIDsToTospawnedEntityTemplateIDs;

    DESCRIBE(GridActionSpawnEntityForTransformCollectionEntity, (),
             transformedCollectionEntityTemplateIDsToTospawnedEntityTemplateIDs)
};

// Self takes over the colour of a neighbour that was hit.
class GridActionTransformCellsFromAdjacentDamage final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::GridRuleUtils::RequiredTemplateIDs requiredTemplateIDs;
    ReplaceEntityAnimation replaceEntityAnimation = ReplaceEntityAnimation::DestroyAndSpawn;

    DESCRIBE(GridActionTransformCellsFromAdjacentDamage, (), requiredTemplateIDs, replaceEntityAnimation)
};

// Self grows to where entities of these templates move from it.
class GridActionSpreadWithMove final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string selector;
    std::vector<Grid::SharedText> requiredTemplateIDs;

    DESCRIBE(GridActionSpreadWithMove, (), selector, requiredTemplateIDs)
};

// What spreads in this way stands still for the rest of the move.
class GridActionSkipSpread final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::SharedText spreadType;

    DESCRIBE(GridActionSkipSpread, (), spreadType)
};

// Self goes once nothing covers it any more.
class GridActionRemoveUncoveredSpreadable final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::SharedText coveringTemplateID;

    DESCRIBE(GridActionRemoveUncoveredSpreadable, (), coveringTemplateID)
};

// Self grows over the selected cells ("AddCells") or withdraws from them ("RemoveCells").
class GridActionUpdateShape final : public Grid::IGridAction, public SelectedTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::SharedText requiredTemplateID;  // only cells with an entity of this template, if given
    std::string operation;

    DESCRIBE(GridActionUpdateShape, (SelectedTargets), requiredTemplateID, operation)
};

// What transforms have in common: into what, and how that is shown.
struct TransformSettings : FilteredTargets {
    Grid::GridLoader::RawGridEntityData targetEntityData;
    Grid::RawDataWithType<TransformBehaviorType> transformBehavior;
    ReplaceEntityAnimation replaceEntityAnimation = ReplaceEntityAnimation::DestroyAndSpawn;

    // None when the target is that already, or there is nothing to turn it into.
    std::shared_ptr<Grid::EntityTransformedData> TryTransform(const Grid::GridEntity& target,
                                                              const Grid::GridEntity& self,
                                                              Grid::GridResolver& resolver,
                                                              const Grid::GridLoader::RawGridEntityData* mask) const;
    // Reads the options of a random transform once, when the rules are read.
    void AfterRead();

    std::vector<TransformRandomOption> randomOptions;

    DESCRIBE(TransformSettings, (FilteredTargets), targetEntityData, transformBehavior, replaceEntityAnimation)
};

// Changes the selected entities into something else, shown as one group.
class GridActionTransformEntities final : public Grid::IGridAction, public TransformSettings {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::optional<Grid::GridLoader::RawGridEntityData> targetPropertyMaskEntityData;

    DESCRIBE(GridActionTransformEntities, (TransformSettings), targetPropertyMaskEntityData)
};

// The same, but cages take a hit in place of what they hold.
class GridActionTransformOrDamageCellsIfCaged final : public Grid::IGridAction, public TransformSettings {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string damageSourceSelector;
    Grid::GridDamageType damageType = Grid::GridDamageType::AreaEffect;

    DESCRIBE(GridActionTransformOrDamageCellsIfCaged, (TransformSettings), damageSourceSelector, damageType)
};

}  // namespace Velmora::MatchThree
