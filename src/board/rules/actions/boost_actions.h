#pragma once

#include "board/rules/actions/grid_action.h"

// What the in-game boosts do for the entity that the player touched. They place a boost on the board, whose own rules
// do the rest.
namespace Velmora::MatchThree {

// Hits the tapped cell.
class GridActionPlaceInGameBoostDamageCell final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;
};

// Hits the row and the column of the tapped cell.
class GridActionPlaceInGameBoostDamageCross final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;
};

// Swaps two neighbours even if nothing matches: by one drag, or by two taps with a marker shown in between.
class GridActionPlaceInGameBoostSwap final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;
};

}  // namespace Velmora::MatchThree
