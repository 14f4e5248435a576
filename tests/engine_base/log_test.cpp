/*
 * Checks that listeners still hear an entry, and nothing is thrown, when standard error can't be
 * written.
 */
#include "engine/base/log.h"

#include <fcntl.h>
#include <unistd.h>

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Log, GoesOnWhenNobodyCanPrintIt) {
    const int terminal = dup(STDERR_FILENO);
    // Each write to this device fails as if the disk were full.
    const int fullDisk = open("/dev/full", O_WRONLY);
    ASSERT_GE(dup2(fullDisk, STDERR_FILENO), 0);
    std::string heard;
    const int listener = Log::AddListener([&heard](LogLevel, const std::string& text) { heard = text; });
    EXPECT_NO_THROW(Log::Write(LogLevel::Error, "The disk is full"));
    Log::RemoveListener(listener);
    dup2(terminal, STDERR_FILENO);
    close(fullDisk);
    close(terminal);
    EXPECT_EQ(heard, "The disk is full");
}

}  // namespace
}  // namespace engine
