#include <chrono>
#include <thread>

#include <fcntl.h>
#include <sys/file.h>
#include <unistd.h>

#include <gtest/gtest.h>

#include "engine/app/last_work.h"
#include "engine/app/main_loop.h"
#include "support/keep_drivers_loaded.h"

namespace Velmora {

// Who closes the game and starts it again at once isn't told that it is running, however slow its last message is.
TEST(QuickRestart, WaitsForAGameThatIsStillStoringAfterItsLastWork) {
    const engine::Path folder = engine::Path(testing::TempDir()) / ("quick_restart_" + std::to_string(::getpid()));
    std::filesystem::create_directories(folder / "persistent");
    const int lock = ::open((folder / "persistent" / ".lock").c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0644);
    ASSERT_EQ(::flock(lock, LOCK_EX | LOCK_NB), 0);
    std::thread endingGame([lock] {
        std::this_thread::sleep_for(std::chrono::duration<double>(engine::LastWork::k_longest + 0.5));
        ::close(lock);
    });
    const engine::RunOptions options{.isOffscreen = true, .data = folder};
    EXPECT_NO_THROW({
        const engine::MainLoop loop(options, "Test", "test");
        KeepDriversLoaded();
    });
    endingGame.join();
    std::filesystem::remove_all(folder);
}

}  // namespace Velmora
