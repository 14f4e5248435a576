/*
 * Checks that a player's profile reaches the backend later if it can't be sent at once, and that a
 * newer one from elsewhere is taken over. The fake backend keeps a single profile, with null for
 * none, and Restart builds a new service that has to rely on what the old one stored.
 */
#include "backend/services/progress/gm_player_profile_service.h"

#include "service_test.h"

namespace Velmora {
namespace {

using Reply = FakeBackend::Reply;

class PlayerProfileServiceTest : public ServiceTest {
protected:
    PlayerProfileServiceTest() {
        backend->answer = [this](const HttpRequestTemplate& request) -> Reply {
            if (isBroken) return {.status = 400};
            if (request.Method == "PUT") profile = engine::ParseJson(*request.Body, "the request")["data"];
            if (request.Method == "DELETE") profile = nullptr;
            // The body is empty for a PUT, so this header is the only place where its answer names
            // a time.
            if (request.Method != "GET") return {.body = "{}", .headers = {{"Date", "Tue, 05 Jan 2027 10:00:00 GMT"}}};
            if (profile.is_null()) return {.status = 404};
            return {.body = engine::FormatJson({{"data", profile}, {"updated_at", updatedAt}}),
                    .contentType = std::string(GetPlayerProfileResponse::k_contentType)};
        };
    }
    void Restart() {
        service = std::make_unique<GMPlayerProfileService>(&root, &time, &dispatcher);
        Finish(service->InitialiseAsync(false, nullptr));
    }

    bool isBroken = false;
    engine::JsonValue profile;
    std::uint64_t updatedAt = 1799143200;  // as the Date header says
    std::unique_ptr<GMPlayerProfileService> service;
};

TEST_F(PlayerProfileServiceTest, SendsLaterWhatCouldNotBeSent) {
    const engine::JsonValue name{{"name", "Mara"}};
    root.isOnline = false;
    Restart();
    EXPECT_FALSE(Finish(service->TrySaveRemoteAsync(name)));
    EXPECT_TRUE(Requests().empty());
    // Offline, loading falls back on the profile kept here, including the change not yet sent.
    EXPECT_EQ(Finish(service->TryLoadRemoteAsync(false, nullptr)).data, name);
    root.isOnline = true;
    Restart();
    EXPECT_EQ(profile, name);
    EXPECT_EQ(service->GetLocalUpdatedAt(), updatedAt);

    isBroken = true;
    // The refused deletion already counts here. The restart has to repeat it, and must not fetch
    // the profile back from the backend.
    Finish(service->TryDeleteRemoteAsync());
    EXPECT_FALSE(service->ProfileExist());
    isBroken = false;
    Restart();
    EXPECT_TRUE(profile.is_null());
    EXPECT_TRUE(service->GetData().is_null());
}

TEST_F(PlayerProfileServiceTest, TakesWhatAnotherDeviceWrote) {
    Restart();
    Finish(service->TrySaveRemoteAsync({{"name", "Mara"}}));
    profile = {{"name", "Edda"}};
    // The time is now one second past that of the upload, which marks this profile as the newer
    // one.
    ++updatedAt;
    Restart();
    EXPECT_EQ(service->GetData(), profile);
}

}  // namespace
}  // namespace Velmora
