/*
 * Runs pairs of dotted paths through the matcher, with wildcards on the left or the right.
 */
#include "economy/unlockables/wildcard_utils.h"

#include <gtest/gtest.h>

namespace Velmora {
namespace {

TEST(WildcardUtils, ComparesPathsWithWildcardsOnEitherSide) {
    // One star takes exactly one part, two take one or more: a.** fits a.b.c but not a.
    const std::tuple<const char*, const char*, bool> cases[] = {
        {"a.*.c", "a.b.c", true}, {"a.*", "a.b.c", false}, {"a.**", "a.b.c", true},  {"a.**", "a", false},
        {"a.b", "a.b", true},     {"a.b", "a.B", false},   {"a.b.c", "a.*.*", true}, {"**", "a.b", true},
    };
    for (const auto& [a, b, matches] : cases)
        EXPECT_EQ(WildcardUtils::QuickWildcardMatch(a, b), matches) << a << " and " << b;
}

}  // namespace
}  // namespace Velmora
