#pragma once

#include <string>
#include <vector>

#include "board/rules/actions/grid_action.h"
#include "board/rules/damage.h"

// What damage does to whom it reached.
namespace Velmora::MatchThree {

// Self loses one health, and goes when none is left.
class GridActionReceiveDamage final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    bool forbidCollection = false;
    bool forbidOnRemoveAction = false;
    bool removeOnZeroHealth = true;
    Grid::GridRuleUtils::RequiredTemplateIDs requiredTemplateIDs;

    DESCRIBE(GridActionReceiveDamage, (), forbidCollection, forbidOnRemoveAction, removeOnZeroHealth,
             requiredTemplateIDs)
};

// All of the same template and CustomType have one health between them.
class GridActionReceiveSharedDamage final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionReceiveSharedDamage, ())
};

// Each of a group takes its own hits, but they go together when none has health left.
class GridActionReceiveDamageCommonCollect final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::string animationTriggerOnNoHealth;  // for hits on one that waits for the others
    Grid::GridRuleUtils::RequiredTemplateIDs requiredTemplateIDs;
    std::string syncType;  // "SyncAllRemoveToSameTime" or "RemoveWithLastDamageSource"

    DESCRIBE(GridActionReceiveDamageCommonCollect, (), animationTriggerOnNoHealth, requiredTemplateIDs, syncType)

private:
    Grid::GridEntityList FindGroup(const Grid::GridEntity& self, const Grid::GridEntityModel& model) const;
    void RemoveGroup(const Grid::GridEntity& self, const Grid::GridEntityList& others,
                     const Grid::EntityDamageData& source, Grid::GridResolutionStage& stage) const;
};

// Self gains one charge, up to its MaxCharge.
class GridActionReceiveCharge final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionReceiveCharge, ())
};

}  // namespace Velmora::MatchThree
