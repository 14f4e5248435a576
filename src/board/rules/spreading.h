#pragma once

#include <string>
#include <vector>

#include "board/resolution/grid_resolver.h"
#include "board/rules/grid_rule_container.h"

namespace Velmora::Grid {

// A step that a spreading entity may take.
struct GridIndexWithDirection {
    Grid::GridIndex SourceIndex;
    Grid::GridIndex GridIndex;
    Grid::Direction Direction{};

    bool operator==(const GridIndexWithDirection& other) const {
        return GridIndex == other.GridIndex && SourceIndex == other.SourceIndex;
    }
};

// The steps onto one kind of target.
struct ValidIndicesByTemplateID {
    std::string TemplateID;
    std::vector<GridIndexWithDirection> ValidIndices;
};

struct GroupedIndicesByPriority {
    std::int32_t Priority = 0;
    std::vector<ValidIndicesByTemplateID> Indices;
};

// All that spread in the same way, and where they may go: the best targets first. One of them takes one step.
struct SpreadableCategoryWithSortedValidIndices {
    const GridEntity* Spreader = nullptr;  // the first of them
    std::shared_ptr<const RawSpreadInfo> SpreadInfo;
    std::vector<GroupedIndicesByPriority> GroupedByPriority;
};

// How covers creep over the board after a move.
namespace SpreadableUtils {

inline constexpr const char* k_ungroupedKey = "Ungrouped";

using Candidates = std::vector<SpreadableCategoryWithSortedValidIndices>;
Candidates GetCandidateSpreadTargets(const GridResolver& resolver);
// So that no two categories take the same cell.
void RemoveIndexFromCandidates(Candidates& candidates, GridIndex index);

}  // namespace SpreadableUtils

namespace GridRuleUtils {

// None when the template has no such rule, or the rule says nothing about spreading.
std::shared_ptr<const RawSpreadInfo> GetSpreadInfoFor(const GridEntityLibrary& library, const GridEntity& entity,
                                                      GridEntityRuleID ruleID);
// The entity's cells and those that it grows into in this step.
std::vector<GridIndex> FindAreaOfSpreadingEntity(const GridResolutionStage& stage, const GridEntity& entity);
bool DoesGridIndexBlockSpread(const GridResolutionStage& stage, const IGridRuleContainer& ruleContainer,
                              GridIndex index);
bool EntityDoesNotExistInBetweenIndices(const IGridRuleContainer& ruleContainer, const GridEntity& entity);
// The cells that a spreading entity takes over when damage passed through it, or when it was part of a transform.
std::vector<GridIndex> FindDamagedGridIndicesToSpread(const GridResolver& resolver, const GridEntity& entity);
std::vector<GridIndex> FindReplacedEntitiesToSpread(const GridResolutionStage& stage, const GridEntity& entity);

}  // namespace GridRuleUtils

}  // namespace Velmora::Grid
