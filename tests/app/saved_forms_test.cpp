/*
 * Checks that saved progress survives reading and writing, and that older, damaged or unknown data
 * is handled without loss. The Serialization tests share one service, which turns JSON into models
 * and back. The SaveDocument tests cover the version of the whole save and the chain of updaters
 * behind such steps. The last two tests cover models that limit or spread their own entries:
 * purchases by day and transactions by second.
 */
#include <gtest/gtest.h>

#include "analytics/analytics_models.h"
#include "core/persistence/savemodels/cached_progress_model_provider.h"
#include "core/persistence/savemodels/match_three_levels_progress_model.h"
#include "core/persistence/savemodels/server_synced_time_service_data_model.h"
#include "core/persistence/serialization/data_updater.h"
#include "core/persistence/serialization/serialization_service.h"
#include "economy/player/economy_models.h"
#include "economy/player/player_models.h"
#include "economy/unlockables/unlockable_data_model.h"
#include "engine/base/log.h"
#include "events/event_progress_models.h"
#include "hidden_object/hidden_object_progress_models.h"
#include "match3/levels/level_stats_models.h"
#include "services/records/service_models.h"
#include "story/tutorials/tutorial_progress_model.h"
#include "world/cases/case_progress_models.h"
#include "world/model/world_progress_models.h"
#include "world/story/story_progress_models.h"

namespace Velmora {
namespace {

using engine::JsonValue;

class Serialization : public testing::Test {
protected:
    template <class Model>
    std::shared_ptr<Model> Read(const std::string& text) {
        return m_service.DeserializeDataModel<Model>(engine::ParseJson(text, "test"));
    }
    // The text is compact and keeps the order of the members, so comparing it also checks that
    // order.
    std::string Write(const IDataModel& model) { return engine::FormatJson(m_service.Serialize(model).value()); }

    SerializationService m_service;
};

// The saved forms are a format: stored saves and the backend hold them. Each text here must come back as it went in.
TEST_F(Serialization, SavedFormsStayAsTheyAre) {
    // Each text has to be exactly what the model writes: no spaces, the members in the model's own
    // order, and numbers in the same form, such as 0.0 for a part that is zero. It also has to
    // differ from a freshly reset model, or the last check below fails.
    const std::pair<const char*, const char*>
        forms[] =
            {
                {"Velmora.CachedTaskManagerView",
                 R"({"Version":1,"AwaitingTasksViews":["a"],"TaskOrder":["a","b"],"SeenTaskNotifications":[]})"},
                {"Velmora.CaseProgressModel",
                 R"({"Cases":[{"ID":"c1","Shown":{"State":0,"NarrativeProgress":0.1,"RestorationProgress":0.0,"RestorationEditEnabled":false,"HiddenObjectMasteryProgress":0.0,"HiddenObjectSceneState":{"s":2},"ClueTask":{"clue":"task"}},"Pending":{"State":3,"NarrativeProgress":1.0,"RestorationProgress":0.5,"RestorationEditEnabled":true,"HiddenObjectMasteryProgress":0.0,"HiddenObjectSceneState":{},"ClueTask":{}}}],"Version":1})"},
                {"Velmora.ChapterProgressModel",
                 R"({"Version":1,"Chapters":[{"Identifier":"one","State":0},{"Identifier":"two","State":2}]})"},
                {"Velmora.EpisodeProgressModel",
                 R"({"LastEpisodeIntroShown":"e1","Version":1,"Episodes":[{"Identifier":"e1","State":1}]})"},
                {"Velmora.TaskProgressModel", R"({"Version":1,"Tasks":[{"Identifier":"t","State":2}]})"},
                {"Velmora.MatchThreeLevelsProgressModel",
                 R"({"LevelTrackingData":{"LastLevelID":"L12","NumberFinishedLevels":12},"Version":1,"CurrentLevelIndex":13,"Models":null,"EndOfContentReached":false})"},
                {"Velmora.HiddenObjectLevelsProgressModel",
                 R"({"Version":1,"Models":[{"Version":1,"LevelID":"h","MasteryScore":5,"MasteryLevel":1,"State":3,"NumAttempts":7,"NumWins":2,"NumFails":0,"NumRetries":0,"NumQuits":0,"UsedItems":["cup"]}],"Unlocks":[{"VirtualPathToLibrary":"HOG/L","IDsToShowInBrowser":["x"]}]})"},
                {"Velmora.HOGUnseenProgressModel",
                 R"({"UnseenProgressQueue":[{"id":"a","to":{"FromState":1,"ToState":2}},{"id":"b","to":{"FromScore":10,"ToScore":20}},{"id":"c","to":null}],"IsEmpty":false})"},
                {"Velmora.WorldBuilderProgressModel",
                 R"({"Version":1,"DataVersionNumber":4,"CurrentSelected":{"node":{"ResourceDataID":"r","NodeGroupID":"g","ChoiceID":"c"}},"PurchasedChoices":{"node":["c","d"]},"DataOverrideIDApplied":["o"]})"},
                {"Velmora.WorldBuilder.WorldBuilderPendingChoicesModel",
                 R"({"Version":1,"PendingChoices":[{"AvaiableItems":[{"NodeGroupID":"g","ChoiceID":"1"}],"UnavaiableItems":[],"DesiredCameraPosition":null},{"AvaiableItems":[],"UnavaiableItems":[],"DesiredCameraPosition":null}]})"},
                {"Velmora.TutorialProgressModel",
                 R"({"Version":1,"Tutorials":[{"Identifier":"t","State":1}],"Actions":["a"]})"},
                {"Velmora.Core.Analytics.AnalyticsDataModel",
                 R"({"Data":{"text":"x","whole":5,"part":0.5,"list":[1,{"a":null}]}})"},
                {"Velmora.IAPUserData",
                 R"({"Purchaser":true,"LastPurchased":"2031-05-17T08:30:00Z","Version":2,"IAPInfos":[{"Identifier":"i","PurchaseCount":2}],"purchaseHistory":{"allTimeTotalSpend":9.98,"allTimeTotalPurchaseCount":2,"purchases":[{"purchaseCosts":[4.99,4.99],"date":"2031-05-17T10:30:00"}]},"InstancedPurchasableDataList":[{"Identifier":"p","PurchasableInstances":[{"GlobalPurchases":1,"IndividualPurchases":1,"InstanceID":"x"}]}],"SpecialOfferInfos":[{"Identifier":"s","InstanceID":"","GlobalPurchases":0,"IndividualPurchases":0,"TimesActivated":1,"StartTime":"2031-05-17T08:30:00Z","ClosingTime":null,"CooledDownTime":null,"Cooldown":"1.02:03:00","MaxIndividualPurchases":3}]})"},
                {"Velmora.VaultUserData",
                 R"({"Version":1,"VaultsData":[{"Identifier":"v","PurchaseCount":1,"CurrentCoins":2,"PendingCoinAddition":3,"CurrentTier":4,"Expired":true}]})"},
                {"Velmora.UnlimitedInventoryTrackerDataModel",
                 R"({"Version":1,"UnlimitedItemQuantitiesBuffer":{"InfiniteLives":3600},"LastSeen":200000000})"},
                {"Velmora.PlayerLivesStatusModel",
                 R"({"Dirty":false,"TimeOfLastRegenerationCheck":1924700000,"UnlimitedResourcesEnd":0})"},
                {"Velmora.DailyRewardDataModel",
                 R"({"m_lastCancelTime":"0001-01-01T00:00:00","m_lastConsumedTime":"2031-05-17T08:30:00Z","Version":1})"},
                {"Velmora.Core.Ads.AdsDataModel",
                 R"({"lastPlacementTime":{"p":"2031-05-17T08:30:00Z"},"placementsToday":{"p":3}})"},
                {"Velmora.Core.Ads.ServerSyncedTimeServiceDataModel", R"({"LocalOffset":"-02:00:00"})"},
                {"Velmora.EventCurrencyProgressModel", R"({"EventCurrencies":{"c":{"ID":"c","DisplayName":"Shells","Quantity":7,"IconPaths":{"DropShadow":"icon"},"DefaultIconType":1,"UsesTopMenuView":false}},"Version":1})"},
                {"Velmora.LeaderboardModel",
                 R"({"Leaderboards":{"l":{"ID":"l","StartDate":"2031-05-17T08:30:00Z","EndDate":"2031-05-18T08:30:00Z","ScoreType":"Trophy","PlayerID":"p","PlayerScore":5}}})"},
                {"Velmora.Core.OnboardingModel", R"({"Version":1,"HasRecievedOnBoardingReward":true})"},
                {"Velmora.RateUsDataModel",
                 R"({"m_lastCancelTime":"0001-01-01T00:00:00","m_lastTriggerTimes":["2031-05-17T08:30:00Z"],"Version":1})"},
                {"Velmora.PlayerBehaviourDataModel",
                 R"({"m_transactions":{"2031-05-17T08:30:00Z":{"Type":"OnCoinsSpent","Data":"250"}},"Version":1})"},
                {"Velmora.Match3LevelStatsDataModel",
                 R"({"DifficultyBreakersAppliedAllLevels":3,"Map":{"mode":{"L1":{"NumberFails":2,"FirstPlayTime":"2031-05-17T08:30:00Z","NumberDifficultyBreakersApplied":{"2":3}}}},"Version":1})"},
                {"Core.Gameplay.Progression.PlayerProfileDataModel",
                 R"({"Version":1,"PlayerName":"Ann","CatName":"Moss","DogName":""})"},
            };
    for (const auto& [name, text] : forms) {
        // The model's type is chosen by the saved name at run time, as nothing here names the C++
        // type. A name the service doesn't know would stop the test here.
        const auto model = m_service.DeserializeDataModel(name, engine::ParseJson(text, name));
        ASSERT_TRUE(model) << name;
        EXPECT_EQ(Write(*model), text);
        // A copy must write the same text, so a saved member forgotten in Clone shows up here.
        EXPECT_EQ(Write(*model->Clone()), text);
        // Reset comes last because it changes the model that the checks above write. It has to
        // alter at least one saved member.
        model->Reset();
        EXPECT_NE(Write(*model), text);
    }
}

// Four entries go in: one of an unknown model, one that isn't an object, one with a single bad
// member, and one sound one. Three models come out, as the damaged entries still give a model
// each.
TEST_F(Serialization, EntriesOfUnknownAndDamagedModelsStayInTheSave) {
    SavedModelMap entries;
    entries["Velmora.FutureModel"] = engine::ParseJson(R"({"b": 1, "a": [2.0, null]})", "test");
    entries["Velmora.CaseProgressModel"] = "nonsense";
    entries["Velmora.MatchThreeLevelsProgressModel"] =
        engine::ParseJson(R"({"EndOfContentReached": [], "CurrentLevelIndex": 37})", "test");
    entries["Velmora.Core.SocialLoginModel"] = engine::ParseJson(R"({"HasAlreadyLinkedWithApple": true})", "test");

    // Has to exist before the conversion, whose message it is to catch.
    engine::LogCapture log;
    const auto converted = m_service.ConvertFromSerializedFormat(entries);
    EXPECT_TRUE(
        log.Has("Velmora.MatchThreeLevelsProgressModel: EndOfContentReached: expected true or false, found []"));
    ASSERT_EQ(converted.models.size(), 3u);
    // Only the bad member is passed over; the level beside it is still read as 37.
    EXPECT_EQ(static_cast<MatchThreeLevelsProgressModel&>(*converted.models[1]).CurrentLevelIndex, 37);

    // Models are held by player and saved name, so the converted ones get such keys before they
    // can be written again.
    GameDataModelProvider::DataModelMap models;
    for (const auto& model : converted.models)
        models[GameDataModelProvider::CreateKey("Player1", model->SavedName())] = model;
    // The unknown entries are handed back along with the models; they reach the new save only that
    // way.
    const SavedModelMap saved = m_service.ConvertToSerializableFormat(models, converted.unknownEntries);
    // Neither the order of the members nor the form of the numbers changes: b stays before a, and
    // 2.0 doesn't become 2.
    EXPECT_EQ(engine::FormatJson(saved.at("Velmora.FutureModel")), R"({"b":1,"a":[2.0,null]})");
    EXPECT_EQ(saved.at("Velmora.CaseProgressModel (damaged)"), "nonsense");
    // The whole old entry is kept under the second name, with its good member too, while the plain
    // name belongs to the model that was read.
    EXPECT_EQ(saved.at("Velmora.MatchThreeLevelsProgressModel (damaged)"),
              entries.at("Velmora.MatchThreeLevelsProgressModel"));
    // Three models and three kept entries: the unknown one and the two damaged ones.
    EXPECT_EQ(saved.size(), 6u);
    // A name ending in "(damaged)" belongs to no model, so on the next reading these count as
    // unknown. They don't get a second suffix and don't grow in number with each save.
    EXPECT_EQ(m_service.ConvertFromSerializedFormat(saved).unknownEntries.size(), 3u)
        << "they stay as they are from now on";
}

TEST_F(Serialization, OlderSavesReadAsWhatTheyMeant) {
    // The old list of levels wins over the tracking data beside it. Three levels ending in C give
    // C and 3, not the D and 9 that are also in the text.
    const auto levels = Read<MatchThreeLevelsProgressModel>(
        R"({"Models": [{"LevelID": "A"}, {"LevelID": "B"}, {"LevelID": "C"}], "LevelTrackingData": {"LastLevelID": "D", "NumberFinishedLevels": 9}})");
    EXPECT_EQ(levels->LevelTracking.LastLevelID, "C");
    EXPECT_EQ(levels->LevelTracking.NumberFinishedLevels, 3);
    // Once the list has been turned into tracking data it isn't written any more, only a null in
    // its place.
    EXPECT_NE(Write(*levels).find("\"Models\":null"), std::string::npos);
    // A level index below the first is raised to 1.
    EXPECT_EQ(Read<MatchThreeLevelsProgressModel>(R"({"CurrentLevelIndex": -1})")->CurrentLevelIndex, 1);

    // Members that are 0 were left out once.
    EXPECT_EQ(Read<ChapterProgressModel>(R"({"Chapters": [{"Identifier": "a"}]})")->Chapters.TryGet("a")->State,
              ChapterState::Complete);
    // A state may also be given by its name instead of its number.
    EXPECT_EQ(Read<ChapterProgressModel>(R"({"Chapters": [{"Identifier": "a", "State": "InProgress"}]})")
                  ->Chapters.TryGet("a")
                  ->State,
              ChapterState::InProgress);
    // A null in place of the collection reads as an empty one and isn't an error.
    EXPECT_TRUE(Read<UnlockableDataModel>(R"({"OwnedUnlockables": null})")->OwnedUnlockables.empty());
    // The version written is the current one, not the one that was read.
    EXPECT_NE(Write(*Read<IAPUserData>(R"({"Version": 1})")).find("\"Version\":2"), std::string::npos);
    // A missing time isn't left at 0 but filled with a recent one.
    EXPECT_GT(Read<EnergyStatusModel>("{}")->TimeOfLastRegenerationCheck, 1'700'000'000);
}

// The cache has to hold copies. The task is changed after it was cached, and the snapshot must
// still say Purchased; the 2 in the saved text is that state.
TEST_F(Serialization, SnapshotsAreSavedInTheirModelsOwnForm) {
    TaskProgressModel tasks;
    tasks.Tasks.Add(TaskStateModel("dig", TaskState::Purchased));
    CachedProgressModelProvider cache;
    cache.CacheProgressModel(tasks);
    tasks.Tasks.TryGet("dig")->State = TaskState::Complete;
    EXPECT_EQ(cache.TryGet<TaskProgressModel>()->Tasks.TryGet("dig")->State, TaskState::Purchased)
        << "a snapshot stays as it was";

    JsonValue saved = *m_service.Serialize(cache);
    EXPECT_EQ(
        engine::FormatJson(saved),
        R"({"SerializedDataModels":{"Velmora.TaskProgressModel":{"Version":1,"Tasks":[{"Identifier":"dig","State":2}]}},"Version":1})");
    // A snapshot of a model that no longer exists is skipped on reading, and the one beside it is
    // still found.
    saved["SerializedDataModels"]["Velmora.Gone"] = {{"a", 1}};
    const auto read = m_service.DeserializeDataModel<CachedProgressModelProvider>(saved);
    EXPECT_EQ(read->CachedProgressModels().size(), 1u);
    EXPECT_EQ(read->TryGet<TaskProgressModel>()->Tasks.Count(), 1);
}

// In version 1 the progress is a JSON text inside m_data. The update moves its entries to
// m_typesDictionary and its PlayerID to m_playerID, empties m_data and sets version 2. Entries are
// moved by name without being read as models, so "Unknown" comes along as well.
TEST(SaveDocument, IsBroughtUpToDateOnceAndANewerOneIsLeftAlone) {
    PlayerDataObj old;
    old.m_version = 1;
    old.m_deviceID = "device";
    old.m_data = R"({"PlayerID": "Player1", "SerializedProgressModels": {"Velmora.A": {"x": 1}, "Unknown": {}}})";
    EXPECT_TRUE(PlayerStateSaveVersionUtils::TryForceUpdateSaveDataVersion(old));
    EXPECT_EQ(
        engine::FormatJson(engine::ToJson(old)),
        R"({"internalData":{},"m_data":"","m_typesDictionary":{"Velmora.A":{"x":1},"Unknown":{}},"m_playerID":"Player1","m_deviceID":"device","m_version":2})");
    // The result tells whether anything was updated. The document is at version 2 now, so a second
    // call has nothing to do.
    EXPECT_FALSE(PlayerStateSaveVersionUtils::TryForceUpdateSaveDataVersion(old));

    engine::LogCapture log;
    // A save from a later version gives a message and false, and no exception.
    PlayerDataObj newer;
    newer.m_version = 3;
    EXPECT_FALSE(PlayerStateSaveVersionUtils::TryForceUpdateSaveDataVersion(newer));
    EXPECT_TRUE(log.Has("loaded SaveData version 3 is beyond our expected version 2."));

    // A text that can't be parsed throws, so the caller can't mistake a broken save for an empty
    // one.
    PlayerDataObj damaged;
    damaged.m_version = 1;
    damaged.m_data = "{";
    EXPECT_THROW(PlayerStateSaveVersionUtils::TryForceUpdateSaveDataVersion(damaged), engine::DataError);
}

TEST(SaveDocument, UpdatersCarryARecordThroughAllVersions) {
    struct Record {
        int Version;
        std::string log;
    };
    // Each step takes records of one version, raises the version by one and notes the version it
    // started from, so the log shows which steps ran and in what order.
    const auto step = [](int version) {
        return VersionedDataUpdater<Record>{
            version, [](Record record) {
                return Record{record.Version + 1, record.log + std::to_string(record.Version)};
            }};
    };
    // The steps are given out of order on purpose, and there is none for version 3.
    const DataUpdater<Record> updater({step(2), step(1), step(4)});
    // From 1, step 1 leads to 2 and step 2 leads to 3. There the chain ends, so step 4 isn't
    // reached and the log is "12".
    EXPECT_EQ(updater.Update({1, ""}).log, "12");
    // A record at 3 finds no step and comes back unchanged; the updater doesn't jump ahead to 4.
    EXPECT_EQ(updater.Update({3, ""}).log, "");
}

TEST(PurchaseHistory, GathersPurchasesByDayAndForgetsTheOldest) {
    PurchaseHistory history;
    // Eleven days, the oldest first and yesterday last. They are put straight into the list, so
    // they don't count towards the total spent.
    for (int day = 11; day > 0; --day) history.purchases.push_back({{1}, DateTime::Now() - std::chrono::days(day)});
    // Both purchases are of today and share one new entry, which makes twelve entries with two
    // costs in the last. As decimals, 4.99 and 0.01 add up to exactly 5.
    history.AddPurchase(*Decimal::FromText("4.99"));
    history.AddPurchase(*Decimal::FromText("0.01"));
    ASSERT_EQ(history.purchases.size(), 12u);
    EXPECT_EQ(history.purchases.back().purchaseCosts.size(), 2u);
    EXPECT_EQ(history.allTimeTotalSpend, Decimal(5));
    // Adding doesn't shorten the list; that is left to this call, which takes twelve entries down
    // to eleven.
    PurchaseHistory::ClampHistoryDays(history);
    EXPECT_EQ(history.purchases.size(), 11u);
}

// Transactions are kept by their time, one to a second, so one that finds its second taken moves
// on to the next free one.
TEST(PlayerBehaviour, EntriesOfTheSameSecondMoveOn) {
    PlayerBehaviourDataModel model;
    const DateTime time(2031, 5, 17);
    // All are given the same time and end up at seconds 0 to 99. The odd ones are "spent", so
    // those lie at 1, 3, 5 and so on, fifty in all.
    for (int i = 0; i < 100; ++i) model.AddTransaction(time, i % 2 ? "spent" : "used", "x");
    engine::LogCapture log;
    // The hundred seconds from the given time are all taken now. The search ends at 00:01:40, and
    // the entry is dropped with a message.
    model.AddTransaction(time, "lost", "x");
    EXPECT_TRUE(log.Has("[PlayerBehaviour] Couldn't find a slot for 2031-05-17T00:01:40 - lost after 100 iterations"));
    EXPECT_EQ(model.GetTransactionsByType("spent").size(), 50u);
    // The second "spent" is number 3 of the loop and has moved on by three seconds.
    EXPECT_EQ(model.GetTransactionsByType("spent")[1].first, time + std::chrono::seconds(3));
}

}  // namespace
}  // namespace Velmora
