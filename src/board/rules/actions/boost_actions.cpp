/*
 * Files boosts onto the current resolution stage and tells the resolver how the player's move
 * ended. The two damaging actions share one path: they read the tapped cell, check that it can be
 * targeted and place a boost that differs only by template. The swap action may need two calls, so
 * its picks are kept in the rule container's selected IDs between taps. Each call leaves its
 * outcome in the player action result, which later steps may overwrite.
 */
#include "board/rules/actions/boost_actions.h"

#include <algorithm>

#include "board/rules/grid_utils.h"
#include "board/rules/rule_runner.h"
#include "board/rules/swaps.h"

namespace Velmora::MatchThree {

using namespace Grid;
using enum GridEntityRuleID;

namespace {

// Both records are built from the same boost data, and the stage's ActiveBoost gets the ID that is
// currently selected in the container. The caller must have checked the target, since nothing is
// checked here.
void PlaceBoost(GridResolver& resolver, SharedText templateID, GridIndex index) {
    const std::string& boostID = resolver.RuleContainer().CurrentBoostData().SelectedBoostID;
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    // Activated, so that its rules act at once.
    const GridEntityData boost(templateID, {index}, {{GridEntityPropertyType::Activated, true}});
    stage.File<EntitySpawnData>(boost);
    stage.File<EntityBoostActionData>(boost, nullptr, false, Direction::Right, boostID);
    stage.ActiveBoost = boostID;
}

void PlaceDamagingBoost(GridResolver& resolver, SharedText templateID) {
    const PlayerInputActionData* action = resolver.PlayerAction();
    // Without a tap, for instance on a drag, this leaves before any result is set, so the resolver
    // keeps the one it had.
    if (!action || !action->tapActionData) return;
    const GridIndex tapped = action->tapActionData->GridIndex();
    const bool hasTarget =
        GridUtils::FindEntityAtIndexWithRule(tapped, InGameBoostTargetable, resolver.CurrentModel(), resolver);
    if (hasTarget) PlaceBoost(resolver, templateID, tapped);
    resolver.SetPlayerActionResult(hasTarget ? PlayerInputResult::SuccessBoost : PlayerInputResult::FailureInvalid);
    resolver.CurrentResolutionStage().AttemptedPlayerInput = hasTarget;
}

void MarkAsFirstPick(GridResolver& resolver, const GridEntity& self) {
    GridRuleUtils::TryInvokeActionsForRule(resolver, self, InGameBoostSwapSelected);
    resolver.RuleContainer().HasSelectionEntities = true;
    resolver.CurrentResolutionStage().File<EntitySpawnData>(
        GridEntityData("VolatileBoostM3InGameFreeSwapSelection", {self.Origin()}));
    resolver.SetPlayerActionResult(PlayerInputResult::WaitingMoreInput);
}

}  // namespace

void GridActionPlaceInGameBoostDamageCell::Invoke(const GridEntity&, GridResolver& resolver) const {
    PlaceDamagingBoost(resolver, "VolatileBoostM3InGameRemoveOne");
}

void GridActionPlaceInGameBoostDamageCross::Invoke(const GridEntity&, GridResolver& resolver) const {
    PlaceDamagingBoost(resolver, "VolatileBoostM3InGameRemoveMultiple");
}

void GridActionPlaceInGameBoostSwap::Invoke(const GridEntity& self, GridResolver& resolver) const {
    GridRuleContainer& container = resolver.RuleContainer();
    // Failure is set first, so the early return below already reports the right result.
    resolver.SetPlayerActionResult(PlayerInputResult::FailureInvalid);
    if (!container.GetGridEntityAtIndexWithRule(resolver.CurrentModel(), self.Origin(), InGameBoostSwapTargetable))
        return;

    std::vector<NumericID>& selected = container.SelectedEntityIDs();
    // A repeated tap on the same entity adds no second ID. Tapping A, then A again, leaves one
    // pick and marks it again, while A, then B, makes two and goes on to the swap.
    if (std::find(selected.begin(), selected.end(), self.ID()) == selected.end()) selected.push_back(self.ID());
    const bool isDrag = resolver.PlayerAction() && resolver.PlayerAction()->dragActionData;
    if (!isDrag && selected.size() < 2) return MarkAsFirstPick(resolver, self);

    // The swap is only found while the move counts as successful.
    resolver.SetPlayerActionResult(PlayerInputResult::SuccessBoost);
    GridRuleUtils::SwappedEntities swapped;
    if (!GridRuleUtils::TryRetrieveSwappedEntities(resolver, InGameBoostSwapTargetable, swapped) ||
        !GridRuleUtils::IsSwapFree(resolver, swapped)) {
        resolver.SetPlayerActionResult(PlayerInputResult::FailureInvalid);
        return;
    }
    // Taken before the rule actions run, so that the lookup and the boost below both use this cell
    // whatever those actions do to the board.
    const GridIndex origin = swapped.a->Origin();
    GridRuleUtils::TryInvokeActionsForRule(resolver, self, InGameBoostSwapSelected);
    GridRuleUtils::TryInvokeActionsForRule(resolver, *swapped.a, InGameBoostSwapTargetable);
    selected.clear();
    // Looked up by cell, after the actions above, so it is the entity standing there now that
    // reacts, if it has the rule.
    if (const GridEntity* swappedFreely =
            container.GetGridEntityAtIndexWithRule(resolver.CurrentModel(), origin, OnFreeSwapped)) {
        GridRuleUtils::TryInvokeActionsForRule(resolver, *swappedFreely, OnFreeSwapped);
    }
    PlaceBoost(resolver, "VolatileBoostM3InGameFreeSwap", origin);
    resolver.SetPlayerActionResult(PlayerInputResult::SuccessBoost);
    resolver.CurrentResolutionStage().AttemptedPlayerInput = true;
}

}  // namespace Velmora::MatchThree
