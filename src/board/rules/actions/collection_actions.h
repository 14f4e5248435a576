#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "board/rules/actions/action_targets.h"
#include "board/rules/actions/grid_action.h"

// Take entities off the board and turn them into progress.
namespace Velmora::MatchThree {

// A damaged collectable gives up one of its pieces, and goes with the last.
class GridActionClaimOrRemoveCollectableHealth final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::int32_t collectCount = 0;
    std::int32_t collectLimit = 0;  // how often in one step; 0 means once

    DESCRIBE(GridActionClaimOrRemoveCollectableHealth, (), collectCount, collectLimit)
};

// Self counts for a progression objective, once in a step.
class GridActionCollectProgressionObjective final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionCollectProgressionObjective, ())
};

// Doubles the damaged entity on self for every objective that wants it, and removes it.
class GridActionDuplicateAndClaimEntity final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    Grid::GridEntityRuleID mustHaveRule{};
    std::vector<Grid::SharedText> whenNotIntersecting;  // templates that keep it from happening
    std::int32_t duplicateAmount = 0;
    std::string cascadeAudioSetKey;

    DESCRIBE(GridActionDuplicateAndClaimEntity, (), mustHaveRule, whenNotIntersecting, duplicateAmount,
             cascadeAudioSetKey)

private:
    const Grid::GridEntity* FindEntityToDouble(const Grid::GridEntity& self, const Grid::GridResolver& resolver) const;
};

// The selected spawners send out their collectables.
class GridActionPermanentCollectableTriggerSpawn final : public Grid::IGridAction, public SelectedTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    std::int32_t spawnCount = 0;
    std::int32_t spawnLimit = 0;  // how often in one step; 0 means once

    DESCRIBE(GridActionPermanentCollectableTriggerSpawn, (SelectedTargets), spawnCount, spawnLimit)
};

class GridActionRemoveEntities final : public Grid::IGridAction, public SelectedTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    bool forbidCollection = false;
    bool forbidOnRemoveAction = false;
    bool removeFromSync = false;
    bool syncWithRemovedEntity = false;  // shown together with the removal that the source selector names
    std::string sourceSelector;

    DESCRIBE(GridActionRemoveEntities, (SelectedTargets), forbidCollection, forbidOnRemoveAction, removeFromSync,
             syncWithRemovedEntity, sourceSelector)
};

}  // namespace Velmora::MatchThree
