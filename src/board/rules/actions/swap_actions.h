#pragma once

#include <vector>

#include "board/rules/actions/action_targets.h"
#include "board/rules/actions/grid_action.h"
#include "board/rules/swaps.h"

// Turn the player's taps and drags into swaps and activations, and tell through the player's move what became of it.
namespace Velmora::MatchThree {

// Remembers self as tapped.
class GridActionAddToSelection final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionAddToSelection, ())
};

// Sets the selected entities off.
class GridActionInvokeActivate final : public Grid::IGridAction, public SelectedTargets {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionInvokeActivate, (SelectedTargets))
};

// Lets the moved entity decide about the swap, unless something stands in the way.
class GridActionInvokeSwap final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionInvokeSwap, ())
};

// Swaps two neighbours when either of them agrees.
class GridActionSwapWithAdjacent final : public Grid::IGridAction {
public:
    enum class SwapCriteriaType : std::int32_t { Always, ExcludeWithTemplateID, WillCreateMatch };
    DESCRIBE_NESTED_ENUM(SwapCriteriaType, Always, ExcludeWithTemplateID, WillCreateMatch)

    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    SwapCriteriaType criteria = SwapCriteriaType::Always;
    std::vector<Grid::SharedText> criteriaData;  // the templates to exclude
    bool activateOnSwap = false;

    DESCRIBE(GridActionSwapWithAdjacent, (), criteria, criteriaData, activateOnSwap)

private:
    // other is whom the one who asks would be swapped with, or none.
    bool ShouldSwap(Grid::GridResolver& resolver, const Grid::GridRuleUtils::SwappedEntities& swapped,
                    const Grid::GridEntity* other, const Grid::GridRuleUtils::Movements& movements) const;
    bool DoesOtherAgree(Grid::GridResolver& resolver, const Grid::GridRuleUtils::SwappedEntities& swapped,
                        const Grid::GridRuleUtils::Movements& movements) const;
};

// Swaps without asking.
class GridActionForceSwapWithAdjacent final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionForceSwapWithAdjacent, ())
};

// Two special tokens that were swapped become one that is more than both.
class GridActionCombineWithAdjacent final : public Grid::IGridAction {
public:
    void Invoke(const Grid::GridEntity& self, Grid::GridResolver& resolver) const override;

    DESCRIBE(GridActionCombineWithAdjacent, ())
};

}  // namespace Velmora::MatchThree
