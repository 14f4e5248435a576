/*
 * Checks which addresses raise the opened event, that copied text reads back, and what notices ask
 * of busctl and systemctl. The notice tests put scripts of those names first on PATH; each appends
 * its arguments in brackets to a file beside it, so a test compares whole command lines. What runs
 * on the worker pool is awaited with WaitUntilIdle before that file is read, the rest is polled
 * for with IsAsked.
 */
#include "engine/platform/desktop.h"

#include <thread>

#include <gmock/gmock.h>
#include <unistd.h>

#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/worker_pool.h"
#include "engine/platform/desktop_notices.h"

namespace engine {
namespace {

TEST(Desktop, OpensPagesAndNothingElse) {
    std::vector<std::string> opened;
    // The vector's address is the key for RemoveAll below; a listener left behind would write to a
    // vector that is gone.
    Desktop::OpenedEvent().Add(&opened, [&opened](const std::string& address) { opened.push_back(address); });
    const std::vector<std::string> pages{"https://example.test/terms?lang=en#privacy", "HTTP://example.test",
                                         "market://details?id=bay.tern"};
    for (const std::string& page : pages) EXPECT_TRUE(Desktop::Open(page)) << page;
    const LogCapture log;
    for (const char* other : {"file:///bin/sh", "javascript:alert(1)", "mailto:me@example.test", "example.test",
                              "--help", "/etc/passwd", "https://example.test/\nfile:///bin/sh", ""})
        EXPECT_FALSE(Desktop::Open(other)) << other;
    // Equal lists also show that no refused address raised the event.
    EXPECT_EQ(opened, pages);
    Desktop::OpenedEvent().RemoveAll(&opened);
}

TEST(Desktop, RemembersWhatWasCopied) {
    Desktop::CopyText("Größe 7");
    EXPECT_EQ(Desktop::CopiedText(), "Größe 7");
}

// A desktop of a few scripts, which write down what they are asked.
struct DesktopNoticesTest : testing::Test {
    DesktopNoticesTest() {
        std::filesystem::create_directories(folder / "run/systemd");
        setenv("XDG_RUNTIME_DIR", (folder / "run").c_str(), 1);
        setenv("XDG_CONFIG_HOME", (folder / "settings").c_str(), 1);
        setenv("PATH", (folder.string() + ":" + path).c_str(), 1);
        for (const char* program : {"busctl", "systemctl"}) {
            // Both answer "u 12", and that 12 has to come back when the notice is closed.
            Files::Write(folder / program, "#!/bin/sh\nfor word; do printf '[%s]' \"$word\"; done >> " +
                                               (folder / program).string() + ".asked\necho u 12\n");
            std::filesystem::permissions(folder / program, std::filesystem::perms::all);
        }
    }
    ~DesktopNoticesTest() override {
        setenv("PATH", path.c_str(), 1);
        std::filesystem::remove_all(folder);
    }
    // Empty as long as the script hasn't run.
    std::string Asked(const char* program) const {
        return Files::Read(folder / (std::string(program) + ".asked")).value_or("");
    }

    // Those that go on without the game are asked in their own time.
    bool IsAsked(const char* program, const char* what) const {
        // Gives up after 1000 waits of 5 ms, about five seconds.
        for (int i = 0; i < 1000 && Asked(program).find(what) == std::string::npos; ++i)
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        return Asked(program).find(what) != std::string::npos;
    }

    // Initialized before the constructor's body changes PATH, so the destructor can put the old
    // value back.
    const std::string path = std::getenv("PATH");
    const Path folder = Path(testing::TempDir()) / ("notices_" + std::to_string(::getpid()));
    const DesktopNotices notices{"Tern Bay", "ternbay"};
};

TEST_F(DesktopNoticesTest, AreShownAndTakenAway) {
    notices.Show({"Hearts", "5 < 6 & \"$HOME\"", "", true});
    WorkerPool::WaitUntilIdle();
    // The body's < and & arrive escaped, while $HOME stays as written because no shell expands it.
    EXPECT_THAT(Asked("busctl"),
                testing::HasSubstr("[Tern Bay][0][][Hearts][5 &lt; 6 &amp; \"$HOME\"][0][1][suppress-sound]"));
    notices.CloseShown();
    WorkerPool::WaitUntilIdle();
    EXPECT_THAT(Asked("busctl"), testing::EndsWith("[CloseNotification][u][12]"));
}

TEST_F(DesktopNoticesTest, TimersShowThemAfterTheGame) {
    // 605 minutes after midnight is 10:05, the time expected in the timer.
    const auto time = std::chrono::sys_days{std::chrono::May / 16 / 2031} + std::chrono::minutes(605);
    EXPECT_TRUE(notices.LeaveBehind({{time, {"Quiet", "100 % \\ \"calm\""}}}));
    const Path timers = folder / "settings/systemd/user";
    EXPECT_THAT(Files::Read(timers / "ternbay-message-1.timer").value(),
                testing::HasSubstr("OnCalendar=2031-05-16 10:05:00 UTC\n"));
    // systemd reads % as the start of a specifier, so it is doubled; backslashes and quotes get a
    // backslash.
    EXPECT_THAT(Files::Read(timers / "ternbay-message-1.service").value(),
                testing::HasSubstr(R"("Quiet" "100 %% \\ \"calm\"")"));
    EXPECT_TRUE(IsAsked("systemctl", "[enable][--now][ternbay-message-1.timer]"));
    notices.TakeBack();
    EXPECT_TRUE(IsAsked("systemctl", "[stop][ternbay-message-1.timer]"));
    EXPECT_TRUE(Files::ListBelow(timers).empty());
    // Without the folder under XDG_RUNTIME_DIR the call has to report failure.
    std::filesystem::remove_all(folder / "run");
    EXPECT_FALSE(notices.LeaveBehind({{time, {"Quiet", "calm"}}}));
}

}  // namespace
}  // namespace engine
