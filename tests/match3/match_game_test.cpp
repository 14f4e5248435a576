/*
 * Plays whole matches through MatchGameController and checks what a player would notice: which
 * moves are taken, when a level is won or out of moves, how boosts and hero mode run, and what a
 * level that cannot be loaded reports. The Match helper surrounds the controller with what it
 * needs; its Swap lets the board settle, so tests that need a board still at work call OnDragged
 * themselves. Many tests share one board, on which swapping (1, 2) with (1, 1) makes three reds.
 * The last two tests leave the controller out and run BoardWorker on state machines that throw.
 */
#include <gmock/gmock.h>

#include "played_match.h"

namespace Velmora::MatchThree {
namespace {

using enum Grid::Direction;

class MatchGame : public GameFoldersTest {};

// Three is just one red triple, so the first good swap wins a level with this goal.
constexpr const char* k_removeRed =
    R"([{"type": "RemoveEntities", "data": {"goal": 3, "entries": [{"id": "Token", "properties": [{"name": "MatchCategory", "value": "Red"}]}]}}])";
// Far out of reach, so that a level stays open for as long as it has moves.
constexpr const char* k_removeMany =
    R"([{"type": "RemoveEntities", "data": {"goal": 999, "entries": [{"id": "Token", "properties": [{"name": "MatchCategory", "value": "Red"}]}]}}])";

// The swap clears three reds for a goal of 3 and costs one of 5 moves. Further frames must not
// raise the event again, and a won level takes no more swaps.
TEST_F(MatchGame, WinsWhenTheGoalIsReachedAndTellsOnce) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeRed, 5));
    ASSERT_EQ(match.State(), "WaitForPlayerInput");
    EXPECT_TRUE(match.Swap(1, 2, Down));
    EXPECT_EQ(match.game.StateModel()->MovesRemaining(), 4);
    EXPECT_EQ(match.won, 1);
    match.LetRest();
    EXPECT_EQ(match.won, 1);
    EXPECT_FALSE(match.Swap(0, 0, Right)) << "the level is over";
}

// Each obstacle is lifted before the next one is set up, so a refusal can have only one cause. As
// long as the whitelist has no entry, it holds nothing back.
TEST_F(MatchGame, RefusesMovesThatItCannotTakeNow) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeMany, 5));
    match.game.InputEnabled = false;
    EXPECT_FALSE(match.Swap(1, 2, Down)) << "switched off";
    match.game.InputEnabled = true;
    // The drag starts at (1, 2) and this is the cell it goes to, so both ends have to be free.
    match.View().busy = Grid::GridIndex{1, 1};
    EXPECT_FALSE(match.Swap(1, 2, Down)) << "something goes on in the other cell";
    match.View().busy.reset();
    match.whitelist.AddToWhitelist("1,2", "drag");
    EXPECT_FALSE(match.Swap(1, 2, Down)) << "only one of the cells is allowed";
    // Now both ends are listed. The names of actions may differ in case and come several at once,
    // parted by commas.
    match.whitelist.AddToWhitelist("1,1", "Tap,Drag");
    const Grid::GridDragActionData drag{
        .StartIndex = {1, 2}, .AdjacentIndex = {1, 1}, .TargetIndex = {1, 1}, .Direction = Down};
    // Sent past Match::Swap, which would let the board rest before the second drag.
    EXPECT_TRUE(match.game.OnDragged(drag));
    EXPECT_FALSE(match.game.OnDragged(drag)) << "the board is at work";
}

// The only move is spent without a win, so the level reports a loss with a way on. Buying 5 moves
// then gives 0 + 5, and the match waits for input again without reporting the loss a second time.
TEST_F(MatchGame, GoesOnWithBoughtMoves) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeMany, 1));
    match.Swap(1, 2, Down);
    EXPECT_EQ(match.outOfMoves, 1);
    match.game.ContinueGameWithMoves(5);
    match.LetRest();
    EXPECT_EQ(match.State(), "WaitForPlayerInput");
    EXPECT_EQ(match.game.StateModel()->MovesRemaining(), 5);
    EXPECT_EQ(match.outOfMoves, 1);
}

// The first board's own goal of 3 reds leads on to the second board, while the level's goal is
// raised to 6. So the first triple gives 3 of 6, which is 50 percent, and the second one wins. A
// width of 5 in place of 3 shows that the resolver is the new board's.
TEST_F(MatchGame, LeadsFromOneBoardToTheNextAndKeepsCounting) {
    // The first board has one red triple to make, and nothing new falls into it.
    LevelDataDefs::RawLevelData level = MakeLevel({"b r g\nr b r\ng y b", k_boardWithMoves}, k_removeRed, 9, false);
    auto& transition = level.gameplay.data["grids"][0]["transitionObjectives"];
    transition = engine::ParseJson(k_removeRed, "transition");
    level.objectives[0].data["goal"] = 6;
    Match match(level);
    match.Swap(1, 2, Down);
    match.LetRest();
    EXPECT_EQ(match.views.count, 2);
    EXPECT_EQ(match.game.Resolver()->Layout().Width(), 5);
    EXPECT_EQ(match.game.Resolver()->ObjectiveModel()->Objectives()[0]->PercentageComplete(), 50);
    EXPECT_EQ(match.State(), "WaitForPlayerInput");
    match.Swap(1, 2, Down);
    EXPECT_EQ(match.won, 1);
}

// The swap leaves 11 of 12 moves for hero mode to spend. The coins foretold before it starts are a
// lower bound for those counted at its end.
TEST_F(MatchGame, HeroModePlaysTheMovesThatAreLeft) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeRed, 12));
    match.Swap(1, 2, Down);
    ASSERT_EQ(match.won, 1);
    const int promised = match.game.HeroModeCoins();
    EXPECT_GT(promised, 50);
    int ended = 0;
    match.game.RequestHeroMode([&] { ++ended; });
    // Runs for at most 200 rests of 12 frames, so a hero mode that never ends fails the test and
    // does not hang it. The rest after the loop would catch a second call of the callback.
    for (int i = 0; i < 200 && ended == 0; ++i) match.LetRest();
    match.LetRest();
    EXPECT_EQ(ended, 1);
    EXPECT_EQ(match.game.StateModel()->MovesRemaining(), 0);
    EXPECT_GE(match.game.HeroModeCoins(), promised);
}

// Tapping after a single frame cuts hero mode short. The callback still has to come exactly once,
// and the view must have been told to finish its rewards and freeze.
TEST_F(MatchGame, ATapEndsHeroMode) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeRed, 12));
    match.Swap(1, 2, Down);
    int ended = 0;
    match.game.RequestHeroMode([&] { ++ended; });
    match.game.Update();
    match.game.OnTapped({.gridIndex = {0, 0}});
    match.LetRest();
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(match.View().isFrozen);
}

TEST_F(MatchGame, HeroModeEndsThoughTheBoardNeverRests) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeRed, 12));
    match.Swap(1, 2, Down);
    match.heroMode.gridEntities.resize(1);
    int ended = 0;
    engine::LogCapture log;
    match.game.RequestHeroMode([&] { ++ended; });
    // Within these 24 frames the game has to give up waiting, end hero mode and log why.
    match.LetRest();
    match.LetRest();
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(log.Has("does not come to rest"));
}

// The drag is sent without waiting for the worker, so the game shuts down before the move has been
// played out. A later update must do no harm, and the provider must no longer hand out a game.
TEST_F(MatchGame, EndsInTheMiddleOfAMove) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeMany, 5));
    match.game.OnDragged({.StartIndex = {1, 2}, .AdjacentIndex = {1, 1}, .TargetIndex = {1, 1}, .Direction = Down});
    match.game.ShutDown();
    match.game.Update();
    EXPECT_EQ(match.provider.Current(), nullptr);
}

// The boost is chosen while the swap is still being played out and is kept until the board rests;
// the tap on (0, 0) then spends it.
TEST_F(MatchGame, BoostsWaitUntilTheBoardRests) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeMany, 5));
    std::string tried;
    match.game.OnBoostTriedEvent.Add(
        this, [&](const std::string& boost, bool wasUsed) { tried = boost + (wasUsed ? " worked" : " failed"); });
    match.game.OnDragged({.StartIndex = {1, 2}, .AdjacentIndex = {1, 1}, .TargetIndex = {1, 1}, .Direction = Down});
    match.game.OnBoostSelected(InGameBoostActions::k_removeOne);
    match.LetRest();
    EXPECT_TRUE(match.game.OnTapped({.gridIndex = {0, 0}}));
    match.LetRest();
    EXPECT_EQ(tried, std::string(InGameBoostActions::k_removeOne) + " worked");
    // The drag took one of the 5 moves, the boost took none.
    EXPECT_EQ(match.game.StateModel()->MovesRemaining(), 4) << "boosts cost no move";
}

// The first tap of a free swap adds an entity to the board as a mark. Putting the boost away has
// to remove that entity again, or the count would stay one too high.
TEST_F(MatchGame, ASwapThatIsPutAwayTakesItsMarkAlong) {
    Match match(MakeLevel({k_boardWithMoves}, k_removeMany, 5));
    const Grid::GridResolver& resolver = *match.game.Resolver();
    const auto countPieces = [&] { return resolver.CurrentModel().GridEntities().size(); };
    const auto before = countPieces();
    match.game.OnBoostSelected(InGameBoostActions::k_freeSwap);
    match.game.OnTapped({.gridIndex = {0, 0}});
    match.LetRest();
    EXPECT_EQ(countPieces(), before + 1) << "the first piece is marked";
    // Choosing no boost puts the chosen one away.
    match.game.OnBoostSelected({});
    match.LetRest();
    EXPECT_EQ(countPieces(), before);
    EXPECT_EQ(match.game.StateModel()->MovesRemaining(), 5);
    EXPECT_TRUE(match.Swap(1, 2, Down));
    EXPECT_FALSE(resolver.RuleContainer().HasSelectionEntities) << "things would never spread again";
}

// The board has 12 cells and no three alike in a line, so nothing clears by itself. Two bombs from
// the first boost and one from the second take 3 places, which leaves 9 tokens. Placing them must
// not count as the player's move.
TEST_F(MatchGame, BoostsFromBeforeTheLevelTakeThePlaceOfOrdinaryPieces) {
    Match match(MakeLevel({R"(
        b r b r
        r b r b
        g y g y)"},
                          R"([{"type": "RemoveEntities", "data": {"goal": 50, "entries": [{"id": "Token"}]}}])", 20));
    match.game.PlacePreGameBoosts({"BoostM3PreGameDoubleRocketBombs", "BoostM3PreGameColourBomb"});
    match.LetRest();
    std::map<std::string, int> count;
    for (const Grid::GridEntity* entity : match.game.Resolver()->CurrentModel().GridEntities())
        ++count[entity->GridEntityTemplateID().ToString()];
    EXPECT_EQ(count["SpecialObjectiveBomb"], 2);
    EXPECT_EQ(count["SpecialColorBomb"], 1);
    EXPECT_EQ(count["Token"], 9);
    EXPECT_EQ(match.State(), MatchGameStateProvider::k_stateIDWaitForPlayerInput);
    EXPECT_FALSE(match.game.StateModel()->PlayerPerformedMove);
}

// The blocker may spread only after a move of the player's, not while the level starts or boosts
// are put down. One covered cell must become two with the first swap, whose red triple lies away
// from the blocker.
TEST_F(MatchGame, NothingGrowsBeforeTheFirstMove) {
    LevelDataDefs::RawLevelData level = MakeLevel({k_boardWithMoves}, k_removeMany, 5);
    level.gameplay.data["grids"][0]["tiles"].push_back(
        engine::ParseJson(R"({"id": "SpreadableBlocker", "gridIndices": [{"x": 4, "y": 0}]})", "test"));
    auto& tokens = level.gameplay.data["grids"][0]["tokens"];
    // MakeLevel has put a token on (4, 0) too; it has to go so that the blocker gets the cell for
    // itself.
    std::erase_if(tokens.get_ref<engine::JsonValue::array_t&>(), [](const engine::JsonValue& token) {
        return token["gridIndices"][0]["x"] == 4 && token["gridIndices"][0]["y"] == 0;
    });
    Match match(level);
    const auto covered = [&] {
        std::size_t cells = 0;
        // One entity can cover several cells, so cells are summed and not entities.
        for (const Grid::GridEntity* entity : match.game.Resolver()->CurrentModel().GridEntities())
            if (entity->GridEntityTemplateID().ToString() == "SpreadableBlocker") cells += entity->GridIndices().size();
        return cells;
    };
    EXPECT_EQ(covered(), 1u);
    match.game.PlacePreGameBoosts({"BoostM3PreGameColourBomb"});
    match.LetRest();
    EXPECT_EQ(covered(), 1u);
    match.Swap(1, 2, Down);
    EXPECT_EQ(covered(), 2u);
}

TEST_F(MatchGame, LevelsThatCannotBePlayedTellWhy) {
    // Match loads its level in the constructor, so an error in the level comes out of it as an
    // exception. The "test" in front of the messages is the name that Match gives to LoadLevel.
    const auto complaint = [](const LevelDataDefs::RawLevelData& level) -> std::string {
        try {
            Match match(level);
        } catch (const std::exception& error) { return error.what(); }
        return "none";
    };
    using testing::HasSubstr;
    LevelDataDefs::RawLevelData level = MakeLevel({k_boardWithMoves}, k_removeRed, 5);
    level.mode.type = "Sunset";
    EXPECT_THAT(complaint(level), HasSubstr("test: Failed to parse loss condition of type \"Sunset\""));
    EXPECT_THAT(complaint(MakeLevel({k_boardWithMoves}, "[]", 5)), HasSubstr("test: the level has no objectives"));
    EXPECT_THAT(complaint(MakeLevel({}, k_removeRed, 5)), HasSubstr("gameplay has no \"grids\""));
}

// A state machine that breaks.
struct BrokenGame : Grid::IGameStateController {
    void InvokeStateActionsUntilSettled() override { throw std::runtime_error("out of rope"); }
    std::string CurrentStateID() const override { return "Broken"; }
    const GameObjectiveModel& ObjectiveModel() const override { return m_objectives; }
    // ObjectiveModel hands out a reference, so the model has to live as long as the game.
    GameObjectiveModel m_objectives;
};

// The worker turns the exception into an ordinary end: it becomes idle, its steps are marked as
// last, and the message can be fetched separately. Whoever waits for the last step would otherwise
// wait for ever.
TEST_F(MatchGame, AWorkerThatFailsStillEnds) {
    Grid::BoardServices services(Grid::GameResources(), std::make_shared<RandomNumberProvider>(100'000));
    BrokenGame game;
    const auto resolver = services.gridController.CreateGrid(game, Grid::LevelOf(k_boardWithMoves).grid);
    BoardWorker worker;
    worker.Start(*resolver);
    engine::WorkerPool::WaitUntilIdle();
    EXPECT_TRUE(worker.IsIdle());
    EXPECT_TRUE(worker.TakeSteps().isLast);
    EXPECT_EQ(worker.TakeFailure(), "out of rope");
}

// A state machine that breaks after one finished step, which somebody has already taken.
struct TakenGame final : BrokenGame {
    // The worker calls this again after the first step. The first call makes one stage with a
    // removal filed in it; the second takes that stage away, as a view would, and then throws.
    void InvokeStateActionsUntilSettled() override {
        if (wasInvoked) {
            EXPECT_EQ(worker->TakeSteps().stages.size(), 1u);
            BrokenGame::InvokeStateActionsUntilSettled();
        }
        wasInvoked = true;
        resolver->AdvanceStage();
        const Grid::GridEntity* piece = resolver->CurrentModel().EntitiesAt({0, 0}).front();
        resolver->CurrentResolutionStage().File<Grid::EntityRemovedData>(piece, piece->ID(), piece->Origin(), false,
                                                                         true);
    }
    // The test sets both pointers before the worker starts, since the resolver can only be made
    // once the game exists.
    BoardWorker* worker = nullptr;
    Grid::GridResolver* resolver = nullptr;
    bool wasInvoked = false;
};

TEST_F(MatchGame, TheEndFollowsTheStepsThatWereTakenBeforeIt) {
    Grid::BoardServices services(Grid::GameResources(), std::make_shared<RandomNumberProvider>(100'000));
    TakenGame game;
    const auto resolver = services.gridController.CreateGrid(game, Grid::LevelOf(k_boardWithMoves).grid);
    BoardWorker worker;
    game.worker = &worker;
    game.resolver = resolver.get();
    worker.Start(*resolver);
    engine::WorkerPool::WaitUntilIdle();
    const Grid::StagesToShow end = worker.TakeSteps();
    EXPECT_TRUE(end.isLast);
    EXPECT_FALSE(end.isFirst);
    // The stage with index 0 is already gone, so the closing batch begins at 1. It must not pass
    // for a first one, which would make a view start over.
    EXPECT_EQ(end.firstIndex, 1);
}

}  // namespace
}  // namespace Velmora::MatchThree
