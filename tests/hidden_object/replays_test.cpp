/*
 * Checks the replays of hidden object levels: what they cost, how their score turns into mastery,
 * and how other parts of the game see them. The fixture sets up a project with real content and
 * takes the first level as its example. Launching a replay answers through OnReplay, and the
 * fixture keeps each answer in order. An answer that succeeded carries a Continuation, which is
 * the step that goes on to open the scene. Progress and energy live in the player's saved models,
 * which some tests change directly.
 */
#include <gmock/gmock.h>

#include "content/content_bindings.h"
#include "core/scenes/transition_service.h"
#include "core/utils/bind_record.h"
#include "hidden_object/replay/hidden_object_level_reached_prerequisite.h"
#include "hidden_object/replay/hog_manager.h"
#include "hidden_object/replay/hog_replayable_reward.h"
#include "hidden_object/replay/hog_utils.h"
#include "ui/game_with_player.h"

namespace Velmora::HiddenObject {
namespace {

// The game's own levels, and a player who has some energy.
struct Replays : GameWithPlayer {
    Replays() {
        Content::MountShippedPacks(project);
        BindRecord<SceneSettings>(project, "Settings/SceneSettings");
        project.Instance(TransitionService::Create());
        project.Single<HOGLevelLibrary>();
        project.Single<HOGManager>();
        project.Get<RemoteSettingsService>().RefreshSettingsFromContentEngine();
        // First asked for here, once the content is mounted and the settings are refreshed.
        manager = &project.Get<HOGManager>();
        manager->OnReplay.Add(this, [this](const ReplayEventArgs& args) { replays.push_back(args); });
        const HOGLevelDescription& level = project.Get<HOGLevelLibrary>().GetLevelDescriptionAtIndex(0);
        id = level.id;
        thresholds = level.masteryLevels;
    }
    // The handler captures this fixture, so it is taken off before the fixture is gone.
    ~Replays() override { manager->OnReplay.RemoveAll(this); }
    // -1 means that no quantity is recorded, which is not the same as having 0.
    int Energy() { return Inventory().TryGetItemQuantity("Energy").value_or(-1); }
    void SetEnergy(int quantity) {
        // Takes away what is there before adding, so that the quantity is set and not increased.
        Inventory().SubtractItemFromInventory("Energy", Energy(), false);
        Inventory().AddItemToInventory("Energy", quantity, false);
    }

    HOGManager* manager;
    std::string id;
    std::vector<int> thresholds;
    std::vector<ReplayEventArgs> replays;
};

TEST_F(Replays, CostEnergyBeforeTheSceneOpens) {
    const int price = EnergyIn(manager->GetPricesForMasteryLevel(0));
    ASSERT_GT(price, 0);
    SetEnergy(price);
    manager->LaunchHogReplay(id);
    ASSERT_EQ(replays.size(), 1u);
    EXPECT_EQ(replays[0].Status, RequestStatus::Success);
    EXPECT_TRUE(replays[0].Continuation);
    // The energy is gone although Continuation hasn't run: the price is taken with the request,
    // and the scene opens later.
    EXPECT_EQ(Energy(), 0);

    manager->LaunchHogReplay(id);
    EXPECT_EQ(replays[1].Status, RequestStatus::FailedNoEnergy);
    EXPECT_FALSE(replays[1].Continuation);
}

TEST_F(Replays, CostWhatTheyCostAlsoWhenEnergyWasFullForLong) {
    auto& controller = project.Get<EnergyController>();
    const int full = controller.GetItemSoftMax();
    SetEnergy(full);
    // Sets the last check back by 24 * 60 * 60 = 86400 seconds, a whole day. If that day were
    // still credited after the launch, the second Update would fill the energy up again and the
    // replay would have cost nothing.
    project.Get<GameDataModelProvider>()
        .GetOrRegisterForCurrentPlayer<EnergyStatusModel>()
        .TimeOfLastRegenerationCheck -= 24 * 60 * 60;
    controller.Update();
    manager->LaunchHogReplay(id);
    controller.Update();
    EXPECT_EQ(Energy(), full - EnergyIn(manager->GetPricesForMasteryLevel(0)));
}

TEST_F(Replays, GiveTheEnergyBackWhenTheSceneCantOpen) {
    const int price = EnergyIn(manager->GetPricesForMasteryLevel(0));
    SetEnergy(price);
    manager->LaunchHogReplay(id);
    // Another transition is under way before Continuation runs, so the replay can't open its scene
    // and the price has to come back.
    project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/SomewhereElse"});
    replays.back().Continuation();
    EXPECT_EQ(Energy(), price);
}

TEST_F(Replays, RaiseTheMasteryOfALevelAndTellOfItOnce) {
    manager->RevealHogReplay(id);
    manager->UnlockHogReplay(id);
    manager->UnlockHogReplay(id);
    manager->AddHogReplayScore(id, thresholds[0] - 1);
    EXPECT_EQ(manager->GetHogReplayMasteryLevel(id), 0);
    manager->AddHogReplayScore(id, 1);
    EXPECT_EQ(manager->GetHogReplayMasteryLevel(id), 1);
    // The score already stands at the first threshold, so adding the largest int would overflow;
    // the sum is held at that maximum instead. The mastery level counts the thresholds reached, so
    // it ends at their number.
    manager->AddHogReplayScore(id, 2147483647);
    EXPECT_EQ(manager->GetHogReplayScore(id), 2147483647) << "it must not wrap around";
    EXPECT_EQ(manager->GetHogReplayMasteryLevel(id), static_cast<int>(thresholds.size()));
    EXPECT_EQ(manager->GetHogReplayState(id), ReplayState::Mastered);
    EXPECT_EQ(manager->GetHogReplayNormalizedProgress(id), 1);

    const auto pending = manager->PullPendingStates();
    ASSERT_EQ(pending.size(), 1u);
    std::vector<ReplayState> told;
    for (const auto& entry : pending.begin()->second)
        told.push_back(std::get<HOGUnseenProgressModel::ReplayStateChange>(entry.to).ToState);
    // The reveal, the second unlock and the step to level 1 leave no entries of their own. Pulling
    // also empties the list, so whoever pulls has to make use of what it gets.
    EXPECT_THAT(told, testing::ElementsAre(ReplayState::Unlocked, ReplayState::Mastered));
    EXPECT_TRUE(manager->PullPendingStates().empty());
}

TEST_F(Replays, OfAnEventStayWhenItComesAgainAndWhenItIsGone) {
    const std::string path = "EVENTS/SEASONPASS/VASH/Hog", level = "VASH_HARBOUR";
    auto& library = project.Get<HOGLevelLibrary>();
    const int before = library.LevelsCount();
    for (int year = 0; year < 2; ++year) {
        // The second year unlocks the same path and level again, and the library must grow by one,
        // not by two.
        manager->PermanentlyUnlockAdditionalHogLibrary(path);
        manager->PermanentlySetVisibilityStateOfVirtualHogInBrowser(path, level, true);
    }
    EXPECT_EQ(library.LevelsCount(), before + 1);

    const engine::LogCapture log;
    // Written straight into the saved progress, like an unlock from an earlier time. Reset has to
    // come through it without adding a level, losing the other one or logging anything.
    project.Get<GameDataModelProvider>()
        .GetOrRegisterForCurrentPlayer<HiddenObjectLevelsProgressModel>()
        .Unlocks.push_back({"EVENTS/SEASONPASS/LONG_AGO/Hog", {"LONG_AGO"}});
    library.Reset();
    EXPECT_TRUE(library.IsBrowsable(level));
    EXPECT_EQ(library.LevelsCount(), before + 1);
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}

TEST_F(Replays, AreKnownToTheRestOfTheGame) {
    auto& library = project.Get<HOGLevelLibrary>();
    auto& progress =
        project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<HiddenObjectLevelsProgressModel>();
    // -1 says that there is no level to replay, so it must not be taken for a price.
    EXPECT_EQ(HOGUtils::GetMinEnergyCostForReplayableHOGLevels(*manager, library, progress), -1);
    manager->UnlockHogReplay(id);
    EXPECT_GT(HOGUtils::GetMinEnergyCostForReplayableHOGLevels(*manager, library, progress), 0);

    const auto isMet = [this](const char* range) {
        // Each range gets a fresh prerequisite, so nothing is left over from the one before.
        HiddenObjectLevelReachedPrerequisite prerequisite;
        engine::JsonValue data = engine::ParseJson(range, "test");
        data["LevelID"] = id;
        engine::JsonReader reader;
        prerequisite.Populate(data, reader);
        return prerequisite.IsMet(project.Get<KZRPrerequisiteEvaluationService>());
    };
    // Exactly the first threshold, which makes the mastery level 1. Both limits include their own
    // value, so a minimum of 1 and a maximum of 1 are met.
    manager->AddHogReplayScore(id, thresholds[0]);
    EXPECT_TRUE(isMet(R"({"MinMasteryLevelIndex": 1})"));
    EXPECT_FALSE(isMet(R"({"MinMasteryLevelIndex": 2})"));
    EXPECT_TRUE(isMet(R"({"MaxMasteryLevelIndex": 1})"));
    EXPECT_TRUE(isMet(R"({"MaxMasteryLevelIndex": 0})")) << "0 is no limit";
}

TEST(ReplayableRewards, NameTheirLevel) {
    using Utils = HOGReplayableRewardUtils;
    // The second name has brackets of its own, so decoding must not end at the first closing one.
    for (const char* level : {"ATTIC", "ATTIC(2)"})
        EXPECT_EQ(Utils::TryDecodeHOGReplayableFromItemID(Utils::EncodeHOGReplayableInItemID(level)), level);
    EXPECT_FALSE(Utils::TryDecodeHOGReplayableFromItemID("Coin"));
    EXPECT_FALSE(Utils::TryDecodeHOGReplayableFromItemID("HOGReplayable()"));
}

}  // namespace
}  // namespace Velmora::HiddenObject
