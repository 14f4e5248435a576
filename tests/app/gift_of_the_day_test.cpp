#include "core/scenes/transition_service.h"
#include "economy/rewards/daily_reward_system.h"
#include "economy/ui/daily/daily_reward_popup.h"
#include "events/timed/icons/transient_icon_manager.h"
#include "played_game.h"
#include "world/story/story_progress_models.h"

namespace Velmora {
namespace {

struct GiftOfTheDay : PlayedGame {
    void ComeHome() {
        project.Get<TransitionService>().StartTransition({.targetScene = "Scenes/WorldBuilderScene"});
        Wait(8);
    }
    // None while there is no icon.
    static std::string Plate() {
        const TransientIcon* icon =
            engine::Scenes::Active().GetContainer().Get<TransientIconManager>().FindIcon("DailyReward");
        return icon ? icon->GetObject().FindChild("Plate/Text")->Get<engine::Label>()->Text() : "";
    }
};

TEST_F(GiftOfTheDay, WaitsBesideTheWorldUntilItIsTaken) {
    StartAtHome();
    Wait(5);
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Plate(), "") << "in the first night there is a stove to light";
    project.Get<GameDataModelProvider>().GetOrRegisterForCurrentPlayer<TaskProgressModel>().Tasks.Add(
        TaskStateModel("T[E01C01T02_MEET_THE_STAFF]", TaskState::Complete));
    ComeHome();
    auto* popup = FindInScenes<DailyRewardPopup>();
    ASSERT_TRUE(popup) << "it is offered at once";
    popup->OnCloseButtonPressed();
    ASSERT_TRUE(CloseEverything());
    EXPECT_EQ(Plate(), "For you");

    Tap(*FindInScenes<TransientIcon>()->GetObject().FindChild("Button"));
    ASSERT_TRUE(PlayUntil([] { return FindInScenes<DailyRewardPopup>() != nullptr; }, 3));
    Wait(1);
    FindInScenes<DailyRewardPopup>()->OnOkPressed();
    EXPECT_NE(Plate(), "For you") << "it tells when the next one comes";
    ASSERT_TRUE(CloseEverything());
    ComeHome();
    EXPECT_EQ(Plate(), "");

    auto& time = project.Get<ServerSyncedTimeService>();
    time.SetOffset(time.Offset() + std::chrono::hours(48));
    ComeHome();
    EXPECT_TRUE(FindInScenes<DailyRewardPopup>());
}

}  // namespace
}  // namespace Velmora
