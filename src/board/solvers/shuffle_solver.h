#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "board/model/grid_connections.h"
#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"
#include "board/solvers/pattern_data.h"

namespace Velmora::Grid {

// Rearranges tokens so that there is no match yet but a move to make. It doesn't mix blindly: it lays down shapes that
// are one swap away from a match, colour by colour, and goes back a step where that leads nowhere.
// The search moves entities of the board and puts them back: nobody else may use the board meanwhile.
class ShuffleSolver {
public:
    // Where each entity goes, in the order in which it was decided.
    using Plan = std::vector<std::pair<const GridEntity*, GridIndex>>;

    ShuffleSolver(GridEntityModel& entityModel, GridResolver& resolver, GridRuleContainer& ruleContainer,
                  const IGridLayout& layout, std::optional<PatternSizeDistributionSet> patternSizes = std::nullopt);

    // Each is false, with an empty plan, when there is no such arrangement or none was found in a fair time.
    bool TryGetShuffledGridEntitiesWithAtLeastOneMove(Plan& plan);
    // For boards in the making: ids that are not on the board are passed over.
    bool TryGetShuffledRandomTokensWithAtLeastOneMoveUsingTokenIDs(const std::vector<NumericID>& tokenIDs, Plan& plan);
    bool TryGetShuffledGridEntitiesWithAtLeastOneMoveUsingGridEntities(const GridEntityList& entities, Plan& plan,
                                                                       bool rebuildRules);

    static PatternSizeDistributionSet CreateDefaultPatternSizeDistributionSet();

    static constexpr const char* k_nullMatchCategory = "null_match_category";
    static constexpr const char* k_singlePointPatternID = "single_point_pattern";

private:
    // The entities of one colour that still need a cell are those from `placed` on.
    struct Category {
        SharedText name;
        GridEntityList entities;
        std::size_t placed = 0;
        std::size_t fixed = 0;  // others of the colour, which stay where they are
        CellTable<char> marks;  // above 0 for cells that hold the colour, or will
        std::size_t Remaining() const { return entities.size() - placed; }
    };
    struct Area {
        std::int32_t width = 0;
        std::int32_t height = 0;
    };

    void SplitEntitiesByMatchCategory(const GridEntityList& entities);
    bool AreMatchesPossible() const;
    void CollectCandidates(const GridEntityList& entities);
    void MarkFixedEntities(const GridEntityList& shuffled);

    bool TryShuffle(int depth, bool rebuildRules);
    Category* MostFrequentCategory();
    std::vector<PatternPlacement> GetPatternPlacementsForMatchCategoryWithSize(const Category& category,
                                                                               std::int32_t size) const;
    void AddPlacementPositions(const Pattern& pattern, const Category& category,
                               std::vector<PatternPlacement>& placements) const;
    bool CanPatternBePlacedAtGridIndex(const Pattern& pattern, GridIndex index, const Category& category) const;
    bool DoesMatchCategoryAtGridIndexCauseMatch(const Pattern& pattern, GridIndex patternIndex, GridIndex index,
                                                const Category& category) const;
    void Place(const PatternPlacement& placement, Category& category);
    void TakeBack(const PatternPlacement& placement, Category& category);
    bool AreMatchCriteriaMet(bool rebuildRules);
    bool IsCandidate(GridIndex index) const;

    GridEntityModel& m_gridEntityModel;
    GridResolver& m_resolver;
    GridRuleContainer& m_ruleContainer;
    const IGridLayout& m_layout;
    PatternSizeDistributionSet m_patternSizeDistributionSet;
    Pattern m_singlePoint;

    std::vector<Category> m_categories;  // in the order in which they were met
    std::vector<GridIndex> m_candidates;
    CellTable<char> m_isCandidate;
    Area m_bounds;
    Plan m_plan;
    int m_placementsLeft = 0;
};

}  // namespace Velmora::Grid
