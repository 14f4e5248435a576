/*
 * Pins down the number generator, the weighted drawing and the shuffle built on it, for fixed
 * seeds. The generator carries all its state in itself, so equal seeds or a copy give equal
 * numbers. Drawing and shuffling take the generator as an argument and hold none of their own,
 * which is why their results can be repeated here.
 */
#include <gtest/gtest.h>

#include "core/utils/list_utils.h"
#include "core/utils/random_number_provider.h"
#include "core/utils/weighted_random_item_provider.h"
#include "engine/base/log.h"

namespace Velmora {
namespace {

TEST(RandomNumberProvider, FollowsTheSequenceThatSeededBoardsRelyOn) {
    // m_a = 1, m_b = 65536 + 7: worked out by hand from the generator's definition.
    RandomNumberProvider random(65536 + 7);
    // Both halves move on separately: 7 is the low half of m_b and 1 its high half, so b becomes
    // 36969 * 7 + 1 = 258784.
    const std::uint32_t a = 18000 * 1, b = 36969 * 7 + 1;
    EXPECT_EQ(random.GetUint(), (b << 16) + a);
    // 258784 splits into a low half of 62176 and a carry of 3. The other half stands at 18000,
    // below 65536, so it has no carry and is simply multiplied.
    const std::uint32_t nextB = 36969 * (b & 0xFFFF) + (b >> 16);
    EXPECT_EQ(random.GetUint(), (nextB << 16) + 18000 * a);
}

TEST(RandomNumberProvider, CopiesGoOnWithTheSameNumbers) {
    RandomNumberProvider random(123456789012345);
    for (int i = 0; i < 10; ++i) random.Next();
    RandomNumberProvider copy = random;
    for (int i = 0; i < 10; ++i) {
        EXPECT_EQ(random.Next(-50, 50), copy.Next(-50, 50));
        EXPECT_EQ(random.NextSingle(), copy.NextSingle());
    }
}

TEST(RandomNumberProvider, StaysInItsRanges) {
    RandomNumberProvider random(987654321098765);
    for (int i = 0; i < 10000; ++i) {
        const int number = random.Next(-3, 4);
        ASSERT_TRUE(number >= -3 && number < 4);
        const double fraction = random.NextDouble();
        ASSERT_TRUE(fraction > 0 && fraction < 1);
    }
    EXPECT_EQ(random.Next(1), 0);
    RandomNumberProvider copy = random;
    // The copy was taken just before, so both sides draw the same number.
    EXPECT_EQ(random.Next(5, 5), copy.Next() + 5) << "an empty range only shifts the number";
    // The width of this range, 4294967295, does not fit a signed 32-bit int.
    random.Next(-2147483647 - 1, 2147483647);  // must not overflow
}

TEST(RandomNumberProvider, SeedZeroWarnsAndTakesTheClock) {
    engine::LogCapture log;
    RandomNumberProvider random(0);
    EXPECT_TRUE(log.Has("seed value 0"));
    EXPECT_NE(random.GetUint(), 0u);
}

TEST(WeightedRandomItemProvider, DrawsByWeightAndKeepsTheOthersWeightsOnRemoval) {
    WeightedRandomItemProvider<char> letters;
    letters.AddItem('A', 1);
    letters.AddItem('x', 0);
    letters.AddItem('B', 2);
    letters.AddItem('C', 3);
    RandomNumberProvider random(5551234567890);
    std::map<char, int> drawn;
    for (int i = 0; i < 60000; ++i) ++drawn[letters.GetRandomItem(random)];
    EXPECT_EQ(drawn.count('x'), 0u);
    // The weights add up to 6, so A gets 60000 * 1 / 6 draws. Without B they add up to 4, and A
    // gets 40000 * 1 / 4.
    EXPECT_NEAR(drawn['A'], 10000, 600);
    EXPECT_NEAR(drawn['B'], 20000, 600);

    letters.RemoveItem('B');
    drawn.clear();
    for (int i = 0; i < 40000; ++i) ++drawn[letters.GetRandomItem(random)];
    EXPECT_NEAR(drawn['A'], 10000, 600);
    EXPECT_NEAR(drawn['C'], 30000, 600);
    EXPECT_THROW(letters.RemoveItem('B'), std::out_of_range);

    letters.PullRandomItem(random);
    letters.PullRandomItem(random);
    // A and C have been pulled, which leaves only x with weight 0: nothing can be drawn, and the
    // empty char comes back.
    EXPECT_EQ(letters.GetRandomItem(random), '\0');
}

TEST(ListUtils, ShufflesAlikeForTheSameSeedAndLosesNothing) {
    std::vector<int> one{1, 2, 3, 4, 5, 6, 7, 8}, other = one;
    RandomNumberProvider first(77777777777), second(77777777777);
    ListUtils::Shuffle(one, first);
    ListUtils::Shuffle(other, second);
    EXPECT_EQ(one, other);
    // Rules out a shuffle that does nothing, which would pass the other two checks.
    EXPECT_NE(one, (std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8}));
    std::sort(one.begin(), one.end());
    EXPECT_EQ(one, (std::vector<int>{1, 2, 3, 4, 5, 6, 7, 8}));
}

}  // namespace
}  // namespace Velmora
