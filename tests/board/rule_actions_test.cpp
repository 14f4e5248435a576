/*
 * Drives rule actions end to end on tiny boards whose templates are written as JSON inside the
 * tests. A test builds a RuleBoard, then strikes cells with Hit or invokes a rule directly.
 * Effects are first read as records filed in the current stage. The model shows their outcome
 * after AdvanceStage, so the order of hit, stage check, advance and model check matters. Hits in
 * one test share the board and its damage bookkeeping until the stage advances and the damage
 * rules are reset.
 */
#include <gtest/gtest.h>

#include "board/rule_board.h"

namespace Velmora::Grid {
namespace {

using Cells = std::vector<GridIndex>;

// One action on the rule OnDamage, which runs at every hit anywhere.
std::string TemplateWith(const std::string& id, const std::string& actions, const std::string& rules = "") {
    // The extra rules land right behind the closing brace of OnDamage, so a non-empty value must
    // bring its own leading comma, as the Box template does below.
    return R"({"id": ")" + id + R"(", "rules": [{"id": "OnDamage", "actions": [)" + actions + "]}" + rules + "]}";
}

// Moss reaches for the cells of both tokens, (1, 0) and (2, 0), but the stone's BlocksSpread keeps
// it out of the second. It therefore ends with two cells, not three. Snow gives up the cell that
// was hit, and that was its whole shape.
TEST(RuleActions, LetSpreadingEntitiesGrowAndWithdraw) {
    const std::string templates =
        TemplateWith(
            "Moss",
            R"({"type": "UpdateShape", "data": {"selector": "AllMatchingParamTemplateID", "selectorParams": {"templateID": "Token"},
                                                                 "operation": "AddCells"}})") +
        "," +
        TemplateWith(
            "Snow",
            R"({"type": "UpdateShape", "data": {"selector": "FindDamagedCellsIntersectingWithSelf", "operation": "RemoveCells"}})") +
        R"(, {"id": "Stone", "rules": [{"id": "BlocksSpread"}]})";
    const RuleBoard board(3, 1,
                          {Thing("Moss", {{0, 0}}), Token("Red", {1, 0}), Token("Red", {2, 0}),
                           Thing("Stone", {{2, 0}}), Thing("Snow", {{1, 0}})},
                          templates);
    // Taken before the hits, because the snow is gone after the stage advances and could no longer
    // be looked up by its template.
    const NumericID snow = board.Get("Snow").ID();
    board.Hit({{1, 0}}, {0, 0});
    // Strikes (1, 0) again and adds the stone's cell. The counts below must stay at one, so
    // neither the repeated cell nor the blocked one files a second record.
    board.Hit({{1, 0}, {2, 0}}, {0, 0});
    ASSERT_EQ(board.Stage().SpreadEntities().size(), 1u);
    ASSERT_EQ(board.Stage().UnspreadEntities().size(), 1u);
    // The hit came from (0, 0) and the lost cell is (1, 0), hence a withdrawal towards the right.
    EXPECT_EQ(board.Stage().UnspreadEntities()[0]->direction, Direction::Right);
    board.resolver.AdvanceStage();
    EXPECT_EQ(board.Get("Moss").GridIndices().size(), 2u);
    EXPECT_EQ(board.resolver.CurrentModel().Get(snow), nullptr);  // nothing left of it
}

// A chest of two cells and health 2 pays out 3 collectables for each piece of health. The first
// step takes it from 2 to 1, the second from 1 to 0, and then the chest itself is removed.
TEST(RuleActions, CollectPieceByPiece) {
    const std::string templates =
        R"({"id": "Chest", "rules": [{"id": "Damageable", "actions": [{"type": "ClaimOrRemoveCollectableHealth",
        "data": {"collectCount": 3}}]}]})";
    const RuleBoard board(2, 1, {Thing("Chest", {{0, 0}, {1, 0}}, {{"Health", 2}})}, templates);
    board.Hit({{0, 0}}, {0, 0});
    board.Hit({{1, 0}}, {1, 0});  // once in a step
    ASSERT_EQ(board.Stage().CollectableEntities().size(), 1u);
    EXPECT_EQ(board.Stage().CollectableEntities()[0]->spawnCount, 3);
    // Losing health while some remains changes properties alone, and the chest keeps its template.
    EXPECT_TRUE(board.Stage().TransformedEntities().at(0)->onlyProperties);
    board.resolver.AdvanceStage();
    // The chest has answered in this step already. The advance applies its lower health and the
    // reset opens the next step for damage, so the same cell can count again.
    board.container.EntityDamageModel().OnDamageRulesReset();
    board.Hit({{0, 0}}, {0, 0});
    EXPECT_EQ(board.Stage().CollectableEntities().size(), 1u);
    EXPECT_EQ(board.Stage().RemovedEntities().size(), 1u);
}

// OnDamage runs for both squirrels although the hit touches (0, 0) alone. Both stand on the exit,
// so the cage at (1, 0) is what keeps the second one on the board.
TEST(RuleActions, LetTokensLeaveUnlessACageHoldsThem) {
    const std::string templates =
        TemplateWith("Squirrel", R"({"type": "CanUseTokenExitRule", "data": {"tokenExitTemplateId": "Exit"}})") +
        R"(, {"id": "Exit", "rules": []}, {"id": "Cage", "rules": [{"id": "Cage"}, {"id": "Damageable", "action": "ReceiveDamage"}]})";
    const RuleBoard board(2, 1,
                          {Thing("Exit", {{0, 0}, {1, 0}}), Thing("Squirrel", {{0, 0}}), Thing("Squirrel", {{1, 0}}),
                           Thing("Cage", {{1, 0}}), Token("Red", {0, 0})},
                          templates);
    board.Hit({{0, 0}});
    // The two removals are the free squirrel and the red token that was hit. The squirrel has no
    // Damageable rule, so it leaves through the exit rule and not by damage.
    ASSERT_EQ(board.Stage().RemovedEntities().size(), 2u);
    EXPECT_EQ(board.Stage().RemovedEntities()[0]->entity->GridEntityTemplateID(), "Squirrel");
    EXPECT_EQ(board.Stage().RemovedEntities()[0]->entity->Origin(), (GridIndex{0, 0}));
}

// The wall lies between (0, 0) and (1, 0). Damage on one side leaves it whole, while a hit that
// covers both sides passes through it and costs one health, from 2 to 1.
TEST(RuleActions, HurtWallsThatABlastPasses) {
    const std::string templates = TemplateWith("Wall", R"({"type": "ReceiveUnfilteredDamageBetweenGridIndices"})");
    const RuleBoard board(3, 1,
                          {Thing("Wall", {{0, 0}, {1, 0}}, {{"Health", 2}}), Token("Red", {0, 0}), Token("Red", {1, 0}),
                           Token("Red", {2, 0})},
                          templates);
    // The third token, at (2, 0), is the source of the blast, so the ID and the source cell passed
    // to Hit agree.
    const NumericID source = board.Get("Token", 2).ID();
    board.Hit({{0, 0}}, {2, 0}, source);
    EXPECT_TRUE(board.Stage().TransformedEntities().empty());
    board.Hit({{0, 0}, {1, 0}}, {2, 0}, source);
    ASSERT_EQ(board.Stage().TransformedEntities().size(), 1u);
    // Property values in a transform are text, hence the comparison with "1" and not with a
    // number.
    EXPECT_EQ(board.Stage().TransformedEntities()[0]->transformData.Properties()[0].stringValue, "1");
}

// The lamp at (3, 0) is red and charges when a red match happens beside it. Being inside the hit
// is not enough, since the lamp's cell is part of all three hits.
TEST(RuleActions, ChargeOnlyByAMatchOfTheirOwnColour) {
    const auto token = [](const char* colour, GridIndex index) {
        return Thing("Token", {index}, {{"MatchCategory", colour}});
    };
    const RuleBoard board(
        4, 1,
        {Thing("Lamp", {{3, 0}},
               {{"Charge", 0}, {"MaxCharge", 3}, {"MatchCategory", "Red"}, {"ChargeRequiresMatchOfMyColour", true}}),
         token("Red", {0, 0}), token("Blue", {2, 0})},
        R"({"id": "Lamp", "rules": [{"id": "Damageable", "action": "ReceiveCharge"}]})");
    // Files a match for the nth token, then strikes that token and the lamp together. The colour
    // is that of the filed match and not of the token, so the last call can report a red match at
    // the blue token's cell.
    const auto match = [&](std::size_t n, const char* colour) {
        board.Stage().File<EntityMatchData>(&board.Get("Token", n), nullptr, colour, nullptr);
        // The lamp is struck in each call without the stage advancing, so the reset is needed for
        // it to answer anew.
        board.container.EntityDamageModel().OnDamageRulesReset();
        board.Hit({board.Get("Token", n).Origin(), {3, 0}});
        // Read from the charge model, because the stage is not advanced here and the new charge
        // would not yet be in the entity's properties.
        return board.container.EntityChargeModel().GetEntityCharge(board.resolver.CurrentModel(),
                                                                   board.Get("Lamp").ID());
    };
    EXPECT_EQ(match(0, "Red"), 0) << "a red one far away";
    EXPECT_EQ(match(1, "Blue"), 0);
    // Token 1 stands at (2, 0), next to the lamp. With place and colour both right, the charge
    // goes from 0 to 1.
    EXPECT_EQ(match(1, "Red"), 1);
}

// A hit fills the creator from 1 to its maximum of 2. Discharging empties it to 0 and turns two of
// the seeds into red tokens.
TEST(RuleActions, ChargeAndDischargeACreator) {
    const std::string templates =
        R"({"id": "Creator", "rules": [{"id": "IsCharger"}, {"id": "Damageable", "action": "ReceiveCharge"},
                                       {"id": "OnDischarge", "action": "CreatorSpawning"}]},
                                      {"id": "Seed", "rules": [{"id": "CreatorReplaceTarget"}]})";
    const auto seed = [](const char* colour, GridIndex index) {
        return Thing("Seed", {index}, {{"MatchCategory", colour}});
    };
    const RuleBoard board(
        5, 1,
        {Thing("Creator", {{0, 0}},
               {{"Charge", 1}, {"MaxCharge", 2}, {"MatchCategory", "Red"}, {"CreatedEntityTemplateID", "Token"}}),
         seed("Blue", {1, 0}), seed("Red", {2, 0}), seed("Blue", {3, 0}), seed("Blue", {4, 0})},
        templates);
    board.Hit({{0, 0}});
    // The checks below read the Charge property from the model, which has the new value once the
    // stage has advanced.
    board.resolver.AdvanceStage();
    EXPECT_EQ(board.resolver.CurrentModel().GetProperty<std::int32_t>(GridEntityPropertyType::Charge,
                                                                      board.Get("Creator").ID()),
              2);
    // Being full does not discharge the creator in this test, so the rule is invoked by hand.
    GridRuleUtils::TryInvokeActionsForRule(board.resolver, board.Get("Creator"), GridEntityRuleID::OnDischarge);
    board.resolver.AdvanceStage();
    EXPECT_EQ(board.resolver.CurrentModel().GetProperty<std::int32_t>(GridEntityPropertyType::Charge,
                                                                      board.Get("Creator").ID()),
              0);
    const GridEntityList created = GridUtils::FindAllEntitiesWithTemplateID("Token", board.resolver.CurrentModel());
    // Three blue seeds are open to two new tokens. The test does not fix which two are taken, just
    // that the red seed at (2, 0) is left alone and that the new tokens carry the creator's
    // colour.
    ASSERT_EQ(created.size(), 2u);
    for (const GridEntity* token : created) {
        EXPECT_NE(token->Origin(), (GridIndex{2, 0}));
        EXPECT_EQ(
            board.resolver.CurrentModel().GetProperty<SharedText>(GridEntityPropertyType::MatchCategory, token->ID()),
            "Red");
    }
}

// Box, pearl and token share one cell, but only the pearl has the Containable rule. That is why a
// single visibility record is expected and not one for the token as well.
TEST(RuleActions, HideAndShowWhatAContainerHolds) {
    const std::string templates = TemplateWith("Box", R"({"type": "HideContainedEntity"})",
                                               R"(, {"id": "OnMatch", "action": "ShowContainedEntity"})") +
                                  R"(, {"id": "Pearl", "rules": [{"id": "Containable"}]})";
    const RuleBoard board(1, 1, {Thing("Box", {{0, 0}}), Thing("Pearl", {{0, 0}}), Token("Red", {0, 0})}, templates);
    const NumericID pearl = board.Get("Pearl").ID();
    board.Hit({{0, 0}});
    // Hiding what is hidden already must file nothing, so the count stays at one.
    GridRuleUtils::TryInvokeActionsForRule(board.resolver, board.Get("Box"), GridEntityRuleID::OnDamage);
    EXPECT_EQ(board.Stage().VisibilityChangedEntities().size(), 1u);
    EXPECT_TRUE(GridRuleUtils::IsEntityHiddenInStage(board.Stage(), pearl));
    GridRuleUtils::TryInvokeActionsForRule(board.resolver, board.Get("Box"), GridEntityRuleID::OnMatch);
    // Showing adds a second record and leaves the first in place. Whether the pearl is hidden must
    // therefore follow from the later of the two.
    EXPECT_EQ(board.Stage().VisibilityChangedEntities().size(), 2u);
    EXPECT_FALSE(GridRuleUtils::IsEntityHiddenInStage(board.Stage(), pearl));
}

// A swap goes through when one partner accepts it. Picky asks for a match, which cannot arise here
// because neither piece is Matchable, while Easy accepts without one.
TEST(RuleActions, SwapWhenEitherSideAgrees) {
    const std::string templates = R"(
        {"id": "Picky", "rules": [{"id": "BlocksMove"}, {"id": "Draggable", "action": "InvokeSwap"},
            {"id": "Swappable", "actions": [{"type": "SwapWithAdjacent", "data": {"criteria": "WillCreateMatch"}}]}]},
        {"id": "Easy", "rules": [{"id": "BlocksMove"}, {"id": "Draggable", "action": "InvokeSwap"},
            {"id": "Swappable", "actions": [{"type": "SwapWithAdjacent", "data": {"activateOnSwap": true}}]}]},
        {"id": "Wall", "rules": [{"id": "BlocksMoveBetweenGridIndices"}]})";
    const struct {
        GridIndex to;
        PlayerInputResult result;
    } cases[] = {
        {{1, 0}, PlayerInputResult::SuccessRegular},  // an easy one
        {{0, 1}, PlayerInputResult::FailureNoMatch},  // another picky one
        {{1, 2}, PlayerInputResult::FailureBlocked},  // behind a wall
    };
    for (const auto& [to, result] : cases) {
        // A fresh board for each case, so that moves and flags filed by one swap cannot leak into
        // the next.
        const RuleBoard board(2, 3,
                              {Thing("Picky", {{0, 0}}), Thing("Easy", {{1, 0}}), Thing("Picky", {{0, 1}}),
                               Thing("Easy", {{1, 2}}), Thing("Picky", {{0, 2}}), Thing("Wall", {{0, 2}, {1, 2}})},
                              templates);
        // The blocked case starts at (0, 2), beside the wall. The other two start from the picky
        // piece at (0, 0).
        const GridIndex from{0, to.y == 2 ? 2 : 0};
        const GridEntity* moved = board.container.GetGridEntityAtIndexWithRule(board.resolver.CurrentModel(), from,
                                                                               GridEntityRuleID::Draggable);
        PlayerInputActionData action;
        // Starts as a success, so a failure read below must have been written by the swap itself.
        // The action has to be set before the rule is invoked, as the rule changes it in the
        // resolver.
        action.result = PlayerInputResult::SuccessRegular;
        action.dragActionData = {moved, {from, to, to, Direction::Right}};
        board.resolver.SetPlayerActionData(action);
        GridRuleUtils::TryInvokeActionsForRule(board.resolver, *moved, GridEntityRuleID::Draggable);
        EXPECT_EQ(board.resolver.PlayerAction()->result, result) << to.ToString();
        // A successful swap files one move for each partner, and a refused one files none.
        EXPECT_EQ(board.Stage().MovedEntities().size(), result == PlayerInputResult::SuccessRegular ? 2u : 0u)
            << to.ToString();
        // A swap without a match counts as an attempt, whereas one blocked by a wall does not.
        EXPECT_EQ(board.Stage().AttemptedPlayerInput, result == PlayerInputResult::FailureNoMatch) << to.ToString();
    }
}

}  // namespace
}  // namespace Velmora::Grid
