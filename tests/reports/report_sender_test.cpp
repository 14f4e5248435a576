/*
 * Sends reports to a stub backend and checks that each arrives as often as it should, and none
 * without consent. The fixture leads web requests to the stub by a detour, and its Send steps
 * frames by hand until the sending task is done.
 */
#include "analytics/reports/sending/report_sender.h"

#include <thread>

#include <unistd.h>

#include <gtest/gtest.h>

#include "backend_stub/stub_backend.h"
#include "engine/app/frame.h"
#include "engine/net/web_request.h"

namespace Velmora {
namespace {

// Over a real connection, since that is what may break.
struct ReportSenderTest : testing::Test {
    ReportSenderTest() {
        engine::Folders::Set("build", folder, folder);
        engine::Web::TakeDetour({stub.Address(), stub.Certificate()});
        sender.SetIsAllowed(true);
    }
    ~ReportSenderTest() override {
        // Running tasks end first, while the detour and the folder they may use are still there.
        engine::Frame::EndAll();
        engine::Web::TakeDetour({});
        std::filesystem::remove_all(folder);
    }
    void Send(ReportSender& from) {
        const engine::Task<> sending = from.Send();
        // A sending that hangs fails the test after 20 seconds instead of blocking it. The
        // assertion at the end leaves only this helper, not the test that called it.
        const auto limit = std::chrono::steady_clock::now() + std::chrono::seconds(20);
        while (!sending.IsDone() && std::chrono::steady_clock::now() < limit) {
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            engine::Frame::Step(0.002, project);
        }
        ASSERT_TRUE(sending.IsDone());
    }

    // The process id keeps runs side by side apart. It stands before the stub, which is built from
    // it.
    const engine::Path folder = engine::Path(testing::TempDir()) / ("report_sender_test_" + std::to_string(::getpid()));
    StubBackend stub{folder / "stub"};
    engine::Container project{"the game"};
    ReportSender sender{StubBackend::ReportsAddress(), "amplitude"};
};

TEST_F(ReportSenderTest, KeepsReportsUntilTheyHaveArrivedOnce) {
    for (int i = 0; i < 3; ++i) sender.Add({{"event", "wave"}, {"number", i}});
    stub.Add({.request = "POST", .status = 503});
    Send(sender);
    EXPECT_TRUE(stub.Reports().empty());
    // The service has them, but the game can't know.
    stub.Add({.request = "POST", .times = 2, .losesAnswer = true});
    Send(sender);
    sender.Add({{"event", "wave"}, {"number", 3}});
    // The next start finds what is left.
    ReportSender next(StubBackend::ReportsAddress(), "amplitude");
    next.SetIsAllowed(true);
    Send(sender);
    Send(next);
    std::vector<int> numbers;
    for (const engine::JsonValue& report : stub.Reports()) numbers.push_back(report["number"]);
    // Numbers 0 to 2 were refused once and then taken without an answer, yet each shows up once
    // and in order.
    EXPECT_EQ(numbers, (std::vector{0, 1, 2, 3}));
}

// The first and third reports are alike, as are the second and fourth, so a repeat can't be
// recognised by its contents alone.
TEST_F(ReportSenderTest, TellsTheSameTwiceWhenItHappensTwice) {
    for (const bool hasMusic : {false, true, false, true}) {
        sender.Add({{"music", hasMusic}});
        Send(sender);
    }
    ASSERT_EQ(stub.Reports().size(), 4u);
    EXPECT_EQ(stub.Reports().back()["music"], true);
}

TEST_F(ReportSenderTest, KeepsNothingOfWhoHasNotAgreed) {
    sender.SetIsAllowed(false);
    // Dropped, not put off: allowing it afterwards brings nothing back.
    sender.Add({{"event", "wave"}});
    ReportSender silent("", "silent");
    silent.SetIsAllowed(true);
    silent.Add({{"event", "wave"}});
    Send(silent);
    sender.SetIsAllowed(true);
    Send(sender);
    EXPECT_EQ(stub.Count("POST"), 0);
    EXPECT_FALSE(std::filesystem::exists(folder / "Reports" / "silent"));
}

}  // namespace
}  // namespace Velmora
