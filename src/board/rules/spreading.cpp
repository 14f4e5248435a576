/*
 * Works out where spreading entities can go, in two separate ways. For automatic spreading,
 * spreaders are gathered by spread type, their steps to neighbouring cells are filtered by target
 * rules and blockers, and the remaining steps are grouped by priority into candidates, which the
 * caller thins out as cells get taken. For spreading caused by damage or by replacement, an
 * entity's area is built first and then compared with what the resolution stages have recorded.
 * Apart from the removal of a taken cell from the candidates passed in, the functions only read
 * the resolver, stage and library and return new lists.
 */
#include "board/rules/spreading.h"

#include <algorithm>
#include <map>

#include "board/rules/grid_utils.h"
#include "board/rules/selectors.h"
#include "board/solvers/grid_resolver_utils.h"
#include "core/utils/parse_enum.h"

namespace Velmora::Grid {

using enum GridEntityRuleID;

namespace {

// Searches linearly by equality. The lists here hold cells of one board and must keep their order,
// which a set would lose.
template <class Range>
bool Contains(const Range& range, GridIndex index) {
    return std::find(std::begin(range), std::end(range), index) != std::end(range);
}
void AddOnce(std::vector<GridIndex>& cells, GridIndex index) {
    if (!Contains(cells, index)) cells.push_back(index);
}

// All that spread in the same way, before it is known where they may go.
struct Category {
    // Taken from the first spreader met with this type. Later spreaders of the same type do not
    // replace it, so its target rules and priorities hold for the whole category.
    std::shared_ptr<const RawSpreadInfo> spreadInfo;
    // Plain pointers to entities of the current model, not owned here, in the order the container
    // returned them.
    GridEntityList spreaders;
};

// Two spreaders share a category when their spreadType is equal, even if they come from different
// templates. With types A, B, A the result is two categories: A with two spreaders, then B with
// one.
std::vector<Category> FindCategories(const GridResolver& resolver) {
    const GridRuleContainer& container = resolver.RuleContainer();
    std::vector<Category> categories;
    for (const GridEntity* spreader : container.GetEntitiesWithRule(AutoSpread, resolver.CurrentModel())) {
        const auto info = GridRuleUtils::GetSpreadInfoFor(container.GridEntityLibrary(), *spreader, AutoSpread);
        // An entity can have the rule without any spread info. There is then no type to group it
        // by, so it takes no part.
        if (!info) continue;
        const auto known = std::find_if(categories.begin(), categories.end(), [&](const Category& category) {
            return category.spreadInfo->spreadType == info->spreadType;
        });
        if (known == categories.end()) categories.push_back({info, {spreader}});
        else known->spreaders.push_back(spreader);
    }
    return categories;
}

// A single skip entry in one stage of the resolution is enough to hold the type back, not just one
// in the current stage.
bool IsSkipped(const GridResolver& resolver, SharedText spreadType) {
    const auto& stages = resolver.AllResolutionStages();
    return std::any_of(stages.begin(), stages.end(), [&](const auto& stage) {
        const auto& skips = stage->SkipSpreadEntities();
        return std::any_of(skips.begin(), skips.end(),
                           [&](const auto& skip) { return skip->ShouldSkipType(spreadType); });
    });
}

// Every step from a spreader's cells to a neighbour on the board, from its origin first.
std::vector<GridIndexWithDirection> FindSteps(const Category& category, const IGridLayout& layout) {
    std::vector<GridIndexWithDirection> steps;
    const auto addStepsFrom = [&](GridIndex source) {
        for (const GridIndex target : GridLayoutUtils::GetAdjacentGridIndices(layout, source)) {
            if (!GridLayoutUtils::IsValidCoordinate(layout, target)) continue;
            const GridIndexWithDirection step{source, target, layout.GetDirectionOfGridIndex(source, target)};
            // Equality of steps looks at source and target but not at direction. Two spreaders on
            // one cell therefore give a step once, while a target reached from two different cells
            // keeps both steps.
            if (std::find(steps.begin(), steps.end(), step) == steps.end()) steps.push_back(step);
        }
    };
    for (const GridEntity* spreader : category.spreaders) {
        for (const GridIndex source : spreader->GridIndices()) addStepsFrom(source);
    }
    return steps;
}

// An entity without a definition or without the BlocksAutoSpread rule blocks nothing. With the
// rule but no list of types it blocks every type, and with a list only the types named there.
bool BlocksCategory(const GridResolver& resolver, const GridEntity& entity, SharedText spreadType) {
    const auto* definition =
        resolver.RuleContainer().GridEntityLibrary().GetGridEntityDefinition(entity.GridEntityTemplateID());
    const GridEntityRule* rule = definition ? definition->GetRuleByID(BlocksAutoSpread) : nullptr;
    if (!rule) return false;
    if (!rule->spreadInfo || rule->spreadInfo->blockedSpreadTypes.empty()) return true;
    const auto& blocked = rule->spreadInfo->blockedSpreadTypes;
    return std::find(blocked.begin(), blocked.end(), spreadType) != blocked.end();
}

// The kind of target that the step leads to; none when it may not be taken.
std::optional<std::string> FindTargetKind(const GridResolver& resolver, const RawSpreadInfo& info,
                                          const GridIndexWithDirection& step) {
    using namespace GridResolverUtils;
    const GridIndex target = step.GridIndex;
    // This blocker lies between two cells, so it depends on the source too: the same target may
    // still be reached from another side.
    if (GridUtils::CheckRuleAppliesBetweenGridIndices(BlocksAutoSpreadBetweenGridIndices, step.SourceIndex, target,
                                                      resolver)) {
        return std::nullopt;
    }
    // The target must hold an entity for each of the listed rules; the first one missing rejects
    // the step. An empty list asks for nothing.
    for (const std::string& rule : info.targetRules) {
        if (!HasEntitiesAtIndexWithRule(resolver, target, ParseEnum<GridEntityRuleID>(rule).value_or(ApplyMultiDamage)))
            return std::nullopt;
    }
    // Without a priority list, every target gets this one key, so the category ends up with at
    // most one kind.
    std::string kind = SpreadableUtils::k_ungroupedKey;
    if (!info.templateIDPriority.empty()) {
        // The first entry present on the cell wins, in the order of the container. Its priority
        // number is not compared here; that happens later in GroupByPriority.
        const auto found = std::find_if(
            info.templateIDPriority.begin(), info.templateIDPriority.end(),
            [&](const auto& entry) { return HasEntitiesAtIndexWithTemplateID(resolver, target, entry.first); });
        if (found == info.templateIDPriority.end()) return std::nullopt;
        kind = found->first;
    }
    // These checks come after the kind is chosen, and a failure rejects the step outright: no
    // other template on the cell is tried instead.
    if (!HasNoAutoSpreadRuleAtIndex(resolver, target) || !HasNoMultiCellEntitiesAtIndex(resolver, target))
        return std::nullopt;
    const CellEntities& entities = resolver.CurrentModel().EntitiesAt(target);
    // One blocking entity among those on the cell is enough, whatever else lies there.
    const bool isBlocked = std::any_of(entities.begin(), entities.end(), [&](const GridEntity* entity) {
        return BlocksCategory(resolver, *entity, info.spreadType);
    });
    return isBlocked ? std::nullopt : std::optional(kind);
}

// Puts the kinds of targets in the order of their priorities.
std::vector<GroupedIndicesByPriority> GroupByPriority(const RawSpreadInfo& info,
                                                      std::vector<ValidIndicesByTemplateID> kinds) {
    if (kinds.empty()) return {};
    // With a single kind there is nothing to sort, so it gets priority 1 whatever its configured
    // number is. This also keeps the ungrouped key, which need not be in the priority map, away
    // from the lookup below.
    if (kinds.size() == 1) return {{1, std::move(kinds)}};
    // The map sorts by ascending number, so the lowest comes first. Kinds A with 3, B with 1 and C
    // with 3 become group 1 holding B, then group 3 holding A and C.
    std::map<std::int32_t, std::vector<ValidIndicesByTemplateID>> byPriority;
    // Several kinds can only arise when FindTargetKind took their names from templateIDPriority,
    // so at() finds each of them.
    for (ValidIndicesByTemplateID& kind : kinds)
        byPriority[info.templateIDPriority.at(kind.TemplateID)].push_back(std::move(kind));
    std::vector<GroupedIndicesByPriority> groups;
    for (auto& [priority, indices] : byPriority) groups.push_back({priority, std::move(indices)});
    return groups;
}

}  // namespace

namespace SpreadableUtils {

// Steps keep the order of FindSteps within their kind. Each category holds a plain pointer to its
// first spreader, so the result must not outlive the model's entities.
Candidates GetCandidateSpreadTargets(const GridResolver& resolver) {
    Candidates candidates;
    for (const Category& category : FindCategories(resolver)) {
        const RawSpreadInfo& info = *category.spreadInfo;
        // A skipped type is left out altogether, unlike a type without valid targets, which still
        // gets an entry below.
        if (IsSkipped(resolver, info.spreadType)) continue;
        std::vector<ValidIndicesByTemplateID> kinds;
        for (const GridIndexWithDirection& step : FindSteps(category, resolver.Layout())) {
            const auto kind = FindTargetKind(resolver, info, step);
            if (!kind) continue;
            auto known =
                std::find_if(kinds.begin(), kinds.end(), [&](const auto& other) { return other.TemplateID == *kind; });
            // Inserting may move the vector's contents, so the iterator that insert returns
            // replaces the old one before it is used.
            if (known == kinds.end()) known = kinds.insert(kinds.end(), {*kind, {}});
            known->ValidIndices.push_back(step);
        }
        // The groups may be empty here, so a reader must check them before taking the first.
        candidates.push_back(
            {category.spreaders.front(), category.spreadInfo, GroupByPriority(info, std::move(kinds))});
    }
    return candidates;
}

// Call this after a cell has been taken. Steps onto it go from every source, then kinds and groups
// that became empty, so a remaining first group always has a step to offer. If group 1 held only
// cell X and group 2 held X and Y, group 2 with Y is now first. The category itself stays, even
// without groups.
void RemoveIndexFromCandidates(Candidates& candidates, GridIndex index) {
    for (SpreadableCategoryWithSortedValidIndices& category : candidates) {
        for (GroupedIndicesByPriority& group : category.GroupedByPriority) {
            for (ValidIndicesByTemplateID& kind : group.Indices) {
                std::erase_if(kind.ValidIndices, [index](const auto& step) { return step.GridIndex == index; });
            }
            std::erase_if(group.Indices, [](const auto& kind) { return kind.ValidIndices.empty(); });
        }
        std::erase_if(category.GroupedByPriority, [](const auto& group) { return group.Indices.empty(); });
    }
}

}  // namespace SpreadableUtils

namespace GridRuleUtils {

namespace {

// Once a ray has reached the area, all damaged cells further on count, and so do the area's own.
std::vector<GridIndex> GetCandidateSpreadingCellsFromOrderedDamage(const std::vector<GridIndex>& area,
                                                                   const GridDamageData& damage, bool startsInArea) {
    std::vector<GridIndex> cells;
    for (const auto& ray : damage.orderedIndices) {
        // Reset for each ray: one ray that reaches the area does not open the others, unless the
        // damage started inside it.
        bool hasReachedArea = startsInArea;
        for (const GridIndex index : ray.indices) {
            // Undamaged cells are passed over before the area is tested, so they cannot open the
            // ray. For a ray 1, 2, 3, 4 with 1, 3 and 4 damaged, an area of 3 yields 3 and 4, but
            // an area of only 2 yields nothing.
            if (!Contains(damage.damagedIndices, index)) continue;
            hasReachedArea = hasReachedArea || Contains(area, index);
            if (hasReachedArea) AddOnce(cells, index);
        }
    }
    return cells;
}

std::vector<GridIndex> GetCandidateGridIndicesToSpreadFromDamage(const GridDamageData& damage,
                                                                 const std::vector<GridIndex>& area,
                                                                 const GridEntity* source) {
    // The source may be null when the model has no entity for the damage's ID; the damage then
    // counts as starting outside the area.
    const bool startsInArea =
        source && std::any_of(area.begin(), area.end(), [&](GridIndex index) { return source->Covers(index); });
    // Ordered rays take precedence over the damage type, since only they tell which cells come
    // after the area.
    if (!damage.orderedIndices.empty()) return GetCandidateSpreadingCellsFromOrderedDamage(area, damage, startsInArea);

    // For an area effect only the cell it started from counts, so reaching the area with its outer
    // cells is not enough. For other damage, one damaged cell within the area will do.
    const bool touchesArea = damage.damageType == GridDamageType::AreaEffect
                                 ? Contains(area, damage.sourceGridIndex)
                                 : std::any_of(damage.damagedIndices.begin(), damage.damagedIndices.end(),
                                               [&](GridIndex index) { return Contains(area, index); });
    std::vector<GridIndex> cells;
    if (!startsInArea && !touchesArea) return cells;
    for (const GridIndex index : damage.damagedIndices) {
        // The area's own cells are left out here, whereas the ordered rays above keep them.
        if (!Contains(area, index)) AddOnce(cells, index);
    }
    return cells;
}

}  // namespace

std::shared_ptr<const RawSpreadInfo> GetSpreadInfoFor(const GridEntityLibrary& library, const GridEntity& entity,
                                                      GridEntityRuleID ruleID) {
    // The rule is read from the template's definition, so entities of one template share the same
    // info. An unknown template gives null, just like a missing rule.
    const auto* definition = library.GetGridEntityDefinition(entity.GridEntityTemplateID());
    const GridEntityRule* rule = definition ? definition->GetRuleByID(ruleID) : nullptr;
    return rule ? rule->spreadInfo : nullptr;
}

std::vector<GridIndex> FindAreaOfSpreadingEntity(const GridResolutionStage& stage, const GridEntity& entity) {
    const auto own = entity.GridIndices();
    std::vector<GridIndex> area(own.begin(), own.end());
    // Spreads filed in this stage count as if the entity already stood there. A destination may
    // appear twice in the list, which does no harm as callers only test whether a cell is in it.
    for (const auto& spread : stage.SpreadEntities()) {
        if (*spread->entity == entity) area.push_back(spread->destinationIndex);
    }
    return area;
}

bool DoesGridIndexBlockSpread(const GridResolutionStage& stage, const IGridRuleContainer& ruleContainer,
                              GridIndex index) {
    return ruleContainer.GetGridEntityAtIndexWithRule(stage.GridEntityModel(), index, BlocksSpread) != nullptr;
}

bool EntityDoesNotExistInBetweenIndices(const IGridRuleContainer& ruleContainer, const GridEntity& entity) {
    return !ruleContainer.GridEntityHasRule(entity, ExistsBetweenGridIndices);
}

// The result holds origins of entities that were really hit, not simply damaged cells: the last
// damage of the current stage gives the candidates, and the hits of all stages confirm them.
std::vector<GridIndex> FindDamagedGridIndicesToSpread(const GridResolver& resolver, const GridEntity& entity) {
    const GridResolutionStage& stage = resolver.CurrentResolutionStage();
    const GridRuleContainer& container = resolver.RuleContainer();
    if (stage.FilteredGridDamage().empty()) return {};
    std::vector<GridIndex> area = FindAreaOfSpreadingEntity(stage, entity);
    // A blocked cell is treated from here on as lying outside the area, so damage that touches
    // only such cells does not set off a spread.
    std::erase_if(area, [&](GridIndex index) { return DoesGridIndexBlockSpread(stage, container, index); });

    const GridDamageData& damage = *stage.FilteredGridDamage().back();
    const auto candidates =
        GetCandidateGridIndicesToSpreadFromDamage(damage, area, stage.GridEntityModel().Get(damage.sourceEntityID));
    std::vector<GridIndex> cells;
    for (const auto& any : resolver.AllResolutionStages()) {
        for (const auto& hit : any->DamagedEntities()) {
            // A hit entity counts by its origin alone, so one that covers several cells is missed
            // if only its other cells are candidates. Entities that lie between cells are left
            // out.
            if (Contains(candidates, hit->entity->Origin()) &&
                EntityDoesNotExistInBetweenIndices(container, *hit->entity)) {
                AddOnce(cells, hit->entity->Origin());
            }
        }
    }
    return cells;
}

std::vector<GridIndex> FindReplacedEntitiesToSpread(const GridResolutionStage& stage, const GridEntity& entity) {
    const std::vector<GridIndex> area = FindAreaOfSpreadingEntity(stage, entity);
    const auto touchesArea = [&](const GridEntity* other) {
        // Null counts as not touching, which covers a source entity that is no longer in the
        // model.
        return other && std::any_of(area.begin(), area.end(), [&](GridIndex index) { return other->Covers(index); });
    };
    std::vector<GridIndex> cells;
    const auto addIfTouching = [&](const EntityTransformedData& transform) {
        if (transform.transformType != EntityTransformedData::TransformType::ReplaceEntity) return;
        // It is enough that either the replaced entity or the one that caused the replacement
        // covers a cell of the area.
        if (!touchesArea(transform.Entity()) && !touchesArea(stage.GridEntityModel().Get(transform.sourceEntityID)))
            return;
        // All cells of the replaced entity are added, including those already in the area.
        for (const GridIndex index : transform.entity->GridIndices()) AddOnce(cells, index);
    };
    for (const auto& transform : stage.TransformedEntities()) addIfTouching(*transform);
    // Grouped transforms are filed separately from single ones, so both lists are walked; AddOnce
    // keeps a cell in both from appearing twice.
    for (const auto& collection : stage.TransformedCollectionEntities()) {
        for (const auto& transform : collection->entityTransformDataCollection) addIfTouching(*transform);
    }
    return cells;
}

}  // namespace GridRuleUtils

}  // namespace Velmora::Grid
