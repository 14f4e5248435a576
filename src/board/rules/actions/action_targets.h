#pragma once

#include <optional>
#include <string>
#include <vector>

#include "board/rules/selectors.h"

namespace Velmora::MatchThree {

// The settings with which an action says on whom or where it acts.
struct SelectedTargets {
    std::string selector = "Self";
    std::optional<Grid::SelectorParams> selectorParams;

    Grid::Selection Targets() const { return Selected(selector); }
    // Another selector with the same inputs.
    Grid::Selection Selected(std::string_view by) const { return {by, selectorParams ? &*selectorParams : nullptr}; }

    DESCRIBE(SelectedTargets, (), selector, selectorParams)
};

// The same, thinned out by a filter.
struct FilteredTargets : SelectedTargets {
    std::optional<Grid::FilterData> filterData;

    Grid::Selection Targets() const { return Selected(selector); }
    Grid::Selection Selected(std::string_view by) const {
        Grid::Selection selection = SelectedTargets::Selected(by);
        selection.filter = filterData ? &*filterData : nullptr;
        return selection;
    }

    DESCRIBE(FilteredTargets, (SelectedTargets), filterData)
};

}  // namespace Velmora::MatchThree
