#include "core/popups/popup_manager.h"
#include "core/scenes/task_context.h"
#include "hidden_object/game/hidden_object_game_controller.h"
#include "hidden_object/ui/hidden_object_game_outro_popup.h"
#include "played_game.h"

namespace Velmora::HiddenObject {
namespace {

struct HiddenObjectFlow : PlayedGame {
    HiddenObjectGameController& Level() {
        return engine::Scenes::Active().GetContainer().Get<HiddenObjectGameController>();
    }
    // Until the player may tap.
    void Begin() {
        project.Get<EventNotifier>().AddListener(this, &HiddenObjectFlow::OnEvent);
        project.Get<Core::Initialisation::InitialisationController>().StartWithScene("Scenes/HiddenObjectScene");
        engine::Scenes::Load("Scenes/LauncherScene");
        ASSERT_TRUE(PlayUntil([this] { return hasStarted; }));
        PlayUntil([] { return false; }, 1);
    }
    void OnEvent(const EventNotifierArgs& args) {
        if (args.EventID == "OnHiddenObjectStart") hasStarted = true;
        if (args.EventID == "OnHiddenObjectItemFound") ++finds;
    }
    // A finger that comes down somewhere in the world, and is lifted somewhere else.
    void Touch(engine::Vec2 from, engine::Vec2 way = {}) {
        const engine::Vec2 screen = engine::Camera::Main()->WorldToScreen(from);
        engine::Input::FeedTouch(1, engine::TouchPhase::Began, screen);
        Frame();
        if (way.Length() > 0) {
            for (int i = 1; i <= 4; ++i) {
                engine::Input::FeedTouch(1, engine::TouchPhase::Moved, screen + way * (static_cast<float>(i) / 4));
                Frame();
            }
        }
        engine::Input::FeedTouch(1, engine::TouchPhase::Ended, screen + way);
        Frame();
        Frame();
    }
    // A place in a thing where nothing else that is asked for lies over it.
    engine::Vec2 PlaceOf(const std::string& id) { return Level().Items().Find(id)->TouchBounds().Center(); }

    bool hasStarted = false;
    int finds = 0;
};

TEST_F(HiddenObjectFlow, LeadsFromTheFirstTapThroughTheClueHome) {
    Begin();
    auto& transitions = project.Get<TransitionService>();
    const TaskContext task{.Step = 3, .Key = "T[A_TASK]"};
    transitions.SceneParameters->SetParameterOfType<TaskContext>(TaskContext::k_sceneParameter, task);
    HiddenObjectGameController& level = Level();
    const std::string id = level.Level().description.id;
    const int wanted = level.Account().m_numObjects;
    ASSERT_GT(wanted, 5);

    // Moving the picture is no try, even when the finger comes down on something.
    const std::string first = level.ActiveObjectives().front();
    Touch(PlaceOf(first), {300, 0});
    EXPECT_TRUE(level.Items().Find(first)->IsHidden());

    ASSERT_TRUE(PlayUntil([&] {
        if (!level.ActiveObjectives().empty()) Touch(PlaceOf(level.ActiveObjectives().front()));
        return level.Account().m_won;
    }));
    EXPECT_EQ(finds, wanted);
    EXPECT_TRUE(level.Account().m_clueFound);

    ASSERT_TRUE(PlayUntil([&] {
        auto* popups = engine::Scenes::Active().GetContainer().Find<PopupManager>();
        auto* outro = popups ? dynamic_cast<HiddenObjectGameOutroPopup*>(popups->CurrentPopup()) : nullptr;
        if (outro) outro->OnTap();
        return IsIn("WorldBuilderScene");
    }));
    EXPECT_EQ(transitions.SceneParameters->TryGetParameterOfType<TaskContext>(TaskContext::k_sceneParameter), task);
    EXPECT_EQ(project.Get<HOGManager>().GetHogReplayState(id), ReplayState::Unlocked);
}

}  // namespace
}  // namespace Velmora::HiddenObject
