/*
 * Plays through the saved progress of a player and checks how cases react to it. A test changes
 * task or episode records, UpdateCases works the cases out again, and the result is read from the
 * case itself. There, Pending is what holds now and Shown is what the player has already looked
 * at, so the difference between the two is what counts as news. The last test leaves progress
 * alone and walks through the case data, looking for missing pictures and empty clues.
 */
#include "core/persistence/serialization/game_data_model_provider.h"
#include "engine/graphics/picture_library.h"
#include "hidden_object/replay/hog_manager.h"
#include "played_game.h"
#include "services/consent/gdpr_service.h"
#include "world/cases/case_data_service.h"
#include "world/story/story_progress_models.h"

namespace Velmora {
namespace {

struct CasesTest : PlayedGame {
    void SetTask(const std::string& id, TaskState state) {
        auto& tasks = models.GetOrRegisterForCurrentPlayer<TaskProgressModel>().Tasks;
        // The old record goes first, so a task that is set twice, Purchased and then Complete, is
        // left with only its latest state.
        tasks.RemoveKey(id);
        tasks.Add(TaskStateModel(id, state));
        service.UpdateCases();
    }
    void SetUp() override {
        project.Get<GdprService>().SetConsent("terms-of-service", ConsentType::Given);
        engine::Scenes::Load("Scenes/LauncherScene");
        // The list of cases fills during the start. The tests dereference what GetCaseData
        // returns, so they must not run before it is filled; a failed ASSERT in SetUp keeps the
        // test body from running.
        ASSERT_TRUE(PlayUntil([this] { return !service.GetOrderedCaseIDs(false).empty(); }));
        models.GetOrRegisterForCurrentPlayer<EpisodeProgressModel>().Reset();
    }

    GameDataModelProvider& models = project.Get<GameDataModelProvider>();
    CaseDataService& service = project.Get<CaseDataService>();
};

TEST_F(CasesTest, ACluesNewestNotesAreShownAndAreNewsUntilRead) {
    // The reference is kept through all updates, so the test counts on UpdateCases changing this
    // object in place.
    AggregatedCaseData& lamp = *service.GetCaseData("DARK_LAMP");
    EXPECT_FALSE(lamp.HasNewClues());
    SetTask("T[E01C01T05_SEARCH_THE_ATTIC]", TaskState::Purchased);
    EXPECT_FALSE(lamp.HasNewClues()) << "bought, but not done";
    SetTask("T[E01C01T05_SEARCH_THE_ATTIC]", TaskState::Complete);
    EXPECT_TRUE(lamp.HasNewClues());
    EXPECT_EQ(lamp.Pending().ClueTask.at("LOG"), "T[E01C01T05_SEARCH_THE_ATTIC]");
    lamp.SetUserDataShown(AggregatedCaseData::FrameFlags::ClueTasks);
    EXPECT_FALSE(lamp.HasNewClues());
    EXPECT_EQ(lamp.Shown().NarrativeProgress, 0) << "only the clues were looked at";

    SetTask("T[E02C01T04_CLIMB_THE_TOWER]", TaskState::Complete);
    EXPECT_EQ(lamp.Pending().ClueTask.at("LOG"), "T[E02C01T04_CLIMB_THE_TOWER]") << "it says more now";
    // Two of six are done by now, so about 0.33; the float keeps the division from giving 0.
    EXPECT_FLOAT_EQ(lamp.Pending().NarrativeProgress, 2.0f / 6);
}

TEST_F(CasesTest, ACaseOpensWithItsEpisodeAndEndsWithItsLastTask) {
    AggregatedCaseData& guest = *service.GetCaseData("ROOM_SEVEN");
    for (const std::string& task : guest.Data.NarrativeTaskIDs) SetTask(task, TaskState::Complete);
    EXPECT_EQ(guest.Pending().State, CaseState::Locked) << "the episode hasn't begun";
    EpisodeStateModel episode("E01");
    episode.State = EpisodeState::InProgress;
    models.GetOrRegisterForCurrentPlayer<EpisodeProgressModel>().Episodes.Add(episode);
    service.UpdateCases();
    EXPECT_EQ(guest.Pending().State, CaseState::Unlocked);
    // One call moves the case by one state here: the first from Locked to Unlocked, this one to
    // Complete, although the tasks were done long before.
    service.UpdateCases();
    EXPECT_EQ(guest.Pending().State, CaseState::Complete);
    EXPECT_EQ(guest.Shown().State, CaseState::Locked) << "the player has yet to see it";
    service.UpdateCases();
    EXPECT_EQ(guest.Pending().State, CaseState::Complete) << "its reward waits";
    guest.EnsureClaimed();
    service.UpdateCases();
    EXPECT_EQ(guest.Pending().State, CaseState::Claimed);
}

TEST_F(CasesTest, ACaseWithoutARewardHasNothingToWaitFor) {
    AggregatedCaseData& lamp = *service.GetCaseData("DARK_LAMP");
    ASSERT_FALSE(lamp.RewardData);
    lamp.EnsureUnlocked();
    auto& pictures = project.Get<HiddenObject::HOGManager>();
    // The scores come before the tasks because SetTask is what runs UpdateCases.
    for (const std::string& picture : lamp.Data.HiddenObjectMasterySceneIDs) {
        pictures.UnlockHogReplay(picture);
        pictures.AddHogReplayScore(picture, 1'000'000'000);
    }
    for (const std::string& task : lamp.Data.NarrativeTaskIDs) SetTask(task, TaskState::Complete);
    EXPECT_EQ(lamp.Pending().State, CaseState::Claimed);
}

TEST_F(CasesTest, EverythingThatCasesNameExists) {
    for (const std::string& id : service.GetOrderedCaseIDs(false)) {
        const CaseDataModel& data = service.GetCaseData(id)->Data;
        EXPECT_TRUE(engine::PictureLibrary::Exists(data.ListImageID)) << id;
        for (const CaseClueDataModel& clue : data.Clues) {
            EXPECT_TRUE(engine::PictureLibrary::Exists(clue.ButtonImageID)) << clue.ID;
            EXPECT_FALSE(clue.ContentForTaskID.empty()) << clue.ID;
            for (const ClueContentForTask& content : clue.ContentForTaskID)
                EXPECT_FALSE(content.Content.Widgets.empty());
        }
    }
}

}  // namespace
}  // namespace Velmora
