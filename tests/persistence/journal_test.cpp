/*
 * Tests a journal on disk that hands out its entries in batches and keeps a batch until it is
 * forgotten. TakeAll() empties it by that cycle, Oldest() and then Forget(), and so shows what is
 * left and in which order. The tests cover restarts, files cut off at any byte and the limit on
 * size.
 */
#include "engine/base/storage/journal.h"

#include "support/game_folders.h"

namespace engine {
namespace {

class JournalTest : public GameFoldersTest {
protected:
    // Everything that is there, as one text.
    static std::string TakeAll(Journal& journal) {
        std::string all;
        while (const auto batch = journal.Oldest()) {
            for (const JsonValue& entry : batch->entries) all += entry.at("id").get<std::string>() + " ";
            journal.Forget(*batch);
        }
        return all;
    }
    // The line break in the text must be written escaped, as an entry takes up one line of the
    // file.
    static JsonValue Entry(const std::string& id) { return {{"id", id}, {"text", "two\nlines"}}; }

    const Path m_folder = Persistent("Reports");
};

TEST_F(JournalTest, KeepsEntriesUntilTheyAreForgotten) {
    Journal journal(m_folder, 10'000);
    EXPECT_FALSE(journal.Oldest());
    journal.Add(Entry("a"));
    const auto sent = journal.Oldest();
    journal.Add(Entry("b"));
    EXPECT_EQ(journal.Oldest()->entries.size(), 1u) << "what comes later is none of this batch";
    EXPECT_EQ(Journal(m_folder, 10'000).Oldest()->entries, sent->entries) << "after a restart";
    journal.Forget(*sent);
    // Forgetting a batch twice does no harm and leaves the later entry alone.
    journal.Forget(*sent);
    EXPECT_EQ(TakeAll(journal), "b ");
    EXPECT_TRUE(Files::ListBelow(m_folder).empty());
}

TEST_F(JournalTest, AKillAtAnyByteCostsAtMostTheLastEntry) {
    {
        Journal journal(m_folder, 10'000);
        for (const char* id : {"a", "b"}) journal.Add(Entry(id));
    }
    const Path file = Files::ListBelow(m_folder).front();
    const std::string whole = *Files::Read(file);
    const std::size_t first = whole.find('\n') + 1;
    for (std::size_t size = 0; size < whole.size(); ++size) {
        LogCapture log;
        Files::Write(file, whole.substr(0, size));
        Journal journal(m_folder, 10'000);
        journal.Add(Entry("c"));
        // An entry counts once its JSON is complete, even without the line break. With lines of 30
        // bytes each, 0 to 28 bytes keep nothing, 29 to 58 keep "a" and 59 keep both. The new
        // entry must not run into a torn one.
        const std::string expected = size + 1 < first ? "c " : size + 1 < whole.size() ? "a c " : "a b c ";
        ASSERT_EQ(TakeAll(journal), expected) << "with " << size << " bytes";
    }
}

TEST_F(JournalTest, TheOldestMakeRoom) {
    constexpr std::size_t k_most = 4'000;
    Journal journal(m_folder, k_most);
    const auto late = [&journal] {
        journal.Add(Entry("0"));
        return *journal.Oldest();
    }();
    for (int i = 1; i <= 1000; ++i) {
        journal.Add(Entry(std::to_string(i)));
        std::size_t bytes = 0;
        for (const Path& file : Files::ListBelow(m_folder)) bytes += std::filesystem::file_size(file);
        ASSERT_LE(bytes, k_most);
    }
    // This batch was pushed out long ago; forgetting it must not touch the entries that took its
    // place.
    journal.Forget(late);
    const std::string left = TakeAll(journal);
    EXPECT_TRUE(left.ends_with(" 999 1000 ")) << left;
    // Room is made bit by bit: 300 characters are about 75 ids such as "999 ", so the journal was
    // not simply emptied.
    EXPECT_GT(left.size(), 300u);
}

}  // namespace
}  // namespace engine
