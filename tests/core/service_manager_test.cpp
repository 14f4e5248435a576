/*
 * Tests the service registry, the logging front end that passes entries to the engine's log, and
 * the builder of the logging configuration. The services are small kettles whose update adds up
 * heat or throws, so the effect of a frame can be read from a field or from captured log text.
 * Registry and debug manager are reached through static calls, so the fixture clears the registry
 * after its tests, and the listeners that capture local variables are taken back before those
 * variables go.
 */
#include <gtest/gtest.h>

#include "core/log/configuration_builder.h"
#include "core/log/debug_manager.h"
#include "core/services/service_manager.h"
#include "engine/base/files.h"
#include "engine/base/log.h"

namespace Velmora::Core::Services {
namespace {

struct Kettle : IService {
    float heat = 0;
    void HandleUpdate(float dt) override { heat += dt; }
};
struct SteamKettle : Kettle {};
struct BrokenKettle : IService {
    void HandleUpdate(float) override { throw std::runtime_error("no water"); }
};

// Sends the libraries' log to the engine's, as the launcher does.
void ConfigureLogs(LogLevel kettleLevel = LogLevel::Info) {
    const auto folder = engine::Path(testing::TempDir()) / "service_manager_test";
    engine::Folders::Set({}, folder, folder);
    DebugManager::Initialise(ConfigurationBuilder()
                                 .AddAppender("EngineAppender", std::make_shared<EngineAppenderDefinition>())
                                 .SetRootLogLevel(LogLevel::Info)
                                 .SetLogLevelForType<Kettle>(kettleLevel)
                                 .AttachAppenderToRoot("EngineAppender")
                                 .BuildXml());
    std::filesystem::remove_all(folder);
}

struct ServiceManagerTest : testing::Test {
    ~ServiceManagerTest() override { ServiceManager::Clear(); }
};

TEST_F(ServiceManagerTest, FindsServicesUnderTheirNamedClassOnly) {
    ConfigureLogs();
    const auto kettle = std::make_shared<SteamKettle>();
    ServiceManager::Add<SteamKettle>(kettle);
    // Registering under the bare interface makes nothing findable: Get for IService still answers
    // null. Get for Kettle does too, because a service is not found through its base class.
    ServiceManager::Add<IService>(kettle);
    EXPECT_EQ(ServiceManager::Get<SteamKettle>(), kettle.get());
    EXPECT_EQ(ServiceManager::Get<Kettle>(), nullptr);
    EXPECT_EQ(ServiceManager::Get<IService>(), nullptr);

    engine::LogCapture log;
    const auto other = std::make_shared<SteamKettle>();
    // A second Add under a taken class keeps the first service and logs that the two differ.
    // Replace is the call that swaps them.
    ServiceManager::Add<SteamKettle>(other);
    EXPECT_TRUE(log.Has("already exists. Values Equal: False."));
    EXPECT_EQ(ServiceManager::Get<SteamKettle>(), kettle.get());
    ServiceManager::Replace<SteamKettle>(other);
    EXPECT_EQ(ServiceManager::Get<SteamKettle>(), other.get());
}

TEST_F(ServiceManagerTest, EveryServiceHasItsFrame) {
    // The throwing service is added ahead of the working one, so an exception that escaped Update
    // would leave heat at 0 instead of 0.5.
    ServiceManager::Add(std::make_shared<BrokenKettle>());
    ServiceManager::Add(std::make_shared<Kettle>());
    engine::LogCapture log;
    ServiceManager::Update(0.5f);
    EXPECT_EQ(ServiceManager::Get<Kettle>()->heat, 0.5f);
    EXPECT_TRUE(log.Has("no water"));
}

TEST(DebugManager, LevelsAreSetClassByClass) {
    std::vector<std::pair<engine::LogLevel, std::string>> entries;
    const int listener = engine::Log::AddListener(
        [&](engine::LogLevel level, const std::string& text) { entries.emplace_back(level, text); });
    engine::Log::SetPrintedLevel(engine::LogLevel::Exception);
    // Both loggers are fetched before the configuration is set, which shows that levels installed
    // later reach loggers already handed out.
    const auto kettle = DebugManager::GetDebug<Kettle>();
    const auto other = DebugManager::GetDebug<BrokenKettle>();

    ConfigureLogs(LogLevel::Verbose);
    EXPECT_TRUE(kettle->IsVerboseEnabled());
    EXPECT_FALSE(other->IsVerboseEnabled());
    kettle->VerboseFormat("bubble {}", 1);
    kettle->Debug("debug");
    other->Verbose("never");
    other->Debug("never");
    other->Info("info");
    other->Warn("warn");
    other->Fatal("fatal");
    engine::Log::RemoveListener(listener);
    engine::Log::SetPrintedLevel(engine::LogLevel::Warning);

    using enum engine::LogLevel;
    // The engine has fewer levels: verbose and debug entries arrive as Info, and a fatal one as
    // Error. The two "never" texts are missing because BrokenKettle keeps the root level, Info.
    EXPECT_EQ(entries, (std::vector<std::pair<engine::LogLevel, std::string>>{
                           {Info, "bubble 1"}, {Info, "debug"}, {Info, "info"}, {Warning, "warn"}, {Error, "fatal"}}));
}

TEST(ConfigurationBuilder, LaterSettingsReplaceEarlierOnes) {
    const std::string xml = ConfigurationBuilder()
                                .SetLogLevelForType("A", LogLevel::Error)
                                .SetLogLevelForType("A", LogLevel::Warn)
                                .BuildXml();
    // With no root level set, the builder writes VERBOSE.
    EXPECT_NE(xml.find("<root><level value=\"VERBOSE\""), std::string::npos);
    EXPECT_NE(xml.find("<logger name=\"A\"><level value=\"WARN\"/></logger>"), std::string::npos);
    EXPECT_EQ(xml.find("ERROR"), std::string::npos);
}

TEST(DebugManager, TheFirstTenBreadcrumbsWaitForAListener) {
    // With nobody listening, "0" to "9" are kept while "10" and "11" are dropped. Setting the
    // listener replays the ten, and "last" reaches it directly, which makes 11.
    for (int i = 0; i < 12; ++i) DebugManager::BreadcrumbLeft(std::to_string(i));
    std::vector<std::string> heard;
    DebugManager::SetBreadcrumbListener([&heard](const std::string& breadcrumb) { heard.push_back(breadcrumb); });
    DebugManager::BreadcrumbLeft("last");
    // The listener holds a reference to the local vector, so it has to go before the test returns.
    DebugManager::SetBreadcrumbListener(nullptr);
    ASSERT_EQ(heard.size(), 11u);
    EXPECT_EQ(heard.front(), "0");
    EXPECT_EQ(heard[9], "9");
    EXPECT_EQ(heard.back(), "last");
}

}  // namespace
}  // namespace Velmora::Core::Services
