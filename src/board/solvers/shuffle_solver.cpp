/*
 * Finds new cells for a set of entities so that the board has no match but at least one swap that
 * makes one. The entities are sorted by colour, the cells they stand on become the candidates, and
 * a random depth-first search lays look-ahead shapes on these cells colour by colour. A full plan
 * is checked by moving the entities in the model for a moment and then back, so the result is only
 * a list of entities and target cells. The steps share the categories, the candidate table and
 * m_plan, so the setup must run in its order before TryShuffle, and placements must be undone last
 * one first.
 */
#include "board/solvers/shuffle_solver.h"

#include <algorithm>
#include <array>
#include <span>

#include "board/rules/grid_utils.h"
#include "board/rules/swaps.h"
#include "board/solvers/pattern_matcher.h"
#include "core/utils/list_utils.h"

namespace Velmora::Grid {

namespace {

// Cells that must not all hold the colour of the cell they are seen from: lines of three, then squares.
const std::array<std::vector<CoordinateOffset>, 10> k_forbiddenShapes{{
    {{-2, 0}, {-1, 0}},
    {{-1, 0}, {1, 0}},
    {{1, 0}, {2, 0}},
    {{0, -2}, {0, -1}},
    {{0, -1}, {0, 1}},
    {{0, 1}, {0, 2}},
    {{-1, 0}, {-1, 1}, {0, 1}},
    {{-1, 0}, {-1, -1}, {0, -1}},
    {{1, 0}, {1, 1}, {0, 1}},
    {{1, 0}, {1, -1}, {0, -1}},
}};

// How many placements a search may try in vain before it begins anew, and how often it does. One unlucky beginning on a
// crowded board can keep a search busy with its end for ever.
constexpr int k_mostFailures = 200;
constexpr int k_mostSearches = 50;

// Puts entities where the plan wants them, and back again whatever happens.
class TriedPlan {
public:
    TriedPlan(GridEntityModel& model, const ShuffleSolver::Plan& plan) : m_model(model) {
        // The offsets are worked out before the first move and kept, since the way back can't be
        // read from the model once the origins have changed. An entity going from (1, 4) to (3, 2)
        // gets (2, -2) and later returns by (-2, 2).
        for (const auto& [entity, target] : plan) m_offsets.emplace_back(entity->ID(), target - entity->Origin());
        for (const auto& [id, offset] : m_offsets) m_model.MoveEntity(id, offset);
    }
    ~TriedPlan() {
        for (const auto& [id, offset] : m_offsets) m_model.MoveEntity(id, -offset);
    }
    TriedPlan(const TriedPlan&) = delete;
    TriedPlan& operator=(const TriedPlan&) = delete;

private:
    GridEntityModel& m_model;
    std::vector<std::pair<NumericID, CoordinateOffset>> m_offsets;
};

bool ListsCategory(const PatternGroup& group, SharedText category) {
    return std::find(group.Categories.begin(), group.Categories.end(), category) != group.Categories.end();
}

}  // namespace

ShuffleSolver::ShuffleSolver(GridEntityModel& entityModel, GridResolver& resolver, GridRuleContainer& ruleContainer,
                             const IGridLayout& layout, std::optional<PatternSizeDistributionSet> patternSizes)
    : m_gridEntityModel(entityModel),
      m_resolver(resolver),
      m_ruleContainer(ruleContainer),
      m_layout(layout),
      m_patternSizeDistributionSet(patternSizes ? std::move(*patternSizes) : CreateDefaultPatternSizeDistributionSet()),
      m_singlePoint(0, 0, k_singlePointPatternID, {{}}) {}

// The first placement is usually a whole shape, which sets up the move the board needs: the
// weights add up to 100, so size 4 comes up half the time and sizes 3 and 1 a quarter each. From
// the second placement on, 95 in 100 are single cells, which fill the rest of the board.
PatternSizeDistributionSet ShuffleSolver::CreateDefaultPatternSizeDistributionSet() {
    PatternSizeDistributionSet set;
    PatternSizeDistributionSetEntry& first = set.Entries.emplace_back();
    first.MoveRange = {0, 0};
    first.Distribution.AddItem(4, 50);
    first.Distribution.AddItem(3, 25);
    first.Distribution.AddItem(1, 25);
    PatternSizeDistributionSetEntry& later = set.Entries.emplace_back();
    later.MoveRange = {1, std::numeric_limits<std::int32_t>::max()};
    later.Distribution.AddItem(3, 5);
    later.Distribution.AddItem(1, 95);
    return set;
}

bool ShuffleSolver::TryGetShuffledGridEntitiesWithAtLeastOneMove(Plan& plan) {
    const GridEntityList entities =
        m_ruleContainer.GetEntitiesWithRule(GridEntityRuleID::Shuffleable, m_gridEntityModel);
    return TryGetShuffledGridEntitiesWithAtLeastOneMoveUsingGridEntities(entities, plan, false);
}

bool ShuffleSolver::TryGetShuffledRandomTokensWithAtLeastOneMoveUsingTokenIDs(const std::vector<NumericID>& tokenIDs,
                                                                              Plan& plan) {
    GridEntityList entities;
    for (const NumericID id : tokenIDs) {
        const GridEntity* entity = m_gridEntityModel.Get(id);
        // Ids without an entity are dropped, and so are repeats: an entity listed twice would be
        // planned onto two cells.
        if (entity && std::find(entities.begin(), entities.end(), entity) == entities.end()) entities.push_back(entity);
    }
    return TryGetShuffledGridEntitiesWithAtLeastOneMoveUsingGridEntities(entities, plan, true);
}

bool ShuffleSolver::TryGetShuffledGridEntitiesWithAtLeastOneMoveUsingGridEntities(const GridEntityList& entities,
                                                                                  Plan& plan, bool rebuildRules) {
    // Cleared first, so that the caller gets an empty plan when the result is false.
    plan.clear();
    m_plan.clear();
    // The order matters: fixed entities are added to categories that must already exist, and the
    // check after that counts them.
    SplitEntitiesByMatchCategory(entities);
    MarkFixedEntities(entities);
    if (!AreMatchesPossible()) return false;
    CollectCandidates(entities);
    for (int search = 0; search < k_mostSearches; ++search) {
        // Each placement costs one, whatever its size, so a search without dead ends never runs
        // out. With 30 entities a search may try 230 placements before it is given up.
        m_placementsLeft = static_cast<int>(entities.size()) + k_mostFailures;
        // A failed search has taken back all it placed, so the next one starts from the same state
        // and differs only in its random choices.
        if (TryShuffle(0, rebuildRules)) {
            plan = std::move(m_plan);
            return true;
        }
    }
    return false;
}

void ShuffleSolver::SplitEntitiesByMatchCategory(const GridEntityList& entities) {
    m_categories.clear();
    for (const GridEntity* entity : entities) {
        // Entities without a colour share one category of their own, and are placed by the same
        // rules as the others.
        const SharedText name =
            m_gridEntityModel.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID())
                .value_or(k_nullMatchCategory);
        auto category = std::find_if(m_categories.begin(), m_categories.end(),
                                     [name](const Category& other) { return other.name == name; });
        if (category == m_categories.end()) {
            category = m_categories.insert(
                category, Category{name, {}, 0, 0, CellTable<char>(m_layout.Width(), m_layout.Height())});
        }
        category->entities.push_back(entity);
    }
}

// Whether some colour fills its smallest shape. Pieces in cages can't move, but they match.
bool ShuffleSolver::AreMatchesPossible() const {
    const auto& groups = m_ruleContainer.LookAheadMatchPatternMovesData().GridPatternData().PatternGroups();
    return std::any_of(m_categories.begin(), m_categories.end(), [&](const Category& category) {
        return std::any_of(groups.begin(), groups.end(), [&](const PatternGroup& group) {
            return ListsCategory(group, category.name) &&
                   std::any_of(group.Patterns.begin(), group.Patterns.end(), [&](const Pattern& pattern) {
                       // Only numbers are compared, not positions: two shuffled entities and one
                       // fixed entity are enough for a shape of three cells. Passing this doesn't
                       // promise that a plan exists, but failing it saves the whole search.
                       return static_cast<std::size_t>(pattern.Length()) <= category.entities.size() + category.fixed;
                   });
        });
    });
}

void ShuffleSolver::CollectCandidates(const GridEntityList& entities) {
    m_candidates.clear();
    m_isCandidate = CellTable<char>(m_layout.Width(), m_layout.Height());
    for (const GridEntity* entity : entities) {
        for (const GridIndex index : entity->GridIndices()) {
            // A cell covered by two entities is listed once. The list stays the same during the
            // search; only the flags in m_isCandidate change.
            if (!m_isCandidate[index]) m_candidates.push_back(index);
            m_isCandidate[index] = true;
        }
    }
    const GridUtils::GridBounds bounds = GridUtils::GetBoundsOfGridIndices(m_candidates);
    m_bounds = {bounds.width, bounds.height};
}

// Coloured things that stay where they are count for the lines that must not arise.
void ShuffleSolver::MarkFixedEntities(const GridEntityList& shuffled) {
    for (const GridEntity* entity :
         m_ruleContainer.GetEntitiesWithRule(GridEntityRuleID::Matchable, m_gridEntityModel)) {
        if (std::find(shuffled.begin(), shuffled.end(), entity) != shuffled.end()) continue;
        const auto colour =
            m_gridEntityModel.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID());
        for (Category& category : m_categories) {
            // A colour that no shuffled entity has is left out, since nothing of that colour will
            // be placed next to it.
            if (!colour || category.name != *colour) continue;
            // fixed counts entities, while marks counts per cell.
            ++category.fixed;
            for (const GridIndex index : entity->GridIndices()) ++category.marks[index];
        }
    }
}

// Lays one shape of the colour with the most entities left, then calls itself for the rest; depth
// is the number of shapes laid so far. On true, m_plan holds the full plan. On false, everything
// placed at this depth and below has been taken back.
bool ShuffleSolver::TryShuffle(int depth, bool rebuildRules) {
    Category* category = MostFrequentCategory();
    if (!category) return AreMatchCriteriaMet(rebuildRules);

    RandomNumberProvider& random = m_resolver.CurrentResolutionStage().Random();
    const auto* sizes = m_patternSizeDistributionSet.Get(depth);
    const std::int32_t wanted = sizes ? sizes->GetRandomItem(random) : 1;
    // Never more than the colour has left: a wanted size of 4 with two entities left becomes 2.
    // The lower limit of 1 makes sure that each step places something.
    const std::int32_t size = std::max(1, std::min(wanted, static_cast<std::int32_t>(category->Remaining())));
    std::vector<PatternPlacement> placements = GetPatternPlacementsForMatchCategoryWithSize(*category, size);
    ListUtils::Shuffle(placements, random);
    for (const PatternPlacement& placement : placements) {
        // The budget is shared by all depths. Once it is spent, each caller takes back its own
        // placement and stops at this same line, which ends the whole search.
        if (--m_placementsLeft < 0) return false;
        Place(placement, *category);
        if (TryShuffle(depth + 1, false)) return true;
        TakeBack(placement, *category);
    }
    return false;
}

// None when everybody has a place.
ShuffleSolver::Category* ShuffleSolver::MostFrequentCategory() {
    Category* most = nullptr;
    for (Category& category : m_categories) {
        // Starting from 0 leaves out colours that are done, and on a tie the earlier category
        // stays. Placing the largest colour first uses the free space while there is still much of
        // it, as its entities are the hardest to keep apart.
        if (category.Remaining() > (most ? most->Remaining() : 0)) most = &category;
    }
    return most;
}

std::vector<PatternPlacement> ShuffleSolver::GetPatternPlacementsForMatchCategoryWithSize(const Category& category,
                                                                                          std::int32_t size) const {
    std::vector<PatternPlacement> placements;
    for (const PatternGroup& group :
         m_ruleContainer.LookAheadMatchPatternMovesData().GridPatternData().PatternGroups()) {
        if (!ListsCategory(group, category.name)) continue;
        for (const Pattern& pattern : group.Patterns) {
            // The bounds are those of all candidate cells, so a shape that is larger can't lie on
            // them anywhere.
            if (pattern.Length() == size && pattern.Width() <= m_bounds.width && pattern.Height() <= m_bounds.height) {
                AddPlacementPositions(pattern, category, placements);
            }
        }
        // When no shape of the wanted size has a place, single cells are offered instead, so the
        // search can go on. A colour that no group lists gets no placements at all, which makes
        // the search fail.
        if (placements.empty()) AddPlacementPositions(m_singlePoint, category, placements);
    }
    return placements;
}

void ShuffleSolver::AddPlacementPositions(const Pattern& pattern, const Category& category,
                                          std::vector<PatternPlacement>& placements) const {
    for (const GridIndex index : m_candidates) {
        // The placement points to the pattern itself, so the patterns must stay where they are
        // while the search runs.
        if (CanPatternBePlacedAtGridIndex(pattern, index, category)) placements.push_back({&pattern, index});
    }
}

bool ShuffleSolver::IsCandidate(GridIndex index) const {
    // The range check comes first, because a shape near the edge can reach beyond the table.
    return GridLayoutUtils::IsValidCoordinate(m_layout, index) && m_isCandidate[index];
}

bool ShuffleSolver::CanPatternBePlacedAtGridIndex(const Pattern& pattern, GridIndex index,
                                                  const Category& category) const {
    // Cells that are taken drop out first, since most are after a while.
    if (!m_isCandidate[index]) return false;
    const auto& points = pattern.Points();
    return std::all_of(points.begin(), points.end(),
                       [&](const ConnectedPoint& point) { return IsCandidate(index + point.offset); }) &&
           std::none_of(points.begin(), points.end(), [&](const ConnectedPoint& point) {
               return DoesMatchCategoryAtGridIndexCauseMatch(pattern, index, index + point.offset, category);
           });
}

// Tells whether the cell at index would complete a line of three or a square, with the shape's own
// cells counted as if already laid. If (3, 2) and (4, 2) hold the colour, then (5, 2) is refused
// through the offsets (-2, 0) and (-1, 0).
bool ShuffleSolver::DoesMatchCategoryAtGridIndexCauseMatch(const Pattern& pattern, GridIndex patternIndex,
                                                           GridIndex index, const Category& category) const {
    const auto willHoldCategory = [&](CoordinateOffset offset) {
        const GridIndex other = index + offset;
        if (!GridLayoutUtils::IsValidCoordinate(m_layout, other)) return false;
        if (category.marks[other]) return true;
        return std::any_of(pattern.Points().begin(), pattern.Points().end(),
                           [&](const ConnectedPoint& point) { return patternIndex + point.offset == other; });
    };
    return std::any_of(k_forbiddenShapes.begin(), k_forbiddenShapes.end(),
                       [&](const auto& shape) { return std::all_of(shape.begin(), shape.end(), willHoldCategory); });
}

void ShuffleSolver::Place(const PatternPlacement& placement, Category& category) {
    for (const ConnectedPoint& point : placement.pattern->Points()) {
        const GridIndex index = placement.gridIndex + point.offset;
        // Entities are handed out in their listed order; the chance lies in the choice of cells.
        m_plan.emplace_back(category.entities[category.placed++], index);
        m_isCandidate[index] = false;
        // A count rather than a flag, so that taking a placement back leaves the mark of a fixed
        // entity on the same cell in place.
        ++category.marks[index];
    }
}

void ShuffleSolver::TakeBack(const PatternPlacement& placement, Category& category) {
    for (const ConnectedPoint& point : placement.pattern->Points()) {
        const GridIndex index = placement.gridIndex + point.offset;
        // Removes the last entries, which belong to this placement only because deeper ones have
        // already been taken back.
        m_plan.pop_back();
        --category.placed;
        m_isCandidate[index] = true;
        --category.marks[index];
    }
}

// No match on the planned board, but a swap that makes one.
bool ShuffleSolver::AreMatchCriteriaMet(bool rebuildRules) {
    const auto rebuild = [&] { m_ruleContainer.GenerateIndexedEntitiesByRule(m_resolver, m_gridEntityModel); };
    bool hasMatch = false, hasMove = false;
    {
        const TriedPlan tried(m_gridEntityModel, m_plan);
        // The search avoids only lines of three and squares within a colour; this looks at the
        // whole board with the real match patterns.
        hasMatch = GridUtils::AreAnyMatchesAvailable(m_gridEntityModel, m_ruleContainer, m_layout);
        if (!hasMatch && rebuildRules) rebuild();
        // The search for a swap is left out when there is a match, since the plan is refused
        // anyway. It has to run inside this block, while the entities stand on their planned
        // cells.
        hasMove = !hasMatch && GridRuleUtils::AnyValidSwappables(m_resolver);
    }
    if (!hasMatch && rebuildRules && !hasMove) rebuild();
    return hasMove;
}

}  // namespace Velmora::Grid
