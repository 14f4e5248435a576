/*
 * Finds the matches on the board, damages the matched cells and puts special tokens where a
 * pattern earns them. ResolutionAction_Match solves the current stage and leaves its solver in the
 * rule container; ResolutionAction_CreateSpecials picks that solver up later in the same step, so
 * the match has to run first. Between them the stage carries the records: matched entities,
 * removals, spawns and the merges into a special. Both look at the player's swap, so that a match
 * starts, and a special appears, where the moved token came to lie.
 */
#include <algorithm>

#include "board/play/resolution_actions.h"
#include "board/rules/damage.h"
#include "board/rules/rule_runner.h"
#include "board/rules/selectors.h"
#include "board/rules/special_tokens.h"
#include "board/solvers/pattern_matcher.h"

namespace Velmora::MatchThree::MatchGameResolutionActions {

using namespace Grid;
using enum GridEntityRuleID;

namespace {

using Movements = std::vector<std::shared_ptr<EntityMovementData>>;

bool Contains(const std::vector<GridIndex>& cells, GridIndex index) {
    return std::find(cells.begin(), cells.end(), index) != cells.end();
}
bool CoversAny(const GridEntity& entity, const std::vector<GridIndex>& cells) {
    return std::any_of(cells.begin(), cells.end(), [&](GridIndex index) { return entity.Covers(index); });
}

// What the player moved, in the step right after the move; later steps are cascades, where nobody's hand counts.
Movements FindSwapInPlay(const GridResolver& resolver) {
    Movements movements;
    // Only the stage right after the first one passes. Without a previous stage the comparison
    // fails too, and the result is empty.
    if (resolver.PreviousResolutionStage() != &resolver.FirstResolutionStage()) return {};
    GridRuleUtils::TryGetPlayerInputMovementData(resolver, movements);
    return movements;
}

// Where a match begins, for the eye: at the token that the player moved, else anywhere in it.
GridIndex ChooseSourceCell(const std::vector<GridIndex>& cells, const Movements& swap, RandomNumberProvider& random) {
    for (const GridIndex index : cells) {
        const auto movedThere = [index](const auto& movement) {
            const auto before = movement->entity->GridIndices();
            // The movement's entity still has the cells from before the move, so the offset is
            // added: a token from column 3 that moved one column to the right is found at column
            // 4.
            return std::any_of(before.begin(), before.end(),
                               [&](GridIndex cell) { return cell + movement->offset == index; });
        };
        if (std::any_of(swap.begin(), swap.end(), movedThere)) return index;
    }
    // Needs at least one cell, since an empty list has no index to draw.
    return cells[static_cast<std::size_t>(random.Next(static_cast<std::int32_t>(cells.size())))];
}

// Files one record for an entity, however many cells or groups it appears in. A token that covers
// two cells of the group is filed at the first and skipped at the second, because the stage's
// records are looked up again on each pass.
void FileMatchedEntities(GridResolutionStage& stage, const PatternMatchSolver& solver, const MappedGridEntities& mapped,
                         const std::vector<GridIndex>& cells, const GridEntity* source) {
    for (const GridIndex index : cells) {
        const GridEntity* entity = mapped.At(index);
        const auto& known = stage.MatchedEntities();
        if (std::any_of(known.begin(), known.end(), [&](const auto& record) { return *record->entity == *entity; }))
            continue;
        // Only priority matches are listed, so the list can be empty for a token whose match was
        // not among them.
        auto patterns = std::make_shared<std::vector<MatchData>>();
        for (const MatchData& match : solver.PriorityMatches()) {
            if (CoversAny(*entity, match.matchedIndices)) patterns->push_back(match);
        }
        stage.File<EntityMatchData>(entity, source, solver.MatchedGridIndices()[index], std::move(patterns));
    }
}

}  // namespace

void ResolutionAction_Match(GridResolver& resolver) {
    GridResolutionStage& stage = resolver.CurrentResolutionStage();
    GridRuleContainer& container = resolver.RuleContainer();
    GridConnectionsGrouped connections(resolver.Layout());
    connections.GenerateGridConnections(container.GetEntitiesWithRule(Matchable, stage.GridEntityModel()),
                                        stage.GridEntityModel().PropertyModel());
    // Shared with the container, because SpecialCreation reads the matches after this function has
    // returned. It is stored before the early return below, so a step without matches replaces the
    // solver of an earlier step and no special is made from old matches.
    const auto solver = std::make_shared<PatternMatchSolver>(connections, container.MatchPatternData());
    container.SetPatternMatchSolver(solver);
    solver->GenerateMatches();
    solver->Solve();
    if (solver->Matches().empty()) return;

    const Movements swap = FindSwapInPlay(resolver);
    // Done once for the whole step, before the first group deals its damage, and not between
    // groups.
    container.EntityDamageModel().OnDamageRulesReset();
    container.EntityChargeModel().OnChargeRulesReset();
    for (const PatternMatcher::GroupedMatchData& group : solver->GroupedMatchedGridIndices()) {
        const GridIndex sourceCell = ChooseSourceCell(group.gridIndices, swap, stage.Random());
        const GridEntity* source = connections.MappedGridEntities().At(sourceCell);
        // The records are filed before the damage is dealt, so they are in the stage while the
        // damage is worked out.
        FileMatchedEntities(stage, *solver, connections.MappedGridEntities(), group.gridIndices, source);
        GridRuleUtils::ApplyDamageAtGridIndices(
            resolver, GridDamageData(group.gridIndices, sourceCell, source->ID(), GridDamageType::Direct));
    }
    // Runs once after all groups are damaged, not once for each group.
    GridRuleUtils::InvokeRuleOfAllEntities(resolver, stage.GridEntityModel(), OnMatch);
}

namespace {

// Puts down the special tokens of one step and notes which of the removed tokens merge into them.
class SpecialCreation {
public:
    // Dereferences the container's solver, so the caller must have made sure that there is one.
    explicit SpecialCreation(GridResolver& resolver)
        : m_resolver(resolver),
          m_stage(resolver.CurrentResolutionStage()),
          m_container(resolver.RuleContainer()),
          m_solver(*m_container.PatternMatchSolver()),
          m_swap(FindSwapInPlay(resolver)),
          m_blockers(resolver.Layout(), FindStayingBlockers()) {
        for (const auto& record : m_stage.DuplicatedAndClaimedEntities())
            m_duplicated.push_back(record->originalEntity);
    }

    void Run() {
        for (const MatchData& match : m_solver.PriorityMatches()) CreateSpecialsOf(match);
        // The cells are gathered before any further match is drawn in, because that step appends
        // to the very list that is walked here. What it appends points to a cell already gathered,
        // so none is missed.
        std::vector<GridIndex> specialCells;
        for (const EntitySpawnedSpecialData& merge : m_stage.entitySpawnedSpecialInformation) {
            if (!Contains(specialCells, merge.specialIndex)) specialCells.push_back(merge.specialIndex);
        }
        for (const GridIndex index : specialCells) IncludeAdditionalMatchesInSpecialFormation(index);
    }

private:
    // A blocker that goes away in this step does not count, and its cell is free for a special.
    GridEntityList FindStayingBlockers() const {
        GridEntityList blockers = m_container.GetEntitiesWithRule(BlocksMove, m_stage.GridEntityModel());
        std::erase_if(blockers,
                      [&](const GridEntity* entity) { return GridRuleUtils::WillEntityBeRemoved(*entity, m_stage); });
        return blockers;
    }

    // Takes only tokens that this stage removes: a matched token that survives its damage does not
    // merge. The pointers lead into the stage's removal records.
    GridEntityList FindRemovedMatchables(const MatchData& match) const {
        GridEntityList removed;
        for (const auto& removal : m_stage.RemovedEntities()) {
            const GridEntity* entity = removal->entity.get();
            if (CoversAny(*entity, match.matchedIndices) && m_container.GridEntityHasRule(*entity, Matchable))
                removed.push_back(entity);
        }
        return removed;
    }

    void CreateSpecialsOf(const MatchData& match) {
        const std::string& pattern = m_container.MatchPatternData().GetPatternByID(match.patternID)->Name();
        const auto& behaviors = m_container.SpecialTokenSpawnData().SpawnBehaviorData();
        const auto& placements = m_container.SpecialTokenSpawnData().SpawnPlacementData();
        const auto behavior = behaviors.find(pattern);
        const auto placement = placements.find(pattern);
        // A pattern earns a special only if it has both a behavior and a placement; otherwise the
        // match just clears.
        if (behavior == behaviors.end() || !behavior->second || placement == placements.end()) return;

        std::vector<GridIndex> freeCells = match.matchedIndices;
        std::erase_if(freeCells, [&](GridIndex index) { return m_blockers.At(index) != nullptr; });
        std::optional<GridIndex> specialCell;
        for (const SharedText templateID : behavior->second->GetEntitySpawnIDs(m_resolver)) {
            const std::optional<GridIndex> index =
                specialCell ? ChooseAnyCell(freeCells) : ChooseFirstCell(match, freeCells, placement->second);
            // Specials beyond the free cells are dropped: four templates on three free cells give
            // three specials, as each one uses up its cell.
            if (!index) break;
            std::erase(freeCells, *index);
            m_stage.File<EntitySpawnData>(GridEntityData(templateID, {*index}));
            if (!specialCell) specialCell = index;
        }
        // Without a special there is nothing to merge into.
        if (!specialCell) return;
        // Even when a match makes several specials, its tokens merge into the first one.
        for (const GridEntity* entity : FindRemovedMatchables(match)) NoteMerge(entity, *specialCell);
    }

    // The first special stands where the player's token came to lie, else where the match branches.
    std::optional<GridIndex> ChooseFirstCell(const MatchData& match, const std::vector<GridIndex>& freeCells,
                                             SpawnPlacementType placement) {
        for (const auto& movement : m_swap) {
            for (const GridIndex before : movement->entity->GridIndices()) {
                if (Contains(match.matchedIndices, before + movement->offset)) return before + movement->offset;
            }
        }
        // The junction is the free cell from which every free cell lies in an adjacency direction.
        // In a plus on a layout of rows and columns that is the centre: its neighbours are one
        // step along a row or column, while two neighbouring arms are diagonal to each other.
        if (placement == SpawnPlacementType::FindMidPoint) {
            const auto isJunction = [&](GridIndex index) {
                return std::all_of(freeCells.begin(), freeCells.end(), [&](GridIndex other) {
                    return GridLayoutUtils::IsOffsetInAnyAdjacencyDirection(m_resolver.Layout(), other - index);
                });
            };
            const auto junction = std::find_if(freeCells.begin(), freeCells.end(), isJunction);
            if (junction != freeCells.end()) return *junction;
        }
        return ChooseAnyCell(freeCells);
    }

    std::optional<GridIndex> ChooseAnyCell(const std::vector<GridIndex>& freeCells) {
        if (freeCells.empty()) return std::nullopt;
        return freeCells[static_cast<std::size_t>(m_stage.Random().Next(static_cast<std::int32_t>(freeCells.size())))];
    }

    // Further matches that overlap a merge are drawn into it.
    void IncludeAdditionalMatchesInSpecialFormation(GridIndex specialCell) {
        for (const MatchData& match : m_solver.Matches()) {
            // A reference, so tokens noted for one match can make a later match overlap in turn.
            // The test looks at merges into any special, not just specialCell; a token already
            // noted keeps its first target.
            const auto& merges = m_stage.entitySpawnedSpecialInformation;
            const bool overlaps = std::any_of(merges.begin(), merges.end(), [&](const auto& merge) {
                return Contains(match.matchedIndices, merge.entity->Origin());
            });
            if (!overlaps) continue;
            for (const GridEntity* entity : FindRemovedMatchables(match)) {
                const auto isThere = [entity](const auto& merge) { return *merge.entity == *entity; };
                if (std::none_of(merges.begin(), merges.end(), isThere)) NoteMerge(entity, specialCell);
            }
        }
    }

    void NoteMerge(const GridEntity* entity, GridIndex specialCell) {
        const bool wasDuplicated =
            std::any_of(m_duplicated.begin(), m_duplicated.end(), [&](const auto& other) { return *other == *entity; });
        m_stage.entitySpawnedSpecialInformation.push_back({entity, specialCell, wasDuplicated});
    }

    GridResolver& m_resolver;
    GridResolutionStage& m_stage;
    GridRuleContainer& m_container;
    const PatternMatchSolver& m_solver;
    const Movements m_swap;
    // Must stay below m_stage and m_container: members are initialized in this order, and
    // FindStayingBlockers reads both.
    const MappedGridEntities m_blockers;
    std::vector<GridEntityPtr> m_duplicated;
};

}  // namespace

void ResolutionAction_CreateSpecials(GridResolver& resolver) {
    GridRuleContainer& container = resolver.RuleContainer();
    if (!container.PatternMatchSolver() || container.PatternMatchSolver()->PriorityMatches().empty()) return;
    // Comes before SpecialCreation is built, whose constructor already asks for the entities with
    // BlocksMove.
    container.GenerateIndexedEntitiesByRule(resolver, resolver.CurrentModel());
    SpecialCreation(resolver).Run();
}

}  // namespace Velmora::MatchThree::MatchGameResolutionActions
