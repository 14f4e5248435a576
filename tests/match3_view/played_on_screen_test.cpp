#include <cmath>
#include <random>

#include <gmock/gmock.h>

#include "../board/played_board.h"
#include "board/view/grid_view_controller.h"
#include "board/view/views/flying_effect.h"
#include "core/audio/middleware_audio_service.h"
#include "core/audio/multiple_audio_trigger_dispatcher.h"
#include "core/finder/object_finder_system.h"
#include "core/game_fixture.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "engine/app/touch_script.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/base/worker_pool.h"
#include "engine/input/input.h"
#include "engine/scene/camera.h"
#include "engine/scene/scene.h"
#include "engine/scene/screen.h"
#include "match3/game/match_game_controller.h"

namespace Velmora::MatchThree {
namespace {

// Takes the place of the counters around the board. A claim adds one and an unclaim takes one
// back, so the map holds the net count for each objective; an ID seen for the first time starts at
// zero.
struct Counters final : Grid::IBoardSurroundings {
    std::optional<engine::Vec2> GetLocationOfObjectiveView(NumericID) const override { return engine::Vec2{-800, 0}; }
    void ClaimObjective(NumericID objectiveID) override { ++claimed[objectiveID]; }
    void UnclaimObjective(NumericID objectiveID) override { --claimed[objectiveID]; }
    void ShowBanner(Banner) override {}
    engine::Vec2 GetLocationOfMoveCounter() const override { return {}; }
    void TakeMove() override {}
    engine::Vec2 GetLocationOfCoinCounter() const override { return {}; }
    void AddCoins(int count) override { coins += count; }
    int coins = 0;
    std::map<NumericID, int> claimed;
};

// A match with its real pictures, but nobody to look at them.
struct OnScreen : GameFixture {
    // The order matters: services are registered before they are fetched with Get, and the cascade
    // player exists before the view factory that is given a reference to it. The factory also gets
    // the address of the counters, so it must not be used after the fixture is gone.
    OnScreen() {
        engine::Screen::Set({1920, 1080}, 96);
        engine::Object::Create("Camera").Add<engine::Camera>();
        area = &engine::Object::Create("Area");
        area->SetSize({1300, 1000});
        updates = &UpdateController::Create();
        project.Instance(*updates);
        project.Single<ObjectFinderSystem>();
        project.Single<InputService>();
        project.Single<GestureService>();
        project.Single<MiddlewareAudioService>().As<IAudioService>();
        project.Single<AudioDispatcher>();
        project.Single<MultipleAudioTriggerDispatcher>();
        cascade = std::make_unique<Grid::CascadeAudioPlayer>(project.Get<AudioDispatcher>(), *cascadeSettings);
        views = std::make_unique<Grid::GridViewControllerFactory>(
            project.Get<GestureService>(), project.Get<AudioDispatcher>(), *cascade, *playback, *looks, nullptr);
        views->SetPlace({area, &engine::Object::Create("Particles").Add<ParticleSystemManager>(), &counters});
    }
    void TearDown() override {
        // The game goes first, because it was built on references to the views, the board and the
        // other members, and the base fixture is torn down after it.
        game.reset();
        GameFixture::TearDown();
    }

    void Load(const Grid::BoardLevel& level, std::int64_t seed) {
        // The seed feeds two sources, the engine's global generator and the board's own number
        // provider. Seeding just one would leave part of a run to chance.
        engine::Random::Seed(static_cast<std::uint32_t>(seed));
        // The old game is built on the old board's grid controller, so it must be gone before the
        // next assignment destroys that board.
        game.reset();
        board =
            std::make_unique<Grid::BoardServices>(Grid::GameResources(), std::make_shared<RandomNumberProvider>(seed));
        game = std::make_unique<MatchGameController>(board->gridController, *views, whitelist, *heroMode, sceneSettings,
                                                     notifier, idle, hints, provider, lock);
        // The level's first grid and those that follow it travel as one list, with the starting
        // grid in front.
        std::vector<Grid::GridLoader::RawGridData> grids{level.grid};
        grids.insert(grids.end(), level.nextGrids.begin(), level.nextGrids.end());
        LevelDataDefs::RawLevelData data;
        // TurnsTouchesIntoMoves and PaysForTheMovesThatAreLeft reckon with these 200 moves; change
        // the number in all three places.
        data.mode = {.type = "MoveCount", .moves = 200};
        data.objectives = level.objectives;
        data.gameplay.type = LevelDataDefs::GameplayType::MatchThree;
        data.gameplay.data["grids"] = engine::ToJson(grids);
        game->LoadLevel(data, "test");
        game->InputEnabled = true;
    }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            // Waits before the update, so that work handed to the pool in an earlier frame is done
            // by the time the game looks for it. Otherwise the frame in which a result arrives
            // would depend on the speed of the machine.
            if (waitsForBoard) engine::WorkerPool::WaitUntilIdle();
            game->Update();
            engine::Frame::Step(k_frame, project);
        }
    }
    // False when something never ends.
    bool LetRest() {
        // Gives up after 3600 frames. Rest needs both halves of the test below: no action still
        // unfinished and a view that accepts input.
        for (int i = 0; i < 60 * 60; ++i) {
            Frames(1);
            if (!game->HasIncompleteActions() && game->GridViewController()->IsReadyForInput()) {
                Frames(3);
                return true;
            }
        }
        return false;
    }
    // Copies that flew or vanished, and should be gone.
    std::vector<Grid::GridEntityView*> ViewsOfNothing() const {
        // Starts from all the entity views found under the board's object and strikes out the one
        // belonging to each entity of the current model. What remains shows something the model no
        // longer has, so the list should be empty once the board rests.
        const auto& board = dynamic_cast<const Grid::GridView&>(*game->GridViewController()->GridView());
        auto views = board.GetObject().GetAll<Grid::GridEntityView>();
        for (const Grid::GridEntity* entity : game->Resolver()->CurrentModel().GridEntities())
            std::erase(views, board.GetGridEntityView(*entity));
        return views;
    }
    // Makes one random attempt without asking whether it is legal: the neighbour may lie off the
    // board, and the board may still be busy. Of six equally likely cases one is a tap, one a
    // double tap and four are drags to the next cell.
    void TryAnyMove(std::minstd_rand& random) {
        const auto pick = [&random](int count) { return std::uniform_int_distribution<int>(0, count - 1)(random); };
        const Grid::IGridLayout& layout = game->Resolver()->Layout();
        // The braces matter: they fix the order of the two draws, column before row, so a seed
        // gives the same moves with any compiler.
        const Grid::GridIndex from{pick(layout.Width()), pick(layout.Height())};
        const auto direction = layout.AdjacencyDirections()[static_cast<std::size_t>(pick(4))];
        const Grid::GridIndex to = from + layout.GetCoordinateOffsetFromDirection(direction);
        switch (pick(6)) {
            case 0: game->OnTapped({from}); break;
            case 1: game->OnDoubleTapped({from}); break;
            default:
                game->OnDragged({.StartIndex = from, .AdjacentIndex = to, .TargetIndex = to, .Direction = direction});
        }
    }

    std::shared_ptr<const Grid::PlaybackSettings> playback =
        engine::Resources::Record<Grid::PlaybackSettings>("Settings/BoardPlayback");
    std::shared_ptr<const Grid::GridViewSettings> looks =
        engine::Resources::Record<Grid::GridViewSettings>("Settings/BoardLooks");
    std::shared_ptr<const Grid::CascadeAudioPlayer::Settings> cascadeSettings =
        engine::Resources::Record<Grid::CascadeAudioPlayer::Settings>("Settings/CascadeAudio");
    std::shared_ptr<const HeroModeSettings> heroMode = engine::Resources::Record<HeroModeSettings>("Settings/HeroMode");
    engine::Ref<engine::Object> area;
    engine::Ref<UpdateController> updates;
    Counters counters;
    // Declared before the factory that refers to it, and therefore destroyed after it.
    std::unique_ptr<Grid::CascadeAudioPlayer> cascade;
    std::unique_ptr<Grid::GridViewControllerFactory> views;
    TokenWhitelistSystem whitelist;
    BoardLockingSystem lock;
    RemoteSettingsService settings;
    // Refers to the settings above, as the hints below refer to the idle service; members are
    // built in the order in which they are declared.
    SceneRemoteSettingsDataProvider sceneSettings{settings};
    EventNotifier notifier;
    Grid::BoardIdleAnimationService idle{Grid::BoardIdleSettings{}};
    Grid::IdleHintController hints{idle, [] { return false; }};
    MatchGameControllerProvider provider;
    std::unique_ptr<Grid::BoardServices> board;
    std::unique_ptr<MatchGameController> game;
    bool waitsForBoard = true;  // so that a run repeats itself
};

// A board that nothing new falls into, and that is never won.
Grid::BoardLevel SmallLevel(std::string_view picture) {
    // The goal of 99 tokens is far more than the small pictures hold, so a test that needs a
    // victory has to force it.
    Grid::BoardLevel level = Grid::LevelOf(picture);
    level.objectives = engine::FromJson<std::vector<Grid::RawObjective>>(engine::ParseJson(
        R"([{"type": "RemoveEntities", "data": {"goal": 99, "entries": [{"id": "Token"}]}}])", "test"));
    return level;
}

// Impatient players, who move whenever the board lets them, on all kinds of boards.
TEST_F(OnScreen, ShowsEveryPieceWhereItIsWhateverThePlayerDoes) {
    std::vector<engine::Path> levels;
    for (const char* folder : {"tests/board/levels", "assets/content/MATCH/LEVELS"}) {
        for (const auto& file : std::filesystem::directory_iterator(folder)) {
            if (file.is_regular_file()) levels.push_back(file.path());
        }
    }
    // A directory is listed in no particular order; sorting makes the levels run in the same order
    // on each machine.
    std::sort(levels.begin(), levels.end());
    for (const engine::Path& path : levels) {
        SCOPED_TRACE(path.string());
        // A new capture for each level, so that the entries reported below belong to the path
        // named in the trace.
        const engine::LogCapture log;
        std::minstd_rand random(3);
        Load(Grid::BoardLevel::Read(*engine::Files::Read(path), path.string(), Grid::Pictures()), 3);
        // A level that does not settle ends the whole test here, as the moves and the search for
        // leftovers would mean little on a board still in motion.
        ASSERT_TRUE(LetRest());
        // One attempt in each frame, without waiting for the last one to finish, so that many of
        // them can land in the middle of swaps, falls and blasts.
        for (int i = 0; i < 1500; ++i) {
            TryAnyMove(random);
            Frames(1);
        }
        ASSERT_TRUE(LetRest()) << "the board never comes to rest";
        for (const std::string& entry : log.Entries()) ADD_FAILURE() << entry;
        // Checked after the rest, because copies may rightly exist while something is still
        // flying.
        for (const Grid::GridEntityView* view : ViewsOfNothing())
            ADD_FAILURE() << view->GetObject().Name() << " was left behind";
    }
}

// The steps are shown while the board still works on the next ones.
TEST_F(OnScreen, ReadsNothingThatTheBoardStillChanges) {
    const engine::LogCapture log;
    // Lets the game update while the worker pool may still be busy, which the other tests avoid.
    // The outcome can differ from run to run, so only rest and an empty log are expected, and no
    // particular moves or counts.
    waitsForBoard = false;
    const std::string path = "tests/board/levels/blockers.json";
    Load(Grid::BoardLevel::Read(*engine::Files::Read(path), path, Grid::Pictures()), 7);
    std::minstd_rand random(7);
    for (int i = 0; i < 3000; ++i) {
        TryAnyMove(random);
        Frames(1);
    }
    // Resting is judged with the waiting switched on again, so that each frame sees the pool's
    // work completed.
    waitsForBoard = true;
    EXPECT_TRUE(LetRest());
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}

TEST_F(OnScreen, PaysForTheMovesThatAreLeft) {
    const engine::LogCapture log;
    const std::string path = "tests/board/levels/plain.json";
    Load(Grid::BoardLevel::Read(*engine::Files::Read(path), path, Grid::Pictures()), 2);
    // Leaves 200 - 194 = 6 moves to be paid for.
    game->StateModel()->MoveCount()->AddMoves(-194);
    bool isOver = false;
    // Must be registered before the win is forced. The inner callback ends the loop below when
    // hero mode reports that it has finished.
    game->OnLevelWonEvent.Add(this, [&] { game->RequestHeroMode([&] { isOver = true; }); });
    game->ForceLevelWin();
    bool isCelebrated = false;
    // The limit of 7200 frames turns a celebration that never ends into a failed expectation
    // instead of a hanging test.
    for (int i = 0; i < 60 * 120 && !isOver; ++i) {
        Frames(1);
        // Looked for in each frame and remembered, since the confetti may be gone again by the
        // time the celebration is over.
        isCelebrated |= engine::Scenes::Active().FindRoot("Particles")->FindChild("Confetti") != nullptr;
    }
    EXPECT_TRUE(isOver);
    EXPECT_GT(counters.coins, 0);
    EXPECT_TRUE(isCelebrated) << "by bombs that have gone when the paper flies";
    EXPECT_THAT(log.Entries(), testing::IsEmpty());
}

TEST_F(OnScreen, TurnsTouchesIntoMoves) {
    const engine::LogCapture noShuffleHelpsHere;
    const Grid::BoardLevel level = SmallLevel(R"(
        b r b
        r b r
        g y g)");
    // Loads the level afresh for each gesture, so that every call starts with 200 moves and the
    // same pieces, and returns how many moves the gesture has cost.
    const auto play = [&](std::string_view what, Grid::GridIndex from, Grid::GridIndex to) {
        Load(level, 1);
        LetRest();
        const auto& input = static_cast<Grid::GridViewController*>(game->GridViewController())->Input();
        const engine::Vec2 a = input.GetPointAtGridIndex(from), b = input.GetPointAtGridIndex(to);
        // Checks the way from cell to point and back first; if that were off, the touches below
        // would land on the wrong piece.
        EXPECT_EQ(input.TryGetGridIndexAtPoint(a), from);
        // The two taps are 0.6 apart, and the loop below runs until 1.2, so both are played and
        // the swap has time to be counted.
        engine::TouchScript script(what == "drag" ? fmt::format("0 drag {} {} {} {} 0.1", a.x, a.y, b.x, b.y)
                                                  : fmt::format("0 tap {} {}\n0.6 tap {} {}", a.x, a.y, b.x, b.y),
                                   "test");
        for (double time = 0; time < 1.2; time += k_frame) {
            // Input is opened for the frame, then the script adds its touches, and only then does
            // the game run, so a touch is seen in the frame it belongs to.
            engine::Input::BeginFrame();
            script.Play(time);
            Frames(1);
        }
        return 200 - game->StateModel()->MovesRemaining();
    };
    // Rows count from the bottom, so {1, 2} is the r in the top row. Swapped with the b below it,
    // it leaves b b b on top and r r r in the middle.
    EXPECT_EQ(play("drag", {1, 2}, {1, 1}), 1);
    EXPECT_EQ(play("taps", {1, 2}, {1, 1}), 1) << "first one piece, then the other";
    // The bottom row would become y g g, which is no line of three.
    EXPECT_EQ(play("drag", {0, 0}, {1, 0}), 0) << "nothing would match";
    // The board has rows 0 to 2, so the drag ends at a point two rows above the top one.
    EXPECT_EQ(play("drag", {1, 2}, {1, 4}), 0) << "off the board";
}

int ProgressOf(const IGameObjective& objective) {
    using namespace GameObjectiveDefs;
    int progress = 0;
    // Each cast gives null unless the objective is of that type, and null is passed over. An
    // objective of a type not listed below therefore reports 0; add new types here, or the claims
    // will be compared with 0.
    const auto read = [&progress](const auto* goal) {
        if (goal) progress = goal->Progress();
    };
    read(dynamic_cast<const RemoveGridEntitiesObjective*>(&objective));
    read(dynamic_cast<const CollectableObjective*>(&objective));
    read(dynamic_cast<const PermanentCollectableObjective*>(&objective));
    read(dynamic_cast<const SpreadGridEntityObjective*>(&objective));
    read(dynamic_cast<const CollectProgressionTokenObjective*>(&objective));
    read(dynamic_cast<const UncoverObjectivesObjective*>(&objective));
    return progress;
}

// Crates that go together leave one after the other, the farthest last.
TEST_F(OnScreen, CollectsACrowdInAWave) {
    Grid::BoardLevel level = Grid::LevelOf("b r b _ _ _ _\nr g r _ _ _ _\n# . # # . # .\n");
    level.objectives = engine::FromJson<std::vector<Grid::RawObjective>>(engine::ParseJson(
        R"([{"type": "RemoveEntities", "data": {"goal": 9, "entries": [{"id": "SharedStateBlocker"}]}}])", "test"));
    // Added out of order on purpose: a wave that merely followed the order of the level data would
    // start at 6 and fail.
    for (const int x : {6, 1, 4}) {
        level.grid.tokens.push_back(Grid::Thing("SharedStateBlocker", {{x, 0}},
                                                {{"Health", std::int64_t{1}}, {"CustomType", std::string("B")}}));
    }
    Load(level, 1);
    LetRest();
    std::vector<NumericID> crates;
    // Read from left to right, unlike the order in which they were added. The crate is the second
    // entity in its cell, hence the index 1. The IDs are kept because the entities themselves soon
    // leave the model.
    for (const int x : {1, 4, 6}) crates.push_back(game->Resolver()->CurrentModel().EntitiesAt({x, 0})[1]->ID());
    // Swaps the g with the r above it, which makes r r r in the middle row, right above the crate
    // at 1. The crates at 4 and 6 are three and five cells farther along.
    game->OnDragged({.StartIndex = {1, 1}, .AdjacentIndex = {1, 2}, .TargetIndex = {1, 2}});
    const auto& board = dynamic_cast<const Grid::GridView&>(*game->GridViewController()->GridView());
    std::array<int, 3> framesThere{};
    for (int frame = 0; frame < 240; ++frame) {
        Frames(1);
        // Counts the frames in which each crate still has a view. A crate that never left would
        // reach 240, which the last expectation rules out.
        for (std::size_t i = 0; i < crates.size(); ++i) framesThere[i] += board.GetGridEntityView(crates[i]) != nullptr;
    }
    EXPECT_LT(framesThere[0], framesThere[1]);
    EXPECT_LT(framesThere[1], framesThere[2]);
    EXPECT_LT(framesThere[2], 240);
}

// Whatever way the pieces take to their counters: alone, merged, doubled, out of others, or with what they carry.
TEST_F(OnScreen, CountsEveryCollectedPieceOnce) {
    for (const std::string name :
         {"FirstCatch", "SunkenChests", "MuddyDeck", "RopeFerry", "EngineRoom", "RedCarpet", "LockedCabin"}) {
        const std::string path = "assets/content/MATCH/LEVELS/" + name + ".json";
        SCOPED_TRACE(path);
        Load(Grid::BoardLevel::Read(*engine::Files::Read(path), path, Grid::Pictures()), 4);
        LetRest();
        counters.claimed.clear();
        // Carpets begin with a few cells.
        for (const auto& objective : game->Resolver()->ObjectiveModel()->Objectives())
            counters.claimed[objective->ID()] = ProgressOf(*objective);
        std::minstd_rand random(4);
        for (int i = 0; i < 600; ++i) {
            TryAnyMove(random);
            Frames(1);
        }
        LetRest();
        for (const auto& objective : game->Resolver()->ObjectiveModel()->Objectives()) {
            // Below its goal an objective must match exactly: a piece claimed twice would make the
            // claims larger, and one that never arrived would make them smaller.
            const int claimed = counters.claimed[objective->ID()], progress = ProgressOf(*objective);
            // What comes behind the last one may fly, and counts no more.
            if (objective->IsMet()) EXPECT_GE(claimed, progress);
            else EXPECT_EQ(claimed, progress);
        }
    }
}

// Looks through the whole tree under the fixture's particle object. The pointers are meant for the
// current frame, as effects disappear when they are done; ask again after each step.
std::vector<Grid::FlyingEffect*> EverythingThatFlies() {
    return engine::Scenes::Active().FindRoot("Particles")->GetAll<Grid::FlyingEffect>();
}

TEST_F(OnScreen, SendsRocketsAsFarAsTheBlastReaches) {
    const engine::LogCapture nothingFallsIn;
    Load(SmallLevel("b # r - g b r"), 1);
    LetRest();
    const auto& board = dynamic_cast<const Grid::GridView&>(*game->GridViewController()->GridView());
    // The stone stands at column 1, the double-tapped rocket at 3, and the board ends at 6.
    const float stone = board.GetWorldPositionForIndex({1, 0}).x, edge = board.GetWorldPositionForIndex({6, 0}).x;
    const float cell = board.GetWorldPositionForIndex({2, 0}).x - stone;
    // Each extreme starts at the opposite end, so any rocket on its way moves it. If none flew,
    // the left one would stay at the edge and the test would fail.
    float farthestLeft = edge, farthestRight = stone;
    game->OnDoubleTapped({{3, 0}});
    for (int i = 0; i < 90; ++i) {
        Frames(1);
        for (const Grid::FlyingEffect* rocket : EverythingThatFlies()) {
            farthestLeft = std::min(farthestLeft, rocket->GetObject().WorldPosition().x);
            farthestRight = std::max(farthestRight, rocket->GetObject().WorldPosition().x);
        }
    }
    // The left rocket has to stop at the stone, while the right one must get more than a cell
    // beyond the last column.
    EXPECT_NEAR(farthestLeft, stone, 1);
    EXPECT_GT(farthestRight, edge + cell) << "off the board";
    EXPECT_THAT(EverythingThatFlies(), testing::IsEmpty());
}

// Two rockets go off as a cross, and what stands above falls only behind them.
TEST_F(OnScreen, LetsNothingFallIntoABlast) {
    const engine::LogCapture nothingFallsIn;
    Load(SmallLevel(R"(
        r b g r b
        b g r b g
        g r b g r
        r - - b r
        b g r b g)"),
         1);
    LetRest();
    const auto& board = dynamic_cast<const Grid::GridView&>(*game->GridViewController()->GridView());
    const float cell = board.GetWorldPositionForIndex({1, 0}).x - board.GetWorldPositionForIndex({0, 0}).x;
    // Both cells hold a rocket, so dragging one onto the other sets them off together.
    game->OnDragged({.StartIndex = {1, 1}, .AdjacentIndex = {2, 1}, .TargetIndex = {2, 1}});
    // Measured in cells. The high start makes the last expectation fail if no rocket is ever seen.
    float nearest = 100;
    for (int i = 0; i < 120; ++i) {
        Frames(1);
        for (const Grid::FlyingEffect* rocket : EverythingThatFlies()) {
            // The model has already dropped what the blast takes, so this compares the rockets
            // with the pieces that outlive it.
            for (const Grid::GridEntity* survivor : game->Resolver()->CurrentModel().GridEntities()) {
                const Grid::GridEntityView* view = board.GetGridEntityView(*survivor);
                if (!view || survivor->GridEntityTemplateID() != "Token") continue;
                const engine::Vec3 apart = view->GetObject().WorldPosition() - rocket->GetObject().WorldPosition();
                // Depth is left out: a piece drawn in front of a rocket but in the same spot
                // counts as touching.
                nearest = std::min(nearest, std::hypot(apart.x, apart.y) / cell);
            }
        }
    }
    // Under half a cell a rocket's centre would lie within the piece's own cell.
    EXPECT_GT(nearest, 0.5f);
    EXPECT_LT(nearest, 2) << "there were rockets";
}

// The piece in the middle of the lower row carries a pearl.
Grid::BoardLevel LevelWithPearl(std::string_view picture, std::initializer_list<const char*> wanted) {
    Grid::BoardLevel level = Grid::LevelOf(picture);
    for (auto& token : level.grid.tokens) {
        if (token.gridIndices.front() == Grid::GridIndex{1, 0}) token.properties.push_back({"Marked", "Pearl"});
    }
    for (const char* properties : wanted) {
        // Makes one goal of each entry in the list. An empty string leaves the property list
        // empty, so that goal takes any token. The doubled braces are how the formatter writes a
        // single one.
        level.objectives.push_back(
            engine::FromJson<Grid::RawObjective>(engine::ParseJson(fmt::format(R"({{"type": "RemoveEntities", "data":
                             {{"goal": 99, "entries": [{{"id": "Token", "properties": [{}]}}]}}}})",
                                                                               properties),
                                                                   "test")));
    }
    return level;
}
// Both texts are put as they are between the brackets of a property list, so they carry no
// brackets of their own.
constexpr const char* k_pearls = R"({"name": "Marked", "value": "Pearl"})";
constexpr const char* k_reds = R"({"name": "MatchCategory", "value": "Red"})";

TEST_F(OnScreen, DoublesWhatEachGoalWants) {
    const engine::LogCapture nothingFallsIn;
    Grid::BoardLevel level = LevelWithPearl(R"(
        g y r g
        r r b y)",
                                            {"", k_pearls});
    // Lies under the piece with the pearl, so that piece and its pearl are the ones doubled.
    level.grid.tiles.push_back(Grid::Thing("CloningToken", {{1, 0}}));
    Load(level, 1);
    LetRest();
    // Brings the r down beside the two others, so the bottom row starts with r r r and the pearl
    // is in the middle of it.
    game->OnDragged({.StartIndex = {2, 1}, .AdjacentIndex = {2, 0}, .TargetIndex = {2, 0}});
    const auto& board = dynamic_cast<const Grid::GridView&>(*game->GridViewController()->GridView());
    std::size_t mostPearls = 0;
    for (int i = 0; i < 180; ++i) {
        Frames(1);
        const auto pearls = board.GetObject().GetAll<Grid::GridEntityMark>(false);
        // A pearl still carried hangs below its piece; one that flies by itself hangs directly on
        // the board.
        const auto isAlone = [&board](const auto* pearl) { return pearl->GetObject().Parent() == &board.GetObject(); };
        // The highest number seen in any one frame, because the pearls are gone by the end.
        mostPearls = std::max(mostPearls, static_cast<std::size_t>(std::ranges::count_if(pearls, isAlone)));
    }
    EXPECT_EQ(mostPearls, 2u) << "without their piece";
    const auto& objectives = game->Resolver()->ObjectiveModel()->Objectives();
    EXPECT_EQ(counters.claimed[objectives[0]->ID()], 4) << "two pieces, and the doubled one";
    // One pearl was on the board, and its double makes two.
    EXPECT_EQ(counters.claimed[objectives[1]->ID()], 2);
}

TEST_F(OnScreen, CountsAMarkedPieceForEveryGoal) {
    const engine::LogCapture nothingFallsIn;
    // The same swap as above but with no cloning tile: three pieces go, all of them red, and one
    // carries the pearl. Each goal must get its own share, 3, 3 and 1, though the pearl's piece
    // belongs to all three.
    Load(LevelWithPearl(R"(
        g y r g
        r r b y)",
                        {"", k_reds, k_pearls}),
         1);
    LetRest();
    game->OnDragged({.StartIndex = {2, 1}, .AdjacentIndex = {2, 0}, .TargetIndex = {2, 0}});
    Frames(180);
    const auto& objectives = game->Resolver()->ObjectiveModel()->Objectives();
    EXPECT_EQ(counters.claimed[objectives[0]->ID()], 3);
    EXPECT_EQ(counters.claimed[objectives[1]->ID()], 3);
    EXPECT_EQ(counters.claimed[objectives[2]->ID()], 1);
}

TEST_F(OnScreen, SwapsPiecesWithWhatHangsOnThem) {
    const engine::LogCapture nothingFallsIn;
    Grid::BoardLevel level = SmallLevel(R"(
        g y r g y
        r r b y b)");
    // Hangs on the b in the middle of the lower row.
    level.grid.tokens.push_back(Grid::Thing("PinnedStar", {{2, 0}}));
    Load(level, 1);
    LetRest();
    const auto& board = dynamic_cast<const Grid::GridView&>(*game->GridViewController()->GridView());
    const auto& entities = game->Resolver()->CurrentModel().GridEntities();
    const auto star = std::ranges::find_if(
        entities, [](const Grid::GridEntity* entity) { return entity->GridEntityTemplateID() == "PinnedStar"; });
    ASSERT_NE(star, entities.end());
    const engine::Object& view = board.GetGridEntityView(**star)->GetObject();
    const auto swap = [&](Grid::GridIndex from, Grid::Direction direction) {
        const Grid::GridIndex to = from + game->Resolver()->Layout().GetCoordinateOffsetFromDirection(direction);
        game->OnDragged({.StartIndex = from, .AdjacentIndex = to, .TargetIndex = to, .Direction = direction});
        // Keeps the greatest x and y reached on the way, since the star may be back where it began
        // when the 40 frames are over.
        engine::Vec2 farthest;
        for (int i = 0; i < 40; ++i) {
            Frames(1);
            farthest = {std::max(farthest.x, view.LocalPosition().x), std::max(farthest.y, view.LocalPosition().y)};
        }
        return farthest;
    };
    // The lower row would become r r y b b. The star has to travel almost to column 3 with its
    // piece before it returns to exactly 2.
    EXPECT_GT(swap({2, 0}, Grid::Direction::Right).x, 2.9) << "and back again, since nothing matches";
    EXPECT_EQ(view.LocalPosition().x, 2);
    // Now the r comes down and completes r r r, while the b and its star go up one row. The
    // greatest height is exactly 1, even if both drop again afterwards.
    EXPECT_EQ(swap({2, 1}, Grid::Direction::Down).y, 1) << "as high as its piece";
}

// Nothing can be moved here, and so the board is shuffled.
TEST_F(OnScreen, ShufflesPiecesWithWhatHangsOnThem) {
    Grid::BoardLevel level = SmallLevel(R"(
        r g b r g b
        g b r g b r
        b r g b r g
        r g b r g b)");
    level.grid.tokens.push_back(Grid::Thing("PinnedStar", {{2, 2}}));
    Load(level, 1);
    // No rest before this point: the shuffle would be over, and its steps are what the test
    // watches.
    const auto& board = dynamic_cast<const Grid::GridView&>(*game->GridViewController()->GridView());
    const auto& entities = game->Resolver()->CurrentModel().GridEntities();
    const auto star = std::ranges::find_if(
        entities, [](const Grid::GridEntity* entity) { return entity->GridEntityTemplateID() == "PinnedStar"; });
    ASSERT_NE(star, entities.end());
    const engine::Object& view = board.GetGridEntityView(**star)->GetObject();
    const engine::Vec2 place = view.LocalPosition().XY();
    float smallest = 1;
    for (int i = 0; i < 300; ++i) {
        Frames(1);
        smallest = std::min(smallest, view.Scale().x);
        // Stops at the first frame in a new place, so the smallest scale comes from before the
        // jump or from that very frame.
        if (view.LocalPosition().XY() != place) break;
    }
    // Also tells that the loop ended with a move and not by running out of its 300 frames.
    EXPECT_NE(view.LocalPosition().XY(), place);
    EXPECT_LT(smallest, 0.1f) << "it vanishes before it appears elsewhere";
    LetRest();
    EXPECT_EQ(view.Scale().x, 1);
}

struct Celebration : OnScreen {
    // A won level in which everything that can goes off at once. Tells in which frame each effect was seen first.
    void Celebrate(std::string_view picture) {
        Load(SmallLevel(picture), 1);
        LetRest();
        game->OnLevelWonEvent.Add(this, [this] { game->RequestHeroMode([] {}); });
        game->ForceLevelWin();
        // Frames count from 1, which leaves 0 free to mean that nothing has been found yet in
        // FirstFrameOf.
        for (int frame = 1; frame < 150; ++frame) {
            Frames(1);
            // Looks at direct children only, so the parts of an effect are not listed as effects.
            // Inserting does nothing for an object already known, and so its first frame stays.
            for (const engine::Object* effect : engine::Scenes::Active().FindRoot("Particles")->Children())
                seen[effect->Name()].emplace(effect, frame);
        }
    }
    int FirstFrameOf(const std::string& effect) const {
        int first = 0;
        // An effect that never appeared has no entry, and the lookup throws; the test fails there
        // instead of comparing with frame 0.
        for (const auto& [object, frame] : seen.at(effect)) first = first == 0 ? frame : std::min(first, frame);
        return first;
    }
    std::map<std::string, std::map<const engine::Object*, int>> seen;
};

TEST_F(Celebration, PaysWhenTheTokenGoesOff) {
    const engine::LogCapture nothingFallsIn;
    Celebrate(R"(
        r g b
        g @ r
        r b g)");
    // One frame apart is allowed, as the two effects need not be created in the same update.
    EXPECT_NEAR(FirstFrameOf("Coin"), FirstFrameOf("ColorFlash"), 1);
}

// The bomb is quicker than the rays.
TEST_F(Celebration, SendsNoRaysToWhatABombHasTaken) {
    const engine::LogCapture nothingFallsIn;
    Celebrate(R"(
        r g r y b g @
        b * g b g y g
        r y r g b r r)");
    // There are six r on the board, and four of them touch the bomb at {1, 1} at its corners. That
    // leaves the two at the bottom right for the rays.
    EXPECT_EQ(seen["ColorRay"].size(), 2u);
}

TEST_F(OnScreen, SetsOffSpecialTokensSoonerThanThePlayerDoes) {
    const engine::LogCapture nothingFallsIn;
    Load(SmallLevel(R"(
        r g r b r
        b - @ g b)"),
         1);
    LetRest();
    game->OnDoubleTapped({{1, 0}});
    // Counts from the present moment. The check comes before the step, so an effect that is
    // already flying gives 0, and one that does not come within 200 frames gives 1000.
    const auto framesUntil = [&](std::string_view name) {
        for (int frame = 0; frame < 200; ++frame, Frames(1)) {
            for (const Grid::FlyingEffect* effect : EverythingThatFlies()) {
                if (effect->GetObject().Name() == name) return frame;
            }
        }
        return 1000;
    };
    // The result is not needed: the call moves time on to the frame in which the rocket appears,
    // and the next count starts there.
    framesUntil("Rocket");
    const auto playback = engine::Resources::Record<Grid::TokenPlaybackInformation>("Board/Playback/ColorBomb");
    // The rocket starts right beside the colour bomb. Set off by it, the bomb must send its rays
    // in less than the wind-up in its own record.
    EXPECT_LT(static_cast<float>(framesUntil("ColorRay")) * k_frame, playback->windUp);
}

// The steps are planned while the pieces still look like what they were.
TEST_F(OnScreen, LetsPiecesGoOffAsWhatTheyHaveBecome) {
    const engine::LogCapture nothingFallsIn;
    Load(SmallLevel(R"(
        r b r g
        @ - b r
        r g r b)"),
         1);
    LetRest();
    // Drags the @ onto the rocket beside it. Five r are on the board.
    game->OnDragged({.StartIndex = {0, 1}, .AdjacentIndex = {1, 1}, .TargetIndex = {1, 1}});
    std::size_t mostRockets = 0;
    for (int i = 0; i < 240; ++i) {
        Frames(1);
        const auto flying = EverythingThatFlies();
        // Told apart from other flying effects by their flame. The peak in a single frame is kept,
        // so ten means that all five pairs were in the air together.
        mostRockets =
            std::max(mostRockets, static_cast<std::size_t>(std::ranges::count_if(flying, [](const auto* effect) {
                         return effect->GetObject().FindChild("Flame") != nullptr;
                     })));
    }
    EXPECT_EQ(mostRockets, 10u) << "two for each red piece";
}

}  // namespace
}  // namespace Velmora::MatchThree
