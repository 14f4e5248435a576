/*
 * Runs GameManagerService against a scripted backend and checks who the player is after each
 * start, failure, renewal and switch. StartGame builds a new service on the same records and
 * files, so what one start has kept decides how the next one connects. Tests set troubles to spoil
 * chosen requests, then drive Connect with Finish, which plays frames until the task ends.
 * Requests() hands out what was sent since its last call, so a bare call to it discards earlier
 * traffic before the part that counts.
 */
#include "backend/client/game_manager_bridge.h"
#include "backend/client/parting_uploads.h"
#include "backend/models/session_models.h"
#include "backend/services/progress/gm_player_state_service.h"
#include "client_test.h"
#include "core/persistence/player_state/player_state_controller.h"
#include "core/persistence/serialization/serialization_service.h"
#include "engine/app/last_work.h"
#include "engine/input/input.h"

namespace Velmora {
namespace {

// A backend that knows one device and its player.
class Client : public ClientTest {
protected:
    Client() {
        backend->answer = [this](const HttpRequestTemplate& request) { return Answer(request); };
    }
    // Troubles come first, and the first one whose start fits "METHOD path" wins, so they can
    // override any regular answer below. What fits nowhere gets a 404.
    FakeBackend::Reply Answer(const HttpRequestTemplate& request) {
        const std::string path = engine::Uri::Parse(request.Url).path;
        for (const auto& [start, reply] : troubles) {
            if ((request.Method + " " + path).starts_with(start)) return reply;
        }
        // The last part of the path: "/session/ada" gives "ada", which goes back in the links, so
        // a renewal keeps the id it was asked for.
        const std::string id = path.substr(path.rfind('/') + 1);
        if (path == "/players/login") {
            return {200,
                    R"({"player-id":"ada","device-id":"phone","device-secret":"dhush","session-id":"s1",)"
                    R"("session-secret":"hush","session-token":"t1","session-expires":"2099-01-01T00:00:00Z",)"
                    R"("links":[{"rel":"self","href":"https://api.example.test/players/ada"}]})",
                    "application/vnd.velmora.players.login.v1+json"};
        }
        if (path.starts_with("/session/")) {
            // Counts the renewals answered here; one that a trouble catches is not counted.
            ++renewals;
            // The half second, ten frames, keeps a renewal under way long enough for a second
            // caller to arrive meanwhile.
            return {200,
                    R"({"session-id":"s2","session-secret":"hush2","session-token":"t2",)"
                    R"("session-expires":"2099-01-01T00:00:00Z",)"
                    R"("links":[{"rel":"player","href":"https://api.example.test/players/)" +
                        id + R"("}]})",
                    "application/vnd.velmora.players.session.v1+json",
                    {},
                    0.5};
        }
        // "/players/" has nine characters, so the search starts at the id: "/players/ada" passes,
        // while a path with a further part such as "/players/ada/x" falls through.
        if (path.starts_with("/players/") && path.find('/', 9) == std::string::npos)
            return {200, R"({"player-id":")" + id + R"("})", "application/vnd.velmora.players.player.v2+json"};
        if (takesSaves && request.Method == "PUT") return {200, "", "application/json", {{"ETag", "\"1\""}}};
        return {404};
    }
    void StartGame() {
        // Assigning the new service directly would build it while the old one still lives; the
        // reset makes sure that two of them don't share the records.
        root.reset();
        root = std::make_unique<GameManagerService>(config, connectivity, time, records);
    }

    // Pairs of the start of "METHOD path" and the reply to give. An empty start fits every
    // request.
    std::vector<std::pair<std::string, FakeBackend::Reply>> troubles;
    int renewals = 0;
    // While this is false, an upload ends in the 404 at the end of Answer, which is how tests make
    // progress unsendable.
    bool takesSaves = false;
    std::unique_ptr<GameManagerService> root;
};

TEST_F(Client, LogsInOnceAndResumesTheSessionLater) {
    StartGame();
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Success);
    EXPECT_TRUE(root->AuthenticatedAndOnline());
    EXPECT_THAT(Requests(), testing::ElementsAre("POST /players/login", "GET /players/ada"));
    StartGame();
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Success);
    // The second start renews the kept session for ada and makes no second login.
    EXPECT_THAT(Requests(), testing::ElementsAre("PUT /session/ada", "GET /players/ada"));
    EXPECT_EQ(root->DeviceId(), "phone");
}

TEST_F(Client, WorksOfflineAtOnceWithoutANetworkOrABackend) {
    StartGame();
    Finish(root->Connect());
    Requests();
    for (const bool hasNetwork : {false, true}) {
        // The comma puts both settings into the else branch: the second round has a network but no
        // backend to ask.
        if (!hasNetwork) network = engine::NetworkReachability::NotReachable;
        else network = engine::NetworkReachability::ReachableViaLocalAreaNetwork, Routes::SetBaseEnvironment("");
        StartGame();
        const auto connecting = root->Connect();
        // No frame is played between Connect and this check, so the service has to decide within
        // the call itself, without waiting for anything.
        ASSERT_TRUE(connecting.IsDone());
        EXPECT_EQ(connecting.Result(), ResponseType::Offline);
        EXPECT_EQ(root->Id(), "ada");
        EXPECT_TRUE(Requests().empty());
    }
}

TEST_F(Client, DoesNotBecomeSomebodyNewWhenItCanNotReadWhoItIs) {
    engine::LogCapture log;
    StartGame();
    Finish(root->Connect());
    Requests();
    // Puts the login on disk now, as the file has to exist before it can be moved away.
    ASSERT_TRUE(engine::PlayerFiles::WriteDue());
    const engine::Path file = folder / "persistent/Datastores/Velmora.GameManager.PersistentData.AuthData.ds";
    std::filesystem::rename(file, folder / "kept");
    // A directory under the file's name is there but can't be read as a file. That must not be
    // taken for a missing file, which would mean a new device and a new login.
    std::filesystem::create_directory(file);
    StartGame();
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Offline);
    EXPECT_TRUE(Requests().empty());
    std::filesystem::remove(file);
    std::filesystem::rename(folder / "kept", file);
    // The same service tries again, so the failed read must not have been remembered as an answer.
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Success);
    EXPECT_EQ(root->Id(), "ada");
}

TEST_F(Client, WhateverFailsItGoesOfflineAndComesBack) {
    engine::LogCapture log;
    const FakeBackend::Reply hotel{200, "<html>Welcome to the harbour hotel</html>", "text/html"};
    const FakeBackend::Reply nothing{200, "", "application/json"};
    // Status 0 means nobody answers, while the exception is thrown before any answer is handled.
    // Together with the two useless 200 replies above, this makes 3 requests times 5 troubles, 15
    // rounds.
    const FakeBackend::Reply refusal{403}, silence{0}, broken{.exception = "no such host"};
    for (const char* request : {"POST /players/login", "PUT /session", "GET /players"}) {
        for (const auto& trouble : {hotel, nothing, refusal, silence, broken}) {
            SCOPED_TRACE(std::string(request) + " " + trouble.body + std::to_string(trouble.status));
            ForgetFiles();
            StartGame();
            // Renewing happens when a session is already kept, so the later two requests need a
            // good connection first and then a fresh start. The login needs a device that knows
            // nothing.
            if (std::string(request) != "POST /players/login") {
                Finish(root->Connect());
                StartGame();
            }
            troubles = {{request, trouble}};
            GameManagerBridge bridge(*root);
            Finish(bridge.WaitForGameManagerServiceConnection());
            EXPECT_TRUE(root->IsOffline());
            troubles.clear();
            // The test makes no further call to connect; half a minute of frames has to be enough
            // for the game to come back by itself.
            Play(30);
            EXPECT_TRUE(root->AuthenticatedAndOnline());
            EXPECT_EQ(root->Id(), "ada");
        }
    }
}

TEST_F(Client, WaitsLessForABackendThatWasSilentLastTime) {
    engine::LogCapture log;
    StartGame();
    Finish(root->Connect());
    troubles = {{"", {.seconds = 100}}};
    // The first round waits 3 seconds for an answer that takes 100, the second 1 second. Both
    // services are new in each round, so the memory of the silence must lie outside them.
    for (const double patience : {3, 1}) {
        ConnectivityService line([this] { return network; });
        GameManagerService game(config, line, time, records);
        const double start = engine::Time::RealNow();
        game.Hurry();
        EXPECT_EQ(Finish(game.Connect()), ResponseType::Offline);
        EXPECT_NEAR(engine::Time::RealNow() - start, patience, 0.2);
        // The request with its 100 seconds is still under way, so work is ended while game and
        // line are still alive.
        engine::Frame::EndAll();
    }
    troubles.clear();
    ConnectivityService line([this] { return network; });
    GameManagerService game(config, line, time, records);
    EXPECT_EQ(Finish(game.Connect()), ResponseType::Success);
    // A service made afresh has to see that the backend answered, not just the one that was
    // connected.
    EXPECT_FALSE(ConnectivityService().ReachesNobody());
}

TEST_F(Client, IsNobodyElseBecauseOneAnswerSaysSo) {
    engine::LogCapture log;
    StartGame();
    Finish(root->Connect());
    // A well-formed reply with status 200 but the wrong id: the request was for ada and the answer
    // says bob.
    troubles = {{"GET /players", {200, R"({"player-id":"bob"})", "application/vnd.velmora.players.player.v2+json"}}};
    StartGame();
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Offline);
    EXPECT_EQ(root->Id(), "ada");
    troubles.clear();
    StartGame();
    Requests();
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Success);
    // The renewal asks for ada, so nothing of bob was kept.
    EXPECT_THAT(Requests(), testing::ElementsAre("PUT /session/ada", "GET /players/ada"));
}

// Each first login that reaches the backend makes a player there; nobody would ever play as those that aren't needed.
TEST_F(Client, BecomesOneNewPlayerHoweverLongThatTakes) {
    engine::LogCapture log;
    // Takes the regular reply before the trouble is set, and by a direct call, so it isn't noted
    // as a request.
    FakeBackend::Reply late = Answer({.Method = "POST", .Url = "https://api.example.test/players/login"});
    late.seconds = 20;
    troubles = {{"POST /players/login", late}};
    StartGame();
    root->Hurry();
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Offline) << "the player doesn't wait that long";
    // Joins the login that is still on its way after the first Connect gave up. A second POST
    // would make a second player, and the list below would show it.
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Success);
    EXPECT_THAT(Requests(), testing::ElementsAre("POST /players/login", "GET /players/ada"));
}

TEST_F(Client, BecomesNobodyNewWhenItCanNotKeepWhoThatIs) {
    engine::LogCapture log;
    const engine::Path stores = folder / "persistent/Datastores";
    const std::string file = "Velmora.GameManager.PersistentData.AuthData";
    const engine::Path inTheWay[] = {stores / (file + ".staging.ds"), stores / (file + ".ds.joint")};
    // Directories with something in them stand where the login's files would be written, and can't
    // simply be removed or replaced by a file.
    for (const engine::Path& path : inTheWay) std::filesystem::create_directories(path / "full");
    StartGame();
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Offline);
    // The service has to notice this before it asks, since a login that can't be kept would leave
    // a player behind at the backend.
    EXPECT_TRUE(Requests().empty());
    for (const engine::Path& path : inTheWay) std::filesystem::remove_all(path);
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Success);
}

TEST_F(Client, RenewsASessionOnceForAllWhoWait) {
    StartGame();
    Finish(root->Connect());
    // Both are asked for in the same frame, before the renewal's half second has passed.
    const auto first = root->FetchNewAccessToken(), second = root->FetchNewAccessToken();
    EXPECT_FALSE(second.IsDone()) << "the old token is no use to anybody";
    EXPECT_EQ(Finish(second), ResponseType::Success);
    EXPECT_TRUE(first.IsDone());
    EXPECT_EQ(renewals, 1);
    EXPECT_EQ(root->Authenticator()->SessionToken(), "t2");
}

TEST_F(Client, LogsInAgainWhenTheSessionHasEndedForGood) {
    engine::LogCapture log;
    StartGame();
    Finish(root->Connect());
    // The trouble stays in place for the rest of the test, so both the running game and the next
    // start have to fall back to a login.
    troubles = {{"PUT /session", {401}}};
    EXPECT_EQ(Finish(root->FetchNewAccessToken()), ResponseType::Success) << "in the middle of a game";
    StartGame();
    Requests();
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Success);
    EXPECT_THAT(Requests(), testing::ElementsAre("PUT /session/ada", "POST /players/login", "GET /players/ada"));
    EXPECT_TRUE(root->AuthenticatedAndOnline());
}

// Within the half minute that the backend has between two uploads.
TEST_F(Client, SendsTheLatestSaveWhenThePlayerTurnsAwayOrEndsTheGame) {
    takesSaves = true;
    SerializationService serialization;
    project.Instance(serialization);
    const auto saves = project.Make<PlayerStateController>();
    // Built by hand instead of with StartGame, because the service has to share the player state
    // record of this controller.
    root = std::make_unique<GameManagerService>(config, connectivity, time,
                                                GameManagerService::Records{saves->Record(), &rootConsents});
    project.Instance<IPlayerStateBackend>(*root->PlayerStateService);
    const PartingUploads uploads(*saves, *root);
    // Step doesn't update the controller here, so each frame does it explicitly. 30 frames are 1.5
    // seconds, far less than the half minute.
    const auto play = [&](int frames) {
        for (int i = 0; i < frames; ++i) {
            Step();
            saves->Update();
        }
    };
    const auto save = [&](bool staysOnDevice) {
        saves->SetSaveData("Player1", {}, {});
        saves->RequestSave("a feature", staysOnDevice, false, staysOnDevice);
    };
    Finish(root->Connect());
    Finish(saves->Load());
    save(false);
    play(30);
    // The first save has gone up, which starts the wait. The second one below is therefore still
    // due after its 1.5 seconds.
    ASSERT_FALSE(root->PlayerStateService->IsDue());
    save(false);
    play(30);
    ASSERT_TRUE(root->PlayerStateService->IsDue());

    engine::Input::FeedFocus(false);
    // A save that stays on the device, made after the focus is lost, must not hold back the upload
    // of the one before it.
    save(true);  // as others do who hear of it
    play(10);
    EXPECT_FALSE(root->PlayerStateService->IsDue());
    engine::Input::FeedFocus(true);

    save(false);
    save(true);
    // No frame is played after the two saves, so the upload has to be completed within this call.
    engine::LastWork::Finish([] {});
    EXPECT_FALSE(root->PlayerStateService->IsDue());
}

TEST_F(Client, StaysWhoItIsWhenAnotherPlayerCanNotBeReached) {
    engine::LogCapture log;
    StartGame();
    Finish(root->Connect());
    LoginModel bo;
    bo.playerId = "bo";
    bo.sessionId = "s9";
    bo.sessionSecret = "hush9";
    const std::uint64_t number = records.playerState->NextNumber();
    // Stands for ada's progress that hasn't been sent. With takesSaves still false its upload gets
    // a 404, and the switch has to fail.
    ASSERT_TRUE(records.playerState->Write("{}", number));
    EXPECT_NE(Finish(root->SwitchPlayer(bo)), ResponseType::Success) << "his progress can't be sent";
    takesSaves = true;
    // Now the upload works but bo is refused. Requests for ada don't fit this start and are
    // answered as usual.
    troubles = {{"GET /players/bo", {403}}};
    EXPECT_NE(Finish(root->SwitchPlayer(bo)), ResponseType::Success);
    EXPECT_EQ(root->Id(), "ada");
    EXPECT_TRUE(root->AuthenticatedAndOnline());
    EXPECT_TRUE(records.playerState->Current().data) << "his progress is still there";
    // A fresh start reads what was kept, which shows that the failed switches left no trace of bo
    // there.
    StartGame();
    EXPECT_EQ(root->Id(), "ada");
    EXPECT_EQ(Finish(root->Connect()), ResponseType::Success);

    troubles.clear();
    EXPECT_EQ(Finish(root->SwitchPlayer(bo)), ResponseType::Success);
    EXPECT_EQ(root->Id(), "bo");
    // Ada's progress has left the record, so bo doesn't start with it.
    EXPECT_FALSE(records.playerState->Current().data);
}

}  // namespace
}  // namespace Velmora
