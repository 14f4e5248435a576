/*
 * Runs a table of comparisons through CompareValueLoadoutCriteria, checks the verdict of each, and
 * then checks that a number set against a string throws.
 */
#include <gtest/gtest.h>

#include "core/scenes/loadout_criteria.h"

namespace Velmora {
namespace {

TEST(LoadoutCriteria, ComparesTheFilesValueWithTheGames) {
    using enum ComparisonOperatorType;
    const engine::JsonValue none;
    // The file's value is the left operand: {GreaterThan, 10, 9} is met because 10 > 9. The last
    // rows pin down the empty value: it equals itself, and "Hard" is greater than it, yet it is
    // not less than "Hard".
    const struct {
        ComparisonOperatorType comparison;
        engine::JsonValue inFile, inGame;
        bool isMet;
    } cases[]{{GreaterThan, 10, 9, true},     {GreaterThan, 10, 10, false},   {GreaterThanOrEqual, 10, 10, true},
              {LessThan, 1.5, 2, true},       {LessThanOrEqual, 3, 2, false}, {Equal, "Hard", "Hard", true},
              {Equal, "Hard", "Easy", false}, {NotEqual, "Hard", none, true}, {GreaterThan, "Hard", none, true},
              {Equal, none, none, true},      {Equal, none, "Hard", false},   {LessThan, none, "Hard", false}};
    for (const auto& test : cases) {
        const CompareValueLoadoutCriteria criteria(test.comparison, test.inFile, [&] { return test.inGame; });
        EXPECT_EQ(criteria.IsMet(), test.isMet)
            << test.inFile << ' ' << engine::EnumName(test.comparison) << ' ' << test.inGame;
    }
    EXPECT_THROW(CompareValueLoadoutCriteria(Equal, 3, [] { return engine::JsonValue("3"); }).IsMet(),
                 std::invalid_argument);
}

}  // namespace
}  // namespace Velmora
