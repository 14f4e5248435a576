/*
 * Plays the home world through HomeGame and checks the ways in which it changes: choices made for
 * a task, looks bought in edit mode, things cleared away, rebuilt places, ground tiles and birds.
 * Input goes in through game.ui, Press and Touch, and the result is read from what the scene
 * shows, the purse and the saved progress. Many changes are animated and are complete only after
 * game.Play has let time pass, so checks before and after a Play differ on purpose. A later game
 * over the same files, or over a copy of them, shows what was really kept.
 */
#include <gmock/gmock.h>

#include "home_game.h"
#include "world/model/world_builder_progression_data_store.h"
#include "world/view/world_pigeon_manager.h"

namespace Velmora {
namespace {

using testing::ElementsAre;
using testing::SizeIs;

using World = HomeTest;

TEST_F(World, TaskLetsThePlayerChooseTriesItOnAndKeepsIt) {
    {
        HomeGame game(files);
        auto& choices = game.container.Get<ChoicePicker>();
        int selected = 0, landed = 0;
        choices.OnDeploySelectedEvent.Add(&game, [&] { ++selected; });
        choices.OnDeployAcceptedEvent.Add(&game, [&] { ++landed; });

        // A place that offers no choice is refused at once.
        EXPECT_FALSE(choices.TryInitiateChoiceForNodeGroupID("KITCHEN_BUCKET"));
        ASSERT_TRUE(choices.TryInitiateChoiceForNodeGroupID("STOVE"));
        ASSERT_THAT(game.ui.strip, SizeIs(3));
        EXPECT_EQ(game.ui.strip[0].CostVisuals, CostVisuals::None);
        // The strip opens with an option already selected, although the place still shows
        // STOVE_BEFORE.
        EXPECT_EQ(game.ui.selectedChoice, "STOVE_TILED");

        // Trying on changes the picture alone; the controller goes on reporting STOVE_BEFORE as
        // the resource of the place.
        game.ui.Try("STOVE_IRON");
        EXPECT_EQ(game.Shows("STOVE"), "STOVE_IRON");
        EXPECT_EQ(game.controller().GetCurrentResourceID("STOVE"), "STOVE_BEFORE");

        game.ui.OnAcceptButtonPressedEvent();
        EXPECT_EQ(selected, 1);
        EXPECT_EQ(game.Shows("STOVE"), "STOVE_BEFORE");  // so that it can leave
        // Accepting has only announced the selection. This call starts the change, and the
        // accepted event follows when the animation is over, hence 0 before Play and 1 after it.
        ASSERT_TRUE(choices.TryDeployCurrentSelectedChoice());
        EXPECT_EQ(landed, 0);
        game.Play(2);
        EXPECT_EQ(landed, 1);
        EXPECT_EQ(game.Shows("STOVE"), "STOVE_IRON");
        // The choice and the world's changes are stored by two calls, and game.Save then puts them
        // where the next game finds them.
        choices.SaveCurrentDeployChoice();
        game.changes().SaveWorldDeltasDataStore();
        EXPECT_FALSE(choices.DoesChoiceCostsToRedeploy("STOVE_IRON", "STOVE"));
        game.Save();
    }
    HomeGame later(files);
    EXPECT_EQ(later.Shows("STOVE"), "STOVE_IRON");
}

TEST_F(World, EditModeSellsOtherLooksOnce) {
    HomeGame game(files);
    game.Complete("T[E01C01T01_LIGHT_THE_STOVE]");  // before that there is no edit mode
    // Stands in for the choice the player would have made during the task: resource, node and
    // choice.
    game.Saved<WorldBuilderProgressModel>().CurrentSelected["STOVE"] = {"STOVE_TILED", "STOVE", "STOVE_TILED"};
    EditMode& editMode = game.editMode();
    // The price is taken from the library, so the test holds when the price in the data changes.
    const ChoiceCost price = game.container.Get<WorldBuilderLibraryProvider>()
                                 .ChoiceSetLibrary.entries.TryGet("STOVE")
                                 ->Choices.TryGet("STOVE_BRICK")
                                 ->Cost.front();
    // With a price of zero the purse would prove nothing.
    ASSERT_GT(price.Quantity, 0);
    // Fills the purse to exactly the price plus 7, whatever was in it. With a price of 5 and 2 in
    // hand it gives 10, which makes 12, and the purchase leaves 7.
    game.Give(price.CurrencyID, price.Quantity + 7 - game.Have(price.CurrencyID));

    game.Press("STOVE");
    EXPECT_THAT(game.ui.strip, SizeIs(0)) << "outside edit mode nothing opens";
    editMode.EnterRedeployEditMode();
    game.Press("STOVE");
    ASSERT_THAT(game.ui.strip, SizeIs(3));
    // The modes lie on top of each other. Accepting takes RedeployMode off and leaves the
    // selection mode, and leaving edit mode empties the list.
    EXPECT_THAT(game.ui.modes,
                ElementsAre(WorldBuilderUIMode::RedeploySelectionMode, WorldBuilderUIMode::RedeployMode));
    EXPECT_EQ(game.ui.selectedChoice, "STOVE_TILED");

    game.ui.Try("STOVE_BRICK");
    game.ui.OnAcceptButtonPressedEvent();
    EXPECT_EQ(game.Have(price.CurrencyID), 7);
    // Whoever kills the game now has both, the smaller purse and the look.
    EXPECT_TRUE(engine::PlayerFiles::WriteDue());
    // Has to be taken right after the write, before the rest of the test goes on playing, so that
    // it holds the state at the purchase.
    std::filesystem::copy(m_root / "persistent", m_root / "killed", std::filesystem::copy_options::recursive);
    EXPECT_EQ(game.Shows("STOVE"), "STOVE_BRICK");
    EXPECT_THAT(game.ui.modes, ElementsAre(WorldBuilderUIMode::RedeploySelectionMode));

    // Without the means the store opens; then the strip is back, and what was tried on has gone.
    game.Press("STOVE");
    game.ui.Try("STOVE_IRON");
    game.ui.OnAcceptButtonPressedEvent();
    EXPECT_EQ(game.scene.shopVisits, 1);
    EXPECT_THAT(game.ui.strip, SizeIs(0));
    game.scene.CloseShop();
    // The strip needs some time to come back after the shop has closed.
    game.Play(3);
    ASSERT_THAT(game.ui.strip, SizeIs(3));
    EXPECT_EQ(game.Shows("STOVE"), "STOVE_BRICK");

    game.ui.Try("STOVE_TILED");
    // Cancelling puts back the look that was bought, and costs nothing.
    game.ui.OnCancelButtonPressedEvent();
    EXPECT_EQ(game.Shows("STOVE"), "STOVE_BRICK");
    game.ui.OnExitEditModeButtonEvent();
    EXPECT_TRUE(game.ui.modes.empty());
    game.Play(1);
    EXPECT_FALSE(game.controller().CameraController().LockCamera) << "when it is back where it was";
    EXPECT_EQ(game.Have(price.CurrencyID), 7);

    // From here on files are read from the copy. The test has not called game.Save, so what the
    // later game finds was written by the purchase itself.
    engine::Folders::Set(engine::Folders::Content(), m_root / "killed", m_root / "cache");
    StoryGame later(files);
    EXPECT_EQ(later.Have(price.CurrencyID), 7);
    EXPECT_TRUE(later.Saved<WorldBuilderProgressModel>().PurchasedChoices["STOVE"].contains("STOVE_BRICK"));
}

TEST_F(World, PanningOverAThingMovesTheWorldAndDoesNotOpenIt) {
    HomeGame game(files);
    game.Complete("T[E01C01T01_LIGHT_THE_STOVE]");  // before that there is no edit mode
    game.Saved<WorldBuilderProgressModel>().CurrentSelected["STOVE"] = {"STOVE_TILED", "STOVE", "STOVE_TILED"};
    CameraController& camera = game.controller().CameraController();
    // Wide bounds, so that the camera isn't stopped at an edge before it has covered the distance
    // checked below.
    camera.SetMovementBounds({-9000, -9000, 18000, 18000}, {-9000, -9000, 18000, 18000});
    game.editMode().EnterRedeployEditMode();
    game.Play(0.1);
    const float before = camera.Position().x;
    // The drag is 400 but the camera has to move by more than 450; the rest comes from gliding on.
    game.Touch("STOVE", 400);
    EXPECT_LT(camera.Position().x, before - 450) << "it glides on";
    EXPECT_THAT(game.ui.strip, SizeIs(0));
    // The same touch without movement counts as a press and opens the strip.
    game.Touch("STOVE", 0);
    EXPECT_THAT(game.ui.strip, SizeIs(3));
}

TEST_F(World, ClearsAwayWhatIsThereAndCallsBackForWhatIsNot) {
    HomeGame game(files);
    std::vector<std::string> removed;
    // The callback takes place by value, because the one for WINDOW_BOARDS runs long after the
    // loop has moved on.
    for (const char* place : {"WINDOW_BOARDS", "NO_SUCH_PLACE"})
        game.changes().RemoveEntityWithAnimation(place, [&removed, place] { removed.push_back(place); });
    // With nothing to animate the callback comes at once, so whoever waits for it isn't left
    // hanging. The boards are still there until time has passed.
    EXPECT_THAT(removed, ElementsAre("NO_SUCH_PLACE"));
    EXPECT_EQ(game.Shows("WINDOW_BOARDS"), "WINDOW_BOARDS");
    game.Play(1);
    EXPECT_THAT(removed, ElementsAre("NO_SUCH_PLACE", "WINDOW_BOARDS"));
    EXPECT_EQ(game.Shows("WINDOW_BOARDS"), WorldModel::k_defaultResourceID);

    const auto& saved = game.Saved<WorldBuilderProgressModel>().CurrentSelected;
    ASSERT_TRUE(saved.Find("WINDOW_BOARDS"));
    // A removal is saved as a choice with an id of its own, so the next visit can repeat it. A
    // place that doesn't exist leaves no entry behind.
    EXPECT_EQ(saved.Find("WINDOW_BOARDS")->ChoiceID, WorldChanges::k_overrideID);
    EXPECT_FALSE(saved.Find("NO_SUCH_PLACE"));
}

TEST_F(World, RebuiltPlaceKeepsThoseBelowIt) {
    HomeGame game(files);
    // Held across the rebuild and tested again afterwards, to show that the very same stove is
    // still alive and was not made anew.
    const engine::Ref<engine::Object> stove = game.controller().SceneWorldView().GetNodeTransformFromID("STOVE");
    ASSERT_TRUE(stove);
    ASSERT_EQ(stove->Parent()->Name(), "INN");
    const engine::Vec3 place = stove->WorldPosition();
    game.changes().ReplaceModelResource("INN", "STOVE_TILED");
    game.Play(0.1);
    ASSERT_TRUE(stove);
    // INN is looked up again, since the rebuild may have given it another object.
    EXPECT_EQ(stove->Parent(), game.controller().SceneWorldView().GetNodeTransformFromID("INN"));
    EXPECT_EQ(stove->WorldPosition(), place);
}

TEST_F(World, GroundCanBeLaidInPieces) {
    // Doubled braces are literal ones for fmt; the single pair in ImagePaths takes the list of
    // pictures.
    const auto ground = [](const char* pictures) {
        return fmt::format(R"({{"ImageGridModel": {{"Width": 3, "Height": 2, "TileWidth": 4, "TileHeight": 3,
            "WorldOriginOffset": {{"x": -1, "y": 0}}, "ImagePaths": [{}]}}}})",
                           pictures);
    };
    const engine::LogCapture log;
    {
        files.texts["WORLD/World.json"] = ground(R"("A_Resource", "B", "C", "D", "E", "F")");
        HomeGame game(files);
        game.controller();
        const engine::Object& root = game.container.Get<WorldStage>().Root();
        ASSERT_TRUE(root.FindChild("A") && root.FindChild("F"));
        // The offset counts in tiles and the position is the tile's middle: x = (0 - 1 + 0.5) * 4
        // = -2 and y = (0 + 0.5) * 3 = 1.5. F is in column 2 of row 1, so x = (2 - 1 + 0.5) * 4 =
        // 6 and y = 4.5. The object of "A_Resource" is named just "A".
        EXPECT_EQ(root.FindChild("A")->WorldPosition().XY(), (engine::Vec2{-2, 1.5f}));
        EXPECT_EQ(root.FindChild("F")->WorldPosition().XY(), (engine::Vec2{6, 4.5f}));
    }
    // Three by two tiles need six pictures. With five, nothing is laid, not even the tiles that
    // have one.
    files.texts["WORLD/World.json"] = ground(R"("A", "B", "C", "D", "E")");
    HomeGame game(files);
    game.controller();
    EXPECT_FALSE(game.container.Get<WorldStage>().Root().FindChild("A"));
    EXPECT_TRUE(log.Has("The tile map size exceeds the available tiles."));
}

TEST_F(World, BirdsCanBeSentAway) {
    HomeGame game(files);
    game.controller();
    auto& birds = game.container.Get<WorldPigeonManager>();
    EXPECT_TRUE(birds.IsVisible());
    birds.SetIsVisible(false);
    EXPECT_FALSE(birds.IsVisible());
    // Hiding the birds doesn't take them out of the world: their place still shows something.
    EXPECT_NE(game.Shows("Pigeons"), "nothing");
}

}  // namespace
}  // namespace Velmora
