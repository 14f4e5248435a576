/*
 * Lets a forked child process really die and checks the crash record it leaves. The child installs
 * the handler on a file and falls, once over a full stack and once over an exception followed by
 * abort, while the parent waits for it and then reads the file. The folder is removed before the
 * record is checked, so a failed check leaves no files behind.
 */
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "analytics/reports/crashes/stack_names.h"
#include "engine/base/log.h"

namespace Velmora {
namespace {

// Until the stack is full.
[[gnu::noinline]] int CountBarnacles(volatile int* last) {
    // This never holds in the test: the first value is 0 and each call hands a 0 on.
    if (*last < 0) return 0;
    volatile int barnacles[1024] = {*last};
    // Adding after the call keeps it from being a tail call, which could reuse one frame and never
    // fill the stack.
    return CountBarnacles(barnacles) + barnacles[1];
}

TEST(CrashTest, LeavesNamesAndTheLastWordsEvenWhenTheStackIsFull) {
    const engine::Path folder = engine::Path(testing::TempDir()) / ("crash_test_" + std::to_string(::getpid()));
    const engine::Path file = folder / "last.record";
    const pid_t game = ::fork();
    if (game == 0) {
        // The Info line below isn't printed at this level, yet the record must still hold it.
        engine::Log::SetPrintedLevel(engine::LogLevel::Warning);
        const rlimit noDump{0, 0};
        ::setrlimit(RLIMIT_CORE, &noDump);
        engine::CrashHandler::Install(file);
        engine::CrashHandler::SetVersion("1.2.3");
        engine::Log::Info("The tide is coming in");
        volatile int first = 0;
        ::_exit(CountBarnacles(&first));
    }
    int status = 0;
    ::waitpid(game, &status, 0);
    EXPECT_FALSE(WIFEXITED(status) && WEXITSTATUS(status) == 0);

    const auto record = engine::CrashRecord::Read(file);
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(record);
    EXPECT_EQ(record->signal, SIGSEGV);
    EXPECT_EQ(record->processId, game);
    EXPECT_EQ(record->version, "1.2.3");
    EXPECT_EQ(record->log.back(), "The tide is coming in");
    EXPECT_NE(NameStack(*record).find("CountBarnacles"), std::string::npos) << NameStack(*record);
}

// Kept out of line so that its name can appear in the stack.
[[gnu::noinline]] void DropAnchor(bool isOverboard) {
    if (isOverboard) throw std::runtime_error("The anchor has no rope");
}

TEST(CrashTest, AnExceptionThatEndsTheGameIsToldWithThePlaceThatThrewIt) {
    const engine::Path folder = engine::Path(testing::TempDir()) / ("throw_test_" + std::to_string(::getpid()));
    const engine::Path file = folder / "last.record";
    const pid_t game = ::fork();
    if (game == 0) {
        const rlimit noDump{0, 0};
        ::setrlimit(RLIMIT_CORE, &noDump);
        engine::CrashHandler::Install(file);
        // The stack is already unwound when the catch block runs, so DropAnchor can be in the
        // record only if the place was noted at the throw.
        try {
            DropAnchor(true);
        } catch (const std::exception& error) { engine::CrashHandler::Record(error); }
        std::abort();  // what falls over on the way out is not what broke
    }
    int status = 0;
    ::waitpid(game, &status, 0);
    const auto record = engine::CrashRecord::Read(file);
    std::filesystem::remove_all(folder);
    ASSERT_TRUE(record);
    EXPECT_EQ(record->message, "The anchor has no rope");
    EXPECT_NE(NameStack(*record).find("DropAnchor"), std::string::npos) << NameStack(*record);
}

}  // namespace
}  // namespace Velmora
