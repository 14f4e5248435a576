/*
 * Drives a device against a faked backend with logging at its most talkative, and checks that no
 * session secret turns up in the log. The values to look for are gathered before and after a
 * renewal, since a renewal may replace them. Broken answers then lead the code down its error
 * paths, where a page could end up quoted in a message.
 */
#include "backend/services/clans/gm_clan_service.h"
#include "backend/transport/base64.h"
#include "core/log/configuration_builder.h"
#include "core/log/debug_manager.h"
#include "device_test.h"

namespace Velmora {
namespace {

void SetLogs(LogLevel level) {
    DebugManager::Initialise(ConfigurationBuilder()
                                 .AddAppender("EngineAppender", std::make_shared<EngineAppenderDefinition>())
                                 .SetRootLogLevel(level)
                                 .AttachAppenderToRoot("EngineAppender")
                                 .BuildXml());
}

class SecretsTest : public DeviceTest {
protected:
    // What opens the player's account now.
    void Remember(const Device& device) {
        const GMCAuthenticator& auth = *device.root.Authenticator();
        // Adds to the list, so values from before a renewal are still looked for. The Base64 form
        // has its own entry because a search for the plain secret wouldn't find it.
        secrets.insert(secrets.end(), {auth.SessionToken(), auth.SessionSecret(), device.root.Auth().DeviceSecret,
                                       ToBase64(auth.SessionId() + ":" + auth.SessionSecret())});
    }
    std::vector<std::string> secrets{"half-a-sec"};
};

TEST_F(SecretsTest, StandInNoLogHoweverMuchItTells) {
    const auto device = Start("a");
    SetLogs(LogLevel::Verbose);
    engine::LogCapture log;
    Remember(*device);
    const auto ask = [&] { return Finish(device->root.ClanService->SearchClans({})).StatusCode; };
    faults = {{.method = "GET", .status = 503, .page = R"({"session-token":"half-a-sec)"}};
    EXPECT_EQ(ask(), 200);
    players.ExpireSessions();
    EXPECT_EQ(ask(), 200);
    Remember(*device);
    // A renewal that breaks off, and one that isn't what it should be.
    for (const char* page :
         {R"({"session-token":"half-a-sec)", R"({"session-token":"half-a-sec","links":[{"rel":"self"}]})"}) {
        players.ExpireSessions();
        // The first page is cut off and can't be parsed; the second parses but fails validation.
        // Either way the caller ends up with the 401.
        faults = {{.method = "PUT", .status = 200, .page = page}};
        EXPECT_EQ(ask(), 401);
    }
    SetLogs(LogLevel::Fatal);

    // These messages show that the log was really filled. With an empty log the loop below would
    // pass without checking anything.
    EXPECT_TRUE(log.Has("(kept back)"));
    EXPECT_TRUE(log.Has("Deserialisation failed!"));
    EXPECT_TRUE(log.Has("Data validation failed!"));
    for (const std::string& secret : secrets) EXPECT_FALSE(log.Has(secret)) << secret;
}

}  // namespace
}  // namespace Velmora
