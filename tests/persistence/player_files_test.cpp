#include "engine/base/storage/player_files.h"

#include <csignal>

#include <sys/wait.h>

#include "engine/base/preferences.h"
#include "engine/base/storage/joint_write.h"
#include "support/game_folders.h"

namespace engine {
namespace {

class PlayerFilesTest : public GameFoldersTest {
protected:
    void TearDown() override {
        PlayerFiles::Close();
        GameFoldersTest::TearDown();
    }
    // A text is whole when it begins with a capital.
    FileState Load() {
        m_text.clear();
        return PlayerFiles::Load(m_file, [this](const std::string& bytes, const Path&) {
            if (bytes.empty() || bytes[0] < 'A' || bytes[0] > 'Z') return false;
            m_text = bytes;
            return true;
        });
    }
    static void Put(const Path& path, const char* text) {
        std::filesystem::remove_all(path);
        if (text == k_folder) std::filesystem::create_directories(path);
        else if (text) Files::Write(path, text);
    }

    static constexpr const char* k_folder = "(a folder, which nobody can read)";
    const PlayerFile m_file{Persistent("Player1/goods")};
    std::string m_text;
};

TEST_F(PlayerFilesTest, OnlyAMissingFileMeansThatThereIsNothing) {
    const struct {
        const char *next, *present, *previous;
        FileState state;
        const char* text;
    } cases[] = {
        {nullptr, nullptr, nullptr, FileState::Missing, ""},
        {"half", nullptr, nullptr, FileState::Missing, ""},
        {nullptr, "Now", "Before", FileState::Whole, "Now"},
        {"half", "Now", "Before", FileState::Whole, "Now"},
        {"Next", "Now", "Before", FileState::Whole, "Next"},
        {"Next", nullptr, "Before", FileState::Whole, "Next"},
        {nullptr, "half", "Before", FileState::Whole, "Before"},
        {nullptr, nullptr, "Before", FileState::Whole, "Before"},
        {nullptr, "half", "half", FileState::Damaged, ""},
        {nullptr, "", nullptr, FileState::Damaged, ""},
        {nullptr, k_folder, "Before", FileState::Unreadable, ""},
        {nullptr, "half", k_folder, FileState::Unreadable, ""},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(fmt::format("{} / {} / {}", each.next ? each.next : "-", each.present ? each.present : "-",
                                 each.previous ? each.previous : "-"));
        LogCapture log;
        PlayerFiles::Delete(m_file);
        Put(m_file.next, each.next);
        Put(m_file.path, each.present);
        Put(m_file.previous, each.previous);
        EXPECT_EQ(Load(), each.state);
        EXPECT_EQ(m_text, each.text);
        EXPECT_EQ(Load(), each.state) << "the second time";
        const bool mayWrite = each.state == FileState::Missing || each.state == FileState::Whole;
        EXPECT_EQ(PlayerFiles::Save(m_file, "Later"), mayWrite);
        if (mayWrite) { EXPECT_EQ(Load(), FileState::Whole); }
        PlayerFiles::GiveUp(m_file);
        EXPECT_EQ(Load(), FileState::Missing) << "the player may begin anew";
    }
}

TEST_F(PlayerFilesTest, ADriveThatIsAwayIsNotANewPlayer) {
    std::filesystem::create_directories(m_root / "persistent");
    std::filesystem::create_directory_symlink(m_root / "drive", Persistent("Player1"));
    LogCapture log;
    EXPECT_EQ(Load(), FileState::Unreadable);
    std::filesystem::create_directories(m_root / "drive");
    EXPECT_EQ(Load(), FileState::Missing);
}

TEST_F(PlayerFilesTest, WhatTheDiskDoesNotTakeStaysDue) {
    ASSERT_TRUE(PlayerFiles::Save(m_file, "Old"));
    Put(m_file.next, k_folder);
    LogCapture log;
    EXPECT_FALSE(PlayerFiles::Save(m_file, "New"));
    EXPECT_FALSE(PlayerFiles::Save(m_file, "Newer"));
    EXPECT_FALSE(PlayerFiles::WriteDue());
    EXPECT_EQ(Files::Read(m_file.path), "Old");
    EXPECT_EQ(Load(), FileState::Whole);
    EXPECT_EQ(m_text, "Newer");

    Put(m_file.next, nullptr);
    EXPECT_TRUE(PlayerFiles::IsWriteDue());
    PlayerFiles::Close();
    EXPECT_EQ(Files::Read(m_file.path), "Newer");
    EXPECT_EQ(Files::Read(m_file.previous), "Old");
}

TEST_F(PlayerFilesTest, AFolderBelongsToOneGameAndIsCleanedByIt) {
    Put(Persistent("Player1/goods.new-12-3"), "half");
    Put(Persistent("my.new-boat"), "of the player's own");
    ASSERT_TRUE(PlayerFiles::Open(Persistent(""), m_root / "cache"));
    EXPECT_FALSE(std::filesystem::exists(Persistent("Player1/goods.new-12-3")));
    EXPECT_TRUE(std::filesystem::exists(Persistent("my.new-boat")));
    EXPECT_FALSE(PlayerFiles::Open(Persistent(""), m_root / "cache"));
    PlayerFiles::Close();
    EXPECT_TRUE(PlayerFiles::Open(Persistent(""), m_root / "cache"));
}

// A purchase stands in two files. Kills at any moment must not leave one of them behind.
TEST_F(PlayerFilesTest, WhatIsWrittenJointlySurvivesAsOne) {
    const PlayerFile other(Persistent("Datastores/progress.ds"), Persistent("Datastores/progress.staging.ds"),
                           Persistent("Datastores/progress.previous.ds"));
    const auto count = [](const PlayerFile& file) {
        int count = 0;
        PlayerFiles::Load(file, [&count](const std::string& text, const Path&) {
            count = std::stoi(text);
            return true;
        });
        return count;
    };
    int last = 0;
    for (int round = 0; round < 25; ++round) {
        int reports[2];
        ASSERT_EQ(::pipe(reports), 0);
        const pid_t child = ::fork();
        if (child == 0) {
            for (int next = last + 1;; ++next) {
                {
                    const JointWrite together;
                    PlayerFiles::Save(m_file, std::to_string(next));
                    PlayerFiles::Save(other, std::to_string(next));
                }
                if (::write(reports[1], &next, sizeof next) != sizeof next) ::_exit(1);
            }
        }
        ::close(reports[1]);
        ASSERT_EQ(::read(reports[0], &last, sizeof last), static_cast<ssize_t>(sizeof last));
        ::usleep(static_cast<useconds_t>(round * 137));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        while (::read(reports[0], &last, sizeof last) == sizeof last) {}
        ::close(reports[0]);

        ASSERT_TRUE(PlayerFiles::Open(Persistent(""), m_root / "cache"));
        EXPECT_GE(count(m_file), last);
        EXPECT_EQ(count(m_file), count(other));
        last = count(m_file);
        PlayerFiles::Close();
    }
}

TEST_F(PlayerFilesTest, WhatIsWrittenJointlyStaysTogetherAfterAFullDisk) {
    const PlayerFile other(Persistent("progress"));
    for (const PlayerFile& file : {m_file, other}) PlayerFiles::Save(file, "Old");
    Put(other.path.string() + ".joint", k_folder);
    LogCapture log;
    {
        const JointWrite together;
        PlayerFiles::Save(m_file, "Paid");
        PlayerFiles::Save(other, "Bought");
    }
    EXPECT_FALSE(PlayerFiles::Save(m_file, "Paid twice"));
    EXPECT_FALSE(PlayerFiles::WriteDue());
    EXPECT_EQ(Files::Read(m_file.path), "Old");

    Put(other.path.string() + ".joint", nullptr);
    EXPECT_TRUE(PlayerFiles::WriteDue());
    EXPECT_EQ(Files::Read(m_file.path), "Paid twice");
    EXPECT_EQ(Files::Read(other.path), "Bought");
}

TEST_F(PlayerFilesTest, AVersionThatCouldNotTakeItsPlaceDoesNotComeBackLater) {
    const PlayerFile other(Persistent("progress"));
    Put(m_file.path, k_folder);
    LogCapture log;
    EXPECT_FALSE(PlayerFiles::Save(m_file, "Old"));
    Put(m_file.path, nullptr);
    {
        const JointWrite together;
        PlayerFiles::Save(m_file, "New");
        PlayerFiles::Save(other, "New");
    }
    EXPECT_FALSE(PlayerFiles::IsWriteDue());
    EXPECT_EQ(Load(), FileState::Whole);
    EXPECT_EQ(m_text, "New");
}

// The folder may have been copied to another place since the game was killed.
TEST_F(PlayerFilesTest, AnUnfinishedJointWriteIsFinishedByTheNextStart) {
    const PlayerFile other(Persistent("progress"));
    Put(m_file.path.string() + ".joint", "Paid");
    Put(other.path.string() + ".joint", "Bought");
    Put(other.path, k_folder);
    Put(Persistent("joint.list"), "Player1/goods\nPlayer1/goods.previous\nprogress\nprogress.previous\n");
    LogCapture log;
    ASSERT_TRUE(PlayerFiles::Open(Persistent(""), m_root / "cache"));
    EXPECT_EQ(Load(), FileState::Whole);
    const auto load = [&other] {
        return PlayerFiles::Load(other, [](const auto& text, const Path&) { return text == "Bought"; });
    };
    EXPECT_EQ(load(), FileState::Unreadable);
    EXPECT_FALSE(PlayerFiles::Save(other, "New player"));
    Put(other.path, nullptr);
    EXPECT_EQ(load(), FileState::Whole);
}

TEST_F(PlayerFilesTest, PreferencesThatCanNotBeReadAreAddedToLater) {
    const PlayerFile file(Persistent("Preferences.json"));
    const auto write = [&] { Files::Write(file.path, R"({"volume": 3, "language": "fr"})"); };
    Put(file.path, k_folder);
    LogCapture log;
    {
        Preferences preferences(file.path);
        EXPECT_FALSE(preferences.Has("volume"));
        preferences.SetInt("volume", 5);
        preferences.Save();
        EXPECT_TRUE(std::filesystem::is_directory(file.path));
        Put(file.path, nullptr);
        write();
    }
    const Preferences preferences(file.path);
    EXPECT_EQ(preferences.GetInt("volume"), 5);
    EXPECT_EQ(preferences.GetText("language"), "fr");
}

}  // namespace
}  // namespace engine
