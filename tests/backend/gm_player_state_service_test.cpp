/*
 * Runs a GMPlayerStateService against a fake backend that keeps one save under a changing tag, and
 * checks that no progress is lost or replaced unnoticed. Play writes a save with a level into the
 * record, Save uploads it under a condition on the tag, and Level and LevelIn show which save each
 * side ends with. Start keeps a conflict for the test, which settles it with Decide, while
 * StartWithoutQuestions leaves the choice to the service. Local files outlive both kinds of start
 * until ForgetFiles.
 */
#include "backend/services/progress/gm_player_state_service.h"

#include "core/persistence/player_state/device_identifier.h"
#include "core/persistence/player_state/player_state_record.h"
#include "engine/base/log.h"
#include "service_test.h"

namespace Velmora {
namespace {

using namespace std::chrono_literals;
using Reply = FakeBackend::Reply;

// The backend keeps one save and hands out a new tag with each change.
class PlayerStateServiceTest : public ServiceTest {
protected:
    PlayerStateServiceTest() {
        backend->answer = [this](const HttpRequestTemplate& request) { return Answer(request); };
    }

    Reply Answer(const HttpRequestTemplate& request) {
        // Each fault is used up by one PUT, before the backend looks at the request. A lost answer
        // stores the upload and still reports 400, while the other faults leave the save
        // untouched.
        if (request.Method == "PUT" && !faults.empty()) {
            const Reply fault = faults.front();
            faults.erase(faults.begin());
            if (fault.status == k_lostAnswer) Put(request);
            return fault.status == k_lostAnswer ? Reply{.status = 400} : fault;
        }
        // A refused upload is answered by 404 if there is no save to match, and by 412 if the save
        // there is not the expected one.
        if (request.Method == "PUT" && !Put(request)) return {.status = saved.empty() ? 404 : 412};
        // The count goes down only for a GET while a save exists. Uploads still see the save, so a
        // denial affects reading alone.
        if (saved.empty() || (request.Method == "GET" && denials-- > 0)) return {.status = 404};
        Reply reply{.body = R"({"data":)" + saved + R"(,"last_modified":")" + modified.ToText() + "\"}",
                    .contentType = "application/vnd.velmora.player-state.state.v1+json"};
        // Some answers pass a server that compresses them.
        const std::string mark = tag % 2 == 0 ? "W/" : "";
        if (!losesTags || request.Method != "PUT") reply.headers["ETag"] = mark + "\"" + std::to_string(tag) + "\"";
        return reply;
    }
    // If-Match demands the present tag, and If-None-Match demands that there is no save yet. An
    // upload with neither header replaces whatever is there.
    bool Put(const HttpRequestTemplate& request) {
        const std::string* match = engine::FindHeader(request.Headers, "If-Match");
        if (match && (saved.empty() || *match != "\"" + std::to_string(tag) + "\"")) return false;
        if (engine::FindHeader(request.Headers, "If-None-Match") && !saved.empty()) return false;
        Keep(engine::FormatJson(engine::ParseJson(*request.Body, "the request")["data"]), ahead);
        return true;
    }
    // The tag rises with each save whatever its date, so a test can offer a new tag with an old
    // time and see which of the two the service goes by.
    void Keep(std::string document, TimeSpan later = {}) {
        saved = std::move(document);
        modified = DateTime::UtcNow() + later;
        ++tag;
    }

    // The level is also stored as player id and as save number. LevelIn reads the id back, and the
    // number puts the saves in order independently of the clock.
    static std::string Document(int level, const std::string& device = DeviceIdentifier()) {
        PlayerDataObj document;
        document.m_deviceID = device;
        document.m_version = PlayerStateSaveVersionUtils::k_currentSaveVersion;
        document.m_playerID = std::to_string(level);
        document.m_typesDictionary["Velmora.MatchThreeLevelsProgressModel"] = {{"CurrentLevelIndex", level}};
        document.SetSaveNumber(static_cast<std::uint64_t>(level));
        return Json::Serialize(document);
    }
    static int LevelIn(const std::string& document) {
        return document.empty() ? 0 : std::stoi(Json::Deserialize<PlayerDataObj>(document).m_playerID);
    }
    // This hides the Play of BackendTest that lets time pass, so that one has to be called by its
    // full name in this class.
    void Play(int level) { record->Write(Document(level), record->NextNumber()); }
    int Level() const { return record->Current().data ? LevelIn(record->Current().data->Data.Get()) : 0; }

    // Ends the game and starts it again. A conflict is kept for the test.
    void Restart() {
        // The service was given the store and the record, so it ends before both are replaced.
        // Only what was written to files comes back through Read.
        service.reset();
        record = std::make_shared<PlayerStateRecord>();
        record->Read();
        store = DataStore();
        service = std::make_unique<GMPlayerStateService>(&root, &time, &dispatcher, &store, record);
        conflict.reset();
    }
    bool Start() {
        Restart();
        const auto initialising = service->Initialise(true, [this](MergeOperation operation) { conflict = operation; });
        const bool isConflict = Finish(initialising);
        BackendTest::Play(0.5);
        return isConflict;
    }
    void StartWithoutQuestions() {
        Restart();
        // No callback is passed here, so a conflict has nobody to go to and the service must
        // settle it.
        Finish(service->UpdateRecord());
        BackendTest::Play(0.5);
    }
    void Decide(bool takesTheirs) {
        // Exactly one side is marked as outdated. A conflict must have been kept by Start before
        // this is called.
        conflict->localOutdated = takesTheirs;
        conflict->remoteOutdated = !takesTheirs;
        Finish(service->PerformMerge(*conflict));
        BackendTest::Play(0.5);
    }

    // No HTTP status is negative, so Answer can't mistake this for an ordinary fault.
    static constexpr int k_lostAnswer = -1;
    std::string saved;
    DateTime modified;
    TimeSpan ahead{};  // the backend's clock, of this device's
    int tag = 0;
    int denials = 0;            // so many times it says that it has no save
    bool losesTags = false;     // from its answers to uploads
    std::vector<Reply> faults;  // of the next uploads

    std::shared_ptr<PlayerStateRecord> record = std::make_shared<PlayerStateRecord>();
    std::unique_ptr<GMPlayerStateService> service;
    std::optional<MergeOperation> conflict;
};

TEST_F(PlayerStateServiceTest, SendsEachSaveOnce) {
    EXPECT_FALSE(Start());
    for (int level = 1; level < 4; ++level) {
        Play(level);
        EXPECT_TRUE(Finish(service->Save()));
        EXPECT_EQ(LevelIn(saved), level);
    }
    // Called for its side effect: it empties the list of requests, so that the comparison below
    // sees only what follows. A Save without new progress succeeds without sending anything.
    Requests();
    EXPECT_TRUE(Finish(service->Save()));
    EXPECT_FALSE(Start());
    EXPECT_EQ(Requests(), std::vector<std::string>{"GET /player-state/me"});
    EXPECT_EQ(Level(), 3);
    // A tag from before accounts were linked finds its save all the same.
    service->SetLocalETag("long ago");
    Play(4);
    EXPECT_TRUE(Finish(service->Save()));
    EXPECT_EQ(LevelIn(saved), 4);
}

TEST_F(PlayerStateServiceTest, OfflineNothingIsSentAndNothingIsLost) {
    root.isOnline = false;
    EXPECT_FALSE(Start());
    Play(2);
    EXPECT_FALSE(Finish(service->Save()));
    EXPECT_FALSE(Start());
    EXPECT_EQ(Level(), 2);
    EXPECT_TRUE(Requests().empty());
    root.isOnline = true;
    // Save is not called again. The start itself has to upload what was made offline.
    EXPECT_FALSE(Start());
    EXPECT_EQ(LevelIn(saved), 2);
}

TEST_F(PlayerStateServiceTest, WhatDidNotArriveStaysDue) {
    engine::LogCapture log;
    Start();
    Play(1);
    Finish(service->Save());
    // A 200 or 204 alone is no proof of arrival, so Save must return false for an answer without
    // the expected content. With the lost answer level 5 did arrive and the tag moved on, and the
    // service must not take its own upload for another device's.
    for (const Reply& fault :
         {Reply{.status = 400}, Reply{.body = "<html>Welcome to our hotel</html>"}, Reply{.status = k_lostAnswer},
          Reply{.status = 200}, Reply{.status = 204}, Reply{.body = "{}"}}) {
        SCOPED_TRACE(std::to_string(fault.status) + fault.body);
        Play(5);
        faults = {fault};
        EXPECT_FALSE(Finish(service->Save()));
        Play(6);
        EXPECT_TRUE(Finish(service->Save()));
        EXPECT_EQ(LevelIn(saved), 6);
        EXPECT_FALSE(Start());
        EXPECT_EQ(Level(), 6);
    }
}

// The game ends before the upload could be repeated, and one of the two clocks is wrong.
TEST_F(PlayerStateServiceTest, AnUploadWhoseAnswerGotLostIsNotTakenForLaterProgress) {
    engine::LogCapture log;
    // The backend's clock is a day ahead or a day behind. Level 2 arrived without an answer, and
    // its date must not let it pass for progress later than level 3.
    for (const TimeSpan difference : {TimeSpan(24h), TimeSpan(-24h)}) {
        ahead = difference;
        saved.clear();
        ForgetFiles();
        Start();
        Play(1);
        Finish(service->Save());
        Play(2);
        faults = {{.status = k_lostAnswer}};
        Finish(service->Save());
        Play(3);
        StartWithoutQuestions();
        EXPECT_EQ(Level(), 3);
        EXPECT_EQ(LevelIn(saved), 3);

        // Somebody has put back what he had copied long ago.
        Play(2);
        // This save is dated 48 hours back, earlier than the others in either round, so its date
        // can't be what lets level 9 win over level 2.
        Keep(Document(9), -48h);
        StartWithoutQuestions();
        EXPECT_EQ(Level(), 9);
    }
}

TEST_F(PlayerStateServiceTest, AFirstUploadWhoseAnswerGotLostIsNoReasonToAsk) {
    engine::LogCapture log;
    Start();
    Play(1);
    faults = {{.status = k_lostAnswer}};
    EXPECT_FALSE(Finish(service->Save()));
    Play(2);
    ASSERT_TRUE(Start());
    // The backend's save came from this very device, so the conflict is marked as one-sided, with
    // the backend's side already named as outdated.
    EXPECT_TRUE(conflict->isOneSided);
    EXPECT_TRUE(conflict->remoteOutdated);
    Decide(false);
    EXPECT_EQ(LevelIn(saved), 2);
}

TEST_F(PlayerStateServiceTest, ASaveMadeDuringAnUploadIsSentNext) {
    Start();
    Play(1);
    Finish(service->Save());
    Play(2);
    // The upload carries level 2 while level 3 is written. Its success must not mark level 3 as
    // sent, nor may its answer put level 2 back into the record.
    const auto saving = service->Save();
    Play(3);
    Finish(saving);
    EXPECT_EQ(Level(), 3);
    EXPECT_TRUE(Finish(service->Save()));
    EXPECT_EQ(LevelIn(saved), 3);
}

TEST_F(PlayerStateServiceTest, AnUploadWithoutATagDoesNotEndTheUploads) {
    // The answers to uploads now lack the tag that the next If-Match needs, and levels 2 and 3
    // must get through all the same.
    losesTags = true;
    Start();
    for (int level = 1; level < 4; ++level) {
        Play(level);
        EXPECT_TRUE(Finish(service->Save()));
        EXPECT_EQ(LevelIn(saved), level);
    }
    Play(4);
    Start();
    EXPECT_EQ(service->GetLocalETag(), service->GetRemoteETag()) << "a killed game has nothing to ask";
    // Going on without tags must not become uploading without a condition, which would replace
    // level 7 here.
    Keep(Document(7, "another device"), 1min);
    EXPECT_FALSE(Finish(service->Save())) << "another device has gone on";
    EXPECT_EQ(LevelIn(saved), 7);
}

TEST_F(PlayerStateServiceTest, ABackendThatHasLostTheSaveGetsItAgain) {
    Start();
    Play(1);
    Finish(service->Save());
    saved.clear();
    // The old tag can't match any more. The refusal is 404, after which the save has to be sent as
    // a first one.
    ++tag;
    Play(2);
    EXPECT_TRUE(Finish(service->Save()));
    EXPECT_EQ(LevelIn(saved), 2);
    // Or it turns out at the start, or later, for a game that began offline. What is old doesn't help anybody.
    for (const int level : {3, 4}) {
        root.isOnline = level == 3;
        saved.clear();
        Start();
        root.isOnline = true;
        // Nothing new was played, so the old save is not sent to the empty backend. The next
        // progress is.
        EXPECT_FALSE(Finish(service->Save()));
        EXPECT_TRUE(saved.empty());
        Play(level);
        EXPECT_TRUE(Finish(service->Save()));
        EXPECT_EQ(LevelIn(saved), level);
        EXPECT_TRUE(service->IsInStep());
    }
    // It is only away for a moment, and another device has gone on since.
    ahead = -2h;
    Play(5);
    Finish(service->Save());
    saved.clear();
    faults = {{.status = 400}};
    engine::LogCapture log;
    StartWithoutQuestions();
    Keep(Document(7, "another device"), -1h);
    StartWithoutQuestions();
    EXPECT_EQ(Level(), 7);
}

TEST_F(PlayerStateServiceTest, NoOldSaveSlipsInWhileTheBackendDeniesItsOwn) {
    engine::LogCapture log;
    // One to five denials let the wrong 404 reach different steps: the start alone, or also the
    // reads of the uploads after it. An upload meant for an empty backend is still refused through
    // If-None-Match, which is what keeps level 7.
    for (int times = 1; times < 6; ++times) {
        for (const bool goesOnFirst : {false, true}) {
            SCOPED_TRACE(testing::Message()
                         << "denied " << times << " times" << (goesOnFirst ? ", went on before" : ""));
            saved.clear();
            ForgetFiles();
            Start();
            Play(1);
            Finish(service->Save());
            Keep(Document(7, "another device"), 1min);
            if (goesOnFirst) Play(2);
            denials = times;
            Start();
            Finish(service->Save());
            Play(3);
            Finish(service->Save());
            Finish(service->Save());
            EXPECT_EQ(LevelIn(saved), 7);
            // Denials left over would otherwise spoil the start of the next round.
            denials = 0;
        }
    }
}

TEST_F(PlayerStateServiceTest, WhatIsOlderThanTheLastCommonSaveIsNotTakenOverUnasked) {
    engine::LogCapture log;
    Start();
    Play(5);
    Finish(service->Save());
    Keep(Document(2, "another device"), 1min);
    EXPECT_TRUE(Start());
    ASSERT_TRUE(conflict);
    // Nothing was played here since the upload, yet this side counts as changed. The backend's
    // save has number 2, below the common 5, so it doesn't continue from there, although it is
    // dated a minute later.
    EXPECT_TRUE(conflict->localChanged && !conflict->isOneSided);
    EXPECT_EQ(Level(), 5);
    // Without anybody to ask, the later one counts.
    StartWithoutQuestions();
    EXPECT_EQ(Level(), 5);
    EXPECT_EQ(LevelIn(saved), 5);
}

TEST_F(PlayerStateServiceTest, TakesOverWhatAnotherDeviceDid) {
    Start();
    Play(1);
    Finish(service->Save());
    Keep(Document(7, "another device"), 1min);
    Start();
    ASSERT_TRUE(conflict);
    // Level 7 follows on the common level 1 and nothing was played here since, so taking it over
    // loses nothing.
    EXPECT_FALSE(conflict->localChanged);
    Decide(true);
    EXPECT_EQ(Level(), 7);
    // Without anybody to ask, too.
    Keep(Document(8, "another device"), 2min);
    StartWithoutQuestions();
    EXPECT_EQ(Level(), 8);
}

TEST_F(PlayerStateServiceTest, WhenBothWentOnNothingIsWrittenOverBeforeTheDecision) {
    engine::LogCapture log;
    for (const bool takesTheirs : {true, false}) {
        // The other save is dated an hour later or an hour earlier, and the outcome must not
        // depend on it.
        for (const TimeSpan later : {TimeSpan(1h), TimeSpan(-1h)}) {
            SCOPED_TRACE(takesTheirs);
            saved.clear();
            ForgetFiles();
            Start();
            Play(1);
            Finish(service->Save());
            Keep(Document(7, "another device"), later);
            Play(2);
            EXPECT_FALSE(Finish(service->Save()));
            // Tried twice on purpose: the first refusal must not give the service the new tag as
            // one to build on, or the second attempt would replace level 7.
            EXPECT_FALSE(Finish(service->Save()));
            EXPECT_EQ(LevelIn(saved), 7);

            EXPECT_TRUE(Start());
            ASSERT_TRUE(conflict);
            EXPECT_TRUE(conflict->localChanged);
            EXPECT_FALSE(Finish(service->Save())) << "the player is still thinking";
            // The net is gone just when the decision is to be sent.
            if (!takesTheirs) faults = {{.status = 400}};
            Decide(takesTheirs);
            StartWithoutQuestions();
            EXPECT_EQ(Level(), takesTheirs ? 7 : 2);
            EXPECT_EQ(LevelIn(saved), takesTheirs ? 7 : 2);
        }
    }
}

TEST_F(PlayerStateServiceTest, ANewGameDoesNotReplaceWhatThePlayerHas) {
    // Set directly instead of through Keep, so the tag has to be given by hand. The device starts
    // offline and can't know of level 40. Its first upload must therefore not replace a save that
    // it has never seen.
    saved = Document(40);
    tag = 1;
    root.isOnline = false;
    Start();
    Play(1);
    root.isOnline = true;
    EXPECT_FALSE(Finish(service->Save()));
    EXPECT_EQ(LevelIn(saved), 40);
}

TEST_F(PlayerStateServiceTest, KeepsThisDevicesSaveWhenTheBackendsIsOfNoUse) {
    engine::LogCapture log;
    for (const char* useless :
         {"null", "[1]", R"({"m_version":2,"m_typesDictionary":null})", R"({"m_version":99,"m_typesDictionary":{}})"}) {
        SCOPED_TRACE(useless);
        saved.clear();
        ForgetFiles();
        Start();
        Play(3);
        Finish(service->Save());
        // The new tag and the later date both speak for this save. Its content has to be checked
        // before it replaces level 3.
        Keep(useless, 1h);
        StartWithoutQuestions();
        EXPECT_EQ(Level(), 3);
    }
}

TEST_F(PlayerStateServiceTest, AnUploadIsNotRepeatedForTheNextPlayer) {
    Start();
    Play(1);
    Finish(service->Save());
    Play(2);
    backend->answer = [this](const HttpRequestTemplate& request) {
        if (request.Method != "PUT") return Answer(request);
        // The player changes while the upload is under way. A 412 can lead to another attempt,
        // which would now send this player's save to the address of the next.
        root.id = "them";
        return Reply{.status = 412};
    };
    Requests();
    EXPECT_FALSE(Finish(service->Save()));
    for (const std::string& request : Requests()) EXPECT_NE(request, "PUT /player-state/them");
    EXPECT_TRUE(service->IsInStep()) << "nothing is known against their save";
}

TEST_F(PlayerStateServiceTest, AnotherPlayersSaveLeavesNoTrace) {
    Start();
    Play(1);
    Finish(service->Save());
    const std::string tagBefore = service->GetRemoteETag();
    const auto other = std::make_shared<GMCAuthenticator>(nullptr, "kz");
    other->SetSession("s", "s", "their-token", DateTime::UtcNow() + std::chrono::hours(24));
    Keep(Document(9, "theirs"));
    Requests();
    // The request uses the other player's own session and id, and it must leave the tags known for
    // the present player as they were.
    const auto remote = Finish(service->GetRemote({"them", other}));
    EXPECT_EQ(*engine::FindHeader(backend->requests.at(0).request.Headers, "Authorization"), "Bearer their-token");
    EXPECT_EQ(Requests(), std::vector<std::string>{"GET /player-state/them"});
    EXPECT_EQ(service->GetRemoteETag(), tagBefore);
    service->SwitchPlayerWithRemoteState(remote);
    EXPECT_EQ(Level(), 9);
    Play(10);
    // After the switch the upload has to build on the tag that came with their save, since the
    // former player's tag would be refused.
    EXPECT_TRUE(Finish(service->Save()));
    // Somebody who has none yet goes on with what is here.
    service->SwitchPlayerWithRemoteState({});
    EXPECT_EQ(Level(), 10);
}

}  // namespace
}  // namespace Velmora
