/*
 * Checks where the game's time comes from: the backend's answer carried forward by the device's
 * uptime, or the device's own clock when there is no usable answer. The fixture fakes all three
 * sources, so each can be moved alone. Start stands for a launch of the game, and calling it again
 * shows what outlasts a restart. The offsets for testers are laid over the resulting time.
 */
#include "client_test.h"
#include "engine/input/input.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;

// Uptime stands still unless a test moves it, so exact times can be compared. The boot id tells
// whether two uptimes belong to the same run of the device.
struct Device : IDeviceUptimeProvider {
    std::int64_t GetUptimeInSeconds() const override { return uptime; }
    std::string GetBootId() const override { return boot; }
    std::int64_t uptime = 1000;
    std::string boot = "monday";
};

class Clock : public ClientTest {
protected:
    Clock() {
        SetDeviceTime(k_today);
        // Reads the reply when a request comes in, so a test can change it at any point, even
        // after the service has started.
        backend->answer = [this](const auto&) { return reply; };
    }
    static void SetDeviceTime(const DateTime& time) {
        engine::Time::FollowGameTimeFrom(std::chrono::system_clock::time_point(
            std::chrono::duration_cast<std::chrono::system_clock::duration>(time - DateTime(1970, 1, 1))));
    }
    void Start() {
        // Destroys the old service before the new one is made. The assignment alone would build
        // the new one while the old still lived, which no real restart does.
        service.reset();
        service = std::make_unique<TimeService>(connectivity, "kz", device);
        Finish(service->CompleteInitialisation());
    }
    static FakeBackend::Reply Telling(const std::string& time) {
        return {200, R"({"data":{"time":")" + time + R"("}})", k_type};
    }

    static constexpr const char* k_type = "application/vnd.velmora.time.now-utc.v1+json";
    static inline const DateTime k_today{2030, 5, 1, 12, 0, 0, DateTime::Kind::Utc};
    static inline const DateTime k_backendTime{2030, 4, 30, 12, 0, 0, DateTime::Kind::Utc};
    std::shared_ptr<Device> device = std::make_shared<Device>();
    FakeBackend::Reply reply = Telling("2030-04-30T12:00:00Z");
    std::unique_ptr<TimeService> service;
};

TEST_F(Clock, FollowsTheBackendAndNotTheDevice) {
    Start();
    EXPECT_EQ(service->TimeType(), TimeType::Remote);
    // A minute of uptime moves the time by a minute, while a jump of two days in the device's
    // clock moves nothing.
    device->uptime += 60;
    SetDeviceTime(k_today + 48h);
    EXPECT_EQ(service->UtcNow(), k_backendTime + 1min);

    // The game starts again, the backend is gone.
    reply = {0};
    // Uptime is now 1120, two minutes past the 1000 at which the backend answered. That earlier
    // answer still counts, because the boot id is the same.
    device->uptime += 60;
    Start();
    EXPECT_EQ(service->UtcNow(), k_backendTime + 2min);

    // The device too, and it has been on for longer than before.
    device->boot = "tuesday";
    // Uptime is now 6120, higher than at any point before, so the number alone can't reveal the
    // reboot. Only the changed boot id does.
    device->uptime += 5000;
    SetDeviceTime(k_today + 72h);
    Start();
    EXPECT_EQ(service->TimeType(), TimeType::Local);
    EXPECT_EQ(service->UtcNow(), k_today + 72h);
}

TEST_F(Clock, AsksAgainWhenThereIsAChance) {
    reply = {503, "later"};
    Start();
    reply = Telling("2030-04-30T12:00:00Z");
    reply.seconds = 1;
    // Called only to drop the requests made so far; each later call sees just what came after the
    // one before.
    Requests();
    // Each return of the focus is a chance to ask again. The answer takes a second, so the second
    // return falls into the time when the first question is still open.
    for (int i = 0; i < 2; ++i) {
        engine::Input::FeedFocus(false);
        engine::Input::FeedFocus(true);
    }
    Play(2);
    EXPECT_EQ(Requests().size(), 1u) << "one question at a time";
    EXPECT_EQ(service->UtcNow(), k_backendTime);
    engine::Input::FeedFocus(false);
    engine::Input::FeedFocus(true);
    Play(1);
    EXPECT_TRUE(Requests().empty()) << "it knows the time";
}

TEST_F(Clock, StaysAsItIsWhenTheAnswerIsOfNoUse) {
    engine::LogCapture log;
    // The sixth entry has a good body, but a charset is added to its content type. That counts as
    // useless too.
    const std::vector<FakeBackend::Reply> useless{
        {0},
        {500, "{}", k_type},
        {200, "", k_type},
        {200, "<html>Welcome to the harbour hotel</html>", k_type},
        {200, "<html>Welcome to the harbour hotel</html>", "text/html"},
        {200, Telling("2030-04-30T12:00:00Z").body, std::string(k_type) + "; charset=utf-8"},
        {200, "null", k_type},
        {200, "{}", k_type},
        {200, R"({"data":{"time":"soon"}})", k_type},
        {.exception = "no such host"},
    };
    for (const auto& answer : useless) {
        SCOPED_TRACE(answer.body + answer.contentType);
        reply = answer;
        Start();
        // Leaves time in which a later attempt could still change the outcome.
        Play(6);
        EXPECT_EQ(service->TimeType(), TimeType::Local);
        EXPECT_EQ(service->UtcNow(), k_today);
    }
}

TEST_F(Clock, CanBeMovedByTestersBothWays) {
    Start();
    service->Offsets().UptimeDebugOffset = -86400;
    EXPECT_EQ(service->UtcNow(), k_backendTime - 24h);
    service->Offsets().UptimeDebugOffset = 3600;
    service->Offsets().TimeMultiplierFactor = 4;
    // A hundred updates of 0.1 seconds at a factor of 4 add 40 seconds to the offset of 3600,
    // hence 3640. The tolerance takes up the rounding of the floats.
    for (int i = 0; i < 100; ++i) service->Offsets().HandleUpdate(0.1f);
    EXPECT_NEAR(TotalSeconds(service->UtcNow() - k_backendTime), 3640, 1);

    service->Offsets().SetSaveMode("Datastore");
    // The focus is lost before the restart so that the offsets can be stored. Below it is first
    // given back, as it can't be lost twice in a row.
    engine::Input::FeedFocus(false);
    Start();
    EXPECT_NEAR(TotalSeconds(service->UtcNow() - k_backendTime), 3640, 1) << "they last over a restart";
    service->Offsets().SetSaveMode("None");
    engine::Input::FeedFocus(true);
    engine::Input::FeedFocus(false);
    Start();
    EXPECT_EQ(service->UtcNow(), k_backendTime);
}

TEST_F(Clock, CountsFrom1970) {
    const DateTime time = DateTime(1970, 1, 1, 0, 0, 1) + 500ms;
    EXPECT_EQ(TimeService::ToEpochSeconds(time), 1u);
    EXPECT_EQ(TimeService::ToEpochMilliseconds(time), 1500u);
    EXPECT_EQ(TimeService::EpochMillisecondsToDateTime(1500), time);
    // The default date lies long before 1970. It has to give 0, not a negative number wrapped
    // round to a huge unsigned one.
    EXPECT_EQ(TimeService::ToEpochSeconds(DateTime()), 0u);
    // The largest possible number of seconds is beyond any date, and must come out late rather
    // than wrap round to an early one.
    EXPECT_GT(TimeService::EpochSecondsToDateTime(~0ull), k_today);
}

}  // namespace
}  // namespace Velmora
