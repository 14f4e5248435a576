#pragma once

#include <cstdint>
#include <deque>
#include <memory>
#include <string>

#include "board/play/board_level.h"
#include "board/play/board_services.h"
#include "board/play/match_game_state_provider.h"
#include "board/play/resolution_actions.h"

namespace Velmora::Grid {

// A match-three game without pictures, boosts before the game or a bonus after it. For tests, tools and measurements.
class BoardGame final : private MatchThree::IMatchGame {
public:
    BoardGame(const TextResourceLoader& resources, const BoardLevel& level, std::int64_t seed);
    // With the rules of an earlier game, which must be gone: reading them takes as long as several moves.
    BoardGame(std::shared_ptr<BoardServices> services, const BoardLevel& level, std::int64_t seed);
    ~BoardGame() override;

    // Each resolves the board to the end and tells whether it was a move.
    bool Swap(GridIndex from, Direction direction);
    bool Tap(GridIndex index);
    bool DoubleTap(GridIndex index);
    // The next taps are for this in-game boost.
    void SelectBoost(const std::string& boostID) { m_resolver->RuleContainer().SelectBoost(boostID); }
    // Lets the board come to rest without a move. When the game goes on with the next board, that one is filled, too.
    void Resolve();

    // Cells that something should have fallen into; a board at rest has none.
    std::vector<GridIndex> FindHoles() const;

    GridResolver& Resolver() const { return *m_resolver; }
    std::int32_t MovesLeft() const { return m_stateModel.MovesRemaining(); }
    std::string CurrentStateID() const { return m_gameStateController.CurrentStateID(); }
    bool IsWon() const { return CurrentStateID() == MatchThree::MatchGameStateProvider::k_stateIDLevelWon; }
    bool IsLost() const {
        return CurrentStateID() == MatchThree::MatchGameStateProvider::k_stateIDLevelLost ||
               CurrentStateID() == MatchThree::MatchGameStateProvider::k_stateIDLevelLostPlayOn;
    }
    bool IsOver() const { return IsWon() || IsLost(); }

private:
    bool IsGridTransitionPossible() const override { return !m_nextGrids.empty(); }
    void StartGrid(const GridLoader::RawGridData& grid);
    bool PlayInput();

    std::shared_ptr<BoardServices> m_services;
    std::deque<GridLoader::RawGridData> m_nextGrids;
    GameStateModel m_stateModel;
    GameStateController m_gameStateController;
    MatchThree::MatchGameStateProvider m_states;
    std::shared_ptr<GridResolver> m_resolver;
};

}  // namespace Velmora::Grid
