/*
 * Drives the real editor scene with touches, keys and button handlers, and counts the things on
 * the current grid afterwards. Each test starts from a freshly loaded scene: an entry is chosen
 * from the palette, a stroke is fed to the input as a touch that begins, moves and ends, and
 * frames are played so that the scene can react. What was chosen last stays chosen, so later
 * strokes depend on earlier calls.
 */
#include "engine/base/worker_pool.h"
#include "engine/input/input.h"
#include "engine/scene/screen.h"
#include "engine/ui/button.h"
#include "match3/editor/files_panel.h"
#include "match3/game/match3_bindings.h"
#include "ui/game_with_player.h"

namespace Velmora::LevelEditor {
namespace {

using Grid::GridIndex;

// The whole scene, with a designer's hand.
struct EditorScene : GameWithPlayer {
    EditorScene() {
        // The size is set before the scene loads. PointOf searches a fixed range of pixels that
        // has to fit this screen.
        engine::Screen::Set({1920, 1080}, 96);
        project.Instance(UpdateController::Create());
        project.Single<InputService>();
        project.Single<GestureService>();
        MatchThree::BindMatchThree(project);
        // Loading only advances while frames are played; the extra tenth of a second lets the new
        // scene start before its objects are used.
        const auto load = engine::Scenes::Load("Scenes/LevelEditorScene");
        while (!load->IsDone()) Play(k_frame);
        Play(0.1);
        scene = &engine::Scenes::Active();
        container = &scene->GetContainer();
    }
    LevelEditorSceneController& Editor() { return *scene->FindRoot("Editor")->Get<LevelEditorSceneController>(); }
    // If no entry has this name, nothing happens and the next stroke still paints with the
    // previous choice, so a misspelt name shows up only in the counts.
    void Choose(std::string_view name) {
        for (const auto& folder : Editor().Library().children) {
            for (const auto& entry : folder.entries) {
                if (entry.name == name) Editor().ChoosePaletteEntry(entry);
            }
        }
    }
    engine::Vec2 PointOf(GridIndex cell) {
        // Scans the screen in steps of 20 from low x and y, so the first hit lies close to a
        // corner of the cell. The 30 added moves the point well inside, away from the neighbours.
        // A cell that isn't found gives a default point.
        for (float x = 400; x < 1500; x += 20) {
            for (float y = 20; y < 1060; y += 20) {
                const auto hit = container->Get<EditorBoardView>().HitAt({x, y});
                if (hit && hit->cell == cell) return {x + 30, y + 30};
            }
        }
        return {};
    }
    void Stroke(int finger, GridIndex from, GridIndex to) {
        const engine::Vec2 a = PointOf(from), b = PointOf(to);
        engine::Input::FeedTouch(finger, engine::TouchPhase::Began, a);
        Frame();
        // The touch jumps from the first point to the last in one move, so the cells between them
        // are only painted if the editor fills in the line. Each phase gets its own frame, or it
        // would be replaced before anyone saw it.
        engine::Input::FeedTouch(finger, engine::TouchPhase::Moved, b);
        Frame();
        engine::Input::FeedTouch(finger, engine::TouchPhase::Ended, b);
        Frame();
        Frame();
    }
    // Background work is finished first to keep results repeatable. BeginFrame comes last, because
    // a touch fed before this call must still be there while the frame plays.
    void Frame() {
        engine::WorkerPool::WaitUntilIdle();
        Play(k_frame);
        engine::Input::BeginFrame();
    }
    int Count(std::string_view templateID) {
        int count = 0;
        // Counts things, not cells: something that covers several cells adds one.
        for (const auto* entity : Editor().Level().CurrentGrid().EntityModel().GridEntities())
            count += entity->GridEntityTemplateID() == templateID;
        return count;
    }

    engine::Scene* scene;
    engine::Container* container;
};

TEST_F(EditorScene, PaintsErasesAndTakesBackWholeStrokes) {
    Choose("Floor with piece");
    Stroke(0, {1, 1}, {7, 1});
    EXPECT_EQ(Count("Token"), 7) << "also where the pointer was too fast";
    Choose("Red");
    // The second finger erases whatever the palette holds: three of seven pieces go. The first
    // finger then paints Red again, which makes five.
    Stroke(EditorInputListener::k_secondaryFinger, {2, 1}, {4, 1});
    EXPECT_EQ(Count("Token"), 4);
    Stroke(0, {2, 1}, {2, 1});
    EXPECT_EQ(Count("Token"), 5) << "the brush is back";
    // One step takes back a whole stroke: first the red piece (4), then the erasing (7). The third
    // one removes the floor with its pieces.
    Editor().HandleUndoHistoryPressed();
    Editor().HandleUndoHistoryPressed();
    EXPECT_EQ(Count("Token"), 7);
    Editor().HandleUndoHistoryPressed();
    EXPECT_EQ(Count("BoardTile"), 0);
    Editor().HandleRedoHistoryPressed();
    Choose("Tunnel");
    // The stroke ends before the tunnel has its three cells, so the level returns to its state
    // before the stroke, including pieces that the tunnel had pushed out.
    Stroke(0, {1, 1}, {2, 1});
    EXPECT_EQ(Count("Tunnel"), 0) << "too short";
    EXPECT_EQ(Count("Token"), 7);
}

TEST_F(EditorScene, PicksOutAndDeletes) {
    Choose("Floor with piece");
    Stroke(0, {1, 1}, {7, 1});
    Choose("Red");
    Stroke(0, {2, 1}, {3, 1});
    Editor().SetMode(LevelEditorMode::Pick);
    // A single tap picks the touched piece along with its like: both red ones. With Shift held the
    // next three are added, so deleting leaves 7 - 5 = 2 pieces and doesn't touch the floor.
    Stroke(0, {2, 1}, {2, 1});
    EXPECT_EQ(container->Get<EntitySelection>().Entities().size(), 2u) << "the others are not red";
    engine::Input::FeedKey("Left Shift", true);
    Stroke(0, {4, 1}, {6, 1});
    engine::Input::FeedKey("Left Shift", false);
    EXPECT_EQ(container->Get<EntitySelection>().Entities().size(), 5u);
    Editor().HandleDeletePressed();
    EXPECT_EQ(Count("Token"), 2);
    EXPECT_EQ(Count("BoardTile"), 7);
}

TEST_F(EditorScene, KeepsTheChosenNameAndReplacesNoLevelUnasked) {
    const engine::Path folder = engine::Folders::Persistent() / "levels", taken = folder / "Taken.json";
    std::filesystem::create_directories(folder);
    ASSERT_TRUE(engine::Files::Write(taken, "old"));
    container->Get<LevelEditorSettings>().levelFolder = folder.string();
    auto& files = *Editor().GetObject().GetInChildren<FilesPanel>(true);
    auto& name = *files.GetObject().FindChild("FileName")->Get<engine::TextInput>();
    Choose("Floor with piece");
    Stroke(0, {1, 1}, {7, 1});
    files.OnSavePressed();
    EXPECT_TRUE(std::filesystem::exists(folder / (name.Text() + ".json")));
    // The name is typed by hand here, and neither adding a grid nor switching back to the first
    // may replace it with a suggested one.
    name.SetTextSilently("Taken");
    Editor().HandleAddGridPressed();
    Editor().Level().SetCurrentGridIndex(0);
    EXPECT_EQ(name.Text(), "Taken");
    // The file exists, so the first press leaves it alone and only the second one writes. The
    // suggested name above was free and was saved at once.
    files.OnSavePressed();
    EXPECT_EQ(engine::Files::Read(taken), "old");
    files.OnSavePressed();
    EXPECT_NE(engine::Files::Read(taken), "old") << "the second press means it";
}

TEST_F(EditorScene, PlaysTheLevelAndComesBack) {
    const engine::LogCapture log;
    Editor().LaunchTestLevel();
    auto* runner = Editor().Get<MatchThree::MatchThreeTestRunner>();
    EXPECT_FALSE(runner->IsRunning()) << "there is nothing to play on";

    Choose("Floor with piece");
    // Seven strokes of seven cells give the 49 pieces expected after the test game.
    for (int y = 1; y < 8; ++y) Stroke(0, {1, y}, {7, y});
    Choose("Pieces come in");
    Stroke(0, {1, 7}, {7, 7});
    Editor().LaunchTestLevel();
    ASSERT_TRUE(runner->IsRunning());
    for (int i = 0; i < 30; ++i) Frame();
    scene->FindRoot("Hud")->FindChild("Boosts/Hammer")->Get<engine::Button>()->Click();
    const auto* game = project.Get<MatchThree::MatchGameControllerProvider>().Current();
    EXPECT_EQ(game->Resolver()->RuleContainer().CurrentBoostData().SelectedBoostID, "BoostM3InGameRemoveOne");
    // "Pieces come in" is still chosen, so if this stroke reached the editor there would be
    // spawners in the bottom row too. Seven means that the running game had the touch for itself.
    Stroke(0, {1, 1}, {7, 1});
    EXPECT_EQ(Count("SpawnerTile"), 7);
    Editor().ShutDownTestLevel();
    Play(0.1);
    EXPECT_EQ(Count("Token"), 49) << "the level is as it was";
    Stroke(EditorInputListener::k_secondaryFinger, {1, 7}, {1, 7});
    EXPECT_EQ(Count("SpawnerTile"), 6) << "and can be edited again";
    EXPECT_FALSE(log.Has("Error")) << log.Entries().front();
}

}  // namespace
}  // namespace Velmora::LevelEditor
