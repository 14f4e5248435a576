/*
 * Turns the player's pending input into a move on the board and reports which kind of move it was.
 * ResolutionAction_PlayerInput takes the input from the resolver, ReadInput judges it, and
 * ApplyRegularMove or ApplyBoost carries it out. The judged action is stored in the resolver
 * first, because both paths ask the resolver afterwards whether the action still counts as a
 * success. The picks of a swap made by two taps live in the rule container, so they outlast a
 * single call.
 */
#include <optional>

#include "board/play/resolution_actions.h"
#include "board/rules/boost_data.h"
#include "board/rules/rule_runner.h"
#include "board/rules/swaps.h"
#include "board/solvers/conveyor_model.h"

namespace Velmora::MatchThree::MatchGameResolutionActions {

using namespace Grid;
using enum GridEntityRuleID;

namespace {

const GridEntity* FindResponder(const GridResolver& resolver, GridIndex index, GridEntityRuleID rule) {
    return resolver.RuleContainer().GetGridEntityAtIndexWithRule(resolver.CurrentModel(), index, rule);
}

PlayerInputTapActionData FindTapped(const GridResolver& resolver, const GridTapActionData& tap, GridEntityRuleID rule) {
    return {FindResponder(resolver, tap.gridIndex, rule), tap};
}

// The move that the input means; none when there is no input or it is too old to be meant any more.
std::optional<PlayerInputActionData> ReadInput(const GridResolver& resolver, const PendingInput& input) {
    // Age is measured in seconds: with a grace period of 0.5, an input 0.4 seconds old still
    // counts and one 0.6 seconds old does not.
    const auto isFresh = [&](InputTime time) {
        return std::chrono::duration<float>(std::chrono::system_clock::now() - time).count() <=
               resolver.GetSettings().inputGracePeriod;
    };
    const std::string& boost = resolver.RuleContainer().CurrentBoostData().SelectedBoostID;
    const PlayerInputResult success =
        boost.empty() ? PlayerInputResult::SuccessRegular : PlayerInputResult::SuccessBoost;

    PlayerInputActionData action;
    // A double tap goes before a drag and a drag before a tap. A stale double tap ends the reading
    // at once, without a look at the other two.
    if (input.doubleTapActionData) {
        if (!isFresh(input.doubleTapActionData->Timestamp)) return std::nullopt;
        action.doubleTapActionData = FindTapped(resolver, *input.doubleTapActionData, DoubleTappable);
        // A double tap is a regular move even while a boost is selected, so ApplyBoost has only
        // drags and taps to deal with.
        action.result =
            action.doubleTapActionData->Entity ? PlayerInputResult::SuccessRegular : PlayerInputResult::FailureInvalid;
        return action;
    }
    if (input.dragActionData) {
        // A boost waits for the player however long it takes.
        if (boost.empty() && !isFresh(input.dragActionData->Timestamp)) return std::nullopt;
        const GridDragActionData& drag = *input.dragActionData;
        action.dragActionData = {FindResponder(resolver, drag.StartIndex, Draggable), drag};
        // A drag across the edge of the board has a start entity but no valid neighbour, and fails
        // here.
        const bool isValid = action.dragActionData->StartEntity &&
                             GridLayoutUtils::IsValidCoordinate(resolver.Layout(), drag.AdjacentIndex);
        action.result = isValid ? success : PlayerInputResult::FailureInvalid;
        return action;
    }
    if (input.tapActionData && isFresh(input.tapActionData->Timestamp)) {
        action.tapActionData = FindTapped(resolver, *input.tapActionData,
                                          boost.empty() ? Tappable : InGameBoostActions::TargetRule(boost));
        action.result = action.tapActionData->Entity ? success : PlayerInputResult::FailureInvalid;
        return action;
    }
    return std::nullopt;
}

void ForgetHits(GridRuleContainer& container) {
    container.EntityDamageModel().OnValidPlayerInput();
    container.EntityChargeModel().OnValidPlayerInput();
}

PlayerMove ApplyRegularMove(GridResolver& resolver, const PlayerInputActionData& action) {
    GridRuleContainer& container = resolver.RuleContainer();
    const bool isTap = !action.doubleTapActionData && !action.dragActionData;
    std::vector<NumericID>& selected = container.SelectedEntityIDs();
    if (action.doubleTapActionData) {
        GridRuleUtils::TryInvokeActionsForRule(resolver, *action.doubleTapActionData->Entity, DoubleTappable);
    } else if (action.dragActionData) {
        GridRuleUtils::TryInvokeActionsForRule(resolver, *action.dragActionData->StartEntity, Draggable);
    } else {
        GridRuleUtils::TryInvokeActionsForRule(resolver, *action.tapActionData->Entity, Tappable);
    }
    // The first tap of a swap only selects.
    const bool hasPair = selected.size() == 2;
    // A pair stays until the next move: one that doesn't match is shown, and a special token that goes off later asks
    // what it was swapped with.
    if (!isTap) selected.clear();
    // With taps, the first pick leaves one selected ID and returns None, so it costs no move; the
    // second makes two and goes on as a Regular move.
    if (!resolver.SuccessfulPlayerAction() || (isTap && !hasPair)) return PlayerMove::None;

    container.ConveyorModel().ResetConveyorsMoved();
    ForgetHits(container);
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, resolver.CurrentModel(), OnPlayerMove);
    return PlayerMove::Regular;
}

PlayerMove ApplyBoost(GridResolver& resolver, const PlayerInputActionData& action) {
    const GridEntityPtr target =
        action.dragActionData ? action.dragActionData->StartEntity : action.tapActionData->Entity;
    GridRuleUtils::RemoveInGameSwapBoostSelection(resolver);
    GridRuleUtils::TryInvokeBoostAction(resolver.RuleContainer().CurrentBoostData().SelectedBoostID, *target, resolver);
    // Read from the resolver again, not from the parameter: a boost that still waits for a second
    // tap ends as WaitingMoreInput, which is neither a success nor a failure.
    if (!resolver.PlayerAction()->BoostSucceeded()) return PlayerMove::None;
    ForgetHits(resolver.RuleContainer());
    return PlayerMove::Boost;
}

}  // namespace

PlayerMove ResolutionAction_PlayerInput(GridResolver& resolver) {
    const std::optional<PlayerInputActionData> action = ReadInput(resolver, resolver.TakeInput());
    resolver.SetPlayerActionData(action);
    std::vector<NumericID>& selected = resolver.RuleContainer().SelectedEntityIDs();
    // Drops the pair that the last tapped swap left behind. A single pick stays, as the coming tap
    // may complete it.
    if (selected.size() > 1) selected.clear();
    if (!action) {
        // A swap that was put away after its first pick has left its mark.
        if (selected.empty()) GridRuleUtils::RemoveInGameSwapBoostSelection(resolver);
        return PlayerMove::None;
    }
    if (action->RegularSucceeded()) return ApplyRegularMove(resolver, *action);
    if (action->BoostSucceeded()) return ApplyBoost(resolver, *action);
    if (!resolver.RuleContainer().CurrentBoostData().SelectedBoostID.empty())
        GridRuleUtils::RemoveInGameSwapBoostSelection(resolver);
    return PlayerMove::None;
}

}  // namespace Velmora::MatchThree::MatchGameResolutionActions
