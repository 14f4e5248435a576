/*
 * Runs the loading screen against a startup whose progress the tests report by hand. The screen
 * follows that startup through the container, turns counts into a share for its bar, changes its
 * tips with time and destroys itself when the right scene is revealed.
 */
#include "ui/loading/initialisation_loading_screen_controller.h"
#include "ui/ui_fixture.h"

namespace Velmora::UI {
namespace {

struct FakeStartup : IStartupProgress {
    void Follow(const engine::Tracked*, std::function<void(int, int)> handler) override { report = std::move(handler); }
    void StopFollowing(const engine::Tracked*) override {
        // An empty std::function would throw when called, so a report after the end goes to a
        // handler that does nothing.
        report = [](int, int) {};
    }
    engine::Event<>& StartedEvent() override { return started; }
    std::function<void(int completed, int total)> report;
    engine::Event<> started;
};

struct LoadingScreen : UIFixture {
    // The startup and the transitions have to be in the container before the screen is created, as
    // the screen connects to them.
    LoadingScreen() {
        project.Single<FakeStartup>().As<IStartupProgress>();
        project.Instance(TransitionService::Create());
        screen = engine::Instantiate<InitialisationLoadingScreenController>("Prefabs/UI/LoadingScreen");
    }
    // Turns false when the screen destroys itself, which the last test relies on.
    engine::Ref<InitialisationLoadingScreenController> screen;
};

TEST_F(LoadingScreen, FillsItsBarAndNeverGoesBack) {
    auto& startup = project.Get<FakeStartup>();
    const auto* bar = screen->GetObject().GetInChildren<LinearProgressMeter>();
    startup.report(9, 10);
    EXPECT_EQ(bar->Progress(), 0) << "nothing has begun";
    startup.started.Raise();
    // The share is completed / total, but a lower one is ignored: 2 of 10 leaves the bar at 0.3.
    // So does a total of 0, which gives no share at all.
    for (const auto& [completed, total, progress] :
         {std::tuple{3, 10, 0.3f}, {2, 10, 0.3f}, {4, 0, 0.3f}, {5, 10, 0.5f}, {10, 10, 1.0f}}) {
        startup.report(completed, total);
        EXPECT_EQ(bar->Progress(), progress);
    }
    // Progress jumps to the new share at once, while the bar on the screen needs time to catch up.
    Play(1);
    EXPECT_EQ(bar->ShownProgress(), 1);
}

TEST_F(LoadingScreen, DoesNotFlashWhenTheGameStartsQuickly) {
    const auto* group = screen->GetObject().FindChild("Sheet")->Get<engine::CanvasGroup>();
    // The sheet is still invisible after 0.2 seconds and fully there after 0.6, so a quick start
    // shows nothing of it.
    Play(0.2);
    EXPECT_EQ(group->Alpha(), 0);
    Play(0.4);
    EXPECT_EQ(group->Alpha(), 1);
}

TEST_F(LoadingScreen, TellsTipsUntilItsLastScene) {
    const auto* tip = screen->GetObject().FindChild("Sheet/Tip")->Get<engine::Label>();
    const std::string first = tip->Text();
    EXPECT_FALSE(first.empty());
    Play(4.1);
    EXPECT_NE(tip->Text(), first);

    const auto reach = [this](const std::string& scene) {
        project.Get<TransitionService>().TransitionRevealBeginning.Raise(scene);
        Play(k_frame);
    };
    reach("GdprScene");
    EXPECT_TRUE(screen);
    reach("WorldBuilderScene");
    EXPECT_FALSE(screen);
}

}  // namespace
}  // namespace Velmora::UI
