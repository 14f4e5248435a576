/*
 * Decides whether the player's swap happens and files what follows from it. GridActionInvokeSwap
 * fetches the swapped pair and fires the Swappable rules of the moved entity a;
 * GridActionSwapWithAdjacent, run by such a rule, weighs the criteria of both sides and then fires
 * the same rules on b. Forced swaps and combinations start from the same pair but skip those
 * criteria. Swaps report back through the player action result and the two input flags of the
 * current stage, which must agree with each other.
 */
#include "board/rules/actions/swap_actions.h"

#include <algorithm>

#include <fmt/format.h>

#include "board/rules/grid_utils.h"
#include "board/rules/rule_runner.h"
#include "core/utils/log_utils.h"

namespace Velmora::MatchThree {

using namespace Grid;
using GridRuleUtils::Movements;
using GridRuleUtils::SwappedEntities;
using enum GridEntityRuleID;

namespace {

// The moved entity first; there may be nobody to take its place.
Movements MakeMovements(const SwappedEntities& swapped) {
    // The two offsets are opposite, so when a goes one cell to the right, b goes one to the left
    // and they trade places. The causes differ, so that code that filters by cause can tell the
    // dragged entity from the displaced one.
    Movements movements{
        std::make_shared<EntityMovementData>(swapped.a, swapped.offset, EntityMovementCause::PlayerInput)};
    if (swapped.b) {
        movements.push_back(
            std::make_shared<EntityMovementData>(swapped.b, -swapped.offset, EntityMovementCause::DisplacedByInput));
    }
    return movements;
}

void FileSwap(GridResolver& resolver, const Movements& movements) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    stage.AddResolutionActions(movements);
    resolver.SetPlayerActionResult(PlayerInputResult::SuccessRegular);
    // The stage may carry a refused attempt from before. Success clears it, so attempted and
    // successful are never both left set here.
    stage.AttemptedPlayerInput = false;
    stage.SuccessfulPlayerInput = true;
}

}  // namespace

void GridActionAddToSelection::Invoke(const GridEntity& self, GridResolver& resolver) const {
    std::vector<NumericID>& selected = resolver.RuleContainer().SelectedEntityIDs();
    // Keeps each ID once, in the order of the first taps; selecting an entity again changes
    // nothing.
    if (std::find(selected.begin(), selected.end(), self.ID()) == selected.end()) selected.push_back(self.ID());
}

void GridActionInvokeActivate::Invoke(const GridEntity& self, GridResolver& resolver) const {
    EntitiesWithIndices targets;
    GridRuleUtils::TryGetGridEntityListFromSelector(resolver, Targets(), self, targets);
    for (const GridEntityWithIndex& target : targets) {
        resolver.CurrentModel().SetProperty(GridEntityPropertyType::Activated, target.Entity->ID(), true);
        // Set inside the loop, so an input that selects nobody doesn't count as successful.
        resolver.CurrentResolutionStage().SuccessfulPlayerInput = true;
    }
}

void GridActionInvokeSwap::Invoke(const GridEntity&, GridResolver& resolver) const {
    SwappedEntities swapped;
    if (!GridRuleUtils::TryRetrieveSwappedEntities(resolver, Swappable, swapped)) {
        resolver.SetPlayerActionResult(PlayerInputResult::FailureBlocked);
        return;
    }
    if (GridRuleUtils::IsSwapFree(resolver, swapped)) {
        // Only a is asked here. Its own rule brings in b, which keeps b from being asked twice.
        GridRuleUtils::TryInvokeActionsForRule(resolver, *swapped.a, Swappable);
    } else if (resolver.SuccessfulPlayerAction()) {
        // Replaces the result only while it still stands for success, so a failure noted earlier
        // keeps its more exact reason.
        resolver.SetPlayerActionResult(PlayerInputResult::FailureBlocked);
    }
}

void GridActionSwapWithAdjacent::Invoke(const GridEntity& self, GridResolver& resolver) const {
    SwappedEntities swapped;
    if (!GridRuleUtils::TryRetrieveSwappedEntities(resolver, Swappable, swapped)) return;
    const Movements movements = MakeMovements(swapped);
    // One yes is enough. If a wants a match and gets none, but b's criteria are Always, the swap
    // goes through. The movements are only tried out at this point, not filed.
    const bool isAllowed =
        ShouldSwap(resolver, swapped, swapped.b, movements) || DoesOtherAgree(resolver, swapped, movements);
    // Happens before the return below, since b reaches this line too when a fires its rules, and
    // has to get its own flag according to its own setting.
    if (isAllowed && activateOnSwap)
        resolver.CurrentModel().SetProperty(GridEntityPropertyType::Activated, self.ID(), true);
    // The swapped-with entity is only asked whether the swap sets it off.
    if (AreSameEntity(swapped.b, &self)) return;
    if (isAllowed) {
        // This runs the same action with b as self, which ends at the check above; without that
        // check the swap would be filed twice.
        if (swapped.b) GridRuleUtils::TryInvokeActionsForRule(resolver, *swapped.b, Swappable);
        return FileSwap(resolver, movements);
    }
    // A refused swap with a neighbour counts as a missing match, a move towards nobody as blocked.
    // Both are marked as attempted.
    resolver.SetPlayerActionResult(swapped.b ? PlayerInputResult::FailureNoMatch : PlayerInputResult::FailureBlocked);
    resolver.CurrentResolutionStage().AttemptedPlayerInput = true;
    resolver.CurrentResolutionStage().SuccessfulPlayerInput = false;
}

bool GridActionSwapWithAdjacent::ShouldSwap(GridResolver& resolver, const SwappedEntities& swapped,
                                            const GridEntity* other, const Movements& movements) const {
    switch (criteria) {
        case SwapCriteriaType::Always: return true;
        case SwapCriteriaType::ExcludeWithTemplateID:
            // A move without a partner passes, as there is no template to exclude.
            return !other || std::find(criteriaData.begin(), criteriaData.end(), other->GridEntityTemplateID()) ==
                                 criteriaData.end();
        case SwapCriteriaType::WillCreateMatch: return GridRuleUtils::WillMoveActionsCreateMatch(resolver, movements);
    }
    // Reached only by a value outside the enumerators. It is logged and refuses the swap.
    LogUtils::ErrorLog(fmt::format("Unrecognised criteria {} when swapping {} with {}", static_cast<int>(criteria),
                                   swapped.a->ToString(), swapped.b ? swapped.b->ToString() : "nobody"));
    return false;
}

bool GridActionSwapWithAdjacent::DoesOtherAgree(GridResolver& resolver, const SwappedEntities& swapped,
                                                const Movements& movements) const {
    if (!swapped.b) return false;
    // Reads b's rule from the library instead of firing it, so asking has no side effects. A
    // missing definition, rule or swap action counts as a no.
    const auto* definition =
        resolver.RuleContainer().GridEntityLibrary().GetGridEntityDefinition(swapped.b->GridEntityTemplateID());
    const GridEntityRule* rule = definition ? definition->GetRuleByID(Swappable) : nullptr;
    if (!rule) return false;
    for (const auto& action : rule->actions) {
        const auto* swap = dynamic_cast<const GridActionSwapWithAdjacent*>(action.get());
        // The first swap action of the rule decides alone. It applies b's criteria, with a as the
        // partner.
        if (swap) return swap->ShouldSwap(resolver, swapped, swapped.a, movements);
    }
    return false;
}

void GridActionForceSwapWithAdjacent::Invoke(const GridEntity& self, GridResolver& resolver) const {
    SwappedEntities swapped;
    if (!GridRuleUtils::TryRetrieveSwappedEntities(resolver, Swappable, swapped) || AreSameEntity(swapped.b, &self))
        return;
    // The partner's rules for boost swaps fire here, not its Swappable ones. With nobody on the
    // other side only a moves.
    if (swapped.b) GridRuleUtils::TryInvokeActionsForRule(resolver, *swapped.b, InGameBoostSwapTargetable);
    FileSwap(resolver, MakeMovements(swapped));
}

void GridActionCombineWithAdjacent::Invoke(const GridEntity& self, GridResolver& resolver) const {
    SwappedEntities swapped;
    if (!GridRuleUtils::TryRetrieveSwappedEntities(resolver, Swappable, swapped) || !swapped.b) return;
    const GridEntity& a = *swapped.a;
    const GridEntity& b = *swapped.b;
    // Self has to be one of the pair, on either side.
    if (a != self && b != self) return;
    const auto* combination = resolver.RuleContainer().SpecialTokenCombinationData().TryGetCombination(
        a.GridEntityTemplateID(), b.GridEntityTemplateID());
    // A pair without an entry in the combination data files nothing and leaves the player's result
    // as it was.
    if (!combination) return;

    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    stage.File<EntityCombineData>(HoldEntities({&a, &b}));
    // Say a in cell (2,3) is dragged onto b in (3,3): a travels to (3,3), both are removed from
    // their own cells, and the combined token spawns in (3,3). Both removals carry a's ID.
    stage.File<EntityMovementData>(&a, swapped.offset, EntityMovementCause::CombineEntity);
    stage.File<EntityRemovedData>(&a, a.ID(), a.Origin());
    stage.File<EntityRemovedData>(&b, a.ID(), b.Origin());
    // The new token takes over all cells of b, whatever coordinates the combination was defined
    // with.
    const auto cells = b.GridIndices();
    stage.File<EntitySpawnData>(combination->CombinedEntity.CloneWithCoordinates({cells.begin(), cells.end()}));
}

}  // namespace Velmora::MatchThree
