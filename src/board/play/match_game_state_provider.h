#pragma once

#include <atomic>
#include <string>
#include <vector>

#include "board/play/game_state.h"

namespace Velmora::MatchThree {

// What the states of a match-three game ask of the game around the board, and tell it. All of it is called where the
// board resolves, which is a worker thread in a game with pictures.
class IMatchGame {
public:
    virtual ~IMatchGame() = default;

    // Whether another board follows this one.
    virtual bool IsGridTransitionPossible() const { return false; }
    // The boosts that were chosen before the level, once the player may see them arrive.
    virtual bool HasPreGameBoosts() const { return false; }
    virtual std::vector<std::string> TakePreGameBoosts() { return {}; }
    // The board has come to rest and waits for a move.
    virtual void OnBoardSettled(Grid::GridResolver&) {}
    // The selected boost was tried on the board; it is deselected now.
    virtual void OnBoostTried(const std::string& /*boostID*/, bool /*wasUsed*/) {}

    // Hero mode: from now on only its own tokens come.
    virtual void SetupHeroMode(Grid::GridResolver&) {}
    // Turns some of the moves that are left into special tokens.
    virtual void ConvertMovesToSpecials(Grid::GridResolver&) {}
    // A special token goes off.
    virtual void OnEntityActivated(Grid::GridResolver&, const Grid::GridEntity&) {}
};

// The rules of a match-three game from the first fall to the last bonus: its states, what each does with the board, and
// what follows. Every game runs on these, with and without pictures.
class MatchGameStateProvider {
public:
    // Where the states wait for the player or are at an end.
    static constexpr const char* k_stateIDWaitForPlayerInput = "WaitForPlayerInput";
    static constexpr const char* k_stateIDWaitForTransitionToNextGrid = "WaitForTransitionToNextGrid";
    static constexpr const char* k_stateIDLevelWon = "LevelWon";
    static constexpr const char* k_stateIDLevelLost = "LevelLost";
    static constexpr const char* k_stateIDLevelLostPlayOn = "LevelLostPlayOn";
    static constexpr const char* k_stateIDHeroModeComplete = "HeroModeComplete";

    MatchGameStateProvider(GameStateController& gameStateController, IMatchGame& game);

    // Each board starts by filling up.
    void OnNewGrid(Grid::GridResolver& resolver);

    // These are heard when the board gets to a state where it can listen.
    void RequestHeroMode() { m_heroModeRequested = true; }
    void RequestWin() { m_winRequested = true; }

private:
    void PopulateGameStates();
    void ProcessPlayerInput();
    bool ShouldTransitionToNextGrid() const;

    GameStateController& m_gameStateController;
    IMatchGame& m_game;
    Grid::GridResolver* m_resolver = nullptr;
    std::atomic<bool> m_heroModeRequested = false;
    std::atomic<bool> m_winRequested = false;
};

// Whether the objective can still come forward on this board.
bool ObjectiveCanBeProgressed(Grid::GridResolver& resolver, const IGameObjective& objective);

}  // namespace Velmora::MatchThree
