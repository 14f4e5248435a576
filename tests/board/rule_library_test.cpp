/*
 * Checks that the game's own templates and the rule vocabulary of the code cover each other.
 * Loading the definitions with a callback gathers the actions and predicates that templates
 * mention, and these sets are compared with the enumerators of their types. Selectors are plain
 * strings, so they are searched for in the library's text.
 */
#include <gtest/gtest.h>

#include <set>

#include "board/played_board.h"

namespace Velmora::Grid {
namespace {

// What designers may use, some template of the game does use: so each stays alive.
TEST(RuleLibrary, UsesEveryActionSelectorAndPredicate) {
    std::set<GridEntityActionType> actions;
    std::set<GridEntityRulePredicateType> predicates;
    // The callback serves to watch the raw rules go by. It returns a bare rule with its ID, and
    // the loaded definitions are discarded.
    LoadGridEntityDefinitions(GameResources(), [&](const RawGridEntityRuleData& rule) {
        predicates.insert(rule.predicate);
        // A rule may name a single action, a list of them, or both. None stands for an absent
        // single action and must not count as used.
        if (rule.action != GridEntityActionType::None) actions.insert(rule.action);
        for (const auto& action : rule.actions) actions.insert(action.type);
        return GridEntityRule{.id = rule.id};
    });
    using enum GridEntityActionType;
    // Actions that templates must not use. An action that comes into use has to be taken off this
    // list.
    const std::set<GridEntityActionType> withoutEffect{None, PreGameBoostsSwap, SendUnlockTokenToTokenLock,
                                                       TokenLockReceiveUnlockToken, UnlockTokenLocks};
    // Walks the enumerators by reflection, so a newly described action is checked without touching
    // the test.
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<GridEntityActionType>>([&](auto action) {
        // Comparing two booleans for inequality demands exactly one of them: used by a template or
        // listed as without effect. Being both fails, and so does being neither.
        EXPECT_NE(actions.contains(action.value), withoutEffect.contains(action.value)) << action.name;
    });
    // Predicates have no list of exceptions, so a single unused one fails the test.
    boost::mp11::mp_for_each<boost::describe::describe_enumerators<GridEntityRulePredicateType>>(
        [&](auto predicate) { EXPECT_TRUE(predicates.contains(predicate.value)) << predicate.name; });

    const std::string library = *GameResources()("GridEntityLibrary");
    for (const char* selector : {"Self",
                                 "All",
                                 "AllButSelf",
                                 "AllMatchingTemplateID",
                                 "AllMatchingParamTemplateID",
                                 "IntersectsRule",
                                 "MatchCategory",
                                 "MatchCategoryOnlyWCages",
                                 "MatchCategoryAndMostNumerous",
                                 "LowestGroupIDAndOrderWithHealthMatchingParamTemplateID",
                                 "FindRandomObjective",
                                 "SelfBlockedDirectionalDamage",
                                 "FindDamagedCellsIntersectingWithSelf",
                                 "FindRemovedEntitiesIntersectingWithSelf",
                                 "FindAdjacentMatchedCells",
                                 "FindAdjacentDamagedCells",
                                 "IntersectingAdjacentToDamage",
                                 "IntersectingAdjacentToMatch",
                                 "FindDamagedCellsToSpread",
                                 "FindReplacedEntitiesToSpread",
                                 "FindPlayerMovedEntitiesToSpread",
                                 "RemovedEntity",
                                 "Intersecting"}) {
        // The quotes are part of the search, so "All" is not satisfied by "AllButSelf".
        EXPECT_NE(library.find(std::string("\"") + selector + "\""), std::string::npos) << selector;
    }
}

}  // namespace
}  // namespace Velmora::Grid
