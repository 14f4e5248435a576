#include <gtest/gtest.h>

#include "core/utils/log_utils.h"
#include "engine/base/files.h"
#include "engine/base/log.h"
#include "engine/base/ordered_map.h"

namespace Velmora {

struct Kettle {
    template <class T>
    struct Lid {
        std::pair<int, T>& Lift(std::pair<int, T>& steam) const {
            LogUtils::WarningLog("hot {}");
            return steam;
        }
    };
    static void Boil() { LogUtils::Assert(false, "no water"); }
    static void Whistle() {
        [] { LogUtils::ErrorLog("loud"); }();
    }
};

namespace {

TEST(LogUtils, TagsEntriesWithTheirCaller) {
    engine::LogCapture log;
    std::pair<int, float> steam;
    Kettle::Lid<float>().Lift(steam);
    EXPECT_TRUE(log.Has("Velmora.Kettle.Lid<T>::Lift - hot {}")) << log.Entries().front();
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
    EXPECT_THROW(LogUtils::LogToFile("three"), std::runtime_error);
}

}  // namespace
}  // namespace Velmora
