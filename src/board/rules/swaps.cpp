/*
 * Finds and judges player moves: swaps that make a match, entities that can be activated, and
 * which two entities the player has just swapped. The search for swaps takes look-ahead patterns
 * on the current board as hints, then makes each proposed swap on a tryout model and looks for a
 * real match at the moved entities. Scoped movements put the tryout back after each test, so one
 * model serves a whole search. Swaps already made are read from the player's drag or, failing
 * that, from the last two selected entities. The remaining helpers count colours, test adjacency,
 * update a cell map and handle boosts.
 */
#include "board/rules/swaps.h"

#include <algorithm>

#include "board/model/grid_connections.h"
#include "board/rules/actions/grid_action.h"
#include "board/rules/grid_utils.h"
#include "board/rules/selectors.h"
#include "board/solvers/pattern_data.h"

namespace Velmora::Grid::GridRuleUtils {

namespace {

using enum GridEntityRuleID;

// Moves entities of a board that is only tried out, and puts them back for the next try.
class TriedMovements {
public:
    // Entities are looked up by ID, so moves that point to entities of the current model can be
    // applied to the tryout. Both references must outlive this object, since the destructor needs
    // them again.
    TriedMovements(GridEntityModel& model, const Movements& moves) : m_model(model), m_moves(moves) {
        for (const auto& move : m_moves) m_model.MoveEntity(move->entity->ID(), move->offset);
    }
    // Undoes each move by its negated offset. This also runs on an early return, so a tryout is
    // never left half moved for the next test.
    ~TriedMovements() {
        for (const auto& move : m_moves) m_model.MoveEntity(move->entity->ID(), -move->offset);
    }
    // A copy would undo the same moves a second time when destroyed.
    TriedMovements(const TriedMovements&) = delete;
    TriedMovements& operator=(const TriedMovements&) = delete;

private:
    GridEntityModel& m_model;
    const Movements& m_moves;
};

// Finds matches among the given entities only. The connections must be generated before the solver
// runs, and the solver before its matches are read.
std::vector<MatchData> FindMatches(const GridResolver& resolver, const GridEntityModel& model,
                                   const GridEntityList& matchables) {
    GridConnectionsGrouped connections(resolver.Layout());
    connections.GenerateGridConnections(matchables, model.PropertyModel());
    PatternMatchSolver solver(connections, resolver.RuleContainer().MatchPatternData());
    solver.GenerateMatches();
    return solver.Matches();
}

// Those that are joined with the entity at this cell through neighbours of its colour: no other can be in a match
// there.
GridEntityList FindJoinedMatchables(const GridResolver& resolver, const GridEntityModel& model, GridIndex start) {
    // Looks in the model passed in, not the resolver's current one, because the entities there may
    // have been moved for a try.
    const auto matchableAt = [&](GridIndex index) {
        return resolver.RuleContainer().GetGridEntityAtIndexWithRule(model, index, Matchable);
    };
    GridEntityList joined;
    const GridEntity* first = matchableAt(start);
    if (!first) return joined;
    // The property may be missing. Two missing values compare equal, so a start without a colour
    // joins neighbours that have none either.
    const auto colour = model.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, first->ID());
    joined.push_back(first);
    // The list is both result and queue: entities added in the loop are visited later, until no
    // new neighbour turns up. The loop goes by index because push_back may move the list's
    // storage.
    for (std::size_t i = 0; i < joined.size(); ++i) {
        for (const GridIndex cell : joined[i]->GridIndices()) {
            for (const Direction direction : resolver.Layout().AdjacencyDirections()) {
                GridIndex neighbour;
                if (!resolver.Layout().TryGetAdjacentGridIndexInDirection(cell, direction, neighbour)) continue;
                const GridEntity* entity = matchableAt(neighbour);
                // Without the search for known entities, two neighbours would add each other
                // forever.
                if (!entity || std::find(joined.begin(), joined.end(), entity) != joined.end()) continue;
                if (model.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID()) == colour)
                    joined.push_back(entity);
            }
        }
    }
    return joined;
}

// A match counts only if it contains the new origin of one of the moved entities, so matches that
// already existed elsewhere do not make a swap valid. The tryout must hold the unmoved board on
// entry and holds it again on return.
bool WillCreateMatch(const GridResolver& resolver, GridEntityModel& tryout, const Movements& moves) {
    const TriedMovements tried(tryout, moves);
    return std::any_of(moves.begin(), moves.end(), [&](const auto& move) {
        const GridEntity* moved = tryout.Get(move->entity->ID());
        if (!moved) return false;
        // Read after the move, so this is already the destination and the offset must not be added
        // again.
        const GridIndex destination = moved->Origin();
        const auto matches = FindMatches(resolver, tryout, FindJoinedMatchables(resolver, tryout, destination));
        return std::any_of(matches.begin(), matches.end(), [destination](const MatchData& match) {
            const auto& cells = match.matchedIndices;
            return std::find(cells.begin(), cells.end(), destination) != cells.end();
        });
    });
}

// The entity moved by the player comes first, and GetValidSwapActionsForSubset relies on that when
// it keeps only the front. If a moves by d, b moves by -d, so two entities whose origins are d
// apart change places.
Movements MakeSwap(const GridEntity& a, const GridEntity& b, CoordinateOffset offset) {
    return {std::make_shared<EntityMovementData>(&a, offset, EntityMovementCause::PlayerInput),
            std::make_shared<EntityMovementData>(&b, -offset, EntityMovementCause::DisplacedByInput)};
}

// Swaps that were looked at already, whichever of the two moves.
class SwapResults {
public:
    template <class Test>
    bool Find(const GridEntity& a, const GridEntity& b, Test test) {
        // Ordering the IDs makes the direction irrelevant: 7 with 4 and 4 with 7 both give the key
        // (4, 7).
        const std::pair key = std::minmax({a.ID(), b.ID()});
        for (const auto& [known, result] : m_results) {
            if (known == key) return result;
        }
        // The test runs only for a pair not yet known, as trying a swap and solving for matches is
        // the costly part.
        return m_results.emplace_back(key, test()).second;
    }

private:
    std::vector<std::pair<std::pair<NumericID, NumericID>, bool>> m_results;
};

}  // namespace

Movements GetValidSwapActions(const GridResolver& resolver, int maxActionsToCapture) {
    const auto all = resolver.CurrentModel().GridEntities();
    return GetValidSwapActionsForSubset(resolver, GridEntityList(all.begin(), all.end()), maxActionsToCapture);
}

// Patterns only propose swaps; each proposal must still pass CanSwapEntities and a real try. Only
// entities in the given list can form a pattern or be a partner here.
Movements GetValidSwapActionsForSubset(const GridResolver& resolver, const GridEntityList& entities,
                                       int maxActionsToCapture) {
    const GridRuleContainer& container = resolver.RuleContainer();
    const IGridLayout& layout = resolver.Layout();
    // Swappable entities go in first, then those that can only be matched. The latter cannot move
    // but may complete a pattern, and the second condition keeps an entity with both rules from
    // being listed twice.
    GridEntityList responders;
    for (const GridEntity* entity : entities) {
        if (container.GridEntityHasRule(*entity, Swappable)) responders.push_back(entity);
    }
    for (const GridEntity* entity : entities) {
        if (container.GridEntityHasRule(*entity, Matchable) && !container.GridEntityHasRule(*entity, Swappable))
            responders.push_back(entity);
    }

    GridConnectionsGrouped connections(layout);
    connections.GenerateDistributedGridConnections(responders, resolver.CurrentModel().PropertyModel());
    // These patterns describe cells that lack one move to become a match, and each carries the
    // options for that move.
    const GridPatternMovesData& shapes = container.LookAheadMatchPatternMovesData();
    PatternMatcher matcher(connections, shapes.GridPatternData());
    matcher.GenerateMatches();

    Movements valid;
    SwapResults results;
    // One tryout serves all options, which works only because WillCreateMatch restores it each
    // time.
    GridEntityModel tryout(resolver.CurrentModel());
    const MappedGridEntities& mapped = connections.MappedGridEntities();
    for (const MatchData& match : matcher.Matches()) {
        for (const PatternMoveOption& option : shapes.GetMoveOptionsForPattern(match.patternID)->MoveOptions()) {
            // Checked before each option, so a limit of 1 ends the search right after the first
            // valid swap, and a limit of 0 gives an empty list.
            if (static_cast<int>(valid.size()) >= maxActionsToCapture) return valid;
            // The option's point is relative to the pattern's origin. A neighbour that the layout
            // does not have rules the option out.
            const GridIndex cell = match.origin + option.point;
            GridIndex target;
            if (!layout.TryGetAdjacentGridIndexInDirection(cell, option.direction, target)) continue;
            // Null for a cell without a responder. A swap needs two entities, so moves onto such a
            // cell are not offered.
            const GridEntity* a = mapped.At(cell);
            const GridEntity* b = mapped.At(target);
            if (!a || !b || !CanSwapEntities(*a, *b, resolver)) continue;
            const Movements swap = MakeSwap(*a, *b, target - cell);
            // Only the movement of the entity at the option's cell is kept; its partner's is the
            // reverse. A pair proposed by several options is tried once but can be listed more
            // than once.
            if (results.Find(*a, *b, [&] { return WillCreateMatch(resolver, tryout, swap); }))
                valid.push_back(swap.front());
        }
    }
    return valid;
}

// The limit of 1 lets the search stop early, as only the existence of a swap matters.
bool AnyValidSwappables(const GridResolver& resolver) { return !GetValidSwapActions(resolver, 1).empty(); }

bool AreAnyValidMovesAvailableWithGridResolver(const GridResolver& resolver) {
    // Activatable entities are asked first, because they need no tryout and a hit saves the whole
    // search for swaps.
    return AnyValidActivatables(resolver) || AnyValidSwappables(resolver);
}

// Works on a tryout model, so the current board stays as it is. Whether the moves are permitted is
// not checked here.
bool WillMoveActionsCreateMatch(const GridResolver& resolver, const Movements& moves) {
    GridEntityModel tryout(resolver.CurrentModel());
    return WillCreateMatch(resolver, tryout, moves);
}

// Unlike WillMoveActionsCreateMatch, this solves for all matchable entities on the moved board, so
// matches away from the moved cells are returned as well.
std::vector<MatchData> GetMatchesCreatedByMoveAction(const GridResolver& resolver, const Movements& moves) {
    GridEntityModel tryout(resolver.CurrentModel());
    const TriedMovements tried(tryout, moves);
    return FindMatches(resolver, tryout, resolver.RuleContainer().GetEntitiesWithRule(Matchable, tryout));
}

// Says only whether the two may change places, not whether they are adjacent or whether a match
// results. The check between cells uses the origins alone.
bool CanSwapEntities(const GridEntity& a, const GridEntity& b, const GridResolver& resolver) {
    const GridRuleContainer& container = resolver.RuleContainer();
    return container.GridEntityHasRule(a, Swappable) && container.GridEntityHasRule(b, Swappable) &&
           !GridUtils::CheckRuleAppliesBetweenGridIndices(BlocksMoveBetweenGridIndices, a.Origin(), b.Origin(),
                                                          resolver);
}

std::optional<SharedText> TryGetMatchCategoryForEntity(const GridEntity* entity, const GridResolver& resolver) {
    if (!entity) return std::nullopt;
    return resolver.CurrentModel().TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID());
}

namespace {

// Every colour with the number of entities that have it, in the order first met.
std::vector<std::pair<SharedText, int>> CountMatchCategories(const GridResolver& resolver) {
    // A linear search instead of a map keeps the order in which colours were first met. Entries
    // red, blue, red give red 2, then blue 1.
    std::vector<std::pair<SharedText, int>> counts;
    const auto* tracker =
        resolver.CurrentModel().PropertyModel().GetTracker<SharedText>(GridEntityPropertyType::MatchCategory);
    // Without a tracker no entity has a colour, so the list is empty.
    if (!tracker) return counts;
    for (const auto& [id, category] : tracker->Entries()) {
        if (!resolver.CurrentModel().Contains(id)) continue;  // a copy that is only shown
        const auto known = std::find_if(counts.begin(), counts.end(),
                                        [&, c = category](const auto& entry) { return entry.first == c; });
        if (known == counts.end()) counts.emplace_back(category, 1);
        else ++known->second;
    }
    return counts;
}

std::vector<SharedText> OnlyCategories(const std::vector<std::pair<SharedText, int>>& counts) {
    std::vector<SharedText> categories;
    for (const auto& [category, count] : counts) categories.push_back(category);
    return categories;
}

}  // namespace

std::vector<SharedText> GetDistinctMatchCategories(const GridResolver& resolver) {
    return OnlyCategories(CountMatchCategories(resolver));
}

std::vector<SharedText> GetOrderedMatchCategoriesByFrequency(const GridResolver& resolver) {
    auto counts = CountMatchCategories(resolver);
    // The stable sort keeps colours of equal count in the order first met, so ties do not change
    // at random: red 2, blue 3, green 2 becomes blue, red, green.
    std::stable_sort(counts.begin(), counts.end(), [](const auto& a, const auto& b) { return a.second > b.second; });
    return OnlyCategories(counts);
}

// The drag is tried first, the selection only if that fails. The rule applies to the drag alone.
// Both attempts reset the result, so nothing from the first leaks into the second; offset and
// target are set only when this returns true.
bool TryRetrieveSwappedEntities(GridResolver& resolver, GridEntityRuleID ruleID, SwappedEntities& swapped) {
    if (DidSwapWithDragAction(resolver, ruleID, swapped)) {
        const PlayerInputDragActionData& drag = *resolver.SuccessfulPlayerAction()->dragActionData;
        swapped.offset = drag.AdjacentIndex() - drag.StartIndex();
        // A drag may go to a cell without a partner, so b can be null and the dragged-to cell
        // serves as the target. With a partner, the target is its origin, which may differ from
        // that cell if it covers several.
        swapped.target = swapped.b ? swapped.b->Origin() : drag.AdjacentIndex();
        return true;
    }
    if (!DidSwapSelectedEntities(resolver, swapped)) return false;
    // A selected swap always has both entities, so no check for null is needed here.
    swapped.offset = swapped.b->Origin() - swapped.a->Origin();
    swapped.target = swapped.b->Origin();
    return true;
}

bool DidSwapWithDragAction(GridResolver& resolver, GridEntityRuleID ruleID, SwappedEntities& swapped) {
    swapped = {};
    const PlayerInputActionData* action = resolver.SuccessfulPlayerAction();
    if (!action || !action->dragActionData) return false;
    const GridRuleContainer& container = resolver.RuleContainer();
    // Both entities are looked up on the board of the first stage, because later stages may have
    // moved or removed them.
    const GridEntityModel& model = resolver.FirstResolutionStage().GridEntityModel();
    swapped.a = container.GetGridEntityAtIndexWithRule(model, action->dragActionData->StartIndex(), ruleID);
    if (!swapped.a) return false;
    swapped.b = container.GetGridEntityAtIndexWithRule(model, action->dragActionData->AdjacentIndex(), ruleID);
    // A missing partner is accepted unless something at that cell blocks movement. In that case
    // this returns false with a already filled in, so the result must not be read on failure.
    return swapped.b ||
           !container.GetGridEntityAtIndexWithRule(model, action->dragActionData->AdjacentIndex(), BlocksMove);
}

bool DidSwapSelectedEntities(GridResolver& resolver, SwappedEntities& swapped) {
    swapped = {};
    // A reference to the container's own list: the trimming below changes the selection itself.
    std::vector<NumericID>& selected = resolver.RuleContainer().SelectedEntityIDs();
    if (selected.size() < 2) return false;
    // Only the last two selected count. An ID that the first stage no longer knows is treated like
    // a pair that is not adjacent.
    const GridEntityModel& model = resolver.FirstResolutionStage().GridEntityModel();
    const GridEntity* a = model.Get(selected[selected.size() - 2]);
    const GridEntity* b = model.Get(selected.back());
    if (a && b && IsAdjacent(*a, *b, resolver.Layout())) {
        swapped.a = a;
        swapped.b = b;
        return true;
    }
    // Keeps only the latest selection, so it can form a pair with the next one. With 5, 8, 9
    // selected and 8 not adjacent to 9, only 9 remains.
    selected.erase(selected.begin(), selected.end() - 1);
    return false;
}

// Expects a filled result: a must not be null and target must be set, as after a successful
// TryRetrieveSwappedEntities. With a partner, only the border between the cells is checked;
// without one, the target cell must not block movement either.
bool IsSwapFree(const GridResolver& resolver, const SwappedEntities& swapped) {
    const GridRuleContainer& container = resolver.RuleContainer();
    if (!swapped.b && container.GetGridEntityAtIndexWithRule(resolver.CurrentModel(), swapped.target, BlocksMove))
        return false;
    return !GridUtils::CheckRuleAppliesBetweenGridIndices(BlocksMoveBetweenGridIndices, swapped.a->Origin(),
                                                          swapped.target, resolver);
}

// May shorten the player's selection, since it goes through DidSwapSelectedEntities when there was
// no drag.
std::optional<SharedText> FindSwappedWithMatchCategory(GridResolver& resolver, const GridEntity& self) {
    SwappedEntities swapped;
    if (!TryRetrieveSwappedEntities(resolver, Swappable, swapped)) return std::nullopt;
    if (!AreSameEntity(swapped.a, &self) && !AreSameEntity(swapped.b, &self)) return std::nullopt;
    const GridEntityModel& model = resolver.FirstResolutionStage().GridEntityModel();
    // The moved entity is asked before its partner, and the first colour found is returned. That
    // can be the colour of self, if it has one.
    for (const GridEntity* entity : {swapped.a, swapped.b}) {
        if (!entity) continue;
        if (const auto colour = model.TryGetProperty<SharedText>(GridEntityPropertyType::MatchCategory, entity->ID()))
            return colour;
    }
    return std::nullopt;
}

bool IsAdjacent(const GridEntity& a, const GridEntity& b, const IGridLayout& layout) {
    return !GetAdjacentIndices(a, b, layout).empty();
}

// Returns cells of self, not of other, so swapping the arguments gives different cells. One
// adjacent pair of cells is enough for IsAdjacent.
std::vector<GridIndex> GetAdjacentIndices(const GridEntity& self, const GridEntity& other, const IGridLayout& layout) {
    std::vector<GridIndex> cells;
    const auto others = other.GridIndices();
    for (const GridIndex own : self.GridIndices()) {
        if (std::any_of(others.begin(), others.end(),
                        [&](GridIndex index) { return layout.IsAdjacentGridIndex(own, index); })) {
            cells.push_back(own);
        }
    }
    return cells;
}

// Must run while the entities still report their old cells, because the offset is added to those.
void UpdateGridIndicesAfterMovement(MappedGridEntities& mappedEntities, const Movements& movements) {
    for (const auto& movement : movements) {
        const GridEntity* entity = movement->Entity();
        for (const GridIndex index : entity->GridIndices()) {
            // An earlier movement may already have put another entity here. When a on cell 1 and b
            // on cell 2 swap, a is written to 2 first; b then finds a there, leaves it, and is
            // written to 1.
            if (AreSameEntity(mappedEntities.At(index), entity)) mappedEntities.Set(index, nullptr);
        }
        // A separate loop after the clearing: an entity of two cells that moves by one would
        // otherwise wipe a cell it had just been written to.
        for (const GridIndex index : entity->GridIndices()) mappedEntities.Set(index + movement->offset, entity);
    }
}

bool AnyValidActivatables(const GridResolver& resolver) { return !GetActivatableEntities(resolver).empty(); }

// Having the Activatable rule is not enough: entities that cannot be double-tapped at the moment
// are removed again.
GridEntityList GetActivatableEntities(const GridResolver& resolver) {
    GridEntityList entities = resolver.RuleContainer().GetEntitiesWithRule(Activatable, resolver.CurrentModel());
    std::erase_if(entities,
                  [&](const GridEntity* entity) { return !CanActivatableEntityBeActivated(*entity, resolver); });
    return entities;
}

bool CanActivatableEntityBeActivated(const GridEntity& entity, const GridResolver& resolver) {
    return CanGridEntityBeDoubleTapped(entity, resolver);
}

bool CanGridEntityBeDoubleTapped(const GridEntity& entity, const GridResolver& resolver) {
    // Asks past the cached rules, so the answer does not depend on what was stored for this entity
    // earlier.
    return resolver.RuleContainer().GridEntityHasRuleNonCached(entity, DoubleTappable);
}

void TryInvokeBoostAction(const std::string& boostIdentifier, const GridEntity& self, GridResolver& resolver) {
    // Failure is set beforehand, so an unknown boost counts as an invalid action. A known action
    // runs afterwards and can set its own result.
    resolver.SetPlayerActionResult(PlayerInputResult::FailureInvalid);
    if (const IGridAction* action = resolver.RuleContainer().GetGridActionForBoost(boostIdentifier))
        action->Invoke(self, resolver);
}

// The flag is cleared even when no marker is on the board. Markers are not taken off directly; a
// removal is filed for each in the current stage.
void RemoveInGameSwapBoostSelection(GridResolver& resolver) {
    resolver.RuleContainer().HasSelectionEntities = false;
    for (const GridEntity* marker :
         GridUtils::FindAllEntitiesWithTemplateID("VolatileBoostM3InGameFreeSwapSelection", resolver.CurrentModel())) {
        resolver.CurrentResolutionStage().File<EntityRemovedData>(marker, marker->ID(), marker->Origin(), true, true,
                                                                  true);
    }
}

}  // namespace Velmora::Grid::GridRuleUtils
