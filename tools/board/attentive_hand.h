#pragma once

#include "board/play/board_game.h"

namespace Velmora::Grid {

// Plays about as people do: looks for moves that bring the goals nearer, likes long rows and bombs, and overlooks
// things now and then. Shows how hard a level is, where a hand that plays anything only shows that it can be won.
class AttentiveHand {
public:
    AttentiveHand(BoardGame& game, RandomNumberProvider& random) : m_game(game), m_random(random) {}
    void PlayMove();

private:
    int ValueOf(const EntityMovementData& swap) const;
    int ValueOfCell(GridIndex index, bool isMatched) const;
    bool IsWanted(const GridEntity& entity) const;

    BoardGame& m_game;
    RandomNumberProvider& m_random;
};

}  // namespace Velmora::Grid
