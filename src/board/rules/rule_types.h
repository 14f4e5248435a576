#pragma once

#include <bitset>
#include <cstddef>
#include <cstdint>
#include <string>

#include "engine/base/describe.h"
#include "engine/base/ordered_map.h"

namespace Velmora::Grid {

// What a rule stands for: something that its entity can do or be, or the event on which the rule's actions run. These
// are the words that designers use in GridEntityLibrary.json.
enum class GridEntityRuleID : std::int32_t {
    // no effect as a rule; it is a word for selectors
    ApplyMultiDamage,
    // grows by itself after a player's move; its "spreadInfo" says how
    AutoSpread,
    // event: after a player's move, for what changes by itself
    AutoTransform,
    // goes off when told to: special tokens, at the latest when the level is won
    Activatable,
    // part of a belt; set up when the board begins
    AppliesConveyor,
    // gives its cells a direction to fall in; set up when the board begins
    AppliesGravity,
    // brings entities that are never seen; set up when the board begins
    AppliesLogicalEntity,
    // connects two cells for whatever falls; set up when the board begins
    AppliesTunnel,
    // stops blasts that go in a straight line; event: it was hit
    BlocksAOE,
    // nothing grows by itself into its cells
    BlocksAutoSpread,
    // nothing moves into its cells
    BlocksMove,
    // a wall: nothing moves between its two cells
    BlocksMoveBetweenGridIndices,
    // nothing is spread over its cells
    BlocksSpread,
    // a wall that growing things don't pass
    BlocksAutoSpreadBetweenGridIndices,
    // a match in its cell doesn't reach the neighbours
    BlocksAdjacentOnMatch,
    // stands in the way of others; hints and seekers weigh it less than a goal
    Blocker,
    // goes off when a boost sets it off
    BoostActivatable,
    // holds what shares its cell, and takes the hits meant for it
    Cage,
    // can sit in a cage; every cage asks for it
    Cageable,
    // may become a special token when moves are left over
    CanConvertToSpecial,
    // may be held by a container in its cell
    Containable,
    // counts for a goal when it is collected
    CollectableObjective,
    // lies hidden until everything over it is gone
    Coverable,
    // hides what lies under it
    Covering,
    // holds up the belt in its cell
    ConveyorBlocker,
    // lets things onto or off a belt
    ConveyorOpening,
    // where a belt ends
    ConveyorExit,
    // where a belt begins
    ConveyorEntrance,
    // may be turned into what a creator makes
    CreatorReplaceTarget,
    // can be hit
    Damageable,
    // takes rules from what shares its cells for a step; those with the lowest priority number first
    DisablesRules,
    // event: the player taps it twice
    DoubleTappable,
    // counts twice for its goal when something doubles it
    Doublable,
    // event: the player drags it
    Draggable,
    // reaches its goal by falling through an exit
    Droppable,
    // event: when the board begins and at each refill, for what holds others
    EntityContainer,
    // stands on the border of two cells instead of in one
    ExistsBetweenGridIndices,
    // falls when there is room below
    FallsWithGravity,
    // the hammer and the anchor can be used on it
    InGameBoostTargetable,
    // can be swapped freely; event: it was
    InGameBoostSwapTargetable,
    // event: marked as the first of a free swap
    InGameBoostSwapSelected,
    // no part of the board: nothing falls there
    IsBoardGap,
    // the floor: without it there is no cell
    IsBoardTile,
    // makes tokens of its own from others
    IsCreator,
    // collects matches of its colour until it is full
    IsCharger,
    // three of its colour in a row are a match
    Matchable,
    // rides on belts
    MoveWithConveyor,
    // event: a full charger empties itself
    OnDischarge,
    // event: hits have been dealt in this step; asked of everybody
    OnDamage,
    // event: a free swap has moved it
    OnFreeSwapped,
    // event: there was a match in this step; asked of everybody
    OnMatch,
    // event: something has moved; asked of everybody
    OnMove,
    // event: a step has changed the board, whether or not a goal has grown; asked of everybody
    OnObjectiveCollected,
    // event: something is about to move; asked of everybody
    OnBeforeMove,
    // event: the player has made a move; asked of everybody
    OnPlayerMove,
    // event: something was removed; asked of everybody
    OnRemove,
    // event: something was changed into something else; asked of everybody
    OnTransform,
    // event: something has grown; asked of everybody
    OnSpread,
    // sends out collectables and stays
    PermanentCollectableSpawner,
    // may become a boost that the player brought along
    PreGameBoostSelectable,
    // event: it is itself removed
    Removed,
    // goes when the level is won, so that nothing stands in the way of the feast
    RemoveOnLevelComplete,
    // takes part when the board is shuffled
    Shuffleable,
    // new tokens come from its cell
    SpawnsEntities,
    // can change places with a neighbour; event: a swap was tried
    Swappable,
    // event: the player taps it
    Tappable,
    // what clears a colour may pick it
    Targetable,
    // the floor under it is cleaned when it goes
    TileCollector,
    // a key; only tells designers, its actions do the work
    UnlockingToken,
    // a lock; only tells designers, its actions do the work
    TokenLock,
    // event: a cover has gone somewhere; asked of everybody
    OnUncovered,
    // worth a hit while something locks a goal
    MayUnlockObjectiveProgress,
    // a lock: rockets pass it over and look for its keys
    MayLockProgressObjective,
};
DESCRIBE_LONG_ENUM(GridEntityRuleID,
                   (ApplyMultiDamage, AutoSpread, AutoTransform, Activatable, AppliesConveyor, AppliesGravity,
                    AppliesLogicalEntity, AppliesTunnel, BlocksAOE, BlocksAutoSpread, BlocksMove,
                    BlocksMoveBetweenGridIndices, BlocksSpread, BlocksAutoSpreadBetweenGridIndices,
                    BlocksAdjacentOnMatch, Blocker, BoostActivatable, Cage, Cageable, CanConvertToSpecial, Containable,
                    CollectableObjective, Coverable, Covering, ConveyorBlocker, ConveyorOpening, ConveyorExit,
                    ConveyorEntrance, CreatorReplaceTarget, Damageable, DisablesRules, DoubleTappable, Doublable,
                    Draggable, Droppable, EntityContainer),
                   (ExistsBetweenGridIndices, FallsWithGravity, InGameBoostTargetable, InGameBoostSwapTargetable,
                    InGameBoostSwapSelected, IsBoardGap, IsBoardTile, IsCreator, IsCharger, Matchable, MoveWithConveyor,
                    OnDischarge, OnDamage, OnFreeSwapped, OnMatch, OnMove, OnObjectiveCollected, OnBeforeMove,
                    OnPlayerMove, OnRemove, OnTransform, OnSpread, PermanentCollectableSpawner, PreGameBoostSelectable,
                    Removed, RemoveOnLevelComplete, Shuffleable, SpawnsEntities, Swappable, Tappable, Targetable,
                    TileCollector, UnlockingToken, TokenLock, OnUncovered, MayUnlockObjectiveProgress,
                    MayLockProgressObjective))
inline constexpr std::size_t k_ruleCount = 73;
using RuleSet = std::bitset<k_ruleCount>;

// When a rule's actions run.
enum class GridEntityRulePredicateType : std::int32_t {
    // a cell next to it was hit
    AdjacentToDamage,
    // the same, and that was its last health
    AdjacentToDamageAndHealthWillReachZero,
    // there was a match next to it
    AdjacentToMatch,
    // a cell next to it was hit that holds no cage
    AdjacentToNonCagedDamage,
    // whenever its event happens
    Always,
    // the player's move has moved something
    AnyEntityMovementFromPlayerInput,
    // one of "templateID" has gone since the player's move
    AnyRemovedEntitiesOfType,
    // one of "templateID" has sent something out since the player's move
    AnySpawnedEntitiesFromType,
    // all of its cells were matched
    CompletelyIntersectsMatch,
    // nothing covers it any more
    DoesNotIntersectCoveringTiles,
    // its health is used up
    HasZeroORLessHealth,
    // it stays on the board in this step
    IfNotRemoved,
    // one of its cells was hit
    IntersectsDamagedCells,
    // something that can be doubled was hit in its cell, and a goal wants it
    IntersectsDamagedDoublableObjective,
    // one blow went through all of its cells
    IntersectsUnfilteredDamageFromSingleSource,
    // a collector has gone from its cells and nothing grew there
    IntersectsRemovedTileCollector,
    // something else has moved in its cells
    IntersectsMovedEntity,
    // something in its cells was replaced
    IntersectsReplacedEntities,
    // something has grown into its cells
    IntersectsSpreadedCells,
    // the level is in one of the states that its parameters name
    RequiresMatchGameState,
};
DESCRIBE_ENUM(GridEntityRulePredicateType, AdjacentToDamage, AdjacentToDamageAndHealthWillReachZero, AdjacentToMatch,
              AdjacentToNonCagedDamage, Always, AnyEntityMovementFromPlayerInput, AnyRemovedEntitiesOfType,
              AnySpawnedEntitiesFromType, CompletelyIntersectsMatch, DoesNotIntersectCoveringTiles, HasZeroORLessHealth,
              IfNotRemoved, IntersectsDamagedCells, IntersectsDamagedDoublableObjective,
              IntersectsUnfilteredDamageFromSingleSource, IntersectsRemovedTileCollector, IntersectsMovedEntity,
              IntersectsReplacedEntities, IntersectsSpreadedCells, RequiresMatchGameState)

// What a rule does. Self is the entity whose rule runs; "selector" says who else is meant (see selectors.h), and
// grid_action_factory.cpp which class does it.
enum class GridEntityActionType : std::int32_t {
    // nothing: the rule only says what its entity can do or be
    None,
    // remembers self as tapped
    AddToSelection,
    // self's cells are part of a belt
    ApplyConveyor,
    // self's cells let things fall in its direction
    ApplyGravity,
    // lays an entity that is never seen under self
    ApplyLogicalEntity,
    // what falls into self's first cell comes out of its last
    ApplyTunnel,
    // self leaves the board through an exit in its cell
    CanUseTokenExitRule,
    // a hit takes one piece out of self, the last hit self too
    ClaimOrRemoveCollectableHealth,
    // self counts for a goal, once in a step
    CollectProgressionObjective,
    // two special tokens become one that is more than both
    CombineWithAdjacent,
    // self shows what it holds
    CopyEntityViewToContainer,
    // a full creator turns tokens into its own
    CreatorSpawning,
    // a blast in the shape of an area pattern
    DamageArea,
    // doubles what was hit on self for every goal that wants it
    DuplicateAndClaimEntity,
    // hits the selected cells
    DamageCells,
    // passes a hit on to the cells next to it
    DamageCellsFromAdjacentDamage,
    // a match next to self hits it
    DamageCellsFromAdjacentMatch,
    // hits the selected entities wherever they are
    DamageEntities,
    // takes rules from the selected entities until the next step
    DisableRules,
    // swaps two neighbours without asking them
    ForSwapWithAdjacent,
    // the selected entities go along with whoever leaves their cells
    FollowEntityMovement,
    // hides what self holds
    HideContainedEntity,
    // sets the selected entities off
    InvokeActivate,
    // lets the moved entity decide about the swap
    InvokeSwap,
    // also hits what was hit already
    MultiDamageCells,
    // only shown: the selected entities play an animation
    PlayAnimation,
    // only shown: they shrink back from something
    PlayDirectionalReactionAnimation,
    // only shown: an effect at the selected cells
    PlayFX,
    // self gains one charge
    ReceiveCharge,
    // self loses one health, and goes with the last
    ReceiveDamage,
    // a wall is hit by what passes through both of its cells
    ReceiveUnfilteredDamageBetweenGridIndices,
    // all of a kind have one health between them
    ReceiveSharedDamage,
    // each of a group takes its own hits, but they go together
    ReceiveDamageCommonCollect,
    // takes the selected entities off the board
    RemoveEntities,
    // takes away what ApplyLogicalEntity has laid
    RemoveLogicalEntity,
    // shows what self holds
    ShowContainedEntity,
    // what grows in this way stands still for the rest of the move
    SkipSpread,
    // the selected spawners send out their collectables
    SpawnCollectionEntity,
    // self grows to where others move from it
    SpreadWithMove,
    // swaps two neighbours when either agrees
    SwapWithAdjacent,
    // changes the selected entities into something else
    TransformEntities,
    // self grows over the selected cells, or withdraws from them
    UpdateShape,
    // without effect
    PreGameBoostsSwap,
    // changes the selected entities; cages take a hit instead
    TransformOrDamageCellsIfCaged,
    // self takes over the colour of a neighbour that was hit
    TransformEntityFromAdjacentDamage,
    // without effect
    SendUnlockTokenToTokenLock,
    // without effect
    TokenLockReceiveUnlockToken,
    // without effect
    UnlockTokenLocks,
    // self travels to the first selected entity
    MoveEntityToOtherEntity,
    // self goes once nothing covers it any more
    RemoveUncoveredSpreadable,
    // puts an entity on each of those that are changed as a group
    SpawnEntityForTransformCollectionEntity,
};

DESCRIBE_ENUM(GridEntityActionType, None, AddToSelection, ApplyConveyor, ApplyGravity, ApplyLogicalEntity, ApplyTunnel,
              CanUseTokenExitRule, ClaimOrRemoveCollectableHealth, CollectProgressionObjective, CombineWithAdjacent,
              CopyEntityViewToContainer, CreatorSpawning, DamageArea, DuplicateAndClaimEntity, DamageCells,
              DamageCellsFromAdjacentDamage, DamageCellsFromAdjacentMatch, DamageEntities, DisableRules,
              ForSwapWithAdjacent, FollowEntityMovement, HideContainedEntity, InvokeActivate, InvokeSwap,
              MultiDamageCells, PlayAnimation, PlayDirectionalReactionAnimation, PlayFX, ReceiveCharge, ReceiveDamage,
              ReceiveUnfilteredDamageBetweenGridIndices, ReceiveSharedDamage, ReceiveDamageCommonCollect,
              RemoveEntities, RemoveLogicalEntity, ShowContainedEntity, SkipSpread, SpawnCollectionEntity,
              SpreadWithMove, SwapWithAdjacent, TransformEntities, UpdateShape, PreGameBoostsSwap,
              TransformOrDamageCellsIfCaged, TransformEntityFromAdjacentDamage, SendUnlockTokenToTokenLock,
              TokenLockReceiveUnlockToken, UnlockTokenLocks, MoveEntityToOtherEntity, RemoveUncoveredSpreadable,
              SpawnEntityForTransformCollectionEntity)

// The parameters of a rule's predicate.
class PredicateParams : public engine::OrderedMap<std::string, std::string> {};

}  // namespace Velmora::Grid
