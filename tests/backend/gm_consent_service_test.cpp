/*
 * Runs a GMConsentService against a fake backend that keeps consent answers in a map, and checks
 * whose answer survives failures, delays and restarts. An answer enters through the service's Save
 * or the records' Answer, leaves as a PUT, and comes back in the list that the service fetches.
 * The preferences outlive a Restart while records and service are built anew, so a restart shows
 * what was really kept. One test drives the merge rules without a service, and the last one takes
 * the consent page's address apart.
 */
#include "backend/services/consent/gm_consent_service.h"

#include "backend/services/consent/crypt_lib.h"
#include "backend/transport/url_utils.h"
#include "service_test.h"

namespace Velmora {
namespace {

using Reply = FakeBackend::Reply;

class ConsentServiceTest : public ServiceTest {
protected:
    ConsentServiceTest() {
        backend->answer = [this](const HttpRequestTemplate& request) -> Reply {
            if (request.Method == "PUT") {
                if (isBroken) return {.status = 400};
                // The count goes down only while it is above zero, so refusals = 1 gives one 503,
                // and the next PUT is stored. The 400 of isBroken lasts until a test resets it.
                if (refusals > 0 && refusals--) return {.status = 503};
                const auto answer = engine::ParseJson(*request.Body, "the request");
                // The last part of the path is the category, so a later PUT for the same category
                // replaces the earlier answer.
                answers[request.Url.substr(request.Url.rfind('/') + 1)] = answer;
                return {.body = "{}"};
            }
            // Two resources share this branch and differ only in their Accept header. A request
            // that is no PUT has to carry one, because the result is dereferenced directly.
            if (engine::FindHeader(request.Headers, "Accept")->find("list") == std::string::npos)
                return {.body = R"({"consent_url":"https://example.test/page"})",
                        .contentType = std::string(ConsentModel::k_contentType)};
            GetRemoteConsentListResult list;
            for (const auto& [category, answer] : answers)
                list.requiredConsents.push_back({std::to_string(answer["consent-timestamp"].get<std::uint64_t>()),
                                                 "v1",
                                                 {},
                                                 category,
                                                 answer["consent-given"] == true ? "true" : "false"});
            return {.body = Json::Serialize(list),
                    .contentType = std::string(ConsentsListModel::k_contentType),
                    .seconds = secondsForList};
        };
    }
    void Restart() {
        // The service was built on these records, so it has to be gone before they are replaced.
        service.reset();
        records = std::make_unique<ConsentRecords>(preferences);
        service = std::make_unique<GMConsentService>(&root, &time, &dispatcher, &store, *records);
        Finish(service->Initialise());
    }
    ConsentType Ads() const { return records->Get(ConsentCategory::TARGETED_ADS).ConsentType; }

    bool isBroken = false;
    int refusals = 0;
    double secondsForList = 0;
    engine::OrderedMap<std::string, engine::JsonValue> answers;
    // Members are destroyed from last to first: service, then records, then the preferences they
    // were built on. Keep the declarations in this order.
    engine::Preferences preferences{folder / "preferences.json"};
    std::unique_ptr<ConsentRecords> records;
    std::unique_ptr<GMConsentService> service;
};

// The refused Denied leaves the backend with the older Given. After the restart the device must
// send Denied again instead of believing the list.
TEST_F(ConsentServiceTest, AnAnswerThatDidNotArriveIsSentAgainAndNotTakenBack) {
    Restart();
    Finish(service->Save(ConsentCategory::TARGETED_ADS, ConsentType::Given));
    isBroken = true;
    Finish(service->Save(ConsentCategory::TARGETED_ADS, ConsentType::Denied));
    EXPECT_EQ(answers.at("targeted-ads")["consent-given"], true);
    isBroken = false;
    // Another answer arrives, which is no reason to forget the first.
    Finish(service->Save(ConsentCategory::TERMS_OF_SERVICE, ConsentType::Given));
    Restart();
    EXPECT_EQ(Ads(), ConsentType::Denied);
    EXPECT_EQ(answers.at("targeted-ads")["consent-given"], false);
}

// "On" and "off" within half a second, while the backend is ill.
TEST_F(ConsentServiceTest, TheLatestAnswerIsTheOneThatCounts) {
    Restart();
    // The 503 holds Given back, so its repetition could arrive after Denied. Ten seconds leave
    // time for such a late repetition, which must not win.
    refusals = 1;
    records->Answer(ConsentCategory::TARGETED_ADS, ConsentType::Given);
    Play(0.5);
    records->Answer(ConsentCategory::TARGETED_ADS, ConsentType::Denied);
    Play(10);
    EXPECT_EQ(answers.at("targeted-ads")["consent-given"], false);

    // The list takes two seconds and the player answers after one, so the reply still brings the
    // Denied from before.
    secondsForList = 2;
    const auto updating = service->Update(false, nullptr);
    Play(1);
    records->Answer(ConsentCategory::TARGETED_ADS, ConsentType::Given);
    Finish(updating);
    EXPECT_EQ(Ads(), ConsentType::Given) << "the list was older than the answer";
}

TEST_F(ConsentServiceTest, HearsOfAnswersGivenElsewhereInTheGame) {
    // Written past the records, before they are built, so nothing has announced this answer to
    // them. It must still reach the backend once the service starts online.
    preferences.SetInt("consent.terms-of-service", static_cast<int>(ConsentType::Given));
    root.isOnline = false;
    Restart();
    EXPECT_EQ(records->Get(ConsentCategory::TERMS_OF_SERVICE).ConsentType, ConsentType::Given);
    records->Answer(ConsentCategory::TARGETED_ADS, ConsentType::Given);
    EXPECT_TRUE(Requests().empty());
    root.isOnline = true;
    Restart();
    EXPECT_EQ(answers.at("terms-of-service")["consent-given"], true);
    EXPECT_EQ(answers.at("targeted-ads")["consent-given"], true);
    records->Answer(ConsentCategory::TARGETED_ADS, ConsentType::Denied);
    Play(1);
    EXPECT_EQ(answers.at("targeted-ads")["consent-given"], false);
    // A new device begins with what the backend knows.
    records->Delete();
    Restart();
    EXPECT_EQ(Ads(), ConsentType::Denied);
}

TEST(ConsentMerge, DecidesByTheTimesOfBothSides) {
    using enum PlayerConsent::ConsentValue::MergeType;
    using enum ConsentType;
    struct Case {
        const char* name;
        ConsentTypeData local;
        const char* remoteTime;
        const char* remoteVersion;
        const char* remoteGiven;
        PlayerConsent::ConsentValue::MergeType decision;
        ConsentType result;  // when the decision is carried out
    };
    // An unsent local answer wins at an equal time (100 and 100) but loses to a later remote one
    // (100 and 200). Other terms outweigh both: local 200 with v1 still loses to remote 100 with
    // v2. A time that is no number doesn't stop the merge, and an empty answer ends as Unset.
    for (const Case& test : {
             Case{"nothing new", {100, Given, "v1", false}, "100", "v1", "true", None, Given},
             Case{"contradiction", {100, Given, "v1", false}, "100", "v1", "false", LocalOutdated, Denied},
             Case{"unsent here", {200, Given, "v1", true}, "100", "v1", "false", RemoteOutdated, Given},
             Case{"unsent, same time", {100, Given, "v1", true}, "100", "v1", "false", RemoteOutdated, Given},
             Case{"later there", {100, Given, "v1", true}, "200", "v1", "false", LocalOutdated, Denied},
             Case{"new terms", {200, Given, "v1", true}, "100", "v2", "false", LocalOutdated, Denied},
             Case{"no times at all", {0, Unset, "unset", false}, "soon", "v2", "", LocalOutdated, Unset},
         }) {
        SCOPED_TRACE(test.name);
        // The second remote entry has no local partner and by far the latest time. It must neither
        // sway the decision nor be added to the map, hence the size of 1.
        ConsentMap local{{"targeted-ads", test.local}};
        const auto operation =
            PlayerConsent::Merge(local, {{test.remoteTime, test.remoteVersion, {}, "targeted-ads", test.remoteGiven},
                                         {"9999", "v9", {}, "of another game", "true"}});
        EXPECT_EQ(operation.GetFinalMergeType(), test.decision);
        PlayerConsent::MergeRemoteToLocal(operation, local);
        EXPECT_EQ(local.at("targeted-ads").ConsentType, test.result);
        EXPECT_EQ(local.size(), 1u);
    }
}

TEST_F(ConsentServiceTest, ThePagesAddressHoldsWhoAsks) {
    Restart();
    const std::string url = service->GetCachedUrl("kz", "a key that is longer than thirty-two letters");
    const std::string start = "https://example.test/page?player-id=me&data=";
    ASSERT_TRUE(url.starts_with(start)) << url;
    // Plus, slash and equals sign occur in Base64 but have their own meaning in an address, so
    // they have to be escaped. UrlDecode undoes that before the decryption.
    EXPECT_EQ(url.find_first_of("+/=", start.size()), std::string::npos);
    // Just the first 32 characters of the key count, which is why the shortened key opens what the
    // long one closed.
    const std::string data = CryptLib::Decrypt(UrlUtils::UrlDecode(url.substr(start.size())),
                                               "a key that is longer than thirty", "consent-page-v01");
    EXPECT_EQ(data, "{\"playerId\":\"me\",\"gameCode\":\"kz\",\"deviceId\":\"" + root.DeviceId() + "\"}\n");
    // What another program makes of it.
    EXPECT_EQ(CryptLib::Encrypt("abc", "key", "iv"), "AHoXaS+oo6qxAw8MWeXxbw==");
}

}  // namespace
}  // namespace Velmora
