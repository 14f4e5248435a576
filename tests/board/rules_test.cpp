/*
 * Tests the rule system below the level of single actions: rule lookup and loading errors, damage
 * and charge, selectors, area patterns, spreading, transforms, movement, duplicates and swaps.
 * Most cases place a few things on a RuleBoard, call a helper or file a record, and compare the
 * stage or the model with cells worked out by hand. Damage and charge are tracked ahead of the
 * model, which catches up when the stage advances.
 */
#include <gtest/gtest.h>

#include "board/rule_board.h"
#include "board/rules/spreading.h"
#include "board/rules/swaps.h"
#include "engine/base/log.h"

namespace Velmora::Grid {
namespace {

using enum GridEntityRuleID;
using Property = GridEntityPropertyType;
using Cells = std::vector<GridIndex>;

// Early has the lower priority number and goes first, although Late comes first on the board. It
// switches off Late's own DisablesRules, so Late never gets to disable Swappable. The token thus
// loses Targetable and keeps Swappable.
TEST(Rules, SwitchOffOthersInTheOrderOfTheirPriority) {
    constexpr const char* k_templates = R"(
        {"id": "Late", "rules": [{"id": "DisablesRules", "priority": 5, "actions": [{"type": "DisableRules",
            "data": {"selector": "AllButSelf", "rules": ["Swappable"]}}]}]},
        {"id": "Early", "rules": [{"id": "DisablesRules", "priority": 1, "actions": [{"type": "DisableRules",
            "data": {"selector": "AllButSelf", "rules": ["DisablesRules", "Targetable"]}}]}]})";
    const RuleBoard board(2, 1, {Thing("Late", {{0, 0}}), Thing("Early", {{1, 0}}), Token("Red", {0, 0})}, k_templates);
    const GridEntity& token = board.Get("Token");
    EXPECT_FALSE(board.container.GridEntityHasRule(token, Targetable));
    EXPECT_TRUE(board.container.GridEntityHasRule(token, Swappable));
    // The uncached lookup goes by the template and ignores what has been switched off.
    EXPECT_TRUE(board.container.GridEntityHasRuleNonCached(token, Targetable));
    // The token is the one thing here whose template has Targetable, so with it disabled nobody is
    // left.
    EXPECT_FALSE(board.container.AnyEntitiesWithRule(Targetable));
}

TEST(Rules, ErrorsNameTemplateRuleAndSetting) {
    // Caught by hand and not with EXPECT_THROW, because the message itself is examined. It must
    // lead from the library through template and rule to the faulty setting.
    try {
        RuleBoard(
            1, 1, {},
            R"({"id": "Bomb", "rules": [{"id": "Activatable", "actions": [{"type": "DamageCells", "data": {"damageType": "Heavy"}}]}]})");
        // Reached only if the constructor did not throw.
        ADD_FAILURE() << "accepted";
    } catch (const engine::DataError& error) {
        for (const char* part : {"GridEntityLibrary", "Bomb", "Activatable", "damageType"}) {
            EXPECT_NE(std::string(error.what()).find(part), std::string::npos) << error.what();
        }
    }
    // Token is among the everyday templates already, so this is a repeated ID.
    EXPECT_THROW(RuleBoard(1, 1, {}, R"({"id": "Token", "rules": []})"), engine::DataError);
    // The list of rules may be empty, as for Rug further down, but it may not be missing.
    EXPECT_THROW(RuleBoard(1, 1, {}, R"({"id": "Bare"})"), engine::DataError);
}

// The crate covers two cells and starts with health 4. Within one step a cell hurts it once: (0,
// 0) takes it to 3, the same cell again changes nothing, and (1, 0) takes it to 2.
TEST(Damage, HurtsOnceForEachHitAndCell) {
    constexpr const char* k_templates =
        R"({"id": "Crate", "rules": [{"id": "Damageable", "action": "ReceiveDamage"}]})";
    const RuleBoard board(3, 1, {Thing("Crate", {{0, 0}, {1, 0}}, {{"Health", 4}}), Token("Red", {2, 0})}, k_templates);
    EntityDamageModel& damage = board.container.EntityDamageModel();
    // Asks the damage model, which knows of damage that the stage has not yet applied to the
    // entity's properties.
    const auto health = [&] { return damage.GetEntityHealth(board.resolver.CurrentModel(), board.Get("Crate").ID()); };
    board.Hit({{0, 0}});
    board.Hit({{0, 0}});
    EXPECT_EQ(health(), 3);
    board.Hit({{1, 0}});
    EXPECT_EQ(health(), 2);
    // Multi damage gets past the limit of once per cell: (0, 0) has been hit already, yet health
    // falls from 2 to 1.
    GridRuleUtils::ApplyMultiDamageAtGridIndices(
        board.resolver, GridDamageData({{0, 0}}, {0, 0}, NumericID::Invalid, GridDamageType::Direct));
    EXPECT_EQ(health(), 1);
    // Three of the four blows took health, and each of them filed one transform.
    EXPECT_EQ(board.Stage().TransformedEntities().size(), 3u);
    board.resolver.AdvanceStage();
    // Without the reset, (0, 0) would still count as used and the crate would keep its last
    // health.
    damage.OnDamageRulesReset();
    board.Hit({{0, 0}, {2, 0}});
    EXPECT_EQ(board.Stage().RemovedEntities().size(), 2u);

    // A cell outside the board stays in the unfiltered record and is dropped from the filtered
    // one. Both records are filed even so.
    board.Hit({{5, 5}});
    EXPECT_EQ(board.Stage().UnfilteredGridDamage().back()->damagedIndices.size(), 1u);
    EXPECT_TRUE(board.Stage().FilteredGridDamage().back()->damagedIndices.empty());
}

// The source's cell is named first in the hit, yet its token is removed last. The other two keep
// the order of the hit.
TEST(Damage, LetsWhoeverStandsAtItsSourceAnswerLast) {
    const RuleBoard board(3, 1, {Token("Red", {0, 0}), Token("Red", {1, 0}), Token("Red", {2, 0})});
    board.Hit({{0, 0}, {1, 0}, {2, 0}}, {0, 0}, board.Get("Token").ID());
    Cells order;
    for (const auto& removal : board.Stage().RemovedEntities()) order.push_back(removal->entity->Origin());
    EXPECT_EQ(order, (Cells{{1, 0}, {2, 0}, {0, 0}}));
}

// Statues with the same CustomType form a group. One hit on two members costs the group 1 health
// and not 2, and the new value is written to all three, including the one at (2, 0) that was not
// struck. The statue of type B stays out of it.
TEST(Damage, GroupsShareOneHealth) {
    constexpr const char* k_templates =
        R"({"id": "Statue", "rules": [{"id": "Damageable", "action": "ReceiveSharedDamage"}]})";
    const auto statue = [](GridIndex index, const char* type) {
        return Thing("Statue", {index}, {{"Health", 2}, {"CustomType", type}});
    };
    const RuleBoard board(4, 1, {statue({0, 0}, "A"), statue({1, 0}, "A"), statue({2, 0}, "A"), statue({3, 0}, "B")},
                          k_templates);
    board.Hit({{0, 0}, {1, 0}});
    ASSERT_EQ(board.Stage().TransformedEntities().size(), 3u);
    for (const auto& change : board.Stage().TransformedEntities()) {
        EXPECT_EQ(change->transformData.FindProperty("Health")->stringValue, "1");
    }
    board.resolver.AdvanceStage();
    board.container.EntityDamageModel().OnDamageRulesReset();
    // Striking a single member takes the shared health from 1 to 0 and removes the whole group.
    board.Hit({{2, 0}});
    EXPECT_EQ(board.Stage().RemovedEntities().size(), 3u);
    EXPECT_FALSE(board.Stage().RemovedEntities()[0]->muteAudio);
    // The group goes at once, so the second removal is muted and the sound comes from the first.
    EXPECT_TRUE(board.Stage().RemovedEntities()[1]->muteAudio);
}

// Bells with a GroupID wait for one another. After two of the three are struck nothing is removed,
// though each had only 1 health. The third blow releases them together.
TEST(Damage, CollectsAGroupWithItsLastMember) {
    constexpr const char* k_templates =
        R"({"id": "Bell", "rules": [{"id": "Damageable", "actions": [{"type": "ReceiveDamageCommonCollect",
        "data": {"syncType": "SyncAllRemoveToSameTime", "animationTriggerOnNoHealth": "Ring"}}]}]})";
    const auto bell = [](GridIndex index, int order) {
        return Thing("Bell", {index}, {{"Health", 1}, {"GroupID", 1}, {"GroupOrder", order}});
    };
    const RuleBoard board(4, 1,
                          {bell({0, 0}, 1), bell({1, 0}, 2), bell({2, 0}, 3), Thing("Bell", {{3, 0}}, {{"Health", 1}})},
                          k_templates);
    board.Hit({{0, 0}, {1, 0}});
    EXPECT_TRUE(board.Stage().RemovedEntities().empty());
    board.Hit({{2, 0}});
    Cells order;
    for (const auto& removal : board.Stage().RemovedEntities()) order.push_back(removal->entity->Origin());
    // The bells leave from the highest GroupOrder down to the lowest. The one at (3, 0) has no
    // group and was not struck, so it is not among them.
    EXPECT_EQ(order, (Cells{{2, 0}, {1, 0}, {0, 0}}));
}

// The stage is not advanced in this test, so the sums come from the charge model and not from the
// Charge property, which began at 0.
TEST(Charge, AddsUpBeforeTheBoardShowsIt) {
    constexpr const char* k_templates = R"({"id": "Cannon", "rules": [{"id": "IsCharger"}]})";
    const RuleBoard board(1, 1, {Thing("Cannon", {{0, 0}}, {{"Charge", 0}, {"MaxCharge", 2}})}, k_templates);
    MatchThree::EntityChargeModel& charges = board.container.EntityChargeModel();
    const GridEntityModel& model = board.resolver.CurrentModel();
    const NumericID cannon = board.Get("Cannon").ID();
    EXPECT_EQ(charges.ChargeEntity(model, cannon), 1);
    // A charge of 1 out of 2 cannot be consumed, and the failed attempt must not lose it: the next
    // charge gives 2.
    EXPECT_FALSE(charges.TryConsumeEntityCharge(model, cannon));
    EXPECT_EQ(charges.ChargeEntity(model, cannon), 2);
    // Charging beyond the maximum stays at 2 and is no error.
    EXPECT_EQ(charges.ChargeEntity(model, cannon), 2);
    EXPECT_TRUE(charges.TryConsumeEntityCharge(model, cannon));
    EXPECT_EQ(charges.GetEntityCharge(model, cannon), 0);
    // A tile has no charge at all. Charging it answers -1, yet it counts as charged, so a caller
    // cannot conclude from IsEntityCharged that there is a charge to consume.
    EXPECT_EQ(charges.ChargeEntity(model, board.Get("Tile").ID()), -1);
    EXPECT_TRUE(charges.IsEntityCharged(model, board.Get("Tile").ID()));
}

// Runs each selector from the rug, which covers (1, 0) and (2, 0). The lists are compared with
// their order and their repeated cells.
TEST(Selectors, FindTheirTargetsInOrder) {
    constexpr const char* k_templates = R"({"id": "Cage", "rules": [{"id": "Cage"}]}, {"id": "Rug", "rules": []})";
    const RuleBoard board(3, 1,
                          {Token("Blue", {0, 0}), Token("Red", {1, 0}), Token("Red", {2, 0}), Thing("Cage", {{2, 0}}),
                           Thing("Rug", {{1, 0}, {2, 0}})},
                          k_templates);
    const GridEntity& rug = board.Get("Rug");
    const SelectorParams tokens{{{"templateID", "Token"}}};
    const SelectorParams cages{{{"rule", "Cage"}}};
    // Drops candidates that share their cells with something that has the Cage rule, which here
    // concerns the token at (2, 0).
    const FilterData notCaged{FilterType::ExcludeWhenInSameIndicesOfRule, {"Cage"}};
    // Intersecting names a cell once for each other thing on it: tile and token at (1, 0), then
    // tile, token and cage at (2, 0), five in all. MatchCategory picks the commonest colour, red
    // with two against one blue. The filter takes away the caged red, which leaves one of each,
    // and blue wins as the first found. MatchCategoryAndMostNumerous orders by count and so puts
    // the reds before the blue. A selector that needs params finds nothing without them.
    const struct {
        const char* selector;
        const SelectorParams* params;
        const FilterData* filter;
        Cells cells;
    } cases[] = {
        {"Self", nullptr, nullptr, {{1, 0}, {2, 0}}},
        {"All", nullptr, &notCaged, {{0, 0}, {1, 0}, {2, 0}}},  // at (2, 0) the rug passes, which begins elsewhere
        {"AllButSelf", nullptr, nullptr, {{0, 0}}},
        {"AllMatchingParamTemplateID", &tokens, nullptr, {{0, 0}, {1, 0}, {2, 0}}},
        {"AllMatchingParamTemplateID", &tokens, &notCaged, {{0, 0}, {1, 0}}},
        {"AllMatchingParamTemplateID", nullptr, nullptr, {}},
        {"Intersecting", nullptr, nullptr, {{1, 0}, {1, 0}, {2, 0}, {2, 0}, {2, 0}}},
        {"IntersectsRule", &cages, nullptr, {{2, 0}}},
        {"MatchCategory", nullptr, nullptr, {{1, 0}, {2, 0}}},
        {"MatchCategory", nullptr, &notCaged, {{0, 0}}},  // a tie: the first colour stays
        {"MatchCategoryOnlyWCages", nullptr, nullptr, {{2, 0}}},
        {"MatchCategoryAndMostNumerous", nullptr, nullptr, {{1, 0}, {2, 0}, {0, 0}}},
    };
    for (const auto& [selector, params, filter, cells] : cases) {
        // Some selectors appear both with and without a filter, and the suffix tells those rows
        // apart in a failure.
        EXPECT_EQ(board.Select(selector, rug, params, filter), cells) << selector << (filter ? " filtered" : "");
    }
    // Has to exist before the call whose message it is meant to catch.
    engine::LogCapture log;
    EXPECT_TRUE(board.Select("Everybody", rug).empty());
    EXPECT_TRUE(log.Has("Unexpected selector ID Everybody"));
    EXPECT_FALSE(GridRuleUtils::IndexMeetsPredicate({0, 0}, board.resolver, ""));
}

// A blocker is itself reached, and what lies behind it is not. This is shown first for a straight
// ray and then for an area of 7 by 7 cells.
TEST(AreaPatterns, LeaveOutWhatLiesBehindBlockers) {
    const GridLayoutSquare layout(7, 7);
    const auto blockedAt = [](Cells cells) { return std::make_shared<const Cells>(std::move(cells)); };
    const auto ray =
        GridRuleUtils::GetOrderedIndicesFromDirection({3, 3}, Direction::Right, layout, blockedAt({{5, 3}}));
    // The ray includes its starting cell and the blocker, and ends there: (6, 3) is on the board
    // but missing.
    EXPECT_EQ(ray.indices, (Cells{{3, 3}, {4, 3}, {5, 3}}));
    EXPECT_TRUE(ray.wasBlocked);
    // At the edge just the starting cell remains. A null list of blockers means that nothing is in
    // the way.
    EXPECT_EQ(GridRuleUtils::GetOrderedIndicesFromDirection({6, 0}, Direction::Right, layout, nullptr).indices,
              (Cells{{6, 0}}));

    AreaPattern square{"Square", {}};
    // Offsets are relative to the centre. Taking (3, 3) from each cell gives -3 to 3 both ways, so
    // the pattern placed at (3, 3) covers the whole board.
    for (const GridIndex index : layout.GridIndices()) square.Pattern.push_back({index - GridIndex{3, 3}, {}});
    // Lays the pattern at the centre with one blocker and tells whether the cell is among those
    // damaged.
    const auto reaches = [&](GridIndex blocker, GridIndex cell) {
        const auto damage =
            GridRuleUtils::GetGridIndicesForAreaPatternAtGridIndex(square, {3, 3}, layout, blockedAt({blocker}));
        return std::find(damage->damagedIndices.begin(), damage->damagedIndices.end(), cell) !=
               damage->damagedIndices.end();
    };
    EXPECT_TRUE(reaches({5, 3}, {5, 3}));
    EXPECT_FALSE(reaches({5, 3}, {6, 3}));
    // One row up from the shaded (6, 3) and still reached, so a blocker straight to the side
    // shades its own row and not the one beside it.
    EXPECT_TRUE(reaches({5, 3}, {6, 4}));
    EXPECT_TRUE(reaches({4, 4}, {4, 4}));
    // A blocker on the diagonal shades more than the diagonal. Cells farther out in its own row
    // and column are cut off too, such as (4, 6) and (6, 4).
    for (const GridIndex shaded : Cells{{5, 5}, {4, 5}, {5, 4}, {6, 6}, {4, 6}, {6, 4}})
        EXPECT_FALSE(reaches({4, 4}, shaded)) << shaded.ToString();
    // The column straight up from the centre does not pass the blocker and stays open.
    EXPECT_TRUE(reaches({4, 4}, {3, 6}));
}

// Moss at (0, 0) can go to the crate above or the token beside it, and ivy at (2, 0) wants that
// same token. Once a cell is given away, it has to vanish from the choices of both.
TEST(Spreading, PrefersTargetsAndNeverTakesACellTwice) {
    constexpr const char* k_templates = R"(
        {"id": "Moss", "rules": [{"id": "AutoSpread", "spreadInfo": {"spreadType": "Moss", "templateIDPriority": {"Token": 2, "Crate": 1}}}]},
        {"id": "Ivy", "rules": [{"id": "AutoSpread", "spreadInfo": {"spreadType": "Ivy", "targetRules": ["Matchable"]}}]},
        {"id": "Crate", "rules": []}, {"id": "Stone", "rules": [{"id": "BlocksAutoSpread", "spreadInfo": {"blockedSpreadTypes": ["Ivy"]}}]},
        {"id": "Fence", "rules": [{"id": "BlocksAutoSpreadBetweenGridIndices"}]})";
    const RuleBoard board(3, 2,
                          {Thing("Moss", {{0, 0}}), Thing("Ivy", {{2, 0}}), Token("Red", {1, 0}),
                           Thing("Crate", {{0, 1}}), Token("Red", {2, 1}), Thing("Stone", {{2, 1}})},
                          k_templates);
    auto candidates = SpreadableUtils::GetCandidateSpreadTargets(board.resolver);
    ASSERT_EQ(candidates.size(), 2u);
    ASSERT_EQ(candidates[0].GroupedByPriority.size(), 2u);
    // The smaller priority number comes first, so the crate with 1 precedes the token with 2.
    EXPECT_EQ(candidates[0].GroupedByPriority[0].Indices[0].ValidIndices[0].GridIndex, (GridIndex{0, 1}));
    // Refers into the candidates, so it must not be used after RemoveIndexFromCandidates has
    // changed them.
    const auto& ivySteps = candidates[1].GroupedByPriority.at(0).Indices.at(0).ValidIndices;
    ASSERT_EQ(ivySteps.size(), 1u);  // a stone keeps it from the other token
    EXPECT_EQ(ivySteps[0].Direction, Direction::Left);
    // Takes the contested token from both. Ivy had no other target and is left without groups,
    // while moss still has the crate.
    SpreadableUtils::RemoveIndexFromCandidates(candidates, {1, 0});
    EXPECT_TRUE(candidates[1].GroupedByPriority.empty());
    EXPECT_EQ(candidates[0].GroupedByPriority.size(), 1u);

    // A skip record takes the moss out altogether. The candidates are computed anew, so ivy has
    // its token back and is the one entry left.
    board.Stage().File<SkipSpreadData>(&board.Get("Moss"), "Moss");
    EXPECT_EQ(SpreadableUtils::GetCandidateSpreadTargets(board.resolver).size(), 1u);
}

// The token is not caged, which leaves the first option alone to choose from. A random number is
// drawn even for that single choice, and none is drawn when no option applies.
TEST(Transforms, DrawOnceForAnyNumberOfOptionsAndNeverForNone) {
    const RuleBoard board(1, 1, {Token("Red", {0, 0})});
    const GridEntity& token = board.Get("Token");
    std::vector<TransformRandomOption> options{
        {{}, "Crate", {{"MatchCategory", "copyFromSelf"}, {"Health", "copyFromSelf"}}, "NotCaged"},
        {{}, "Stone", {}, "Caged"}};
    // A copy of the generator, stepped by hand to keep pace with the one in the stage.
    RandomNumberProvider before = board.Stage().Random();
    const auto chosen = GridRuleUtils::GetNextTransformData({options, {}, TransformBehaviorType::SelectRandom},
                                                            board.resolver, token, token);
    ASSERT_TRUE(chosen);
    EXPECT_EQ(chosen->TemplateID(), "Crate");
    // copyFromSelf takes the value from the token. A property it does not have is left out of the
    // result and does not become an empty one.
    ASSERT_EQ(chosen->Properties().size(), 1u);  // it has no health to copy
    EXPECT_EQ(chosen->Properties()[0].stringValue, "Red");
    // Accounts for the one draw of the choice above.
    before.Next();
    // Leaves just the option for caged tokens, which does not apply here.
    options.erase(options.begin());
    EXPECT_FALSE(GridRuleUtils::GetNextTransformData({options, {}, TransformBehaviorType::SelectRandom}, board.resolver,
                                                     token, token));
    // The two generators agree if the stage's own was used once in total, and a draw in the second
    // call would set them apart.
    EXPECT_EQ(before.Next(), board.Stage().Random().Next());
}

// Both tokens are sent one cell down with a bow on each. The bow's rule lists GravityFall alone,
// so the cause of the movement decides which bow goes along.
TEST(Movement, FollowersGoWhereTheirTokenGoes) {
    constexpr const char* k_templates =
        R"({"id": "Bow", "rules": [{"id": "OnBeforeMove", "actions": [{"type": "FollowEntityMovement",
        "data": {"movementCauses": ["GravityFall"]}}]}]})";
    const RuleBoard board(2, 2,
                          {Token("Red", {0, 1}), Token("Red", {1, 1}), Thing("Bow", {{0, 1}}), Thing("Bow", {{1, 1}})},
                          k_templates);
    board.Stage().File<EntityMovementData>(&board.Get("Token"), CoordinateOffset{0, -1},
                                           EntityMovementCause::GravityFall);
    board.Stage().File<EntityMovementData>(&board.Get("Token", 1), CoordinateOffset{0, -1},
                                           EntityMovementCause::Shuffle);
    // The movements were filed as records, and advancing carries them out together with those of
    // the followers.
    board.resolver.AdvanceStage();
    EXPECT_EQ(board.Get("Bow").Origin(), (GridIndex{0, 0}));
    // Its token was moved by a shuffle, so this bow stays behind.
    EXPECT_EQ(board.Get("Bow", 1).Origin(), (GridIndex{1, 1}));
}

// A hit on the token makes two copies that exist only to be counted. They are real enough to have
// a colour in the model during the stage, and must be cleared out when it ends.
TEST(Duplicates, CountForObjectivesAndLeaveNothingBehind) {
    constexpr const char* k_templates =
        R"({"id": "Doubler", "rules": [{"id": "OnDamage", "actions": [{"type": "DuplicateAndClaimEntity",
        "data": {"mustHaveRule": "Matchable", "whenNotIntersecting": ["Cage"], "duplicateAmount": 2, "cascadeAudioSetKey": "Chime"}}]}]})";
    const RuleBoard board(1, 1, {Token("Red", {0, 0}), Thing("Doubler", {{0, 0}})}, k_templates);
    auto wanted = std::make_unique<GameObjectiveDefs::RemoveGridEntitiesObjective>(
        NumericID(4), std::vector{GridEntityData("Token", {}, {{Property::MatchCategory, "Red"}})}, 3);
    // The list takes over ownership below, and this pointer is kept to read the progress
    // afterwards.
    const auto* objective = wanted.get();
    GameObjectiveModel::ObjectiveList objectives;
    objectives.push_back(std::move(wanted));
    board.Stage().ObjectiveModel().SetObjectives(std::move(objectives));

    board.Hit({{0, 0}});
    ASSERT_EQ(board.Stage().DuplicatedAndClaimedEntities().size(), 1u);
    const auto record = board.Stage().DuplicatedAndClaimedEntities().front();
    // The token and its two copies.
    EXPECT_EQ(record->Entities().size(), 3u);
    // At this point the two copies have been counted, out of the three reds wanted.
    EXPECT_EQ(objective->Progress(), 2);
    const NumericID copy = record->duplicatedToObjectiveMapping.front().entity->ID();
    EXPECT_EQ(board.resolver.CurrentModel().GetProperty<SharedText>(Property::MatchCategory, copy), "Red");
    EXPECT_EQ(GridRuleUtils::GetDistinctMatchCategories(board.resolver).size(), 1u);
    board.resolver.AdvanceStage();
    // Looks for the property by ID and not for the entity, to catch an entry that outlives its
    // copy.
    EXPECT_FALSE(board.resolver.CurrentModel().PropertyModel().HasEntry(Property::MatchCategory, copy));
}

// Moving the red token from (2, 1) down to (2, 0) makes three reds in the bottom row, and the blue
// one goes up in exchange.
TEST(Swaps, AreFoundAndLeaveTheBoardAsItWas) {
    constexpr const char* k_templates = R"({"id": "Wall", "rules": [{"id": "BlocksMoveBetweenGridIndices"}]})";
    const RuleBoard::Things tokens{Token("Red", {0, 0}), Token("Red", {1, 0}), Token("Blue", {2, 0}),
                                   Token("Red", {2, 1})};
    const RuleBoard open(3, 2, tokens, k_templates);
    // Taken before the search, to show that looking for swaps leaves nothing changed on the board.
    const std::string before = Picture(open.game);
    const auto swaps = GridRuleUtils::GetValidSwapActions(open.resolver, 10);
    ASSERT_FALSE(swaps.empty());
    EXPECT_EQ(swaps.front()->entity->Origin(), (GridIndex{2, 1}));
    EXPECT_EQ(swaps.front()->offset, (CoordinateOffset{0, -1}));
    EXPECT_EQ(Picture(open.game), before);
    // The second argument limits the number of results, so 0 gives none although a swap exists.
    EXPECT_TRUE(GridRuleUtils::GetValidSwapActions(open.resolver, 0).empty());

    auto walled = tokens;
    // The wall stands between the two cells of the one useful swap, so none is left.
    walled.push_back(Thing("Wall", {{2, 0}, {2, 1}}));
    const RuleBoard closed(3, 2, walled, k_templates);
    EXPECT_FALSE(GridRuleUtils::AnyValidSwappables(closed.resolver));
}

// The list of selected entities can hold more than two, but the last two decide.
TEST(Swaps, ByTapsNeedTheLastTwoToBeNeighbours) {
    const RuleBoard board(3, 1, {Token("Red", {0, 0}), Token("Red", {1, 0}), Token("Blue", {2, 0})});
    // A reference to the container's own list, so the test sees how the call trims it.
    std::vector<NumericID>& selected = board.container.SelectedEntityIDs();
    // The last two stand at (0, 0) and (2, 0), which are not neighbours, although the first in the
    // list lies between them.
    selected = {board.Get("Token", 1).ID(), board.Get("Token", 0).ID(), board.Get("Token", 2).ID()};
    GridRuleUtils::SwappedEntities swapped;
    EXPECT_FALSE(GridRuleUtils::TryRetrieveSwappedEntities(board.resolver, Swappable, swapped));
    // After a failure the latest tap is kept as the start of a new pair.
    EXPECT_EQ(selected, std::vector{board.Get("Token", 2).ID()});
    selected.push_back(board.Get("Token", 1).ID());
    EXPECT_TRUE(GridRuleUtils::TryRetrieveSwappedEntities(board.resolver, Swappable, swapped));
    // Measured from the earlier tap at (2, 0) to the later one at (1, 0), hence -1.
    EXPECT_EQ(swapped.offset, (CoordinateOffset{-1, 0}));
}

// One definition serves both orders of its two tokens, and a pair that is not defined yields
// nothing.
TEST(SpecialTokens, CombineInEitherOrder) {
    MatchThree::SpecialTokenCombinationData table;
    table.SetCombinationDefinitions({{"Rocket", "Bomb", GridEntityData("BigBang")}});
    ASSERT_TRUE(table.TryGetCombination("Bomb", "Rocket"));
    EXPECT_EQ(table.TryGetCombination("Rocket", "Bomb")->CombinedEntity.TemplateID(), "BigBang");
    EXPECT_FALSE(table.TryGetCombination("Rocket", "Rocket"));
    // A with B and B with A are the same pair, so defining both is a repeated entry and is
    // refused.
    EXPECT_THROW(table.SetCombinationDefinitions({{"A", "B", {}}, {"B", "A", {}}}), engine::DataError);
}

}  // namespace
}  // namespace Velmora::Grid
