/*
 * Checks the log helpers that tag a message with its caller, throw on failed assertions, print
 * maps and write to files. The kettle's methods give the tagging awkward signatures to cut a name
 * from. The file tests point the engine's folders to a temporary directory first, because the log
 * files are written there.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/utils/log_file.h"
#include "core/utils/log_utils.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

// It stands outside the unnamed namespace, which would otherwise become part of the caller's name.
struct Kettle {
    template <class T>
    struct Lid {
        // The template, the pair and the reference put extra brackets and commas around the name,
        // yet the tag must come out as Velmora.Kettle.Lid<float>::Lift.
        std::pair<int, T>& Lift(std::pair<int, T>& steam) const {
            LogUtils::WarningLog("hot {}");
            return steam;
        }
    };
    static void Boil() { LogUtils::Assert(false, "no water"); }
    static void Whistle() {
        // The call comes from a lambda, but the tag has to name the enclosing Whistle.
        [] { LogUtils::ErrorLog("loud"); }();
    }
};

namespace {

TEST(LogUtils, TagsEntriesWithTheirCaller) {
    engine::LogCapture log;
    std::pair<int, float> steam;
    Kettle::Lid<float>().Lift(steam);
    EXPECT_TRUE(log.Has("Velmora.Kettle.Lid<float>::Lift - hot {}")) << log.Entries().front();
    Kettle::Whistle();
    EXPECT_TRUE(log.Has("Velmora.Kettle::Whistle - loud")) << log.Entries().back();
}

TEST(LogUtils, FailedAssertionsAreThrownAndRemembered) {
    LogUtils::Assert(true, "fine");
    EXPECT_THROW(Kettle::Boil(), std::runtime_error);
    EXPECT_EQ(LogUtils::LastError(), "Velmora.Kettle::Boil - no water");
}

TEST(LogUtils, WritesMapsForPeople) {
    const engine::OrderedMap<std::string, int> map{{"b", 2}, {"a", 1}};
    // The separator goes before each entry, the first included, and entries keep the order of
    // insertion.
    EXPECT_EQ(LogUtils::DictionaryToLog(&map, ", ", "="), ", b=2, a=1");
    const engine::OrderedMap<std::string, int>* absent = nullptr;
    EXPECT_EQ(LogUtils::DictionaryToLog(absent), "null");
}

TEST(LogUtils, FileLinesAreAddedToTheOldOnes) {
    const auto folder = engine::Path(testing::TempDir()) / "log_utils_test";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    engine::Folders::Set({}, folder, {});
    LogUtils::LogToFile("one");
    LogUtils::LogToFile("two");
    EXPECT_EQ(engine::Files::Read(folder / "KZRLog.txt"), "one\ntwo\n");
    std::filesystem::remove_all(folder);
    // With its folder gone the file cannot be opened, and this is reported by an exception.
    EXPECT_THROW(LogUtils::LogToFile("three"), std::runtime_error);
}

TEST(LogFile, KeepsWarningsOfThisRunAndTheLastOneAndSurvivesAFullDisk) {
    const auto folder = engine::Path(testing::TempDir()) / "log_file_test";
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    engine::Folders::Set({}, folder, {});
    const engine::LogCapture quiet;
    const auto read = [&](const char* name) { return engine::Files::Read(folder / name).value_or(""); };
    LogFile::Begin();
    engine::Log::Info("calm");
    engine::Log::Warning("fog");
    EXPECT_THAT(read("KZRLog.txt"), testing::EndsWith("Warning: fog\n"));
    EXPECT_THAT(read("KZRLog.txt"), testing::Not(testing::HasSubstr("calm")));

    // A new Begin moves the old file to the "previous" name and starts an empty one.
    LogFile::Begin();  // the next run
    // The padded numbers alone come to 5000 times 100 characters, well over the 300,000 bytes
    // checked below. The file therefore has to shed old lines and still end with the newest.
    for (int i = 0; i < 5000; ++i) engine::Log::Error("rock {:0100}", i);
    EXPECT_THAT(read("KZRLog.previous.txt"), testing::EndsWith("fog\n"));
    EXPECT_LT(std::filesystem::file_size(folder / "KZRLog.txt"), 300'000u);
    EXPECT_THAT(read("KZRLog.txt"), testing::EndsWith("4999\n"));

    std::filesystem::remove(folder / "KZRLog.txt");
    // On Linux, writes to this device fail as if the disk were full. The test passes if logging an
    // error then neither throws nor crashes.
    std::filesystem::create_symlink("/dev/full", folder / "KZRLog.txt");
    engine::Log::Error("aground");
    std::filesystem::remove_all(folder);
}

}  // namespace
}  // namespace Velmora
