/*
 * Pins down the small containers and helpers: the keyed library, the ring buffer, history and
 * queue functions, distinct lists and numeric IDs. Each test fills one of them with a few values
 * and compares the whole content, so order and the treatment of duplicates are part of what is
 * checked.
 */
#include <gtest/gtest.h>

#include "core/utils/collection_utils.h"
#include "core/utils/library.h"
#include "core/utils/list_utils.h"
#include "core/utils/numeric_id.h"
#include "core/utils/ring_buffer.h"

namespace Velmora {
namespace {

struct Chapter {
    std::string ID;
    int Stars = 0;
    // The library matches entries to a key through this comparison, where 0 means equal.
    int CompareTo(const std::string& id) const { return ID.compare(id); }
    DESCRIBE(Chapter, (), ID, Stars)
};

TEST(Library, FindsTheFirstOfEqualKeysAndRemovesAll) {
    Library<Chapter> chapters;
    chapters.Add({"one", 1});
    chapters.Add({"two", 2});
    chapters.Add({"one", 3});
    ASSERT_TRUE(chapters.TryGet("one"));
    EXPECT_EQ(chapters.TryGet("one")->Stars, 1);
    EXPECT_EQ(chapters.Count([](const Chapter& chapter) { return chapter.Stars > 1; }), 2);
    // One call removes both entries named "one", which leaves "two" alone, and a second call finds
    // nothing to remove.
    EXPECT_TRUE(chapters.RemoveKey("one"));
    EXPECT_FALSE(chapters.ContainsKey("one"));
    EXPECT_FALSE(chapters.RemoveKey("one"));
    EXPECT_EQ(chapters.Count(), 1);
}

TEST(Library, CopiesShareTheirEntriesButNotTheSet) {
    Library<Chapter> chapters;
    chapters.Add({"one", 1});
    // The copy has a set of its own but points to the same entries. A change to an entry shows in
    // both libraries, while clearing the copy leaves the original full.
    Library<Chapter> copy = chapters;
    copy.TryGet("one")->Stars = 5;
    EXPECT_EQ(chapters.TryGet("one")->Stars, 5);
    copy.AddRange(chapters);
    EXPECT_EQ(copy.Count(), 1) << "the same entry is not added twice";
    copy.Clear();
    EXPECT_EQ(chapters.Count(), 1);
}

TEST(Library, StandsInDataAsAList) {
    Library<Chapter> chapters;
    engine::JsonReader reader;
    reader.Read(chapters, engine::ParseJson(R"([{"ID": "b", "Stars": 2}, {"ID": "a"}])", "test")).ThrowProblems();
    // The entries keep the order of the data, b before a, and the missing Stars stays at its
    // default of 0.
    EXPECT_EQ(engine::FormatJson(engine::ToJson(chapters)), R"([{"ID":"b","Stars":2},{"ID":"a","Stars":0}])");
}

TEST(RingBuffer, ReportsInTheOrderOfItsSlots) {
    RingBuffer<int> samples(3);
    // The old content shows that GetDataItems replaces what is in the vector instead of adding to
    // it.
    std::vector<int> found{99};
    samples.GetDataItems(found);
    EXPECT_TRUE(found.empty());
    EXPECT_FALSE(samples.TryGetLastValid());
    samples.Add(1);
    samples.Add(2);
    samples.Add(3);
    samples.GetDataItems(found);
    // Writing starts at the second slot: 1 and 2 fill slots 1 and 2, and 3 wraps round to slot 0.
    // The 4 then overwrites the 1, which gives 3, 4, 2.
    EXPECT_EQ(found, (std::vector<int>{3, 1, 2}));
    samples.Add(4);
    EXPECT_EQ(samples.TryGetLastValid(), 4);
    samples.GetDataItems(found);
    EXPECT_EQ(found, (std::vector<int>{3, 4, 2}));
}

TEST(CollectionUtils, HistoryForgetsOneOldValueAtATime) {
    std::vector<int> history{1, 2, 3, 4, 5};
    // The limit is 2, but a list that is already too long loses just its oldest value for the new
    // one and stays at five.
    CollectionUtils::TryAddHistory(history, 6, 2);
    EXPECT_EQ(history, (std::vector<int>{2, 3, 4, 5, 6}));
}

TEST(CollectionUtils, QueuesCanBeJumped) {
    std::deque<std::string> queue{"a", "b"};
    QueueExtensions::SkipQueue(queue, std::string("x"));
    EXPECT_EQ(QueueExtensions::TryDequeue(queue), "x");
    EXPECT_EQ(QueueExtensions::TryDequeue(queue), "a");
    EXPECT_EQ(QueueExtensions::TryDequeue(queue), "b");
    EXPECT_EQ(QueueExtensions::TryDequeue(queue), std::nullopt);
}

TEST(ListUtils, KeepsTheFirstElementOfEachKey) {
    const std::vector<std::string> words{"apple", "bean", "avocado", "beet"};
    const auto distinct = ListUtils::DistinctBy(words, [](const std::string& word) { return word[0]; });
    EXPECT_EQ(distinct, (std::vector<std::string>{"apple", "bean"}));
}

TEST(NumericID, CountsFromZeroAndReadsInvalidAsText) {
    NumericIDGenerator generator;
    EXPECT_EQ(generator.GenerateID().ToString(), "0");
    EXPECT_EQ(generator.GenerateID(), NumericID(1));
    // The largest 32-bit value is reserved as the invalid ID.
    EXPECT_EQ(NumericID(4294967295u), NumericID::Invalid);
    EXPECT_EQ(NumericID::Invalid.ToString(), "Invalid");
}

}  // namespace
}  // namespace Velmora
