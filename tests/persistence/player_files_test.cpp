/*
 * Runs PlayerFiles on real files in a test folder and checks what a load finds, when a write stays
 * due and what a killed process leaves behind. Each file has three places: next, path and
 * previous. Save makes bytes due, and WriteDue, Close or the worker pool brings them to the disk.
 * Files saved inside one JointWrite scope must appear together or not at all. The state of
 * PlayerFiles is shared by the whole process, so the fixture closes it after each test, and the
 * tests that kill a child call Open in the parent before they look at its files.
 */
#include "engine/base/storage/player_files.h"

#include <csignal>

#include <sys/ptrace.h>
#include <sys/wait.h>

#include "engine/base/preferences.h"
#include "engine/base/storage/joint_write.h"
#include "support/game_folders.h"

namespace engine {
namespace {

class PlayerFilesTest : public GameFoldersTest {
protected:
    // Close writes what is still due, so it has to run before the base fixture takes down its
    // folders. Without it, bytes left due by one test would reach into the next.
    void TearDown() override {
        PlayerFiles::Close();
        GameFoldersTest::TearDown();
    }
    // A text is whole when it begins with a capital.
    FileState Load() {
        // A load that fails must leave an empty text, not the one of the load before it; the table
        // below relies on this for each state other than Whole.
        m_text.clear();
        // This callback is the judge of wholeness. When it returns false, Load turns to another
        // version of the file, so "half" stands for a write that was cut short.
        return PlayerFiles::Load(m_file, [this](const std::string& bytes, const Path&) {
            if (bytes.empty() || bytes[0] < 'A' || bytes[0] > 'Z') return false;
            m_text = bytes;
            return true;
        });
    }
    // Brings one place into a known state: null leaves nothing there, k_folder makes a folder, and
    // other text becomes a file. Whatever was there goes first, because a folder from an earlier
    // step would block the write.
    static void Put(const Path& path, const char* text) {
        std::filesystem::remove_all(path);
        // This compares pointers, not characters, so only the constant k_folder itself asks for a
        // folder.
        if (text == k_folder) std::filesystem::create_directories(path);
        else if (text) Files::Write(path, text);
    }

    // A folder in the place of a file is there and yet fails to open as one. The tests use it both
    // for a file that can't be read and for a disk that doesn't take a write.
    static constexpr const char* k_folder = "(a folder, which nobody can read)";
    const PlayerFile m_file{Persistent("Player1/goods")};
    std::string m_text;
};

// A whole next wins, then path, then previous. A half next alone counts as Missing, because the
// first write never finished and nothing older is lost. A place that can't be read gives
// Unreadable even when previous holds "Before", since falling back could pass old progress off as
// the latest.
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
        // Loading may move files between the three places, so a second load has to come to the
        // same answer as the first.
        EXPECT_EQ(Load(), each.state) << "the second time";
        // Damaged and Unreadable refuse a save, so that a new game can't replace bytes that might
        // still be rescued.
        const bool mayWrite = each.state == FileState::Missing || each.state == FileState::Whole;
        EXPECT_EQ(PlayerFiles::Save(m_file, "Later"), mayWrite);
        if (mayWrite) {
            EXPECT_TRUE(PlayerFiles::WriteDue());
            EXPECT_EQ(Files::Read(m_file.path), "Later");
        }
        // GiveUp is the way out of a refusal: after it, even a damaged or unreadable file loads as
        // Missing, and Missing allows a save.
        PlayerFiles::GiveUp(m_file);
        EXPECT_EQ(Load(), FileState::Missing) << "the player may begin anew";
    }
}

// Player1 is a link to a folder that doesn't exist yet, like a drive that isn't mounted. That must
// not pass for Missing, or the game would start a new player. Once the target exists and is empty,
// Missing is the right answer.
TEST_F(PlayerFilesTest, ADriveThatIsAwayIsNotANewPlayer) {
    std::filesystem::create_directories(m_root / "persistent");
    std::filesystem::create_directory_symlink(m_root / "drive", Persistent("Player1"));
    LogCapture log;
    EXPECT_EQ(Load(), FileState::Unreadable);
    std::filesystem::create_directories(m_root / "drive");
    EXPECT_EQ(Load(), FileState::Missing);
}

TEST_F(PlayerFilesTest, WhatTheDiskDoesNotTakeStaysDue) {
    PlayerFiles::Save(m_file, "Old");
    ASSERT_TRUE(PlayerFiles::WriteDue());
    // A folder in the place of next makes each write of this file fail until it is taken away.
    Put(m_file.next, k_folder);
    LogCapture log;
    PlayerFiles::Save(m_file, "New");
    EXPECT_FALSE(PlayerFiles::WriteDue());
    // The later save replaces the one still due. "New" therefore never reaches the disk, and the
    // last line of this test finds "Old" in previous.
    PlayerFiles::Save(m_file, "Newer");
    EXPECT_FALSE(PlayerFiles::WriteDue());
    EXPECT_EQ(Files::Read(m_file.path), "Old");
    // The disk still holds "Old", so this load is answered from the bytes that are due.
    EXPECT_EQ(Load(), FileState::Whole);
    EXPECT_EQ(m_text, "Newer");

    // It keeps only itself from the disk.
    const PlayerFile other(Persistent("progress"));
    // The name with .joint is the one used for writes of several files together. Blocking it as
    // well shuts this file out on that way too, while the other file still gets through.
    Put(m_file.path.string() + ".joint", k_folder);
    PlayerFiles::Save(other, "Other");
    EXPECT_FALSE(PlayerFiles::WriteDue());
    EXPECT_EQ(Files::Read(other.path), "Other");

    Put(m_file.next, nullptr);
    // Taking the obstacle away writes nothing by itself; the bytes stay due until Close tries
    // again.
    EXPECT_TRUE(PlayerFiles::IsWriteDue());
    PlayerFiles::Close();
    EXPECT_EQ(Files::Read(m_file.path), "Newer");
    EXPECT_EQ(Files::Read(m_file.previous), "Old");
}

// Somebody who sells something waits for the disk before he says "yours".
TEST_F(PlayerFilesTest, APromiseIsKeptWhenItsFilesAreOnTheDisk) {
    // Waits for the worker first and then runs what it posted to the main thread, because the task
    // only ends there. False means either "not yet" or "failed".
    const auto finish = [](const Task<bool>& task) {
        WorkerPool::WaitUntilIdle();
        MainThread::RunPosted();
        return task.IsDone() && task.Result();
    };
    EXPECT_TRUE(PlayerFiles::WhenStored().IsDone()) << "there is nothing to wait for";
    Task<bool> bought;
    {
        const JointWrite together;
        PlayerFiles::Save(m_file, "Paid");
        bought = PlayerFiles::WhenStored();
        // Saves made inside the scope are held back until it ends, so the promise can't be kept
        // yet, however long the worker is given.
        EXPECT_FALSE(finish(bought));
        // This save is made when the scope closes and still belongs to the same joint write, so
        // "Paid" and "Bought" reach the disk together.
        JointWrite::SaveAtEnd(this, [this] { PlayerFiles::Save(PlayerFile(Persistent("progress")), "Bought"); });
    }
    EXPECT_TRUE(finish(bought));
    EXPECT_EQ(Files::Read(m_file.path), "Paid");
    EXPECT_EQ(Files::Read(Persistent("progress")), "Bought");

    LogCapture log;
    // Save also takes a function that makes the bytes. Its exception doesn't come out of Save; the
    // promise fails instead, and the file keeps "Paid".
    PlayerFiles::Save(m_file, []() -> std::string { throw std::runtime_error("a feature's fault"); });
    EXPECT_FALSE(finish(PlayerFiles::WhenStored()));
    EXPECT_EQ(Files::Read(m_file.path), "Paid");
    Put(m_file.next, k_folder);
    PlayerFiles::Save(m_file, "Paid twice");
    EXPECT_FALSE(finish(PlayerFiles::WhenStored()));
    Put(m_file.next, nullptr);
    // Asking again is enough to have the due bytes tried once more; no new save is needed.
    EXPECT_TRUE(finish(PlayerFiles::WhenStored()));
    EXPECT_EQ(Files::Read(m_file.path), "Paid twice");
}

// Open removes leftovers of unfinished writes but spares a name that merely looks similar, such as
// my.new-boat. It returns false while the folder is already open, and Close lets it be opened
// again.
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

// A game whose files are looked at after its death.
class KilledGame : public PlayerFilesTest {
protected:
    // Gives 0 when no version is whole. The end mark matters because a cut number still reads as a
    // number: "12." cut to "1" would pass as 1 without it.
    static int Count(const PlayerFile& file) {
        int count = 0;
        PlayerFiles::Load(file, [&count](const std::string& text, const Path&) {
            // The game may have died before the last byte.
            if (!text.ends_with(k_end)) return false;
            count = std::stoi(text);
            return true;
        });
        return count;
    }
    // The order counts: m_file comes first, so outside a JointWrite it may be one step ahead of
    // m_other, but not behind it.
    void SaveBoth(int count) const {
        const std::string text = std::to_string(count) + k_end;
        PlayerFiles::Save(m_file, text);
        PlayerFiles::Save(m_other, text);
    }

    // Runs the work in another process, which dies before its system call of this number. False when it lived on.
    static bool KillAtCall(int number, const std::function<void()>& work) {
        WorkerPool::Stop();  // threads don't come along
        const pid_t child = ::fork();
        if (child == 0) {
            // The child stops itself once it is traced, so that the parent can set its options
            // before the work begins.
            if (::ptrace(PTRACE_TRACEME, 0, nullptr, nullptr) != 0) ::_exit(1);
            ::raise(SIGSTOP);
            work();
            ::_exit(0);
        }
        // The first wait catches that stop. The options then have new threads traced as well, mark
        // stops at system calls with an extra bit, and kill the child if this process dies.
        int status = 0;
        ::waitpid(child, &status, 0);
        ::ptrace(PTRACE_SETOPTIONS, child, nullptr, PTRACE_O_TRACECLONE | PTRACE_O_TRACESYSGOOD | PTRACE_O_EXITKILL);
        // Each turn lets the stopped thread run to its next stop and waits for whichever thread
        // stops next; __WALL includes the threads the child has started.
        for (pid_t thread = child; thread > 0; thread = ::waitpid(-1, &status, __WALL)) {
            if (thread == child && WIFEXITED(status)) return false;
            // The bit 0x80 tells a stop at a system call from one caused by an ordinary signal.
            const bool isCall = WIFSTOPPED(status) && WSTOPSIG(status) == (SIGTRAP | 0x80);
            // Entering a call and returning from it are both such stops, and both count down the
            // number.
            if (isCall && number-- == 0) break;
            ::ptrace(PTRACE_SYSCALL, thread, nullptr, nullptr);
        }
        ::kill(child, SIGKILL);
        // Collects the child and its threads until none is left. Only then is it certain that
        // nothing writes to the folder any more and the parent may open it.
        while (::waitpid(-1, &status, __WALL) > 0) {}
        return true;
    }

    static constexpr char k_end = '.';
    const PlayerFile m_other{Persistent("Datastores/progress.ds"), Persistent("Datastores/progress.staging.ds"),
                             Persistent("Datastores/progress.previous.ds")};
};

// A purchase stands in two files.
TEST_F(KilledGame, HasAllOfAJointWriteOrNothing) {
    // Both files start whole at 1, so each round has an earlier state to fall back to.
    SaveBoth(1);
    ASSERT_TRUE(PlayerFiles::WriteDue());
    int last = 1;
    bool wasKilled = true;
    // Each round kills the child one stop later than the last, until a child gets through its work
    // alive.
    for (int call = 0; wasKilled; ++call) {
        ASSERT_LT(call, 2000);
        wasKilled = KillAtCall(call, [this, last] {
            {
                const JointWrite together;
                SaveBoth(last + 1);
            }
            PlayerFiles::WriteDue();
        });
        // Plays the next start of the game, which must finish or drop a joint write before the
        // files are counted.
        ASSERT_TRUE(PlayerFiles::Open(Persistent(""), m_root / "cache"));
        const int count = Count(m_file);
        ASSERT_EQ(count, Count(m_other)) << "killed at call " << call;
        // With last at 1 the child saves 2, so 1 and 1 or 2 and 2 are fine, but 2 and 1 is not.
        ASSERT_TRUE(count == last || count == last + 1);
        last = count;
        PlayerFiles::Close();
    }
    // The round that survives adds at most one, which gives 2. More than that proves that some
    // child was killed after its joint write had taken hold.
    EXPECT_GT(last, 2);
}

// At moments that nobody chose, while a worker writes and the game goes on saving.
TEST_F(KilledGame, HasWhatItWasPromisedAndNothingWithoutWhatCameBefore) {
    int last = 0;
    for (int round = 0; round < 25; ++round) {
        int reports[2];
        ASSERT_EQ(::pipe(reports), 0);
        WorkerPool::Stop();
        const pid_t child = ::fork();
        if (child == 0) {
            for (int next = last + 1;; ++next) {
                SaveBoth(next);
                if (next % 3 != 0) continue;
                // A number is reported only after WriteDue has succeeded, so each report is a
                // promise. Starting from 0, the child saves 1 and 2 without waiting and reports 3.
                if (!PlayerFiles::WriteDue() || ::write(reports[1], &next, sizeof next) != sizeof next) ::_exit(1);
            }
        }
        ::close(reports[1]);
        // Waits for the first report, so that there is a promise to check in each round.
        ASSERT_EQ(::read(reports[0], &last, sizeof last), static_cast<ssize_t>(sizeof last));
        ::usleep(static_cast<useconds_t>(round * 137));
        ::kill(child, SIGKILL);
        ::waitpid(child, nullptr, 0);
        // Reads the reports sent before the kill and keeps the newest. The loop ends because the
        // parent has closed its own writing end and the child is dead.
        while (::read(reports[0], &last, sizeof last) == sizeof last) {}
        ::close(reports[0]);

        ASSERT_TRUE(PlayerFiles::Open(Persistent(""), m_root / "cache"));
        const int first = Count(m_file), second = Count(m_other);
        EXPECT_GE(second, last);
        // After a promise of 6, finding 8 and 7 is fine. Finding 7 and 8 would mean that a later
        // save had overtaken an earlier one.
        EXPECT_TRUE(first == second || first == second + 1) << first << " and " << second;
        // The next child goes on from what was found, so the numbers only grow.
        last = first;
        PlayerFiles::Close();
    }
}

TEST_F(PlayerFilesTest, WhatIsWrittenJointlyStaysTogetherAfterAFullDisk) {
    const PlayerFile other(Persistent("progress"));
    for (const PlayerFile& file : {m_file, other}) PlayerFiles::Save(file, "Old");
    ASSERT_TRUE(PlayerFiles::WriteDue());
    // Only the second file of the pair is blocked, yet neither may change on the disk.
    Put(other.path.string() + ".joint", k_folder);
    LogCapture log;
    {
        const JointWrite together;
        PlayerFiles::Save(m_file, "Paid");
        PlayerFiles::Save(other, "Bought");
    }
    EXPECT_FALSE(PlayerFiles::WriteDue());
    // A later save of one file alone must not slip past the pair that is still due, or "Paid
    // twice" would stand there without "Bought".
    PlayerFiles::Save(m_file, "Paid twice");
    EXPECT_FALSE(PlayerFiles::WriteDue());
    EXPECT_EQ(Files::Read(m_file.path), "Old");

    Put(other.path.string() + ".joint", nullptr);
    EXPECT_TRUE(PlayerFiles::WriteDue());
    EXPECT_EQ(Files::Read(m_file.path), "Paid twice");
    EXPECT_EQ(Files::Read(other.path), "Bought");
}

TEST_F(PlayerFilesTest, AVersionThatCouldNotTakeItsPlaceDoesNotComeBackLater) {
    const PlayerFile other(Persistent("progress"));
    // The new version can be written but can't take its place, so "Old" may be left waiting in
    // next. A whole next wins over path, so the joint write of "New" has to get rid of it.
    Put(m_file.path, k_folder);
    LogCapture log;
    PlayerFiles::Save(m_file, "Old");
    EXPECT_FALSE(PlayerFiles::WriteDue());
    Put(m_file.path, nullptr);
    {
        const JointWrite together;
        PlayerFiles::Save(m_file, "New");
        PlayerFiles::Save(other, "New");
    }
    EXPECT_TRUE(PlayerFiles::WriteDue());
    EXPECT_EQ(Load(), FileState::Whole);
    EXPECT_EQ(m_text, "New");
}

// The folder may have been copied to another place since the game was killed.
TEST_F(PlayerFilesTest, AnUnfinishedJointWriteIsFinishedByTheNextStart) {
    const PlayerFile other(Persistent("progress"));
    // Builds by hand what a killed game leaves: the new contents under .joint names and a list of
    // the files concerned. The names in the list are relative to the folder.
    Put(m_file.path.string() + ".joint", "Paid");
    Put(other.path.string() + ".joint", "Bought");
    // Blocks one of the two files, so that the start can finish goods but not progress.
    Put(other.path, k_folder);
    Put(Persistent("joint.list"), "Player1/goods\nPlayer1/goods.previous\nprogress\nprogress.previous\n");
    LogCapture log;
    ASSERT_TRUE(PlayerFiles::Open(Persistent(""), m_root / "cache"));
    EXPECT_EQ(Load(), FileState::Whole);
    const auto load = [&other] {
        return PlayerFiles::Load(other, [](const auto& text, const Path&) { return text == "Bought"; });
    };
    EXPECT_EQ(load(), FileState::Unreadable);
    // "Bought" is still waiting for its place, and a save now would lose it.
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
        // Nobody knows what the unreadable file holds, so saving must leave it alone and keep the
        // change for later.
        preferences.Save();
        EXPECT_TRUE(std::filesystem::is_directory(file.path));
        Put(file.path, nullptr);
        write();
    }
    {
        const Preferences preferences(file.path);
        // Only the value that was set is laid over the file: volume goes from 3 to 5, and language
        // stays "fr".
        EXPECT_EQ(preferences.GetInt("volume"), 5);
        EXPECT_EQ(preferences.GetText("language"), "fr");
    }
    // Writes what is due first, so that it can't land on the files made by hand below.
    ASSERT_TRUE(PlayerFiles::WriteDue());
    write();
    std::filesystem::copy(file.path, file.previous, std::filesystem::copy_options::overwrite_existing);
    Put(file.path, "{}");
    EXPECT_EQ(Preferences(file.path).GetInt("volume"), 3) << "the game never writes an empty one";
    {
        Preferences preferences(file.path);
        // Deleting everything on purpose must last. It must not look like the empty file above,
        // which brings the previous version back.
        preferences.DeleteAll();
    }
    EXPECT_FALSE(Preferences(file.path).Has("volume"));
}

}  // namespace
}  // namespace engine
