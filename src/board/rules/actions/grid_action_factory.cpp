/*
 * Turns an entry of the rule library into a ready action object. CreateGridAction picks the
 * concrete class from the entry's type; Create makes that object, fills it from the entry's JSON
 * and hands it back as the plain interface. Nothing is kept between calls, so two entries of the
 * same type yield two objects, each with its own settings. The caller gets null for a type that
 * has no action here, and an exception when the settings can't be read.
 */
#include "board/rules/actions/grid_action_factory.h"

#include <fmt/format.h>

#include "board/rules/actions/collection_actions.h"
#include "board/rules/actions/damage_actions.h"
#include "board/rules/actions/damage_receiving_actions.h"
#include "board/rules/actions/presentation_actions.h"
#include "board/rules/actions/setup_actions.h"
#include "board/rules/actions/swap_actions.h"
#include "board/rules/actions/transform_actions.h"

namespace Velmora::Grid {

namespace {

// Action must be default constructible and derive from IGridAction. The reader gets the concrete
// object because the interface has no settings to fill; the conversion to the base pointer happens
// only at the return.
template <class Action>
std::shared_ptr<IGridAction> Create(const RawDataWithType<GridEntityActionType>& entry) {
    auto action = std::make_shared<Action>();
    // Null data leaves the action with the defaults of its class: GridActionFollowEntityMovement
    // then keeps the selector "Self", and GridActionDisableRules the "Intersecting" that its
    // constructor sets.
    if (!entry.data.is_null()) {
        // The label carries the type, so problems in a PlayFX entry come up under "action PlayFX".
        // Throwing here keeps a half-filled action from reaching the rules.
        engine::JsonReader(fmt::format("action {}", engine::EnumName(entry.type)))
            .Read(*action, entry.data)
            .ThrowProblems();
    }
    return action;
}

}  // namespace

std::shared_ptr<IGridAction> CreateGridAction(const RawDataWithType<GridEntityActionType>& entry) {
    using namespace MatchThree;
    // There is no default label, so a compiler that checks switches can point out an enumerator
    // without a case. A new action needs its enumerator, a case here and the header of its class
    // among the includes.
    switch (entry.type) {
        using enum GridEntityActionType;
        case AddToSelection: return Create<GridActionAddToSelection>(entry);
        case ApplyConveyor: return Create<GridActionApplyConveyor>(entry);
        case ApplyGravity: return Create<GridActionApplyGravity>(entry);
        case ApplyLogicalEntity: return Create<GridActionApplyLogicalEntitiy>(entry);
        case ApplyTunnel: return Create<GridActionApplyTunnel>(entry);
        case CanUseTokenExitRule: return Create<GridActionCanUseTokenExitRule>(entry);
        case ClaimOrRemoveCollectableHealth: return Create<GridActionClaimOrRemoveCollectableHealth>(entry);
        case CollectProgressionObjective: return Create<GridActionCollectProgressionObjective>(entry);
        case CombineWithAdjacent: return Create<GridActionCombineWithAdjacent>(entry);
        case CopyEntityViewToContainer: return Create<GridActionCopyEntityViewToContainer>(entry);
        case CreatorSpawning: return Create<GridActionCreatorSpawning>(entry);
        case DamageArea: return Create<GridActionDamageArea>(entry);
        case DuplicateAndClaimEntity: return Create<GridActionDuplicateAndClaimEntity>(entry);
        case DamageCells: return Create<GridActionDamageCells>(entry);
        case DamageCellsFromAdjacentDamage: return Create<GridActionDamageCellsFromAdjacentDamage>(entry);
        case DamageCellsFromAdjacentMatch: return Create<GridActionDamageCellsFromAdjacentMatch>(entry);
        case DamageEntities: return Create<GridActionDamageEntities>(entry);
        case DisableRules: return Create<GridActionDisableRules>(entry);
        // The enumerator and its class differ by more than the prefix here, as they do for
        // RemoveLogicalEntity, SpawnCollectionEntity and TransformEntityFromAdjacentDamage. Go by
        // this table, not by the name, to find the class behind a type.
        case ForSwapWithAdjacent: return Create<GridActionForceSwapWithAdjacent>(entry);
        case FollowEntityMovement: return Create<GridActionFollowEntityMovement>(entry);
        case HideContainedEntity: return Create<GridActionHideContainedEntity>(entry);
        case InvokeActivate: return Create<GridActionInvokeActivate>(entry);
        case InvokeSwap: return Create<GridActionInvokeSwap>(entry);
        case MultiDamageCells: return Create<GridActionMultiDamageCells>(entry);
        case PlayAnimation: return Create<GridActionPlayAnimation>(entry);
        case PlayDirectionalReactionAnimation: return Create<GridActionPlayDirectionalReactionAnimation>(entry);
        case PlayFX: return Create<GridActionPlayFX>(entry);
        case ReceiveCharge: return Create<GridActionReceiveCharge>(entry);
        case ReceiveDamage: return Create<GridActionReceiveDamage>(entry);
        case ReceiveUnfilteredDamageBetweenGridIndices: return Create<RecieveUnfilteredDamageBetweenGridIndices>(entry);
        case ReceiveSharedDamage: return Create<GridActionReceiveSharedDamage>(entry);
        case ReceiveDamageCommonCollect: return Create<GridActionReceiveDamageCommonCollect>(entry);
        case RemoveEntities: return Create<GridActionRemoveEntities>(entry);
        case RemoveLogicalEntity: return Create<GridActionLogicalEntitiy>(entry);
        case ShowContainedEntity: return Create<GridActionShowContainedEntity>(entry);
        case SkipSpread: return Create<GridActionSkipSpread>(entry);
        case SpawnCollectionEntity: return Create<GridActionPermanentCollectableTriggerSpawn>(entry);
        case SpreadWithMove: return Create<GridActionSpreadWithMove>(entry);
        case SwapWithAdjacent: return Create<GridActionSwapWithAdjacent>(entry);
        case TransformEntities: return Create<GridActionTransformEntities>(entry);
        case UpdateShape: return Create<GridActionUpdateShape>(entry);
        case TransformOrDamageCellsIfCaged: return Create<GridActionTransformOrDamageCellsIfCaged>(entry);
        case TransformEntityFromAdjacentDamage: return Create<GridActionTransformCellsFromAdjacentDamage>(entry);
        case MoveEntityToOtherEntity: return Create<GridActionMoveEntityToOtherEntity>(entry);
        case RemoveUncoveredSpreadable: return Create<GridActionRemoveUncoveredSpreadable>(entry);
        case SpawnEntityForTransformCollectionEntity:
            return Create<GridActionSpawnEntityForTransformCollectionEntity>(entry);
        // These types are accepted but make no action. They give null instead of throwing, so a
        // caller has to check the pointer before it invokes it.
        case None:
        case PreGameBoostsSwap:
        case SendUnlockTokenToTokenLock:
        case TokenLockReceiveUnlockToken:
        case UnlockTokenLocks: return nullptr;
    }
    // Reached only by a value that no case lists, such as a number cast to the enum; it is treated
    // like a type without an action.
    return nullptr;
}

}  // namespace Velmora::Grid
