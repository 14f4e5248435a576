/*
 * Feeds finished responses straight into the connectivity service, without sending requests, and
 * listens to the changes it announces. Changes are gathered as text such as "off;on;", and reading
 * that text clears it. Game time is played between the steps, because a lost connection comes back
 * after a while by itself.
 */
#include "client_test.h"

namespace Velmora {
namespace {

class Connectivity : public ClientTest {
protected:
    Connectivity() {
        connectivity.OnConnectionStatusChanged.Add(this,
                                                   [this](bool isConnected) { heard += isConnected ? "on;" : "off;"; });
    }
    void Answer(bool arrived, std::uint32_t milliseconds = 5) {
        // An answer that arrived has status 500, so the tests show that arriving is what matters
        // and not success.
        const HttpResponse response(arrived ? 500 : 0, arrived, false, {}, std::nullopt, milliseconds);
        connectivity.ProcessResponse(HttpRequestBuilder("https://example.test", 5), &response, 0);
    }
    std::string After(double seconds) {
        Play(seconds);
        // One update after the time has passed, so a check sees the state at the end of the
        // interval.
        connectivity.Update();
        return std::exchange(heard, "");
    }
    std::string heard;
};

TEST_F(Connectivity, IsLostForAFewSecondsByAFailedRequest) {
    Answer(true);
    EXPECT_EQ(After(0.1), "") << "an error of the backend's is an answer";
    Answer(false);
    // Still lost after 4.8 s and back after 5.2 s, so a failed request counts for about five
    // seconds.
    EXPECT_EQ(After(4.8), "off;");
    EXPECT_EQ(After(0.4), "on;");
    Answer(false);
    EXPECT_EQ(After(0.1), "off;");
    // An answer ends the loss at once, well before the five seconds are over.
    Answer(true);
    EXPECT_EQ(After(0.1), "on;");

    network = engine::NetworkReachability::NotReachable;
    EXPECT_EQ(After(0.1), "off;");
    // What a tester pretends goes before the device's own network, which is still unreachable
    // here.
    connectivity.ConnectivityOverrideState = ConnectivityOverrideStates::OverrideToConnected;
    EXPECT_EQ(After(0.1), "on;");
}

TEST_F(Connectivity, RemembersHowLongTheLastRequestsTook) {
    EXPECT_FALSE(connectivity.ConnectivityQoS().AverageMilliseconds());
    Answer(true, 1'000'000);
    EXPECT_EQ(connectivity.ConnectivityQoS().AverageMilliseconds(), 5000) << "no longer than they may take";
    for (std::uint32_t i = 1; i <= 10; ++i) Answer(true, i * 10);
    // The mean of 10, 20 and so on up to 100 is 55. Had the 5000 from before still been counted,
    // it would be about 505, so exactly the last ten are kept.
    EXPECT_EQ(connectivity.ConnectivityQoS().AverageMilliseconds(), 55);
}

TEST_F(Connectivity, WhatATesterPretendsMayLastForOneMoreSession) {
    connectivity.SetOverrideNextSession(ConnectivityOverrideStates::OverrideToUnconnected);
    EXPECT_TRUE(connectivity.HasConnectivity());
    // Each new service stands for a new session. The first one takes up the stored override and
    // uses it up, so the next finds none.
    EXPECT_FALSE(ConnectivityService().HasConnectivity());
    EXPECT_EQ(ConnectivityService().ConnectivityOverrideState, ConnectivityOverrideStates::NoOverride);
}

TEST_F(Connectivity, IsTheMachinesOwnWithoutABackend) {
    // The fixture has set an environment; an empty one means that there is no backend.
    Routes::SetBaseEnvironment("");
    EXPECT_EQ(ConnectivityService().NetworkType(), engine::GetNetworkReachability());
    connectivity.Update();
    EXPECT_TRUE(connectivity.HasConnectivity());
}

}  // namespace
}  // namespace Velmora
