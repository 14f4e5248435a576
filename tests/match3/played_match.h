/*
 * Runs a real MatchGameController without graphics. MakeLevel turns board pictures into level
 * data, which a test may still change; Match loads it, counts wins and losses, and moves the game
 * on frame by frame. In each frame it first waits for the worker pool and then calls Update, so
 * results do not hang on the speed of threads. PlainView checks that steps arrive in order and
 * without gaps, and pretends that showing them takes time.
 */
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "../board/played_board.h"
#include "core/persistence/settings/remote_settings_service.h"
#include "engine/base/worker_pool.h"
#include "match3/game/match_game_controller.h"
#include "support/game_folders.h"

namespace Velmora::MatchThree {

// Shows nothing, and takes a few frames for it.
class PlainView final : public Grid::IGridViewController {
public:
    // A batch marked as first starts the record over, and so has to come with index 0. After
    // batches of 2 and 3 stages, for example, the next one has to start at 5.
    void Show(const Grid::StagesToShow& steps) override {
        if (steps.isFirst) shown.clear();
        EXPECT_EQ(steps.firstIndex, static_cast<int>(shown.size())) << "steps are missing or come twice";
        EXPECT_EQ(steps.isFirst, shown.empty());
        shown.insert(shown.end(), steps.stages.begin(), steps.stages.end());
        m_framesLeft = 2;
    }
    // Each question counts as a frame: after Show the answer is yes twice and then no. The first
    // comparison keeps the counter from falling below zero.
    bool IsPlaying() const override { return m_framesLeft > 0 && m_framesLeft-- > 0; }
    bool IsReadyForInput() const override { return m_framesLeft == 0; }
    // An empty optional equals no index, so no cell is busy until a test names one.
    bool IsBusy(Grid::GridIndex index) const override { return busy == index; }
    void FinishRewardsAndFreeze() override { isFrozen = true; }
    void SlideIn() override { m_framesToSlide = 3; }
    void SlideOut() override { m_framesToSlide = 3; }
    bool IsSliding() const override { return m_framesToSlide > 0 && m_framesToSlide-- > 0; }
    const engine::Tracked* GridView() const override { return nullptr; }
    void PlayIdleHint(const Grid::GridEntity&, engine::Vec3, bool, bool) override {}

    Grid::StagesToShow::Stages shown;
    std::optional<Grid::GridIndex> busy;
    bool isFrozen = false;

private:
    // Mutable because the const questions above count them down.
    mutable int m_framesLeft = 0, m_framesToSlide = 0;
};

class PlainViews final : public Grid::IGridViewControllerFactory {
public:
    std::unique_ptr<Grid::IGridViewController> Create(Grid::GridResolver&, Grid::IBoardInput&) override {
        ++count;
        return std::make_unique<PlainView>();
    }
    int count = 0;
};

// Pieces that can be moved at once, with room above them for new ones.
inline constexpr const char* k_boardWithMoves = R"(
    ? ? ? ? ?
    ? ? ? ? ?
    b r g b y
    r b r g y
    g y b y b)";

// A level of these boards. What comes new is of four colours.
inline LevelDataDefs::RawLevelData MakeLevel(const std::vector<std::string>& pictures, std::string_view objectives,
                                             int moves, bool addSpawners = true) {
    LevelDataDefs::RawLevelData level;
    level.mode = {.type = "MoveCount", .moves = moves};
    level.objectives = engine::FromJson<std::vector<Grid::RawObjective>>(engine::ParseJson(objectives, "objectives"));
    std::vector<Grid::GridLoader::RawGridData> grids;
    for (const std::string& picture : pictures) {
        grids.push_back(Grid::BoardLevel::WithColours(Grid::Pictures().Read(picture),
                                                      {"Red", "Blue", "Green", "Yellow"}, addSpawners));
    }
    level.gameplay.type = LevelDataDefs::GameplayType::MatchThree;
    // Stays JSON, so tests can add tiles or goals to a grid before the match starts.
    level.gameplay.data["grids"] = engine::ToJson(grids);
    return level;
}

// A match with everything but pictures.
struct Match {
    // Listens before loading so that no event is missed, and lets the board rest so that a test
    // starts with a match that is ready for input. The fixed seed makes runs repeatable. What
    // LoadLevel throws leaves the constructor.
    explicit Match(const LevelDataDefs::RawLevelData& level, std::int64_t seed = 100'000)
        : board(Grid::GameResources(), std::make_shared<RandomNumberProvider>(seed)) {
        game.OnLevelWonEvent.Add(this, [this] { ++won; });
        game.OnLevelLostEvent.Add(this, [this](bool hasWayOn) { ++(hasWayOn ? outOfMoves : lost); });
        game.LoadLevel(level, "test");
        game.InputEnabled = true;
        LetRest();
    }

    // The cast holds because PlainViews makes nothing but PlainView.
    PlainView& View() const { return static_cast<PlainView&>(*game.GridViewController()); }
    std::string State() const { return game.Resolver()->GetCurrentGameStateID(); }
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            engine::WorkerPool::WaitUntilIdle();
            game.Update();
        }
    }
    // Long enough for everything that follows a move.
    void LetRest() { Frames(12); }
    // Tells whether the game took the drag. A refused one returns at once, without letting any
    // frame pass.
    bool Swap(int x, int y, Grid::Direction direction) {
        const Grid::GridIndex from{x, y},
            to = from + game.Resolver()->Layout().GetCoordinateOffsetFromDirection(direction);
        const bool accepted =
            game.OnDragged({.StartIndex = from, .AdjacentIndex = to, .TargetIndex = to, .Direction = direction});
        if (accepted) LetRest();
        return accepted;
    }

    PlainViews views;
    Grid::BoardServices board;
    TokenWhitelistSystem whitelist;
    BoardLockingSystem lock;
    // A copy, so a test may change it without touching the loaded record.
    HeroModeSettings heroMode = *engine::Resources::Record<HeroModeSettings>("Settings/HeroMode");
    RemoteSettingsService settings;
    SceneRemoteSettingsDataProvider sceneSettings{settings};
    EventNotifier notifier;
    Grid::BoardIdleAnimationService idle{Grid::BoardIdleSettings{}};
    Grid::IdleHintController hints{idle, [] { return false; }};
    MatchGameControllerProvider provider;
    // Comes after all that it is given, because members are built in this order and torn down in
    // reverse.
    MatchGameController game{
        board.gridController, views, whitelist, heroMode, sceneSettings, notifier, idle, hints, provider, lock};
    int won = 0, lost = 0, outOfMoves = 0;
};

}  // namespace Velmora::MatchThree
