/*
 * Checks how a resolver keeps its stages: which records a stage takes, how they change the next
 * model, how history is cut and how input is handed over. Records are filed on the current stage
 * and take effect when AdvanceStage builds the next one, so the tests file first, advance, and
 * then look at the new model. The last test reads an older stage on one thread while another plays
 * on.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "board/played_board.h"
#include "board/rules/grid_utils.h"
#include "board/rules/swaps.h"

namespace Velmora::Grid {
namespace {

class Stage : public testing::Test {
protected:
    Stage() : game(GameResources(), LevelOf("g r b\nr b r\n"), 1'000'000) { game.Resolve(); }
    // Looks in the model that is current at the time of the call, so the same cell can give
    // another piece after AdvanceStage. An empty cell gives null.
    const GridEntity* TokenAt(GridIndex index) {
        return game.Resolver().RuleContainer().GetGridEntityAtIndexWithRule(game.Resolver().CurrentModel(), index,
                                                                            GridEntityRuleID::Matchable);
    }
    BoardGame game;
};

TEST_F(Stage, DropsRecordsAboutWhatTheStepBeforeRemoved) {
    GridResolver& resolver = game.Resolver();
    // Held by GridEntityPtr instead of the plain pointer, because the test goes on using the piece
    // after the model has dropped it.
    const GridEntityPtr gone = TokenAt({0, 0});
    const GridEntityPtr stays = TokenAt({1, 0});
    resolver.CurrentResolutionStage().File<EntityRemovedData>(gone.get(), gone->ID(), gone->Origin());
    resolver.AdvanceStage();
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    EXPECT_EQ(resolver.CurrentModel().Get(gone->ID()), nullptr);

    stage.File<SkipSpreadData>(gone.get(), "Moss");
    // One missing piece is enough to drop the whole effect, although the other is still on the
    // board.
    stage.File<PlayFXData>(std::vector<GridEntityPtr>{stays, gone}, "Sparks");
    const auto transformOf = [](const GridEntityPtr& entity) {
        return std::make_shared<EntityTransformedData>(entity.get(), GridIndex(), GridEntityData("Token"), entity->ID(),
                                                       EntityTransformedData::TransformType::ReplaceEntity);
    };
    // A collection is trimmed instead: it loses the transforms of missing pieces and isn't filed
    // once none are left. File still returns the record, so its contents can be checked.
    const auto empty =
        stage.File<EntityCollectionTransformedData>(EntityCollectionTransformedData::Transforms{transformOf(gone)});
    EXPECT_TRUE(stage.ChronologicalActions().empty());
    EXPECT_TRUE(empty->entityTransformDataCollection.empty());

    const auto half = stage.File<EntityCollectionTransformedData>(
        EntityCollectionTransformedData::Transforms{transformOf(gone), transformOf(stays)});
    // A blow without a source isn't about a missing piece, so it is kept. With the half collection
    // that makes two records.
    stage.AddResolutionAction(std::make_shared<GridDamageData>(std::vector{gone->Origin()}, GridIndex(),
                                                               NumericID::Invalid, GridDamageType::Direct));
    EXPECT_EQ(half->entityTransformDataCollection.size(), 1u);
    EXPECT_EQ(stage.ChronologicalActions().size(), 2u);
}

TEST_F(Stage, RefusesKindsWithoutARecord) {
    // Claims a kind for which File knows no record, so that the call throws.
    struct Unknown : IResolutionActionData {
        ResolutionActionType ActionType() const override { return ResolutionActionType::UnlockTokenLocks; }
    };
    GridResolutionStage& stage = game.Resolver().CurrentResolutionStage();
    // Resolve may have left records on this stage, so the count is compared with what was there
    // before.
    const std::size_t before = stage.ChronologicalActions().size();
    EXPECT_THROW(stage.File<Unknown>(), std::out_of_range);
    EXPECT_EQ(stage.ChronologicalActions().size(), before);
}

TEST_F(Stage, AppliesMovesBeforeRemovalsAndSkipsWhoIsGone) {
    GridResolver& resolver = game.Resolver();
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridEntityPtr token = TokenAt({0, 1});
    // The leader is moved and removed in the same stage. Its follower still goes from (1, 1) to
    // (1, 2), so the move is applied first. The second removal of the same piece changes nothing.
    const auto move = stage.File<EntityMovementData>(token.get(), CoordinateOffset{0, 1}, EntityMovementCause::Shuffle);
    move->AddFollower(TokenAt({1, 1}));
    move->AddFollower(TokenAt({1, 1}));
    stage.File<EntityRemovedData>(token.get(), token->ID(), token->Origin());
    stage.File<EntityRemovedData>(token.get(), token->ID(), token->Origin());
    // The cell is still taken when this is filed. It is free by the time the new piece is placed,
    // as its old piece has moved off and been removed.
    const auto spawn = stage.File<EntitySpawnData>(
        GridEntityData("Token", {{0, 1}}, {{GridEntityPropertyType::MatchCategory, "Green"}}));
    resolver.AdvanceStage();
    EXPECT_EQ(resolver.CurrentModel().Get(token->ID()), nullptr);
    ASSERT_TRUE(spawn->entity);
    EXPECT_EQ(TokenAt({0, 1}), spawn->Entity());
    EXPECT_EQ(TokenAt({1, 1}), nullptr);
    EXPECT_NE(TokenAt({1, 2}), nullptr);  // once as far, although it followed twice
}

TEST_F(Stage, HistoryIsCutToOneStepThatKeepsItsRecords) {
    GridResolver& resolver = game.Resolver();
    resolver.DiscardResolutionHistory();
    const GridEntityPtr token = TokenAt({0, 0});
    resolver.CurrentResolutionStage().File<EntityMovementData>(token.get(), CoordinateOffset{0, 1},
                                                               EntityMovementCause::Shuffle);
    resolver.AddStage();
    resolver.AddStage();
    // Index 2 is the last of three stages, so nothing is cut. Index 0 leaves the first one, with
    // the movement that was filed on it.
    resolver.RevertResolutionHistoryToStageIndex(2);
    EXPECT_EQ(resolver.AllResolutionStages().size(), 3u);
    resolver.RevertResolutionHistoryToStageIndex(0);
    ASSERT_EQ(resolver.AllResolutionStages().size(), 1u);
    EXPECT_EQ(resolver.PreviousResolutionStage(), nullptr);
    EXPECT_TRUE(resolver.CurrentResolutionStage().AnyEntitiesChanged());
}

TEST_F(Stage, LaterInputReplacesEarlierAndIsTakenOnce) {
    GridResolver& resolver = game.Resolver();
    resolver.HandlePlayerInputTap({{0, 0}});
    // The drag takes the place of the waiting tap, and TakeInput then leaves nothing behind for a
    // second call.
    resolver.HandlePlayerInputDrag({{1, 0}, {1, 1}, {1, 1}, Direction::Up});
    EXPECT_TRUE(resolver.ReceivedPlayerInput());
    const PendingInput input = resolver.TakeInput();
    EXPECT_FALSE(input.tapActionData);
    ASSERT_TRUE(input.dragActionData);
    EXPECT_EQ(input.dragActionData->StartIndex, (GridIndex{1, 0}));
    EXPECT_FALSE(resolver.ReceivedPlayerInput());
}

// The view reads a board while the worker resolves the player's next moves from it.
TEST(Steps, MayBeReadWhileTheNextOnesAreMade) {
    std::string picture;
    for (int row = 0; row < 6; ++row) picture += "? ? ? ? ? ?\n";
    BoardLevel level{
        BoardLevel::WithColours(Pictures().Read(picture), {"Red", "Blue", "Green", "Yellow"}, true), {}, 0};
    BoardGame game(GameResources(), level, 1'000'000);
    game.Resolve();
    game.Resolver().AddStage();
    // A copy of the list, so that it stays as it is while the worker changes the resolver's own.
    const GridResolution::Stages stages = game.Resolver().AllResolutionStages();
    const GridEntityModel& shown = stages.front()->GridEntityModel();
    const auto colours = [&shown] {
        std::string text;
        // Copying the model and reading its properties are both done while the worker runs, since
        // either could touch what the two threads share.
        const GridEntityModel copy(shown);
        for (const GridEntity* entity : copy.GridEntities()) {
            text += entity->ToString() +
                    shown.GetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID()).ToString();
        }
        return text;
    };
    const std::string before = colours();
    std::atomic<bool> isDone = false;
    std::thread worker([&] {
        for (int i = 0; i < 20; ++i) {
            const auto swaps = GridRuleUtils::GetValidSwapActions(game.Resolver(), 1);
            if (swaps.empty()) break;
            game.Swap(swaps.front()->entity->Origin(),
                      game.Resolver().Layout().GetDirectionFromCoordinateOffset(swaps.front()->offset));
        }
        // Set after the loop, so that the reader also stops when the worker runs out of swaps
        // early.
        isDone = true;
    });
    while (!isDone) EXPECT_EQ(colours(), before);
    // Must be reached before the game goes out of scope, as the worker uses it. Destroying a
    // thread that wasn't joined would end the program.
    worker.join();
}

}  // namespace
}  // namespace Velmora::Grid
